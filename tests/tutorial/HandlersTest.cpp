/*
 * Checks at which moment the handler of a lesson asks for it to be launched, cancelled or disposed
 * of. Ask builds a lesson around one handler and returns the callbacks made during its start;
 * Wishes returns those made since. Between the two, the tests change what handlers listen to: game
 * state, notifications, feature locks, open screens and quests. An empty answer means that the
 * handler is still waiting.
 */
#include "actions/blessings/BlessingsService.h"
#include "board/production/ProductionVariants.h"
#include "collection/deck/DeckBuildingScreen.h"
#include "common/config/FirstTimeExperience.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/ItemService.h"
#include "items/gears/GearService.h"
#include "lobby/PreGameRootCanvasController.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "progression/locks/FeatureUnlockerService.h"
#include "progression/quests/ActivityService.h"
#include "tests/tutorial/LobbySteps.h"

namespace ombrik {
namespace {

// Tests when handlers launch their lessons, with a player who has won three levels.
class HandlersTest : public LobbyStepsTest {
protected:
    // The callbacks that a new handler calls at once.
    std::string Ask(const std::string& handler) {
        // Forgets callbacks that nobody asked about, so that the answer belongs to the new handler
        // alone.
        _wishes.clear();
        // The lesson before must stop listening, or its callbacks would mix with those of the new
        // one in the same string.
        if (_lesson) _lesson->Dispose();
        // The handler is put into the JSON as it is, so a plain name has to bring its own quotes,
        // while one with settings is an object.
        _lesson = MakeObject(R"({"Tutorial": {"handler": )" + handler + "}}")->GetComponent<Tutorial>();
        // Each callback appends its word and a space. Order and repetition stay visible: two
        // launches would read "launch launch ".
        const auto wish = [this](const char* name) { return [this, name] { _wishes += name; }; };
        _lesson->Initialize(system, TutorialStatus::Started, wish("launch "), wish("cancel "),
                            wish("dispose "));
        return Wishes();
    }
    // The callbacks that were called since the last question.
    std::string Wishes() { return std::exchange(_wishes, {}); }
    // Setting the state that is already there is used too, to see that a second entry doesn't
    // launch again.
    static void Enter(GameState state) { GameStateManager::Instance()->SetGameState(state); }

private:
    // Keeps the lesson alive after Ask, while the test raises the events it waits for.
    Ref<Tutorial> _lesson;
    std::string _wishes;
};

TEST_F(HandlersTest, LevelsDecideAtOnce) {
    // Mission 3 is recorded as won. There is no such entry for mission 4, and the case with
    // "shouldWin" false fails on this one.
    GetData<TutorialData>()->MissionResults["LastMissionResult_3"] = true;
    const struct {
        const char* Handler;
        const char* Wish;
    } cases[] = {
        {R"({"PlayLevelTutorialHandler": {"level": 3}})", "launch "},
        {R"({"PlayLevelTutorialHandler": {"level": 2}})", "dispose "},
        {R"({"PlayLevelTutorialHandler": {"level": 4}})", "dispose "},
        {R"({"PlayLevelTutorialHandler": {"level": 3, "conditionType": "GreaterOrEqual"}})", "launch "},
        {R"({"PlayLevelTutorialHandler": {"level": 3, "conditionType": "StrictlyGreater"}})", "dispose "},
        {R"({"PlayLevelTutorialHandler": {"level": 3, "disableForFtueLevel1Redesign": true}})", "launch "},
        {R"({"PlayAfterFinishingMission": {"level": 3}})", "launch "},
        {R"({"PlayAfterFinishingMission": {"level": 4}})", "dispose "},
        {R"({"PlayAfterFinishingMission": {"level": 1, "conditionType": "GreaterOrEqual"}})", "launch "},
        {R"({"PlayAfterFinishingMission": {"level": 3, "shouldWin": false}})", "dispose "},
        {R"({"FtueLevel1RedesignHandler": {"level": 3}})", "dispose "},
        {R"("PowerLossHandler")", "dispose "},
        {R"("DailyChestHandler")", "dispose "},
        {R"("DailyChestUnlockedHandler")", "dispose "},
    };
    // Without a condition type the level must match exactly, so with three levels won only 3
    // launches, not 2 or 4. "GreaterOrEqual" accepts 3 for 3, "StrictlyGreater" does not. The
    // handlers tied to experiments give up, as these are still off.
    for (const auto& each : cases) EXPECT_EQ(Ask(each.Handler), each.Wish) << each.Handler;

    // Turning the experiments on reverses some of the answers above: the lesson marked as disabled
    // for the redesign now gives up, and the handler made for it can launch.
    GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Enable = true;
    GetRemoteConfiguration<ABTestingFTUELevel1Redesign>()->Variant = "Simplified";
    GetRemoteConfiguration<ABTestingProductionGearDisplay>()->UsePowerLossFormula = true;
    EXPECT_EQ(Ask(R"({"PlayLevelTutorialHandler": {"level": 3, "disableForFtueLevel1Redesign": true}})"),
              "dispose ");
    EXPECT_EQ(Ask(R"({"FtueLevel1RedesignHandler": {"level": 3, "variant": "Redesign"}})"), "dispose ");
    // The variant is compared without regard to case, so "simplified" fits "Simplified".
    EXPECT_EQ(Ask(R"({"FtueLevel1RedesignHandler": {"level": 3, "variant": "simplified"}})"), "launch ");
    EXPECT_EQ(Ask(R"("PowerLossHandler")"), "launch ");
    // The power loss formula is still on here, but this other experiment overrules it.
    GetRemoteConfiguration<ABFirstTimeUserExperience>()->IsEnabled = true;
    EXPECT_EQ(Ask(R"("PowerLossHandler")"), "dispose ");
}

TEST_F(HandlersTest, APhaseOfTheGameIsWaitedForOnce) {
    // The level fits already, so only the state is missing. Combat doesn't count, and entering the
    // Store twice launches once.
    EXPECT_EQ(Ask(R"({"PlayLevelTutorialHandler": {"level": 3, "triggerGameState": "Store"}})"), "");
    Enter(GameState::Combat);
    EXPECT_EQ(Wishes(), "");
    Enter(GameState::Store);
    Enter(GameState::Store);
    EXPECT_EQ(Wishes(), "launch ");
    // A handler that has launched still listens for the end of the game, and then cancels.
    GetNotificationService()->Notify(NotificationMeta::GameExit);
    EXPECT_EQ(Wishes(), "cancel ");

    EXPECT_EQ(Ask(R"({"FirstTimeBlessingHandler": {"blessingType": "Health"}})"), "");
    // The handler waits for Health, so entering the Store with another blessing active leaves it
    // waiting.
    GetBlessingsService()->ActivateCoinBlessing();
    Enter(GameState::Store);
    EXPECT_EQ(Wishes(), "");
    GetBlessingsService()->ActivateHPBlessing();
    Enter(GameState::Store);
    EXPECT_EQ(Wishes(), "launch ");
}

TEST_F(HandlersTest, AnOpenLockCountsAtEachLevelAndOneThatOpensAsContentSays) {
    const auto features = GetFeatureUnlockerService();
    const std::string picky =
        R"({"PlayAfterFeatureUnlock": {"featureLockId": "Cave", "levelMinimumRequired": true, "level": 5}})";
    // The player has won three levels and this handler asks for five, so the lock opening now is
    // not enough.
    EXPECT_EQ(Ask(picky), "");
    features->onFeatureUnlock.Raise("Cave");
    EXPECT_EQ(Wishes(), "");
    EXPECT_EQ(Ask(R"({"PlayAfterFeatureUnlock": "Cave"})"), "");
    features->onFeatureUnlock.Raise("Hut");
    EXPECT_EQ(Wishes(), "");
    features->onFeatureUnlock.Raise("Cave");
    EXPECT_EQ(Wishes(), "launch ");
    // Once the lock is stored as open, the same handler launches at once, even though the level is
    // still too low.
    features->StoreUnlock("Cave");
    EXPECT_EQ(Ask(picky), "launch ");
}

TEST_F(HandlersTest, SomethingToShowNeedsItsScreen) {
    const auto screens = GetMainMenuScreen()->ScreenSystem();
    // Needs a dummy and the deck screen.
    EXPECT_EQ(Ask(R"("TrainingDummyHandler")"), "");
    // The right screen without a dummy does nothing, and neither does the dummy on the wrong
    // screen below. Only both together launch, and coming back to the deck doesn't launch again.
    screens->Open<DeckBuildingScreen>();
    EXPECT_EQ(Wishes(), "");
    screens->Open<PreGameRootCanvasController>();
    GetItemService()->Reward().Claim(ItemNames::GearDummy, 1, TransactionLocation::Freebies);
    EXPECT_EQ(Wishes(), "");
    screens->Open<DeckBuildingScreen>();
    screens->Open<PreGameRootCanvasController>();
    screens->Open<DeckBuildingScreen>();
    EXPECT_EQ(Wishes(), "launch ");
    // A new handler finds the dummy and the open deck screen already there and needn't wait for an
    // event.
    EXPECT_EQ(Ask(R"("TrainingDummyHandler")"), "launch ");
    // Needs a quest with a reward and the home page.
    EXPECT_EQ(Ask(R"("QuestHandler")"), "");
    // With nothing in the event there is nothing to show, so even reaching the home page doesn't
    // launch.
    QuestEvents::OnQuestCompleted.Raise({});
    screens->Open<PreGameRootCanvasController>();
    EXPECT_EQ(Wishes(), "");
    // The home page is open by now, so the event itself launches the lesson, and a second one is
    // ignored.
    QuestEvents::OnQuestCompleted.Raise({nullptr});
    EXPECT_EQ(Wishes(), "launch ");
    QuestEvents::OnQuestCompleted.Raise({nullptr});
    EXPECT_EQ(Wishes(), "");
    // Needs the season's popup.
    EXPECT_EQ(Ask(R"("MainBattlePassInfoHandler")"), "");
    // The popup opens twice, but the lesson is launched only for the first time.
    MainBattlePassHubPopup::Opened().Raise();
    MainBattlePassHubPopup::Opened().Raise();
    EXPECT_EQ(Wishes(), "launch ");
}

}  // namespace
}  // namespace ombrik
