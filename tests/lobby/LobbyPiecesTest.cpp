/*
 * Tests single parts of the lobby without opening the lobby itself: buttons, badges, locks, pages,
 * chest tracks and popups. Objects come from short inline JSON or from a loaded prefab, and the
 * results are read from the texts and active flags of named children. The player's level is the
 * number in AnalyticsTracking, which the tests write before they make or reactivate an object,
 * since that is when a lock looks at it. Wallet, timers, quests and unlocks belong to services, so
 * what one pass of a loop stores there is still known in the next.
 */
#include "commerce/CurrencyFreebieController.h"
#include "common/names/ItemNames.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/popups/Popup.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "framework/widgets/StarsView.h"
#include "framework/widgets/UIProgressBar.h"
#include "framework/widgets/UIStatesComponent.h"
#include "items/ItemService.h"
#include "items/RaritySO.h"
#include "items/currencies/CurrencySO.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearDeckbuilding.h"
#include "items/gears/GearService.h"
#include "items/gears/GearUpgradeSystem.h"
#include "items/rewards/RewardOptions.h"
#include "items/views/RewardView.h"
#include "lobby/DeckPopupButton.h"
#include "lobby/chests/ChestView.h"
#include "lobby/chests/ScrollableChestMissionPanel.h"
#include "lobby/notices/ResumeRunPopup.h"
#include "lobby/rewards/BigChestRewardPopup.h"
#include "lobby/spare/PageSystemComponent.h"
#include "persistence/records/LocalSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "platform/content/Assets.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/layout/LayoutElement.h"
#include "progression/battlepass/BattlePassService.h"
#include "progression/locks/FeatureLocker.h"
#include "progression/locks/FeatureUnlockedPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/locks/InfoPopupController.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestEvents.h"
#include "progression/spare/LockedTabButtonController.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class LobbyPiecesTest : public GameTest {
protected:
    static Ref<SceneObject> Make(const char* content) { return MakeObject(content); }
    // The name must exist below the root and carry a Text, as both results are used without a
    // check.
    static std::string TextOf(const Ref<SceneObject>& root, const char* name) {
        return root->FindBelow(name)->GetComponent<Text>()->GetText();
    }
    // Looks at the object's own flag, so an inactive parent goes unnoticed.
    static bool IsShown(const Ref<SceneObject>& root, const char* name) {
        return root->FindBelow(name)->IsActive();
    }
};

TEST_F(LobbyPiecesTest, AButtonAtTheSideOpensAtItsLevelOnceAndForAll) {
    // Each pass needs a new button, because the last step of a pass locks its button for good.
    // That lock stays with the object: the button made at level 5 opens although the one before it
    // was locked.
    const auto make = [] {
        return Make(
            R"({"LockedTabButtonController": {"button": "Button", "uniqueIDForUnlockDisplay": "Side", "numberLevelsToUnlock": 5},
                        "Button": {}, "children": [{"name": "LockedParent"}, {"name": "UnlockedParent"}]})");
    };
    // The button needs level 5: 4 is one too few, and 5 opens it. Level 0 must come last, since it
    // is open only because the pass at 5 has stored the unlocking under the id "Side".
    for (const auto& [level, isOpen] : {std::pair{4, false}, {5, true}, {0, true}}) {
        GetData<GameParams>()->AnalyticsTracking = level;
        const auto side = make();
        Engine::Step(0.1);
        EXPECT_EQ(IsShown(side, "UnlockedParent"), isOpen) << level;
        EXPECT_EQ(side->GetComponent<LockedTabButtonController>()->IsUnlock(), isOpen);
        EXPECT_EQ(side->GetComponent<Button>()->IsInteractable(), isOpen);
        // A click on the locked button explains the lock in a popup, while a click on the open one
        // must not.
        EventSystem::Click(side);
        Engine::Step(0.1);
        EXPECT_EQ(bool(Popup::TryGetActive<InfoPopupController>()), !isOpen);
        // A popup left open would still be found in the next pass, where none is expected.
        if (const auto hint = Popup::TryGetActive<InfoPopupController>()) hint->Close();
        side->GetComponent<LockedTabButtonController>()->LockThisForever();
        EXPECT_FALSE(IsShown(side, "UnlockedParent"));
    }
}

TEST_F(LobbyPiecesTest, TheShopsBadgeComesBackWithItsGifts) {
    GetData<GameParams>()->AnalyticsTracking = 10;
    const auto tab = Make(
        R"({"ShopTabController": {"notif": "Badge"}, "children": [{"name": "Badge"}, {"name": "Call"}, {"name": "Hint"}]})");
    EXPECT_TRUE(IsShown(tab, "Badge") && IsShown(tab, "Call"));
    EXPECT_FALSE(IsShown(tab, "Hint")) << "gifts call louder";
    // A running timer under a gift's key means that the gift was taken. With one running for each
    // key nothing is left to fetch, but the badge looks again only when it is notified.
    for (const auto& [item, tag] : CurrencyFreebieController::TypeTimerKeys) Timer::New(60, tag);
    GetNotificationService()->Notify(NotificationMeta::FreebieClaimed);
    EXPECT_FALSE(IsShown(tab, "Badge"));
    // One gift that is ready again is enough for the badge, and the end of its timer needs no
    // notification.
    Timer::TryGet("DiamondFreebie")->Complete();
    EXPECT_TRUE(IsShown(tab, "Badge"));
    // The diamond gift is still ready here, but the wallet is told that diamonds are of no use, so
    // the gift no longer counts.
    GetWallet()->SetUse(ItemNames::Diamonds, [] { return false; });
    GetNotificationService()->Notify(NotificationMeta::FreebieClaimed);
    EXPECT_FALSE(IsShown(tab, "Badge")) << "nobody needs it";
}

TEST_F(LobbyPiecesTest, TheBadgeOfQuestsStaysUntilTheMilestoneIsClaimed) {
    // 20 XP reach the first daily milestone, the one with index 0 that is claimed below.
    GetActivityService()->GetTrack(QuestGroupType::Daily)->AddXP(20);
    const auto tab = Make(R"({"QuestsTabController": {"notif": "Badge"}, "children": [{"name": "Badge"}]})");
    Engine::Step(0.1);
    EXPECT_TRUE(IsShown(tab, "Badge"));
    EXPECT_TRUE(GetActivityService()->TryClaimMilestone("daily", 0, {}));
    EXPECT_FALSE(IsShown(tab, "Badge"));
    // Both events carry empty arguments, so these lines check that the tab reacts to the events as
    // such: a completed quest brings the badge and a claimed one takes it away.
    QuestEvents::OnQuestCompleted.Raise({});
    EXPECT_TRUE(IsShown(tab, "Badge"));
    QuestEvents::OnQuestClaimed.Raise({}, nullptr);
    EXPECT_FALSE(IsShown(tab, "Badge"));
}

TEST_F(LobbyPiecesTest, TheBadgeOfBossesComesAndGoesWithTheTickets) {
    for (const auto& gear : GetGearService()->Deckbuilding().CurrentDeck()->GetDeck())
        GetGearService()->UpgradeSystem().SetGearRankAndLevel(*gear, 3, 20);
    // Whatever a new player owns is used up first, so that the tab begins with 0 tickets.
    const auto tickets = GetWallet()->Get(ItemNames::BossModeTicket);
    tickets->Consume(tickets->Amount());
    const auto tab = Make(R"({"BossTabController": {"notif": "Badge"}, "children": [{"name": "Badge"}]})");
    EXPECT_FALSE(IsShown(tab, "Badge"));
    // The badge is there with 5 tickets and gone with 4, so merely having some isn't enough. Both
    // changes must show at once, without a frame in between.
    tickets->Add(5);
    EXPECT_TRUE(IsShown(tab, "Badge"));
    tickets->Consume(1);
    EXPECT_FALSE(IsShown(tab, "Badge"));
}

TEST_F(LobbyPiecesTest, AFeatureIsSeenBeforeItCanBeHad) {
    const auto locks = GetFeatureUnlockerService();
    bool opens = false;
    // The lock foreshadows from level 3 and can open from level 5. So 2 is locked, 3 is
    // foreshadowed, and 5 is still foreshadowed until TryUnlock is called. Level 0 comes last,
    // because it is unlocked only by what the pass at 5 has stored.
    for (const auto& [level, look] :
         {std::pair{2, AccessState::Locked},
          {3, AccessState::Foreshadowed},
          {5, AccessState::Foreshadowed},  // its level is reached, but not unlocked
          {0, AccessState::Unlocked}}) {
        GetData<GameParams>()->AnalyticsTracking = level;
        const auto feature = Make(
            R"({"Button": {}, "AccessControlButton": {"allowForeshadowed": true, "foreshadowed": ["Hint"]}, "LayoutElement": {},
                "LevelFeatureLocker": {"lockId": "Garden", "unlockLevel": 5, "foreshadowLevel": 3}, "children": [{"name": "Hint"}]})");
        const auto lock = feature->GetComponent<LevelFeatureLocker>();
        EXPECT_EQ(feature->GetComponent<AccessControlButton>()->AccessState(), look) << level;
        // A locked feature gives up its place in the layout, so no gap remains. A foreshadowed one
        // is visible and keeps its place.
        EXPECT_EQ(feature->GetComponent<LayoutElement>()->IgnoresLayout(), look == AccessState::Locked);
        // Level 20 lies in the third chapter. The text is the same at each of the player's levels
        // in this loop.
        EXPECT_EQ(InfoPopupController::ComputeLevelString(20), "Unlocks in chapter 3");
        // The service lists a lock only while its level is reached and its unlocking is still due,
        // which is the case at 5 alone.
        EXPECT_EQ(std::ranges::count(locks->ToUnlock(), lock), level == 5);
        if (level == 5) {
            // Listeners of OnUnlock may already rely on HasAccess. TryUnlock returns false here
            // although the feature opens, so its result doesn't tell whether access was granted.
            lock->OnUnlock.Add([&](bool) { opens = lock->HasAccess(); });
            EXPECT_FALSE(lock->TryUnlock());
            EXPECT_TRUE(opens);
        }
        // Switching a feature off takes its lock out of the list, so nothing invisible waits to be
        // presented.
        feature->SetActive(false);
        EXPECT_EQ(std::ranges::count(locks->ToUnlock(), lock), 0);
    }
}

TEST_F(LobbyPiecesTest, AFeatureNeedsNoRestartToBeSeenOrHad) {
    GetData<GameParams>()->AnalyticsTracking = 2;
    const auto feature = Make(
        R"({"Button": {}, "AccessControlButton": {"allowForeshadowed": true, "foreshadowed": ["Hint"]},
            "LevelFeatureLocker": {"lockId": "Garden", "unlockLevel": 5, "foreshadowLevel": 3}, "children": [{"name": "Hint"}]})");
    // Stands for leaving the page and opening it again. The lock looks at the level when it is
    // activated, so the same object can change its state without being made anew.
    const auto openPageAgain = [&] {
        feature->SetActive(false);
        feature->SetActive(true);
    };
    GetData<GameParams>()->AnalyticsTracking = 3;
    openPageAgain();
    EXPECT_EQ(feature->GetComponent<AccessControlButton>()->AccessState(), AccessState::Foreshadowed);
    // The player's level is still 3, below the 5 that the lock asks for. The stored unlocking
    // counts nevertheless, and the reopened lock joins those that wait to be unlocked.
    GetFeatureUnlockerService()->StoreUnlock("Garden");
    openPageAgain();
    EXPECT_THAT(GetFeatureUnlockerService()->ToUnlock(),
                testing::Contains(feature->GetComponent<LevelFeatureLocker>()));
}

TEST_F(LobbyPiecesTest, ARevealCompletesOnceHoweverItEnds) {
    const auto icon = Make(R"({"rect": "100x100", "Image": "icons/Coin"})")->GetComponent<Image>();
    // With a target the reveal takes a while and is closed in its middle; without one it has
    // completed after the first step. In both cases the callback must come exactly once.
    for (const bool hasTarget : {true, false}) {
        // A counter instead of a flag, so that a second call would be noticed.
        int completed = 0;
        Popup::New<FeatureUnlockedPopup>().OnOpen([&](FeatureUnlockedPopup& popup) {
            popup.Activate("", hasTarget ? icon : nullptr, [&] { ++completed; }).Forget();
        });
        Engine::Step(0.1);
        EXPECT_EQ(completed, hasTarget ? 0 : 1);
        // Closing too early must also lead to completion, as whoever waits for the callback would
        // otherwise wait forever. The 40 steps of 0.1 s then leave 4 s in which a second call
        // could arrive.
        if (const auto popup = Popup::TryGetActive<FeatureUnlockedPopup>()) popup->Close();
        for (int i = 0; i < 40; ++i) Engine::Step(0.1);
        EXPECT_EQ(completed, 1) << hasTarget;
    }
}

TEST_F(LobbyPiecesTest, PagesEndAtBothSides) {
    const auto book = Make(R"({"PageSystemComponent": {"pages": ["A", "B"]}, "children": [
        {"name": "A", "PageComponent": {}}, {"name": "B", "PageComponent": {}}, {"name": "PageIndexText", "Text": {}},
        {"name": "PreviousButton", "Button": {}}, {"name": "NextButton", "Button": {}}]})");
    Engine::Step(0.1);
    const auto pages = book->GetComponent<PageSystemComponent>();
    // Going back from the first page changes nothing, and the button for it is hidden. The text
    // counts from one.
    pages->Previous();
    EXPECT_EQ(TextOf(book, "PageIndexText"), "1 / 2");
    EXPECT_FALSE(IsShown(book, "PreviousButton"));
    // The book has two pages, so the second Next goes beyond the end and must stay at "2 / 2"
    // instead of starting over.
    pages->Next();
    pages->Next();
    EXPECT_EQ(TextOf(book, "PageIndexText"), "2 / 2");
    EXPECT_TRUE(IsShown(book, "B"));
    EXPECT_FALSE(IsShown(book, "A") || IsShown(book, "NextButton"));
}

TEST_F(LobbyPiecesTest, AStateThatContentLacksIsAnError) {
    // CLAIMED is the only state described here, and it switches "Mark" off. LOCKED is known to the
    // code but missing in the content.
    const auto view = Make(R"({"UIStatesComponent": {"states": {"CLAIMED": {"refreshers": [
        {"UIObjectActivationRefresher": {"target": "Mark", "variable": false}}]}}}, "children": [{"name": "Mark"}]})");
    const auto states = view->GetComponent<UIStatesComponent>();
    states->SetState(UIStateId::CLAIMED);
    EXPECT_FALSE(IsShown(view, "Mark"));
    // Asked before the second SetState, so that the error found below can come only from LOCKED.
    EXPECT_FALSE(log.Contains(LogLevel::Error, "is not implemented in"));
    states->SetState(UIStateId::LOCKED);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "LOCKED is not implemented in"));
}

TEST_F(LobbyPiecesTest, ChestsShowHowFarThePlayerIs) {
    const auto track = Instantiate(Assets::Load<ScrollableChestMissionPanel>("lobby/ChestTrack"));
    const std::vector<IReward> coins{{ItemNames::BlueCoins, 50, {}, {}}};
    // One of three fights is won: chest 0 is opened, chest 1 is the next and chest 2 lies ahead.
    // The last argument announces a new victory, which makes the bar move to its place.
    track->RefreshPanel(true, ScreenUIState::Unlocked, 1, 3, "Boss", {coins, coins, coins}, true);
    const auto chests = track->Owner()->GetComponentsInChildren<ChestView>(true);
    ASSERT_EQ(chests.size(), 3);
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(IsShown(chests[i]->Owner(), "OpenedView"), i == 0);
        EXPECT_EQ(TextOf(chests[i]->Owner(), "LevelText"), std::to_string(i + 1));
    }
    const auto isSeen = [&](int chest) { return IsShown(chests[chest]->Owner(), "Rewards"); };
    const auto bar = track->Owner()->GetComponentInChildren<UIProgressBar>();
    // Two very short steps catch the bar near the start of its movement; the nine longer ones
    // below give it 0.9 s to get on.
    for (int i = 0; i < 2; ++i) Engine::Step(0.01);
    const float atFirst = bar->Progress();
    for (int i = 0; i < 9; ++i) Engine::Step(0.1);
    EXPECT_LT(atFirst, bar->Progress()) << "a victory fills it";
    EXPECT_TRUE(isSeen(1));  // the next chest shows its rewards without a click
    // Only one chest shows its rewards at a time, so opening chest 0 closes the bubble of chest 1.
    EventSystem::Click(chests[0]->Owner());
    EXPECT_TRUE(isSeen(0) && !isSeen(1));
    // The last chest answers with a large popup. Two quick clicks must not stack two of them: once
    // the one found is closed, none may remain.
    EventSystem::Click(chests[2]->Owner());
    EventSystem::Click(chests[2]->Owner());
    Engine::Step(0.1);
    EXPECT_FALSE(isSeen(0));
    const auto popup = Popup::TryGetActive<BigChestRewardPopup>();
    ASSERT_TRUE(popup);
    popup->Close();
    EXPECT_FALSE(Popup::TryGetActive<BigChestRewardPopup>());

    // Maxed fills the bar completely, although the numbers say 2 of 3.
    track->RefreshPanel(true, ScreenUIState::Maxed, 2, 3, "Boss", {coins, coins, coins}, false);
    for (int i = 0; i < 2; ++i) Engine::Step(0.1);
    EXPECT_EQ(bar->Progress(), 1);
}

TEST_F(LobbyPiecesTest, AChestLooksLikeTheRarestThingInIt) {
    const auto rarity = [](int order) { return GetItemService()->GetRarity(order); };
    // The rarities have the orders 0 and 3. Both sequences are tried below, since the result must
    // not depend on which reward comes first. An empty chest has no rarity, so callers have to
    // expect null.
    const IReward plain{ItemNames::BlueCoins, 50, RewardOptions::Rarity(0), {}};
    const IReward rare{ItemNames::GearCaveman, 1, RewardOptions::Rarity(3), {}};
    EXPECT_EQ(ChestView::GetMostRareItem({rare, plain}), rarity(3));
    EXPECT_EQ(ChestView::GetMostRareItem({plain, rare}), rarity(3));
    EXPECT_EQ(ChestView::GetMostRareItem({}), nullptr);
}

TEST_F(LobbyPiecesTest, TheRewardsOfATappedChestAreWhole) {
    const auto track = Instantiate(Assets::Load<ScrollableChestMissionPanel>("lobby/ChestTrack"));
    const std::vector<std::vector<IReward>> rewards(10, {{ItemNames::BlueCoins, 50, {}, {}}});
    constexpr int next = 4;
    // Ten chests don't fit into the window at once, so the track has to scroll for a bubble to be
    // seen whole.
    track->RefreshPanel(true, ScreenUIState::Unlocked, next, 10, "Boss", rewards, false);
    const auto chests = track->Owner()->GetComponentsInChildren<ChestView>(true);
    const Rect window = RectTransform::Of(*track->Owner()->FindBelow("Viewport"))->WorldRect();
    // The order jumps between both ends, from 4 to 0 and from 2 to 8, so that the track must
    // scroll in both directions.
    for (const int tapped : {next, 0, 2, 8, 5}) {
        if (tapped != next) EventSystem::Click(chests[tapped]->Owner());  // that one opens by itself
        // 20 steps of 0.1 s give the track 2 s to come to rest before the bubble is measured.
        for (int i = 0; i < 20; ++i) Engine::Step(0.1);
        const Rect bubble = RectTransform::Of(*chests[tapped]->Owner()->FindBelow("Rewards"))->WorldRect();
        // Only the left and right edges matter, as the track scrolls sideways.
        EXPECT_GE(bubble.X, window.X) << tapped;
        EXPECT_LE(bubble.Max().X, window.Max().X) << tapped;
    }
}

TEST_F(LobbyPiecesTest, ChestsBeginWhereThePlayerIsEvenBeforeTheLastOne) {
    const auto track = Instantiate(Assets::Load<ScrollableChestMissionPanel>("lobby/ChestTrack"));
    const std::vector<std::vector<IReward>> rewards(10, {{ItemNames::BlueCoins, 50, {}, {}}});
    // Nine of ten are won. The ninth chest, with index 8, must be inside the right edge after only
    // two steps, even while the victory is still being shown.
    track->RefreshPanel(true, ScreenUIState::Unlocked, 9, 10, "Boss", rewards, true);
    for (int i = 0; i < 2; ++i) Engine::Step(0.1);
    const auto chests = track->Owner()->GetComponentsInChildren<ChestView>(true);
    const Rect window = RectTransform::Of(*track->Owner()->FindBelow("Viewport"))->WorldRect();
    EXPECT_LT(chests[8]->Owner()->Position().X, window.Max().X);
}

TEST_F(LobbyPiecesTest, AnInterruptedRunSaysHowFarItWas) {
    // The index of a fight counts from 0 and the label from 1, so 2 becomes "Wave 3/5". Values
    // outside the run are limited: 7 would be wave 8 and stays at 5, and -1 would be wave 0 and
    // becomes 1.
    for (const auto& [fight, text] : {std::pair{2, "Wave 3/5"}, {7, "Wave 5/5"}, {-1, "Wave 1/5"}}) {
        int resumed = 0;
        // The callback may run as late as the next step, which is still within this pass, so the
        // counter it refers to exists.
        Popup::New<ResumeRunPopup>().OnOpen([&, fight = fight](ResumeRunPopup& popup) {
            ResumeRunSave run;
            run.FightIndex = fight;
            run.TotalWaves = 5;
            popup.Initialize(
                run, [&] { ++resumed; }, nullptr);
        });
        Engine::Step(0.1);
        const auto popup = Popup::TryGetActive<ResumeRunPopup>();
        ASSERT_TRUE(popup);
        EXPECT_EQ(TextOf(popup->Owner(), "WaveLabel"), text);
        EXPECT_THAT(TextOf(popup->Owner(), "MissionLabel"), testing::StartsWith("Level 1 of"));
        const auto rewards = [&] { return popup->Owner()->GetComponentsInChildren<RewardView>().size(); };
        // The popup must show the same number of rewards after the phase has changed: neither lost
        // nor added twice.
        const auto promised = rewards();
        EXPECT_GT(promised, 0);
        GetBattlePassService()->OnPhaseChanged.Raise();  // its experience may be among them
        Engine::Step(0.1);
        EXPECT_EQ(rewards(), promised);
        // Resuming calls back once and closes the popup by itself.
        EventSystem::Click(popup->Owner()->FindBelow("ResumeButton"));
        EXPECT_EQ(resumed, 1);
        EXPECT_FALSE(Popup::TryGetActive<ResumeRunPopup>());
    }
}

}  // namespace
}  // namespace ombrik
