/*
 * Runs fights through the enemy manager on a simulated battlefield and checks when enemies come,
 * what coins they carry, and which of their deaths are reported. The usual path is to build a
 * FightDetail, hand it to StartFight, let game time pass with Wait, and then read a counter or the
 * list of living enemies. That counter is fed by the OnEnemyThrown signal, while deaths arrive
 * through the notification service in a listener object. Game state matters too: several tests
 * switch between Combat, Store and FailGame to see what that does to pending spawns. The last test
 * uses a real board in place of the plain battlefield.
 */
#include "battlefield/statuses/Status.h"
#include "battlefield/structures/EnemyMiniBossController.h"
#include "board/production/GearTroopSpawnerController.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/FightDetail.h"
#include "run/generation/TroopSetSO.h"
#include "tests/Battle.h"
#include "tests/Board.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

// Keeps the category of each reported kill in order of arrival, so a test can tell "nobody was
// reported" from "somebody was". It stands on the test's stack and is subscribed by raw pointer
// and method.
class KillListener : public Object {
    DESCRIBED_CLASS(KillListener, Object)
public:
    std::vector<TroopCategory> Killed;
    void OnKilled(NotificationEventData data) { Killed.push_back(data.GetValue<TroopCategory>("type")); }
};
DESCRIBE(KillListener)

class EnemyManagerTest : public BattlefieldTest {
protected:
    // A fight with one enemy for each of these delays (in seconds).
    static std::shared_ptr<FightDetail> MakeFight(const std::vector<float>& delays) {
        // All these fights are worth 30 coins, which is where the 30s in the tests below come
        // from. Power 10 is likewise the base of the sub-wave calculation.
        const auto fight = std::make_shared<FightDetail>(30, 0);
        for (const float delay : delays) {
            fight->Enemies.push_back({.Character = Assets::Load<ScriptableTroop>("battle/troops/Caveman"),
                                      .Power = 10,
                                      .Delay = delay});
        }
        return fight;
    }
    // Builds an enemy from an inline description that has both a troop controller and a structure
    // controller, initializes it as a troop, and lets one frame pass before handing out the
    // structure part. The two controllers sit on the same owner, which is how the second is found
    // from the first.
    static Ref<EnemyStructureController> MakeStructure() {
        const auto unit = MakeObject(R"({"use": "battle/Stander", "TroopCavemanController": {},
                           "EnemyStructureController": {"spawnTransform": "Aim"}})")
                              ->GetComponent<TroopController>();
        Assets::Load<ScriptableTroop>("battle/troops/Caveman")
            ->InitializeTroop(*unit, false, 100, 1, 1, SuperHyperTier::None, Vec3{3, 0, 0});
        Wait(Frame);
        return unit->Owner()->GetComponent<EnemyStructureController>();
    }
    std::vector<int> Values() const {
        std::vector<int> values;
        for (const auto& unit : enemies.AllCharacters()) values.push_back(unit->KillValue);
        return values;
    }
    // Lets the time pass first and then returns the running total, not the number thrown during
    // those seconds. Successive calls therefore add up: 1, then 2, then 2 means that nobody came
    // in the last interval.
    std::size_t Thrown(double seconds) {
        Wait(seconds);
        return static_cast<std::size_t>(thrown);
    }

    EnemyManager& enemies = *CharacterManagerContainer::Instance()->EnemyManager;
    int thrown = 0;
    // Declared last because its initializer needs the manager above. It is also destroyed first,
    // so the signal is disconnected before the counter it writes to is gone.
    ScopedConnection counts = enemies.OnEnemyThrown.Add([this] { ++thrown; });
};

TEST_F(EnemyManagerTest, SharesTheCoinsOfAFightAmongItsEnemies) {
    // StartFight returns the number of enemies it is going to send: seven here, and zero for the
    // empty fight at the end of this test.
    EXPECT_EQ(enemies.StartFight(MakeFight({0, 0, 0, 0, 0, 0, 0}), nullptr, Vec3{2, 3, 0}), 7);
    EXPECT_EQ(enemies.GetUnspawnedCoinValue(), 30);
    // Steps frame by frame until nobody is left to spawn. The limit of 600 frames keeps a fight
    // that never empties from hanging the test.
    for (int frame = 0; frame < 600 && enemies.NumSpawnsRemaining() > 0; ++frame) Engine::Step(Frame);
    EXPECT_EQ(enemies.GetUnspawnedCoinValue(), 0);
    // 30 coins among 7 enemies give 4 each with 2 left over, and the remainder goes out one coin
    // at a time: 5 + 5 + 5 × 4 = 30. The order isn't checked, so it doesn't matter who gets the
    // extra coins.
    EXPECT_THAT(Values(), testing::UnorderedElementsAre(5, 5, 4, 4, 4, 4, 4));

    KillListener listener;
    GetNotificationService()->Subscribe(NotificationGameplay::EntityKilled, &listener,
                                        &KillListener::OnKilled);
    enemies.AllCharacters()[0]->HealthController->KillThis();
    Wait(0.3);
    EXPECT_THAT(listener.Killed, testing::ElementsAre(TroopCategory::Grunt));

    enemies.OnFightFinished();  // clears the field without reporting deaths
    EXPECT_TRUE(enemies.AllCharacters().empty());
    Wait(0.5);
    // The list still holds the one kill from before, so clearing the field added nothing to it.
    EXPECT_EQ(listener.Killed.size(), 1u);
    enemies.StartFight(MakeFight({0, 0}), nullptr);
    Wait(2);
    EXPECT_FALSE(enemies.AllCharacters().empty());
    enemies.ClearNow(true);  // those who have beaten the player don't count as killed either
    Wait(0.5);
    EXPECT_EQ(listener.Killed.size(), 1u);
    EXPECT_EQ(enemies.StartFight(MakeFight({}), nullptr), 0);
}

TEST_F(EnemyManagerTest, ABossWhoWalksOnAfterHisVictoryIsNeitherPaidNorCountedAsKilled) {
    KillListener listener;
    GetNotificationService()->Subscribe(NotificationGameplay::EntityKilled, &listener,
                                        &KillListener::OnKilled);
    const auto boss = Release(false, {}, "WolfBoss");
    // Gives him a value that would show up in the coins below if his removal were paid like a
    // kill.
    boss->KillValue = 30;
    enemies.ClearNow(true);
    const int coins = GameWorldStatsManager::Instance()->Coins();
    // Clearing the field has not removed him yet. Once he stands far to the left he is gone within
    // 0.2 seconds, and the reference to him tests false.
    boss->Owner()->SetPosition({-20, 0, 0});
    Wait(0.2);
    EXPECT_FALSE(boss);
    EXPECT_THAT(listener.Killed, testing::IsEmpty());
    EXPECT_EQ(GameWorldStatsManager::Instance()->Coins(), coins);
}

TEST_F(EnemyManagerTest, SendsThemWhenTheirTimeHasComeWhileThereIsCombat) {
    enemies.StartFight(MakeFight({0.5f, 1, 2}), nullptr);
    EXPECT_EQ(Thrown(0.4), 0u);
    EXPECT_EQ(Thrown(0.2), 1u);
    GameStateManager::Instance()->SetGameState(GameState::Store);
    Wait(0.6);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    EXPECT_EQ(Thrown(0.1), 1u);  // his delay ended during the store
    GameStateManager::Instance()->SetGameState(GameState::FailGame);
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    // Failing ends the fight's spawns for good: back in combat, two more seconds bring neither the
    // second nor the third enemy.
    EXPECT_EQ(Thrown(2), 1u);
}

TEST_F(EnemyManagerTest, WhoeverBeatsThemFasterThanTheyComeWaitsTwoSecondsInAFightAlsoAfterADefeat) {
    for (const char* attempt : {"first", "second"}) {
        SCOPED_TRACE(attempt);
        // The counter belongs to the fixture and runs on, so each attempt has to start it again
        // from zero.
        thrown = 0;
        enemies.StartFight(MakeFight({0, 30, 31, 60, 90}), nullptr);
        EXPECT_EQ(Thrown(5), 1u);  // he is still there
        enemies.AllCharacters().front()->HealthController->KillThis();
        // With the field empty, the enemy planned for second 30 comes early, but not at once:
        // nobody at 1.8 seconds after the kill, and one at 2.3.
        EXPECT_EQ(Thrown(1.8), 1u);
        EXPECT_EQ(Thrown(0.5), 2u);
        EXPECT_EQ(Thrown(0.5), 2u);
        // The plan is moved forward as a whole, so the gap between 30 and 31 stays one second:
        // nobody new at 2.8 seconds, the third at 3.3. The next gap is 29 seconds, which is why
        // the following five bring nobody.
        EXPECT_EQ(Thrown(0.5), 3u);
        EXPECT_EQ(Thrown(5), 3u);
        for (const auto& enemy : enemies.AllCharacters()) enemy->HealthController->KillThis();
        // The two-second wait applies once in a fight. This time the next enemy comes within 0.3
        // seconds of the field being emptied.
        EXPECT_EQ(Thrown(0.3), 4u);
        GameStateManager::Instance()->SetGameState(GameState::FailGame);
        enemies.OnFightFinished();
        // Outlasts the longest delay of the abandoned fight before the second attempt, which must
        // show the same timing, the first wait of two seconds included.
        Wait(90);
        GameStateManager::Instance()->SetGameState(GameState::Combat);
    }
}

TEST_F(EnemyManagerTest, OpensTheGateEarlyWhenItIsHurt) {
    const auto gate = MakeStructure();
    enemies.StartFight(MakeFight({20, 40, 100}), gate);
    EXPECT_EQ(Thrown(0.1), 0u);
    gate->HealthController()->DamageThis(gate->HealthController()->MaxHealth() / 2);
    // Half its health lost brings two of the three enemies at once, those planned for 20 and 40
    // seconds. The one planned for 100 stays behind.
    EXPECT_EQ(Thrown(0.1), 2u);
    EXPECT_THAT(Values(), testing::ElementsAre(30));

    enemies.OnFightFinished();
    const auto boss = Release(false, {3, 0, 0}, "DemonKing");
    enemies.StartFight(MakeFight({0}), boss->Owner()->GetComponent<EnemyStructureController>());
    EXPECT_EQ(Thrown(0.1), 2u);  // this structure fights without a gate
}

TEST_F(EnemyManagerTest, SendsSubWavesWithoutEnd) {
    const auto fight = MakeFight({0});
    fight->IsEndless = true;
    // The rules give a first sub-wave after 0.5 seconds and later ones a second apart. Head counts
    // start at 1 and change by 0 and then 2, so the first two sub-waves bring 1 and 3 enemies.
    fight->AddExtraFightRules(
        {std::make_shared<FightSpawningComponent>(0.5f, std::vector<float>{1}, Vec2{0.1f, 0.1f}),
         std::make_shared<FightEnemyPowerComponent>(2, std::vector<float>{}),
         std::make_shared<EnemiesWaveSpawnComponent>(nullptr, 25, 1, std::vector<int>{0, 2})});
    int wave = -1;
    const ScopedConnection follows = enemies.NewWaveStarted.Add([&](int index) { wave = index; });
    enemies.StartFight(fight, nullptr);
    // An endless fight reports the largest int, so a loop that waits for this number to reach zero
    // would not finish on such a fight.
    EXPECT_EQ(enemies.NumSpawnsRemaining(), std::numeric_limits<int>::max());
    EXPECT_EQ(Thrown(0.5), 0u);
    // The sub-wave is announced with its index before its first enemy is thrown.
    EXPECT_EQ(wave, 0);
    EXPECT_EQ(Thrown(0.4), 1u);
    EXPECT_EQ(wave, 1);
    // One from the first sub-wave and three from the second.
    EXPECT_EQ(Thrown(1.5), 4u);
    // 80 is 10 doubled three times. Enemies of later sub-waves are appended to the fight while it
    // runs, so its last entry belongs to the newest one planned.
    EXPECT_EQ(fight->Enemies.back().Power, 80);  // begins with 10, and doubles with each sub-wave
}

TEST_F(EnemyManagerTest, LaterSubWavesBringOtherEnemies) {
    // The set is edited below, so the test works on a clone and leaves the loaded asset as it is
    // for others.
    const auto troops = Assets::Clone(Assets::Load<TroopSetSO>("campaign/troops/Night"));
    auto& spawns = troops->EnemySpawns;
    spawns.resize(2);
    // The two ranges don't overlap, so at any point of progress at most one of these spawns
    // applies, and the last enemy in the list tells which.
    spawns[0].LevelPercentRange = {0, 0.15f};
    spawns[1].LevelPercentRange = {0.2f, 1};
    const auto fight = MakeFight({0});
    fight->IsEndless = true;
    fight->AddExtraFightRules(
        {std::make_shared<FightSpawningComponent>(0.5f, std::vector<float>{1}, Vec2{0.1f, 0.1f}),
         std::make_shared<EnemiesWaveSpawnComponent>(troops, 10, 1, std::vector<int>{})});
    enemies.StartFight(fight, nullptr);
    Wait(0.7);
    EXPECT_EQ(fight->Enemies.back().Character, spawns[0].Enemy);
    Wait(2);
    EXPECT_EQ(fight->Enemies.back().Character, spawns[1].Enemy);
}

TEST_F(EnemyManagerTest, AKeepBurnsDownOnceItsLastDefenderHasFallen) {
    const auto keep = Release(false, {3, 0, 0}, "Structure");
    ReleaseDummy(true, {-3, 0, 0});
    enemies.StartFight(MakeFight({0, 2}), keep->Owner()->GetComponent<EnemyStructureController>());
    // Kills everyone but the keep. It walks over a copy of the list, because an instant kill may
    // take the enemy out of the list during the loop.
    const auto fellEnemies = [&] {
        for (const auto& enemy : std::vector(enemies.AllCharacters()))
            if (enemy != keep) enemy->HealthController->InstantKillThis();
    };
    Wait(1);
    EXPECT_THAT(Values(), testing::ElementsAre(30, 0)) << "its fall brings all coins";
    fellEnemies();
    Wait(0.5);
    EXPECT_EQ(keep->HealthController->GetHealthPercentage(), 1);  // one is still to come
    Wait(2);
    fellEnemies();
    Wait(2);
    // It has lost about a fifth of its health in the two seconds since its last defender fell.
    // Before that, with an enemy still to come, it had lost none.
    EXPECT_NEAR(keep->HealthController->GetHealthPercentage(), 0.8, 0.02);
}

TEST_F(EnemyManagerTest, GatesThatNobodyBreaksCrumbleInTheEndAndThoseOfEndlessFightsAMinuteLater) {
    for (const bool isEndless : {false, true}) {
        const auto fight = MakeFight({});
        fight->IsEndless = isEndless;
        const auto gate = Assets::Load<ScriptableTroop>("campaign/Structures/DesertGate")
                              ->InstantiateAndInitializeTroop(false, 1000, 1, 1, SuperHyperTier::None);
        // With this off, the gate outlives the first 170 seconds although the fight has no enemies
        // at all, which leaves the time limit as the thing being measured.
        gate->Owner()->GetComponent<EnemyStructureController>()->DamageWhenNoAllies = false;
        enemies.StartFight(fight, nullptr);  // which doesn't name it, like a tower that stands for all fights
        Wait(170);
        EXPECT_TRUE(gate);
        Wait(30);
        // At 200 seconds the gate of the ordinary fight is gone and that of the endless one still
        // stands. By 260 seconds both are gone.
        EXPECT_EQ(static_cast<bool>(gate), isEndless);
        Wait(60);
        EXPECT_FALSE(gate);
        enemies.OnFightFinished();
    }
}

// There is always an ally who blocks the enemies, but never fights.
TEST_F(EnemyManagerTest, LetsEnemiesPassThoseWhoHoldThemForever) {
    enemies.StartFight(MakeFight({0}), nullptr);
    // Passes time in steps of half a second and puts a new ally in the way whenever none is left,
    // so the enemy is blocked practically throughout.
    const auto hold = [](double seconds) {
        for (; seconds > 0; seconds -= 0.5) {
            if (CharacterManagerContainer::Instance()->AllyManager->AllCharacters().empty())
                ReleaseDummy(true, {0, 0, 0});
            Wait(0.5);
        }
    };
    hold(175);
    EXPECT_FALSE(enemies.AllCharacters().empty());
    enemies.AllCharacters().front()->StunThis(6);
    const auto possessed = ReleaseDummy(true, {1, 0, 0});
    // Set before the status is added, so that the check after nine seconds can tell whether he
    // still has the strategy he had before.
    possessed->TargetStrategy = TargetingStrategies::Nearest;
    possessed->AddStatus(std::make_shared<PossessionStatus>(false, 8));
    hold(9);
    ASSERT_TRUE(possessed);
    EXPECT_EQ(possessed->TargetStrategy, TargetingStrategies::Nearest);  // he fights on
    hold(16);
    EXPECT_TRUE(enemies.AllCharacters().empty());
}

// If the board produces twice as much as enemies are used to, their delays are halved.
TEST_F(BoardTest, BringsTheEnemiesFasterWhenItIsStrong) {
    Place("Spinner ProductionOne Caveman");
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Wait(0.1);
    const auto fight = std::make_shared<FightDetail>(0, 0);
    fight->Enemies.push_back(
        {.Character = Assets::Load<ScriptableTroop>("battle/troops/Caveman"), .Power = 1, .Delay = 4});
    EnemyManager& enemies = *CharacterManagerContainer::Instance()->EnemyManager;
    int thrown = 0;
    const ScopedConnection counts = enemies.OnEnemyThrown.Add([&] { ++thrown; });
    const float production = GearAt(2, 0).As<GearTroopSpawnerController>()->RawProductionValue();
    // The configuration below is derived from this value, so a board that produces nothing would
    // make the comparison meaningless.
    ASSERT_GT(production, 0);
    // Makes the expected production half of what this board yields. The delay of 4 seconds then
    // shrinks to 2: nobody at 1.8 seconds, one enemy at 2.2.
    GetRemoteConfiguration<WaveGenerationConfig>()->BaseSpawnDelayMultiplier = production / 2;
    enemies.StartFight(fight, nullptr);
    Wait(1.8);
    EXPECT_EQ(thrown, 0);
    Wait(0.4);
    EXPECT_EQ(thrown, 1);
}

}  // namespace
}  // namespace ombrik
