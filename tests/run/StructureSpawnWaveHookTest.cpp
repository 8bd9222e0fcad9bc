/*
 * Runs the hook that places a fight's structure or boss ahead of the wave, and looks at what
 * stands on the field afterwards. The hook gets the fight's details and a camera object; executing
 * it again with the revive flag replaces the earlier structure. The tests check the place, the
 * health and the side effects of that replacement, and that a boss can be hit.
 */
#include "run/flow/StructureSpawnWaveHook.h"

#include "battlefield/spells/ReleaseSpell.h"
#include "battlefield/structures/EnemyStructureController.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/FightDetail.h"
#include "tests/Battle.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

class StructureSpawnWaveHookTest : public BattlefieldTest {
protected:
    std::shared_ptr<FightDetail> fight = std::make_shared<FightDetail>(30, 1);
    Ref<SceneObject> camera = MakeObject("{}");
};

TEST_F(StructureSpawnWaveHookTest, ItStandsWhereTheCameraWillBeAndAnewAfterARevive) {
    fight->Structure = Assets::Load<ScriptableTroop>("campaign/Structures/MeadowGate");
    fight->FightGearPower = 100;
    StructureSpawnWaveHook hook(fight, camera);
    hook.Execute({}, false).Forget();
    const auto first = hook.SpawnedStructure();
    EXPECT_FLOAT_EQ(first->Owner()->Position().X, 17);
    Wait(0.2);
    // Half the health and a kill value of 30 make mistakes visible: a reused structure would still
    // be hurt, and a removal counted as a kill would change the coins or the deaths.
    first->HealthController()->DamageThis(first->HealthController()->MaxHealth() / 2);
    first->Owner()->GetComponent<TroopController>()->KillValue = 30;
    const int coins = GameWorldStatsManager::Instance()->Coins();
    int deaths = 0;
    // Declared after the counter, the connection is destroyed before it, so the handler cannot
    // write to a dead variable.
    const ScopedConnection counts =
        CharacterManagerContainer::Instance()->EnemyManager->OnCharacterKilled.Add(
            [&](TroopController&) { ++deaths; });

    // The camera has moved from its start to 15, yet the structure is expected at 17 again: its
    // place does not follow the camera's current position.
    camera->SetPosition({15, 0, 0});
    hook.Execute({}, true).Forget();
    Wait(0.5);
    // The reference turns false once its object is gone, which shows that the old structure was
    // removed and not just hidden.
    EXPECT_FALSE(first);
    const auto& second = *hook.SpawnedStructure();
    EXPECT_FLOAT_EQ(second.Owner()->Position().X, 17);
    EXPECT_GT(second.HealthController()->GetHealthPercentage(), 0.9);
    EXPECT_EQ(GameWorldStatsManager::Instance()->Coins(), coins);
    EXPECT_EQ(deaths, 0);
}

TEST_F(StructureSpawnWaveHookTest, ABossWaitsThereForTheFight) {
    // The boss is placed while the shop is still open, so he must survive half a second outside of
    // combat.
    GameStateManager::Instance()->SetGameState(GameState::Store);
    fight->Structure = Assets::Load<ScriptableTroop>("battle/troops/WolfBoss");
    fight->FightGearPower = 100;
    StructureSpawnWaveHook hook(fight, camera);
    hook.Execute({}, false).Forget();
    Wait(0.5);
    ASSERT_TRUE(hook.SpawnedStructure());
    EXPECT_TRUE(hook.SpawnedStructure()->HealthController()->IsAlive());
    EXPECT_FLOAT_EQ(hook.SpawnedStructure()->SpawnTransform()->Position().X, 17);
}

TEST_F(StructureSpawnWaveHookTest, ABossIsHitWhereHeStands) {
    fight->Structure = Assets::Load<ScriptableTroop>("battle/troops/WolfBoss");
    fight->FightGearPower = 1e6;
    camera->SetPosition({-15, 0, 0});
    StructureSpawnWaveHook hook(fight, camera);
    hook.Execute({}, false).Forget();
    const auto& boss = *hook.SpawnedStructure();
    Wait(0.5);
    int hits = 0;
    // Counts each change of health, so exactly two also means that nothing else hurt or healed the
    // boss meanwhile.
    const ScopedConnection counts =
        boss.HealthController()->OnHealthChanged.Add([&](TroopHealthController&, double) { ++hits; });
    const auto gear = MakeObject("{}");
    gear->SetPosition({0.5f, 3, 0});
    ReleaseSpell({.Template = Assets::Load<SceneObject>("battle/spells/Boomerang"),
                  .Position = gear->Position(),
                  .Power = 100,
                  .Sender = gear});
    Wait(3);
    EXPECT_EQ(hits, 2) << "on its way there, and on its way back";
}

}  // namespace
}  // namespace ombrik
