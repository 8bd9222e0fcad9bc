/*
 * Opens the troop fight simulator from the lobby, raises the events of its screen as its buttons
 * would, and steps the engine while units fight. The tests check that a fight, a chain or a whole
 * category ends or breaks off without leftovers: no units, normal time scale, unchanged health, no
 * kill notices and as many live objects as before. Leaving returns to the lobby, so another visit
 * needs Open again.
 */
#include <gmock/gmock.h>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "debug/simulator/SimulatorScreen.h"
#include "debug/simulator/TroopFightSimulatorMode.h"
#include "framework/Realtime.h"
#include "framework/modes/ModeManager.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "framework/screens/UIManager.h"
#include "items/definitions/ScriptableTroop.h"
#include "lobby/MainMenu.h"
#include "lobby/PreGameFirePitCharacterManager.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/ui/EventSystem.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/Gameplay.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

class KillCounter : public Object {
    DESCRIBED_CLASS(KillCounter, Object)

public:
    void Count(NotificationEventData) { ++Kills; }
    int Kills = 0;
};

DESCRIBE(KillCounter)

class SimulatorTest : public GameTest {
protected:
    // Both FirstTutorial and the access are set before the restart, so the restarted game begins
    // with them.
    SimulatorTest() {
        GetData<GameVariables>()->FirstTutorial = true;  // or else the first run of a new player begins
        AccessProcess::Trust();
        BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
        GetNotificationService()->Subscribe(NotificationGameplay::EntityKilled, &paid, &KillCounter::Count);
        Open();
    }
    static void Open() {
        // The lobby is ready when MainMenu is the mode and the stage is in Pregame; the stage's
        // instance is tested first because the last condition goes through it.
        StepUntil([] {
            return GameStateManager::Instance() && ModeManager::Instance()->CurrentMode().As<MainMenu>() &&
                   GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
        });
        TroopFightSimulatorMode::Open();
    }
    static Ref<SimulatorScreen> Screen() { return UIManager::Instance()->GetScreen<SimulatorScreen>(); }
    // Null in any other mode, so it is of use from Open until leaving.
    static Ref<TroopFightSimulatorMode> Mode() {
        return ModeManager::Instance()->CurrentMode().As<TroopFightSimulatorMode>();
    }
    static SimulatorTroopEntry Unit(const char* name, double power = 100) {
        return {Assets::Load<ScriptableTroop>(std::string("battle/troops/") + name), power};
    }
    static std::size_t Count(bool isAlly) {
        const auto sides = CharacterManagerContainer::Instance();
        return isAlly ? sides->AllyManager->AllCharacters().size()
                      : sides->EnemyManager->AllCharacters().size();
    }
    static bool PlayUntil(SimulatorState state) {
        // Gives up after 4000 frames of 1/30 s, about 133 s, so a fight without end fails the test
        // rather than hanging it.
        for (int frame = 0; frame < 4000 && Mode()->State() != state; ++frame) Engine::Step(1.0 / 30);
        return Mode()->State() == state;
    }

    KillCounter paid;
};

TEST_F(SimulatorTest, OneFightEndsWithItsLastUnitAndHurtsNobody) {
    const int health = GameWorldStatsManager::Instance()->CurrentHealth();
    Screen()->SpeedPanel->SetSpeed(3);
    Screen()->ConfigPanel->OnStartPressed.Raise(
        {{Unit("Viking", 900)}, {Unit("InfectedRat"), Unit("CaveBat")}});
    // The start has put the speed back to 1 although 3 was chosen before, so it is chosen again.
    // The number is a choice and not the factor: 3 gives 4.
    EXPECT_EQ(Clock::TimeScale(), 1);
    Screen()->SpeedPanel->SetSpeed(3);
    EXPECT_EQ(Clock::TimeScale(), 4);
    EXPECT_EQ(Count(true) + Count(false), 3u);
    // The last enemy is put far away at x = -100, and the fight has to end all the same.
    CharacterManagerContainer::Instance()->EnemyManager->AllCharacters().back()->Owner()->SetPosition(
        {-100, 0, 0});
    EXPECT_TRUE(PlayUntil(SimulatorState::CONFIGURING));
    EXPECT_EQ(Count(true) + Count(false), 0u);
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_TRUE(Screen()->ConfigPanel->Owner()->IsActive());
    EXPECT_EQ(GameWorldStatsManager::Instance()->CurrentHealth(), health);
    // One more frame, so that a kill reported late would still be counted.
    Engine::Step(0.1);
    EXPECT_EQ(paid.Kills, 0);
}

TEST_F(SimulatorTest, AChainFightsAllOfThemOnceAtTheSameSpeedAndCanBeStopped) {
    std::vector<std::string> seen;
    int completed = 0;
    const auto watch = SimulatorEvents::OnFightStarted.Add([&] {
        const auto enemy = CharacterManagerContainer::Instance()->EnemyManager->AllCharacters().back();
        seen.push_back(enemy->Troop->Asset::Name());
    });
    const auto chain = [](std::vector<const char*> names) {
        SimulatorChainConfig config{Unit("Viking", 9000), {}, 50};
        for (const char* name : names) config.Opponents.push_back(Unit(name).Troop);
        Screen()->ConfigPanel->OnFightAllPressed.Raise(config);
        // Comes after the start, which resets the speed; later fights of the chain must keep the
        // 4.
        Screen()->SpeedPanel->SetSpeed(3);
    };
    chain({"InfectedRat", "Caveman", "Seedling"});
    // completed counts frames here, as a limit against a chain without end.
    while (Mode()->State() == SimulatorState::FIGHTING && completed++ < 4000) {
        EXPECT_EQ(Clock::TimeScale(), 4);
        Engine::Step(1.0 / 30);
    }
    EXPECT_THAT(seen, testing::ElementsAre("InfectedRat", "Caveman", "Seedling"));
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_FALSE(Screen()->ChainPanel->Owner()->IsActive());

    // seen already has 3 names. The new chain adds InfectedRat, the skip adds Caveman, and after
    // the stop 100 frames bring no Seedling, so it stays at 5.
    chain({"InfectedRat", "Caveman", "Seedling"});
    Screen()->SpeedPanel->OnSkipPressed.Raise();
    EXPECT_EQ(seen.back(), "Caveman");
    Screen()->ChainPanel->OnStopPressed.Raise();
    EXPECT_EQ(Mode()->State(), SimulatorState::CONFIGURING);
    for (int frame = 0; frame < 100; ++frame) Engine::Step(1.0 / 30);
    EXPECT_EQ(seen.size(), 5u);
    EXPECT_EQ(Count(true) + Count(false), 0u);
}

TEST_F(SimulatorTest, LeadsBackToALobbyInWhichNothingIsTwice) {
    const auto visit = [] {
        // The same seed makes the visits play alike, so their counts of live object ids can be
        // compared.
        Random::Shared().Seed(3);
        SimulatorChainConfig chain{Unit("Viking"), {Unit("Caveman").Troop, Unit("Ember").Troop}, 100};
        Screen()->ConfigPanel->OnFightAllPressed.Raise(chain);
        Screen()->SpeedPanel->SetSpeed(3);
        for (int frame = 0; frame < 100; ++frame) Engine::Step(1.0 / 30);
        // Leaving from a pause has to bring the time scale back to 1.
        Screen()->SpeedPanel->TogglePause();
        Screen()->ConfigPanel->OnLeavePressed.Raise();
        EXPECT_EQ(Clock::TimeScale(), 1);
        EXPECT_TRUE(PreGameFirePitCharacterManager::Instance()->Owner()->IsActive());
        StepUntil([] { return GameStateManager::Instance()->CurrentGameState() == GameState::Pregame; });
        for (int frame = 0; frame < 300; ++frame) Engine::Step(1.0 / 30);
        EXPECT_EQ(Count(true) + Count(false), 0u);
        return std::ranges::count_if(objectTable::aliveIds, [](int id) { return id != 0; });
    };
    StepUntil([] { return Realtime::IsKnown(); }, 1);
    for (int warmUp = 0; warmUp < 4; ++warmUp) {  // until the pools have what the longest fight needs
        visit();
        Open();
    }
    // Four visits have warmed up the pools; the fifth is the measure, and the sixth must end with
    // the same number of objects.
    const auto objects = visit();
    Open();
    EXPECT_EQ(visit(), objects);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

TEST_F(SimulatorTest, LeavesTheBoardToTheNextRun) {
    // board is captured once, so the last check looks at the same board that stayed empty in the
    // simulator.
    const auto gears = [board = GearGridController::Instance()] {
        int count = 0;
        board->ForEachGear([&](const GearController&) { ++count; });
        return count;
    };
    for (int frame = 0; frame < 60; ++frame) Engine::Step(1.0 / 30);
    EXPECT_EQ(gears(), 0);
    Screen()->ConfigPanel->OnLeavePressed.Raise();
    ModeManager::Instance()->CurrentMode().As<MainMenu>()->PlayGame();
    EXPECT_TRUE(StepUntil([&] { return gears() > 0; }));
}

TEST_F(SimulatorTest, WholeCategoriesFightAndCanBeBrokenOffAtAnyMoment) {
    // A fixed seed keeps the moments of breaking off the same from run to run.
    Random random(7);
    const auto fightAll = [](const char* category) {
        EventSystem::Click(Screen()->Owner()->FindBelow(category));
        Screen()->SpeedPanel->SetSpeed(3);
    };
    const auto fightOn = [](int frames) {
        for (; frames > 0 && Mode()->State() == SimulatorState::FIGHTING; --frames) Engine::Step(1.0 / 30);
    };
    for (const char* category :
         {"FightAllEnemiesButton", "FightAllBossesButton", "FightAllStructuresButton"}) {
        SCOPED_TRACE(category);
        fightAll(category);
        int fights = 0;
        // A chain can end by itself within fightOn, so the skip may also arrive while CONFIGURING.
        // The limit of 200 rounds stops a chain without end.
        for (; Mode()->State() == SimulatorState::FIGHTING && fights < 200; ++fights) {
            fightOn(random.Below(200));
            Screen()->SpeedPanel->OnSkipPressed.Raise();
        }
        // Shows that the click started something; otherwise the loop would be passed over without
        // a fight.
        EXPECT_GT(fights, 0);
        EXPECT_EQ(Mode()->State(), SimulatorState::CONFIGURING);

        fightAll(category);
        fightOn(random.Below(300));
        Screen()->ChainPanel->OnStopPressed.Raise();
        EXPECT_EQ(Count(true) + Count(false), 0u);

        fightAll(category);
        fightOn(random.Below(300));
        // Leaves without stopping the chain first, possibly in the middle of a fight; Open then
        // waits for the lobby before the next category.
        Screen()->ConfigPanel->OnLeavePressed.Raise();
        Open();
    }
    Screen()->ConfigPanel->OnLeavePressed.Raise();
    ModeManager::Instance()->CurrentMode().As<MainMenu>()->PlayGame();
    EXPECT_TRUE(StepUntil([] { return ModeManager::Instance()->CurrentMode().As<Gameplay>() != nullptr; }));
    EXPECT_EQ(Count(true) + Count(false), 0u);
    EXPECT_EQ(GameWorldStatsManager::Instance()->CurrentHealth(), 10);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
    EXPECT_THAT(log.Messages(LogLevel::Exception), testing::IsEmpty());
}

}  // namespace
}  // namespace ombrik
