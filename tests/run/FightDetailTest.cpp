/*
 * Checks a fight's bookkeeping and the rules that change an endless fight from one sub-wave to the
 * next. The rules are plain functions of the wave index, so they are tested without a game.
 */
#include "run/generation/FightDetail.h"

#include <gmock/gmock.h>

#include "platform/core/Log.h"

namespace ombrik {
namespace {

template <class T, class Function>
std::vector<T> ForWaves(int count, Function function) {
    std::vector<T> values;
    for (int wave = 0; wave < count; ++wave) values.push_back(function(wave));
    return values;
}

TEST(FightDetailTest, AnswersWithTheFirstRuleOfATypeAndTellsWhatWasSet) {
    FightDetail fight(20, 3);
    EXPECT_EQ(fight.TryGetExtraFightRule<FightEnemyPowerComponent>(), nullptr);
    fight.AddExtraFightRules({std::make_shared<FightSpawningComponent>(1, std::vector<float>{}, Vec2{}),
                              std::make_shared<FightEnemyPowerComponent>(2, std::vector<float>{}),
                              std::make_shared<FightEnemyPowerComponent>(3, std::vector<float>{})});
    EXPECT_EQ(fight.TryGetExtraFightRule<FightEnemyPowerComponent>()->GetPowerEvolution(0), 2);

    int told = 0;
    fight.OnNumberKilledChanged.Add([&](int number) { told = number; });
    fight.SetNumberKilled(-2);
    EXPECT_EQ(fight.NumberKilled(), 0);
    // The stored number is held at zero or above, but listeners are told the raw value that was
    // passed in.
    EXPECT_EQ(told, -2);
}

TEST(FightRulesTest, ChangeFromSubWaveToSubWave) {
    using testing::ElementsAre, testing::FloatEq;
    const FightSpawningComponent spawning(10, {3, 4}, {1, 1});
    // Wave 0 takes the first delay. Later ones take the list entry at wave modulo length: 1 gives
    // 4, 2 gives 3, 3 gives 4.
    EXPECT_THAT(ForWaves<float>(4, [&](int wave) { return spawning.GetDelayBetweenWaves(wave); }),
                ElementsAre(10, 4, 3, 4));
    EXPECT_EQ(FightSpawningComponent(10, {}, {}).GetDelayBetweenWaves(0), 5);

    const FightEnemyPowerComponent power(1, {0.1f, 0.2f});
    // Steps add up and the list repeats: 1, +0.1, +0.2, +0.1, +0.2.
    EXPECT_THAT(ForWaves<float>(5, [&](int wave) { return power.GetPowerEvolution(wave); }),
                ElementsAre(1, FloatEq(1.1f), FloatEq(1.3f), FloatEq(1.4f), FloatEq(1.6f)));

    const EnemiesWaveSpawnComponent enemies(nullptr, 1, 3, {0, 2, -5});
    // Steps add up from wave 0 on: 3 + 0, then + 2, then - 5. That would be 0, but the count never
    // falls below 1.
    EXPECT_THAT(ForWaves<int>(4, [&](int wave) { return enemies.GetNumberOfEnemies(wave); }),
                ElementsAre(3, 5, 1, 1));
    // Huge counts are capped at 1000.
    EXPECT_EQ(EnemiesWaveSpawnComponent(nullptr, 1, 2'000'000'000, {1}).GetNumberOfEnemies(0), 1000);
    LogCapture log;
    EXPECT_EQ(EnemiesWaveSpawnComponent(nullptr, 1, 0, {0}).GetNumberOfEnemies(2), 1);
    EXPECT_TRUE(log.Contains(LogLevel::Error, "ini num of e = 0; wave index = 2"));
}

}  // namespace
}  // namespace ombrik
