/*
 * Checks what a boss run is made of at a given number of victories: its board, the fights with
 * strengthened structures, the power of the enemies and the rewards. Each test writes the
 * victories into the save, enters the mode again and reads what was generated from it. The save
 * has to be written first, since the mode takes the level from there.
 */
#include "modes/boss/BossMode.h"

#include "common/names/ItemNames.h"
#include "items/currencies/CurrencyService.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/data/Format.h"
#include "run/generation/FightRules.h"
#include "run/generation/ScriptableLevel.h"
#include "tests/modes/Run.h"

namespace ombrik {
namespace {

class BossModeTest : public RunTest {
protected:
    // The number of victories, counted on through the tiers, and the run that follows.
    void Enter(int level) {
        // Ten victories make a tier. 19 becomes tier 1 with progress 9, and 20 becomes tier 2 with
        // progress 0.
        save->BossHardModeLevel["Wolf"] = level / 10;
        save->BossProgress["Wolf"] = level % 10;
        save->Save();
        const BossModeArgs args(Assets::Load<BossMissionSO>("campaign/bosses/Wolf"));
        service->SetModeAsync(GameplayMode::Boss, &args);
    }

    Ref<BossSave> save = GetData<BossSave>();
};

TEST_F(BossModeTest, HisBoardsTakeTurnsThroughAllTiers) {
    std::vector<std::string> questions;
    // Four tiers of ten. The boards go on in turn across tiers: level 10 begins a tier but has the
    // board of level 1, as 10 % 3 is 1.
    for (int level = 0; level < 40; ++level) {
        Enter(level);
        questions.push_back(Mode().GetLevelOn()->hintKey);
        EXPECT_EQ(questions.back(), questions[static_cast<std::size_t>(level) % 3]) << level;
    }
    // Without this, a single board for all levels would pass the loop above.
    EXPECT_EQ(std::set(questions.begin(), questions.end()).size(), 3u);
}

TEST_F(BossModeTest, BossAndMiniBossBearWhatTheirLevelSaysAndTheirCompanyDoesNot) {
    struct Case {
        int Level;
        std::set<std::size_t> Bosses;  // their fights
    };
    // Fights are counted from 0. Level 10 expects the same as level 0, one tier higher, while
    // level 4 has a fight with a boss in the middle and one at its end.
    for (const auto& [level, bosses] : {Case{0, {4}}, Case{10, {4}}, Case{4, {3, 6}}, Case{19, {4, 9}}}) {
        Enter(level);
        const auto& fights = Progress().AllFights();
        for (std::size_t fight = 0; fight < fights.size(); ++fight) {
            const auto* rule = fights[fight]->TryGetExtraFightRule<StructureHealthMultiplierComponent>();
            // A fight without the rule and one with a multiplier of 1 count alike: neither is
            // strengthened.
            EXPECT_EQ(rule && rule->GetStructureHealthMultiplier() > 1, bosses.contains(fight))
                << level << ", fight " << fight;
        }
    }
}

TEST_F(BossModeTest, SingleFightsOfALevelCanBeHarder) {
    const auto powers = [&] {
        // Enters again on each call, so the fights are generated with the factors as they are now.
        Enter(4);
        std::vector<double> all;
        for (const auto& fight : Progress().AllFights()) all.push_back(fight->FightGearPower);
        return all;
    };
    const auto& level = GetBossModeService()
                            ->ProgressionSubService()
                            .GetBossInfo(*Assets::Load<BossMissionSO>("campaign/bosses/Wolf"))
                            .Levels[4];
    // A reference into the loaded level, so the assignments below change what the next run is
    // generated from.
    auto& factors = const_cast<std::vector<float>&>(level.FightPower);
    factors = {1};
    const auto before = powers();
    // Fights beyond the list take its last factor. With the enemy power tripled, fight 0 has 1.5
    // times its former power, fight 1 three times, and fights 2 to 6 six times.
    factors = {0.5f, 1, 2};
    const_cast<float&>(level.EnemyPower) *= 3;
    const auto after = powers();
    ASSERT_EQ(after.size(), 7u);
    for (std::size_t fight = 0; fight < after.size(); ++fight)
        EXPECT_NEAR(after[fight], 3 * before[fight] * (fight < 2 ? factors[fight] : 2), 1e-3 * before[fight])
            << fight;
    EXPECT_THAT(Get<ICheatWaveInfoModeModule>().GenerateGameplayInfo(),
                testing::HasSubstr(Format("Enemy Power: {0}\n", after.front())));
}

TEST_F(BossModeTest, VictoriesPayGemsInPlaceOfGreenCoinsOnceAllSkillsAreLearnt) {
    // Reports that green coins have no use any more, which is what makes the rewards switch to
    // gems.
    GetWallet()->SetUse(ItemNames::GreenCoins, [] { return false; });
    GetData<GameParams>()->AnalyticsTracking = 10;
    const auto rewardsOf = [&](int level) {
        Enter(level);
        std::map<ItemNames, double> rewards;
        for (const IReward& reward : GetBossModeService()->ProgressionSubService().GetRewards(
                 *Assets::Load<BossMissionSO>("campaign/bosses/Wolf"), true))
            EXPECT_TRUE(rewards.emplace(reward.Item, reward.Amount).second);
        return rewards;
    };
    EXPECT_EQ(rewardsOf(0),
              (std::map<ItemNames, double>{{ItemNames::BlueCoins, 3000}, {ItemNames::Diamonds, 5}}));
    EXPECT_EQ(rewardsOf(4),
              (std::map<ItemNames, double>{{ItemNames::BlueCoins, 3600}, {ItemNames::Diamonds, 17}}));
}

}  // namespace
}  // namespace ombrik
