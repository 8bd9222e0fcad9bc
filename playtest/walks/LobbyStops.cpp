#include "playtest/walks/LobbyStops.h"

#include <algorithm>
#include <fstream>
#include <regex>

#include "actions/perks/PerkSelectionPopup.h"
#include "actions/perks/PerkService.h"
#include "collection/deck/DeckBuildingScreen.h"
#include "collection/deck/UpgradeTooltipPopups.h"
#include "collection/gears/CardPopUp.h"
#include "collection/reveal/BannerFeatureViews.h"
#include "collection/reveal/DropRatesPopup.h"
#include "collection/reveal/RewardsPopup.h"
#include "collection/reveal/SummonAnimationPopup.h"
#include "collection/reveal/SummonScreen.h"
#include "collection/skilltree/SkillButtonController.h"
#include "collection/skilltree/SkillTreePopups.h"
#include "collection/summon/BannerSO.h"
#include "collection/summon/SummonManager.h"
#include "collection/upgrade/AbilitiesModule.h"
#include "collection/upgrade/GearQuestions.h"
#include "collection/upgrade/GearScreens.h"
#include "collection/upgrade/UpgradeScreen.h"
#include "collection/upgrade/popups/BreakGearPopup.h"
#include "collection/upgrade/popups/GearPopups.h"
#include "collection/upgrade/popups/GearUpgradePopup.h"
#include "collection/upgrade/popups/UpgradeAnimationPopups.h"
#include "collection/upgrade/popups/UpgradeResultPopups.h"
#include "commerce/BuyGemsCanvasController.h"
#include "commerce/IAPCanvasController.h"
#include "commerce/ads/InterstitialPopUps.h"
#include "commerce/ads/RvConsecutiveLoss.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/EventButton.h"
#include "commerce/chains/LiveOpsManager.h"
#include "commerce/offers/FirstOpUp.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/offers/OfferPackTabPopup.h"
#include "commerce/prices/GetItemPopups.h"
#include "commerce/prices/GetMoreGemsPopUp.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/config/EconomyVariants.h"
#include "common/config/Offers.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/popups/ConfirmationPopup.h"
#include "framework/popups/ProcessingPopup.h"
#include "framework/popups/WarningPopup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencySO.h"
#include "items/gears/GearService.h"
#include "items/rewards/RewardSO.h"
#include "items/views/RewardPopup.h"
#include "liveops/offers/FeatureClient.h"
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
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Build.h"
#include "platform/system/Files.h"
#include "platform/ui/Image.h"
#include "platform/ui/controls/ScrollRect.h"
#include "playtest/PlayedGame.h"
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
#include "run/blessings/BlessingsPopUp.h"
#include "run/hud/ChipDropFtuePopup.h"
#include "run/rules/GameplayService.h"
#include "run/speed/SpeedUpButtons.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {

namespace {

std::shared_ptr<Gear> AnyGear() { return GetGearService()->Inventory()[0]; }
std::shared_ptr<Gear> RarestGear() {
    return *std::ranges::max_element(GetGearService()->Inventory(), {},
                                     [](const auto& gear) { return gear->Rarity()->Order; });
}
std::vector<IReward> SomeChest() {
    return {{ItemNames::Diamonds, 30, {}, {}}, {ItemNames::BlueCoins, 1500, {}, {}}};
}
std::vector<RewardData> SomeRewards() {
    return GetItemService()->Reward().Claim(SomeChest(), TransactionLocation::Freebies);
}
Ref<BannerSO> AnyBanner() { return Scenes::FindFirst<SummonManager>()->GetAllBanners().front(); }
std::shared_ptr<AdditionalSummon> AnyPity() {
    for (const auto& feature : AnyBanner()->Features())
        if (auto pity = std::dynamic_pointer_cast<AdditionalSummon>(feature)) return pity;
    throw Error("The first banner has no pity.");
}
UpgradeReport SomeUpgrade() {
    const auto gear = AnyGear();
    const auto food = GetGearService()->Unequipped();
    return {gear,
            GetGearService()->UpgradeSystem().CreateGearSerializerWithExp(*gear, 0),
            100,
            {food.begin(), food.begin() + 8}};
}

Ref<ABattlePass> SomePass(const std::string& id) {
    GetBattlePassService()->AddMainProgress(90);
    const auto pass = GetBattlePassService()->Get(id);
    if (!pass) throw Error("There is no battle pass for " + id + ".");
    return pass;
}

LobbyStop Page(const char* name, TabId tab) {
    return {name, [tab] { GetOpenMainMenu()->SimulateClickOnTab(tab, true); }};
}
// The shop's page, scrolled down: the upper end has a stop of its own.
LobbyStop ShopFurtherDown(const char* name, float part) {
    return {name, [part] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
                Tween::DelayedCall(0.5f, [part] {
                    const auto products = GetOpenMainMenu()->Owner()->FindBelow("Products");
                    products->GetComponent<ScrollRect>()->SetVerticalNormalizedPosition(1 - part);
                });
            }};
}
// The shop's page at a section with that name.
LobbyStop ShopAt(const char* name, const char* section) {
    return {name, [section] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
                Tween::DelayedCall(0.5f, [section] {
                    const auto shop = IAPCanvasController::Instance();
                    shop->MoveToPosition(shop->Owner()->FindBelow(section));
                });
            }};
}
LobbyStop BossPage(const char* name, int boss) {
    return {name, [boss] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);
                Scenes::FindFirst<BossModeChapterSelectionScreen>()->OnBossChapterSelected(
                    GetBossModeService()->GetBossMissions().at(boss));
            }};
}
template <class T>
LobbyStop Window(std::function<void(T&)> fill = [](T&) {}) {
    return {std::string(ShortName<T>()), [fill] { Popup::New<T>().OnOpen(fill); }};
}
template <class T>
LobbyStop Upgrade() {
    auto stop = Window<T>([](T& popup) { popup.Initialize(SomeUpgrade()); });
    stop.SettlesAfter = 1.1;
    stop.IsInMotion = true;
    return stop;
}
RewardData LegendaryGear() {
    for (const auto& gear : GetGearService()->Inventory())
        if (gear->Rarity()->Id == "legendary_rarity") return {gear, 1, {}};
    const std::vector<IReward> one{{ItemNames::GearLegendaryRandom, 1, {}, {}}};
    return GetItemService()->Reward().Claim(one, TransactionLocation::Freebies).at(0);
}
// Summons through the portal on the summon page, and turns over all cards.
LobbyStop Summoned(const char* name, int amount, double settlesAfter, bool hasLegend = false) {
    return {name,
            [amount, hasLegend] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::Gacha, true);
                SummonResult result = SummonManager::Instance()->Summon(*AnyBanner(), amount);
                if (hasLegend) result.Rewards.front() = LegendaryGear();
                Scenes::FindFirst<SummonScreen>()->PlayVisuals(result);
                Tween::DelayedCall(4.5f, [] {
                    for (const auto& card : Scenes::FindAll<SummonView>()) card->Reveal();
                }).SetRealTime();
            },
            settlesAfter, hasLegend};
}

// Completes the quests, and claims one of them.
LobbyStop QuestsOf(const char* name, QuestGroupType type) {
    return {name, [type] {
                const auto service = GetActivityService();
                const auto quests = service->GetActiveQuestGroupNoRefresh(type)->Quests;
                for (std::size_t i = 0; i < 3; ++i) quests.at(i)->AddProgression(quests[i]->GoalAmount);
                quests[3]->AddProgression(quests[3]->GoalAmount / 2);
                quests[0]->ClaimReward();
                service->GetTrack(type)->AddXP(quests[0]->XPReward);
                Popup::New<QuestPopup>().Build()->OpenQuestScreen(type);
            }};
}

void OpenTower() {
    GetTowerModeService()->Save().IsFirstOpening = true;  // the explanation for the first visit isn't shown
    GetOpenMainMenu()->SimulateClickOnTab(TabId::TowerMode, true);
}

// Opens the offer on any day. `prepare` changes its state; by default it can be bought.
LobbyStop Offer(
    const char* name, OfferType type, void (*prepare)(OfferType) = [](OfferType) {}) {
    return {name, [type, prepare] {
                const std::vector<std::string> days{"sunday",   "monday", "tuesday", "wednesday",
                                                    "thursday", "friday", "saturday"};
                ABOfferPacks::GetConfig()->PyramidRankCalendar = days;
                ABOfferPacks::GetConfig()->PyramidSummonCalendar = days;
                GetRemoteConfiguration<CustomizableOfferConfig>()->OfferCalendar = days;
                prepare(type);
                IOfferService::Open(type, [] {});
            }};
}

// Opens what that opener opens on the lobby's home page.
template <class Opener>
LobbyStop Behind(const char* name) {
    return {name, [] { Scenes::FindFirst<Opener>()->OpenPopup(); }};
}
// The home page with so many chains of offers at once. All are copies of the game's own ones.
LobbyStop HomeWithChains(const char* name, std::size_t count) {
    static const std::string usual = LocalGameServer::OffersFile;
    const auto publish = [](const std::string& file) {
        LocalGameServer::OffersFile = file;
        const auto reload = Tesker::TeskerLive::Reload();
        for (const StartPatience patience; !reload.IsDone(); patience.Check()) {
            tasks::FinishWork();  // the server's
            Engine::Step(Hand::Frame);
        }
    };
    const auto open = [=] {
        auto answer = Json::Parse(Assets::ReadText("liveops/Offers.json"), {.AllowComments = true});
        Json::Array chains, copies;
        for (const Json& offer : answer.At("offers").AsArray())
            if (offer.Find("badgeIcon")) chains.push_back(offer);
        for (std::size_t i = 0; i < count; ++i) {
            Json copy = chains.at(i % chains.size());
            const std::string id = "copy" + std::to_string(i);
            copy.Set("id", id);
            Json conditions{Json::Members{{"tags", Json::Array{"AppearAt:1|1"}}}};
            if (copy.Find("showCountdown")) conditions.Set("endDate", "2026-03-14T00:00:00Z");
            copy.Set("offerConditions", conditions);
            Json::Array steps = copy.At("Features").AsArray();
            for (std::size_t step = 0; step < steps.size(); ++step)
                steps[step].Set("id", id + "." + std::to_string(step));
            copy.Set("Features", steps);
            copies.push_back(copy);
        }
        answer.Set("offers", copies);
        Files::Write("chains.json", answer.ToText());
        publish((Files::DataFolder() / "chains.json").string());
    };
    return {name, open, 2, false, [=] { publish(usual); }};
}

template <class T>
LobbyStop DeckPageWith() {
    return {std::string(ShortName<T>()), [] {
                GetOpenMainMenu()->SimulateClickOnTab(TabId::Deck, true);
                const auto page = Scenes::FindFirst<DeckBuildingScreen>();
                page->ScreenSystem()->Open<T>()->Initialize(AnyGear(), [page] { page->OpenDeck(); });
            }};
}

}  // namespace

std::vector<LobbyStop> LobbyStops() {
    return {
        Page("PreGameRootCanvasController", TabId::Root),
        HomeWithChains("HomeWithoutChains", 0),
        HomeWithChains("HomeWithOneChain", 1),
        HomeWithChains("HomeWithSixChains", 6),
        Page("DeckBuildingScreen", TabId::Deck),
        Page("DeckScreen", TabId::Deck),
        Page("GachaScreen", TabId::Gacha),
        Page("SummonScreen", TabId::Gacha),
        Page("SkillTreeViewController", TabId::Skill),
        Page("IAPCanvasController", TabId::IAPShop),
        ShopFurtherDown("ShopDeals", 0.2f),
        ShopAt("ShopBulk", "BulkSale"),
        ShopFurtherDown("ShopBundles", 0.5f),
        ShopFurtherDown("ShopCoins", 0.75f),
        ShopFurtherDown("ShopEnd", 1),
        Page("BossModeChapterSelectionScreen", TabId::Boss),
        BossPage("BossBattleCanvasController", 0),
        BossPage("LockedBoss", 1),
        BossPage("ComingBoss", 3),
        {"CardPopUp",
         [] {
             const auto data = std::make_shared<CardPopUpViewData>();
             data->AssociatedGear = AnyGear();
             data->ScriptableGear = AnyGear()->GearSettings;
             GetUIService()->ShowPopUp<CardPopUp>(data).Forget();
         }},
        {"ProcessingPopup", [] { ProcessingPopup::Show(30); }},
        Window<DropRatesPopup>([](auto& popup) { popup.Initialize(*AnyBanner()); }),
        Window<RewardsPopup>([](auto& popup) { popup.Initialize(SomeRewards()); }),
        Window<DuplicateInfoPopup>(),
        Window<SummonAnimationPopup>([](auto& popup) {
            popup.Initialize(SummonManager::Instance()->Summon(*AnyBanner(), 10), {}, {});
        }),
        Summoned("SummonPortal", 10, 0.5),
        Summoned("SummonedCard", 1, 4),
        Summoned("SummonedCards", 10, 7),
        Summoned("SummonedLegend", 10, 5.7, true),
        {"LegendaryReward", [] { RewardPopup::Present({LegendaryGear()}); }, 3.5},
        Window<SummonPopup>([](auto& popup) { popup.Initialize(AnyPity()); }),
        DeckPageWith<UpgradeScreen>(),
        {"RankupModule",
         [] {
             DeckPageWith<UpgradeScreen>().Open();
             Scenes::FindFirst<UpgradeScreen>()->ActivateRankUpModule();
         }},
        {"AbilitiesModule",
         [] {
             using enum ItemNames;
             for (const ItemNames id :
                  {AbilityPowerBoost, AbilityRicochet, AbilityDamageIncreaseLeftRight, AbilityLifesteal})
                 GetItemService()->Reward().Claim(id, 1, TransactionLocation::None);
             GetGearPerkService()->EquipPerkOnGear(RarestGear(), 0, AbilityRicochet);
             DeckPageWith<UpgradeScreen>().Open();
             const auto screen = Scenes::FindFirst<UpgradeScreen>();
             screen->Initialize(RarestGear(), [] {});
             screen->Modules()->Activate(screen->Modules()->GetModule<AbilitiesModule>());
         }},
        Window<BlessingsPopUp>(),
        {"PerkSelectionPopup",
         [] {
             static PerkService perks("Walk");
             perks.Clear();
             perks.AddToPerkPool(GetItemService()->GetAll<PerkSO>());
             Popup::New<PerkSelectionPopup>().OnOpen([](auto& popup) { popup.Initialize(perks); });
         },
         4},
        DeckPageWith<GearLevelupScreen>(),
        DeckPageWith<GearRankupScreen>(),
        Window<GearUpgradePopup>([](auto& popup) { popup.Initialize(AnyGear(), {}, {}); }),
        {"RankupWithCards",
         [] {
             Popup::New<GearUpgradePopup>().OnOpen([](auto& popup) {
                 popup.Initialize(AnyGear(), {}, {});
                 popup.ActivateRankUpModule();
             });
         }},
        Window<GearPopup>([](auto& popup) {
            popup.Initialize(AnyGear(), GearPopup::CloseButton | GearPopup::Rankup | GearPopup::Levelup);
        }),
        Window<GxpPopup>(
            [](auto& popup) { popup.Initialize(*Assets::Load<RewardSO>("items/GxpCards/Common")); }),
        Upgrade<GearLevelupAnimationPopup>(),
        Upgrade<GearGxpLevelupAnimationPopup>(),
        Upgrade<GearRankupAnimationPopup>(),
        Window<GearLevelupPopup>([](auto& popup) { popup.Initialize(SomeUpgrade()); }),
        Window<GearRankupPopup>([](auto& popup) { popup.Initialize(SomeUpgrade()); }),
        Window<BreakGearPopup>([](auto& popup) { popup.Initialize(AnyGear(), {}); }),
        Window<SacrificePopup>([](auto& popup) {
            popup.SetMessage(Localization::GetTranslation("l_high_rank_gear_description"), {}, {});
        }),
        Window<CannotSacrificePopup>(),
        {"SkillPopup",
         [] {
             GetOpenMainMenu()->SimulateClickOnTab(TabId::Skill, true);
             Popup::New<SkillPopup>().OnOpen(
                 [](auto& popup) { popup.Initialize(*Scenes::FindFirst<SkillButtonController>(), {}); });
         }},
        Window<SkillTreeStatsTooltipPopup>(),
        Window<SkillTreeStatsTooltipPopupAlt>(),
        Behind<PlayerProfilePopupOpener>("PlayerProfilePopup"),
        Behind<LeaderboardPopupOpener>("LeaderboardPopup"),
        Window<PlayerProfilePeekPopup>([](auto& popup) { popup.Initialize(nullptr); }),
        Window<UISettingsMenuController>([](auto& popup) { popup.Activate(false); }),
        Window<LanguagePopUp>([](auto& popup) { popup.Open(nullptr); }),
        Window<CloudSaveAccountResolutionPopup>([](auto& popup) {
            const auto icon = [](const char* path) { return Assets::Load<CurrencySO>(path)->Icon; };
            const CloudSaveAccountResolutionPopup::Rows rows{{icon("items/Diamonds"), "1200"},
                                                             {icon("items/BlueCoins"), "35000"}};
            popup.Show(rows, rows, AccountMergeOption::KeepOther, {});
        }),
        {"SurveyPopUp",
         [] {
             const auto data = std::make_shared<SurveyPopUp::SurveyPopUpViewData>();
             data->Diamonds = 50;
             GetUIService()->ShowPopUp<SurveyPopUp>(data).Forget();
         }},
        {"RvConsecutiveLossPopUp", [] { GetUIService()->ShowPopUp<RvConsecutiveLossPopUp>().Forget(); }},
        Window<SpeedUpPopupController>(),
        {"PreFsPopUp", [] { GetUIService()->ShowPopUp<PreFsPopUp>().Forget(); }},
        {"AdBreakPopUp", [] { GetUIService()->ShowPopUp<AdBreakPopUp>().Forget(); }},
        Window<BossUnlockedPopup>(
            [](auto& popup) { popup.Initialize(*GetBossModeService()->GetBossMissions().back()); }),
        Window<OutOfBossTicketsPopup>(),
        {"TowerModeScreen", OpenTower},
        {"TowerTop",
         [] {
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
                 [](auto& popup) { popup.Initialize(5, ItemNames::BossModeTicket); });
         },
         0.3},
        {"DailyChestOpenAnimationPopup",
         [] {
             DailyChestOpenAnimationPopup::Present(
                 GetDailyChestService()->ClaimChest(ItemNames::ChestSteel, TransactionLocation::Freebies));
         },
         1.8},
        Window<DailyChestPopup>([](auto& popup) {
            GetDailyChestService()->EnsureHasChest();
            popup.Initialize(GetDailyChestService()->GetFirstChest());
        }),
        // First all tiers of these passes can be claimed, then they are claimed.
        {"MainBattlePassHubPopup", [] { SomePass("main")->OpenHubPopup(); }},
        {"MainBattlePassPopup", [] { SomePass("main")->OpenHubPopup()->ClaimAllAvailableRewards(); }},
        Window<MainBattlePassInfoPopup>(),
        {"TowerBattlePassHubPopup", [] { SomePass("tower")->OpenHubPopup(); }},
        Window<ChipDropFtuePopup>(),
        {"RevampStarterPackPopup",
         [] {
             ABOfferPacks::GetConfig()->RevampStarterPackEnabled = true;
             IOfferService::Open(OfferType::STARTER_SHADE, [] {});
         }},
        Offer("RankPyramidPopup", OfferType::RANK_PYRAMID_1),
        Offer("SummonPyramidPopup", OfferType::SUMMON_PYRAMID_1),
        Offer("PyramidToClaim", OfferType::RANK_PYRAMID_2,
              [](OfferType type) { IOfferService::Purchase(type); }),
        Offer("PyramidThatWaits", OfferType::SUMMON_PYRAMID_2,
              [](OfferType type) {
                  IOfferService::Purchase(type);
                  IOfferService::Claim(type);
              }),
        Offer("CustomizableOfferPopup", OfferType::CUSTOMIZABLE_OFFER),
        {"CustomizableOfferRewardPopup",
         [] {
             Popup::New<CustomizableOfferRewardPopup>().OnOpen(
                 [](auto& popup) { popup.Initialize(SomeRewards(), true); });
         },
         1.5},
        {"ConfirmationPurchasePopUp",
         [] {
             GetRemoteConfiguration<ConfirmationPopUpRemoteConfig>()->Enabled = true;
             GetOpenMainMenu()->SimulateClickOnTab(TabId::IAPShop, true);
             Tween::DelayedCall(0.3f, [] {
                 Scenes::FindFirst<FirstOpUpController>()
                     ->Owner()
                     ->GetComponent<PurchaseButton>()
                     ->Purchase();
             });
         },
         1},
        {"GetMoreGemsPopUp",
         [] {
             const auto data = std::make_shared<GetMoreGemsViewData>();
             data->Amount = 100400;
             GetUIService()->ShowPopUp<GetMoreGemsPopUp>(data).Forget();
         }},
        Window<GetCurrencyPopup>(
            [](auto& popup) { popup.Initialize(GetItemService()->Get(ItemNames::BlueCoins), 250, {}); }),
        Window<BossTicketPurchasePopup>(),
        Window<WarningPopup>([](auto& popup) {
            popup.Initialize(Localization::GetTranslation("purchase_failed"),
                             Localization::GetTranslation("PaymentDeclined"),
                             Localization::GetTranslation("l_ok"), "", nullptr);
        }),
        QuestsOf("QuestPopup", QuestGroupType::Daily),
        QuestsOf("WeeklyQuests", QuestGroupType::Weekly),
        {"ClaimedQuest",
         [] {
             QuestsOf("", QuestGroupType::Daily).Open();
             Tween::DelayedCall(
                 0.4f, [] { Scenes::FindFirst<QuestScreen>()->GetClaimableQuests().at(0)->OnClaimClick(); });
         },
         1.3, true},
        {"ChainedOfferPopup",
         [] {
             GetLiveOpsManager()->SetTrackingEventSource("badge", "main_menu");
             Tesker::TeskerLive::FeatureClient()->GetFeatureById("weekend")->TryTrigger("", true);
         },
         0.8},
        Window<GrandPrizeInfoPopup>([](auto& popup) {
            popup.Initialize({{GetItemService()->Get(ItemNames::GearEpicRandom), 1, {}}, {}},
                             Assets::Load<Sprite>("chains/Weekend"), true);
        }),
        Window<UpgradeTooltipPopup>(),
        Window<UpgradeTooltipPopupGxp>(),
        Window<SkillTreeUpdatePopup>(),
        Window<IncompleteDeckPopup>(),
        Window<EmailLoginPopup>(),
        Window<ConfirmationPopup>([](auto& popup) {
            popup.Init(Localization::GetTranslation("l_end_run_question"),
                       {Localization::GetTranslation("l_continue"), {}},
                       {Localization::GetTranslation("l_cancel"), {}});
        }),
        Window<ChapterRewardsPopupController>([](auto& popup) { popup.Initialize(SomeRewards(), [] {}); }),
        Window<ChestRewardPopup>(),
        Window<BigChestRewardPopup>([](auto& popup) { popup.AnimateRewards(SomeChest(), true); }),
        Window<ResumeRunPopup>(
            [](auto& popup) { popup.Initialize({.FightIndex = 2, .TotalWaves = 5}, {}, {}); }),
        Window<RPSInfoPopup>(),
        {"FeatureUnlockedPopup",
         [] {
             Popup::New<FeatureUnlockedPopup>().OnOpen([](auto& popup) {
                 const auto tab = GetOpenMainMenu()->Owner()->FindBelow("SummonTab");
                 popup
                     .Activate(Localization::GetTranslation("l_summon"),
                               tab->FindBelow("Picture")->template GetComponent<Image>(), {})
                     .Forget();
             });
         },
         0.8},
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
             menu->TabsController()->FadeOut(true);
             menu->Owner()->GetComponentInChildren<BottomScreenBar>(true)->Open();
         }},
        {"BuyGemsCanvasController",
         [] { BuyGemsCanvasController::Open(TransactionLocation::GetMore, BackdropUsage::TriggerEvent); }},
        // Parts of pages, which are shown alone.
        {"ChainedOfferShopEventButton",
         [] {
             Popup::New<EmptyPopup>()
                 .OnOpen([](auto& popup) {
                     const auto banner =
                         Instantiate(Assets::Load<ChainedOfferShopEventButton>("liveops/chains/ShopBanner"),
                                     popup.Owner());
                     banner->Initialize(Tesker::TeskerLive::FeatureClient()->GetFeatureById("weekend"),
                                        "shop_button", "shop_banner");
                     banner->Owner()->SetActive(true);
                 })
                 .SetBackdrop(BackdropUsage::TriggerEvent);
         },
         0.5},
        {"ChestTrack",
         [] {
             Popup::New<EmptyPopup>()
                 .OnOpen([](auto& popup) {
                     const auto track = Assets::Load<SceneObject>("lobby/ChestTrack");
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

std::set<std::string> ClassesThatNeedAStop() {
    static const std::regex line(R"(class (\w+).* : public )");
    const auto isSeen = [](const Type* type) {  // base classes have no template
        return type && Type::DerivedFrom(*type).size() == 1 &&
               (type->Is(Popup::StaticType()) || type->Is(BasePopUp::StaticType()) ||
                type->Is(Screen::StaticType()));
    };
    std::set<std::string> names;
    const std::filesystem::path top = std::filesystem::path(build::AssetsFolder()).parent_path();
    for (const char* folder : {"lobby", "collection", "commerce"}) {
        if (!std::filesystem::exists(top / folder)) continue;  // OMBRIK_ASSETS names content without its code
        for (const auto& entry : std::filesystem::recursive_directory_iterator(top / folder)) {
            if (entry.path().extension() != ".h") continue;
            std::ifstream file(entry.path());
            for (std::string text; std::getline(file, text);) {
                std::smatch found;
                if (std::regex_search(text, found, line) && isSeen(Type::Find(found[1].str())))
                    names.insert(found[1]);
            }
        }
    }
    return names;
}

void CloseAllPopups(PlayedGame& game) {
    do {
        for (const auto& card : Scenes::FindAll<BasePopUp>()) GetUIService()->HidePopUp(card->Id());
        for (const auto& popup : std::vector(PopupSystem::Current()->ActivePopups())) popup->Close();
        game.Hand.Wait(1);
    } while (!PopupSystem::Current()->IsEmpty());
}

}  // namespace ombrik
