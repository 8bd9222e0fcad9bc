/*
 * Follows one siege tower through a fight, a defeat and a revival, to check how the module turns
 * the tower's health into the ratio and lives the rest of the run works with.
 */
#include "modes/modules/HealthModules.h"

#include "battlefield/structures/SiegeTowerPlayer.h"
#include "items/skills/CurrencyService.h"
#include "tests/Battle.h"
#include "tests/Content.h"

namespace ombrik {
namespace {

TEST_F(BattlefieldTest, ASiegeTowersHealthStandsForThePlayers) {
    const auto tower =
        MakeObject(R"({"use": "battle/Stander", "SiegeTowerPlayer": {}})")->GetComponent<SiegeTowerPlayer>();
    Assets::Load<ScriptableTroop>("battle/troops/Caveman")
        ->InitializeTroop(*tower, true, 100, 1, 1, SuperHyperTier::None, Vec3{});
    // Has to be set before the fight starts, as it raises the maximum from 100 to 120.
    GetCurrencyService()->SkillIDDictionary.at(SkillID::PlayerHealth)->SetValue(20);

    HeroBuildingHealthModeModule module;
    // Without a tower the ratio counts as full.
    EXPECT_EQ(module.GetRemainingHealthRatio(), 1);
    module.InitializeTowerHP(tower, 100);
    module.OnFightStarted();
    EXPECT_EQ(tower->HealthController->MaxHealth(), 120);
    // Leaves 72 of 120, a ratio of 0.6. The lost 0.4 is reported as 4 lives, so a full bar stands
    // for ten.
    tower->HealthController->IncrementHealth(-48);
    EXPECT_FLOAT_EQ(module.GetLivesLostLastFight(), 4);
    EXPECT_FLOAT_EQ(module.GetRemainingHealthRatio(), 0.6f);
    tower->HealthController->InstantKillThis();
    module.Revive();
    // A revival gives back half of the maximum of 120.
    EXPECT_EQ(tower->HealthController->Health(), 60);
    EXPECT_TRUE(tower->HealthController->IsAlive());
    // The skill belongs to the service and not to this module, so the test puts it back.
    GetCurrencyService()->SkillIDDictionary.at(SkillID::PlayerHealth)->ResetSkill();
}

}  // namespace
}  // namespace ombrik
