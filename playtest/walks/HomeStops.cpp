/*
 * Lists what can be opened in the lobby, as stops that hold the code bringing a page or popup onto
 * the screen. The helpers above HomeStops make stops that share a pattern, and others are written
 * out in the list itself. Where a screen needs a certain state, such as progress in a pass,
 * completed quests or published offers, the opener sets it up first and then opens the screen.
 * Some stops also bring a function that undoes what they did.
 */
#include "playtest/walks/LobbyStops.h"

#include "actions/perks/PerkService.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "items/currencies/CurrencySO.h"
#include "liveops/package/TeskerLive.h"
#include "lobby/DeckPopupButton.h"
#include "lobby/bosses/BossHardModeSkullContainer.h"
#include "lobby/bosses/BossModeChapterSelectionScreen.h"
#include "lobby/chests/ScrollableChestMissionPanel.h"
#include "lobby/notices/IncompleteDeckPopup.h"
#include "lobby/notices/RPSInfoPopup.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "lobby/notices/SurveyService.h"
#include "lobby/profile/LeaderboardPopup.h"
#include "lobby/profile/PlayerProfilePopup.h"
#include "lobby/rewards/BigChestRewardPopup.h"
#include "lobby/rewards/ChapterRewardsPopupController.h"
#include "lobby/rewards/ChestRewardPopup.h"
#include "lobby/rewards/ZoneUnlockedDisplayController.h"
#include "lobby/settings/CloudSaveAccountResolutionPopup.h"
#include "lobby/settings/EmailLoginPopup.h"
#include "lobby/settings/LanguagePopUp.h"
#include "lobby/settings/UISettingsMenuController.h"
#include "lobby/tower/TowerDeckButton.h"
#include "lobby/tower/TowerPicture.h"
#include "lobby/tower/TowerPopups.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossTicketViews.h"
#include "modes/boss/BossUnlockedPopup.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/records/LocalSaves.h"
#include "platform/content/Assets.h"
#include "platform/core/FinishWork.h"
#include "platform/data/Json.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/ui/Image.h"
#include "playtest/PlayedGame.h"
#include "playtest/walks/MakeStops.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/chests/DailyChestOpenAnimationPopup.h"
#include "progression/chests/DailyChestPopup.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/InfoPopupController.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "progression/quests/views/QuestItem.h"
#include "progression/quests/views/QuestPopup.h"
#include "progression/quests/views/QuestScreen.h"
#include "run/hud/ChipDropFtuePopup.h"
#include "run/hud/PerkSelectionPopup.h"
#include "run/rules/GameplayService.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {

namespace {

Ref<ABattlePass> SomePass(const std::string& id) {
    // Progress is added on every call and whatever the id, so two calls add 180. It comes before
    // the lookup, so the pass is returned with it.
    GetBattlePassService()->AddMainProgress(90);
    const auto pass = GetBattlePassService()->Get(id);
    if (!pass) throw Error("There is no battle pass for " + id + ".");
    return pass;
}

LobbyStop BossPage(const char* name, int boss) {
    return {name, [boss] {
                // The tab has to be open first, as the screen that takes the boss is looked up in
                // the scene. boss is an index into the missions, and at throws if it is too large.
                GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
                Scenes::FindFirst<BossModeChapterSelectionScreen>()->OnBossChapterSelected(
                    GetBossModeService()->GetBossMissions().at(boss));
            }};
}
// Completes the quests, and claims one of them.
LobbyStop QuestsOf(const char* name, QuestGroupType type) {
    return {name, [type] {
                const auto service = GetActivityService();
                // The group must have at least four quests: three are completed here and the
                // fourth gets half its goal, so the popup shows claimed, claimable and unfinished
                // ones together.
                const auto quests = service->GetActiveQuestGroupNoRefresh(type)->Quests;
                for (std::size_t i = 0; i < 3; ++i) quests.at(i)->AddProgression(quests[i]->GoalAmount);
                quests[3]->AddProgression(quests[3]->GoalAmount / 2);
                quests[0]->ClaimReward();
                // The claimed quest's XP is put on the track in a step of its own, before the
                // popup opens.
                service->GetTrack(type)->AddXP(quests[0]->XPReward);
                Popup::New<QuestPopup>().Build()->OpenQuestScreen(type);
            }};
}

void OpenTower() {
    // Set before the click, which opens the page; afterwards it would come too late.
    GetTowerModeService()->Save().IsFirstOpening = true;  // the explanation for the first visit isn't shown
    GetOpenMainMenu()->SimulateClickOnTab(TabId::TowerMode, true);
}

// Opens what that opener opens on the lobby's home page.
template <class Opener>
LobbyStop Behind(const char* name) {
    // The opener is looked up when the stop opens, not when the list is built, since the lobby
    // need not exist by then.
    return {name, [] { Scenes::FindFirst<Opener>()->OpenPopup(); }};
}
// The home page with so many chains of offers at once. All are copies of the game's own ones.
LobbyStop HomeWithChains(const char* name, std::size_t count) {
    // Set once, by the first call, while OffersFile is still untouched: the openers that change it
    // run later. All these stops go back to this file.
    static const std::string usual = LocalGameServer::OffersFile;
    const auto publish = [](const std::string& file) {
        LocalGameServer::OffersFile = file;
        const auto reload = Tesker::TeskerLive::Reload();
        // The reload needs both the server's work and the game's frames to go on, so the loop
        // drives both until it is done.
        for (const StartPatience patience; !reload.IsDone(); patience.Check()) {
            tasks::FinishWork();  // the server's
            Engine::Step(Hand::Frame);
        }
    };
    const auto open = [=] {
        auto answer = Json::Parse(Assets::ReadText("liveops/Offers.json"), {.AllowComments = true});
        Json::Array chains, copies;
        // An offer with a badgeIcon counts as a chain; the others are dropped from the answer.
        for (const Json& offer : answer.At("offers").AsArray())
            if (offer.Find("badgeIcon")) chains.push_back(offer);
        // With four chains, six copies come from 0, 1, 2, 3, 0 and 1. For a count of 0 the loop
        // doesn't run and the list of offers is empty; for more, the file has to hold at least one
        // chain.
        for (std::size_t i = 0; i < count; ++i) {
            Json copy = chains.at(i % chains.size());
            // Copies of one chain would share their ids, so the copy and its steps get new ones:
            // the second copy is copy1, and its first step copy1.0.
            const std::string id = "copy" + std::to_string(i);
            copy.Set("id", id);
            // Replaces all conditions of the original, so that none of them holds back a copy; an
            // end is set only where a countdown needs one.
            Json conditions{Json::Members{{"tags", Json::Array{"AppearAt:1|1"}}}};
            if (copy.Find("showCountdown")) conditions.Set("endDate", "2026-03-14T00:00:00Z");
            copy.Set("offerConditions", conditions);
            // The steps are a copy of the array, so they have to be set again after the change.
            Json::Array steps = copy.At("Features").AsArray();
            for (std::size_t step = 0; step < steps.size(); ++step)
                steps[step].Set("id", id + "." + std::to_string(step));
            copy.Set("Features", steps);
            copies.push_back(copy);
        }
        // Only the offers are exchanged; the rest of the answer stays as the game has it.
        answer.Set("offers", copies);
        Files::Write("chains.json", answer.ToText());
        publish((Files::DataFolder() / "chains.json").string());
    };
    // The last function publishes the usual file again, or later stops in the same game would see
    // these chains.
    return {name, open, 2, false, [=] { publish(usual); }};
}

}  // namespace

std::vector<LobbyStop> HomeStops() {
    return {
        Page("PreGameRootCanvasController", TabId::Root),
        HomeWithChains("HomeWithoutChains", 0),
        HomeWithChains("HomeWithOneChain", 1),
        HomeWithChains("HomeWithSixChains", 6),
        Page("BossModeChapterSelectionScreen", TabId::Boss),
        BossPage("BossBattleCanvasController", 0),
        BossPage("LockedBoss", 1),
        {"ProcessingPopup", [] { ProcessingPopup::Show(30); }},
        Behind<PlayerProfilePopupOpener>("PlayerProfilePopup"),
        Behind<LeaderboardPopupOpener>("LeaderboardPopup"),
        Window<PlayerProfilePeekPopup>([](auto& popup) { popup.Initialize(nullptr); }),
        Window<UISettingsMenuController>([](auto& popup) { popup.Activate(false); }),
        Window<LanguagePopUp>([](auto& popup) { popup.Open(nullptr); }),
        Window<CloudSaveAccountResolutionPopup>([](auto& popup) {
            const auto icon = [](const char* path) { return Assets::Load<CurrencySO>(path)->Icon; };
            // The same two rows serve for both accounts.
            const CloudSaveAccountResolutionPopup::Rows rows{{icon("items/Diamonds"), "1200"},
                                                             {icon("items/BlueCoins"), "35000"}};
            popup.Show(rows, rows, AccountMergeOption::KeepOther, {});
        }),
        Card<SurveyPopUp>([] {
            const auto data = std::make_shared<SurveyPopUp::SurveyPopUpViewData>();
            data->Diamonds = 50;
            return data;
        }),
        Window<BossUnlockedPopup>(
            [](auto& popup) { popup.Initialize(*GetBossModeService()->GetBossMissions().back()); }),
        Window<OutOfBossTicketsPopup>(),
        {"TowerModeScreen", OpenTower},
        {"TowerTop",
         [] {
             // The picture can be looked up only once the tower page is open.
             OpenTower();
             Scenes::FindFirst<TowerPicture>()->SetAsSky();
         }},
        {"DeckOfTower",
         [] {
             OpenTower();
             Scenes::FindFirst<TowerDeckButton>()->SimulateClick();
         }},
        Window<TowerInfoPopup>(),
        Window<OutOfTowerTicketPopup>(),
        Window<BossHardModeSkullSequencePopup>(),
        {"TicketPlayTransitionPopup",
         [] {
             Popup::New<TicketPlayTransitionPopup>().OnOpen(
                 [](TicketPlayTransitionPopup& popup) { popup.Initialize(5, ItemNames::BossModeTicket); });
         },
         0.3, true},  // closes by itself before all shapes are seen
        {"DailyChestOpenAnimationPopup",
         [] {
             DailyChestOpenAnimationPopup::Present(
                 GetDailyChestService()->ClaimChest(ItemNames::ChestSteel, TransactionLocation::Freebies));
         },
         1.8},
        Window<DailyChestPopup>([](auto& popup) {
            // The account may have no chest yet, and GetFirstChest needs one.
            GetDailyChestService()->EnsureHasChest();
            popup.Initialize(GetDailyChestService()->GetFirstChest());
        }),
        // First all tiers of these passes can be claimed, then they are claimed.
        {"MainBattlePassHubPopup", [] { SomePass("main")->OpenHubPopup(); }},
        {"MainBattlePassPopup", [] { SomePass("main")->OpenHubPopup()->ClaimAllAvailableRewards(); }},
        {"SeasonAtItsEnd",
         [] {
             // SomePass adds its own 90 on top of this.
             GetBattlePassService()->AddMainProgress(1000000);
             SomePass("main")->OpenHubPopup();
         }},
        Window<MainBattlePassInfoPopup>(),
        {"TowerBattlePassHubPopup", [] { SomePass("tower")->OpenHubPopup(); }},
        Window<ChipDropFtuePopup>(),
        Window<PerkSelectionPopup>(
            [](auto& popup) {
                // Static, because the popup goes on using the perks after this function has
                // returned. It is cleared first, so that opening the stop again doesn't double the
                // pool.
                static PerkService perks("Walk");
                perks.Clear();
                perks.AddToPerkPool(Assets::Load<PerksSet>("campaign/tower/Perks/All")->Perks);
                popup.Initialize(perks);
            },
            4),
        QuestsOf("QuestPopup", QuestGroupType::Daily),
        QuestsOf("WeeklyQuests", QuestGroupType::Weekly),
        {"ClaimedQuest",
         [] {
             // Only the opener is wanted, so the stop is made without a name and opened at once.
             QuestsOf("", QuestGroupType::Daily).Open();
             // The claim waits until the popup has come up. QuestsOf completes three quests and
             // claims the first, so at least one is left for at(0).
             Tween::DelayedCall(
                 0.4f, [] { Scenes::FindFirst<QuestScreen>()->GetClaimableQuests().at(0)->OnClaimClick(); });
         },
         1.3, true},
        Window<IncompleteDeckPopup>(),
        Window<EmailLoginPopup>(),
        Window<ConfirmationPopup>([](auto& popup) {
            popup.Init(Localization::GetTranslation("l_end_run_question"),
                       {Localization::GetTranslation("l_end_run"), {}},
                       {Localization::GetTranslation("l_cancel"), {}});
        }),
        Window<ChapterRewardsPopupController>([](auto& popup) { popup.Initialize(SomeRewards(), [] {}); }),
        Window<ChestRewardPopup>(),
        Window<BigChestRewardPopup>([](auto& popup) { popup.AnimateRewards(SomeChest(), true); }),
        Window<ResumeRunPopup>(
            [](auto& popup) { popup.Initialize({.FightIndex = 2, .TotalWaves = 5}, {}, {}); }),
        Window<RPSInfoPopup>(),
        Window<FeatureUnlockedPopup>(
            [](FeatureUnlockedPopup& popup) {
                // The picture comes from the menu that is open, so the popup has to be opened over
                // the lobby.
                const auto picture = GetOpenMainMenu()->Owner()->FindBelow("SummonTab")->FindBelow("Picture");
                // Activate runs on as a task; Forget lets this function return without waiting for
                // its end.
                popup.Activate(Localization::GetTranslation("l_summon"), picture->GetComponent<Image>(), {})
                    .Forget();
            },
            0.8),
        {"InfoPopupController",
         [] {
             InfoPopupController::Say(InfoPopupController::ComputeLevelString(30),
                                      GetOpenMainMenu()->Owner()->Position());
         },
         0.5},
        Window<ZoneUnlockedDisplayController>([](auto& popup) {
            popup.Initialize(*BaseGameContext::Get<GameplayService>()
                                  ->GetMode(GameplayMode::Default)
                                  ->GetChapterSettings());
        }),
        {"BottomScreenBar",
         [] {
             const auto menu = GetOpenMainMenu();
             // The tabs go out before the bar opens; the function at the end of the entry closes
             // it again.
             menu->TabsController()->FadeOut(true);
             menu->Owner()->GetComponentInChildren<BottomScreenBar>(true)->Open();
         },
         2, false, [] { Scenes::FindFirst<BottomScreenBar>()->Close(); }},
        {"ChestTrack",
         [] {
             // The track is no popup itself, so an empty one carries it, with the track made below
             // the popup's owner.
             Popup::New<EmptyPopup>()
                 .OnOpen([](auto& popup) {
                     const auto track = Assets::Load<SceneObject>("lobby/ChestTrack");
                     // The type of popup is deduced, so C++ needs the word template before
                     // GetComponent. The twelve chests go with the 12 passed before them.
                     Instantiate(track, popup.Owner())
                         ->template GetComponent<ScrollableChestMissionPanel>()
                         ->RefreshPanel(true, ScreenUIState::Unlocked, 3, 12,
                                        Localization::GetTranslation("l_level"), std::vector(12, SomeChest()),
                                        false);
                 })
                 .SetBackdrop(BackdropUsage::TriggerEvent);
         }},
    };
}

}  // namespace ombrik
