/*
 * Checks the battle pass XP that a list of ten fights yields, for the whole list as well as for a
 * run that got only part of the way.
 */
#include "common/config/MainBattlePassRemoteConfig.h"
#include "run/bookkeeping/BattlePassXPCalculator.h"

#include "run/generation/FightDetail.h"
#include "tests/Battle.h"

namespace ombrik {
namespace {

TEST_F(BattlefieldTest, AWaveIsWorthMoreWithAStructureABossOrAtTheEnd) {
    BattlePassXPCalculator::Fights fights;
    for (int i = 0; i < 10; ++i) fights.push_back(std::make_shared<FightDetail>(20, i));
    // The structure, the boss and the last fight sit at indices 4, 8 and 9, so no wave stands out
    // for two reasons at once.
    fights[4]->Structure = Assets::Load<ScriptableTroop>("campaign/Structures/MeadowGate");
    fights[8]->Structure = Assets::Load<ScriptableTroop>("battle/troops/WolfBoss");
    const MainBattlePassRemoteConfig config;
    EXPECT_EQ(BattlePassXPCalculator::ComputeXPFromFightDetails(fights, config), 13);
    EXPECT_EQ(BattlePassXPCalculator::ComputeXP(fights, 5, 0.5f, config), 6);
    EXPECT_EQ(BattlePassXPCalculator::ComputeXP(fights, 0, 0.5f, config), 0);
    EXPECT_EQ(BattlePassXPCalculator::ComputeXP({}, 3, 1, config), 0);
}

}  // namespace
}  // namespace ombrik
