/*
 * Generates the fights of campaign levels and checks them against the rules of the mode, with
 * enemies taken from troop sets, from authored fights or from wave plans in JSON. Each test
 * adjusts configuration or assets first, then enters a level through FightsAt, which starts the
 * mode and returns the fights held by the progress service. Wave plans take one more step: the
 * provider has to be initialized after the texts are set and before the level starts. Several
 * tests also read the log, since bad data should be reported there without stopping the run.
 */
#include "progression/chests/ChestConfigs.h"
#include "run/generation/FightGeneratorService.h"

#include <algorithm>

#include "board/grid/ScriptableGridData.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/ServiceDependencyResolver.h"
#include "items/definitions/ScriptableTroop.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/LevelVariants.h"
#include "run/generation/ProgressService.h"
#include "run/generation/ScriptableDifficultyProfile.h"
#include "run/generation/ScriptableLevel.h"
#include "run/generation/WaveTacticsDataProvider.h"
#include "tests/modes/Run.h"

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Pointee;

class FightGeneratorServiceTest : public RunTest {
protected:
    // Starts the mode at that level of the campaign, and returns its fights.
    const std::vector<std::shared_ptr<FightDetail>>& FightsAt(int level) {
        // Scene and level are written to the run's parameters before the mode is set, because
        // starting the mode builds the fights from them. The result is a reference into the
        // progress service, so copy it if it has to outlast the next call.
        const auto campaign = CurrentChaptersProgression();
        std::tie(params->SceneOn, variables->Level) = campaign->RetrieveChapterAndLevelFrom(level);
        params->AnalyticsTracking = level;
        service->SetModeAsync(GameplayMode::Default);
        return Progress().AllFights();
    }
    static std::vector<std::string> Names(const FightDetail& fight) {
        std::vector<std::string> names;
        for (const auto& enemy : fight.Enemies) names.push_back(enemy.Character->Name());
        return names;
    }
};

TEST_F(FightGeneratorServiceTest, EveryLevelOfTheCampaignHasSoundFights) {
    const int levels = CurrentChaptersProgression()->TotalLevels();
    EXPECT_GE(levels, 25);
    std::set<std::string> ids;
    for (int level = 0; level < levels; ++level) {
        SCOPED_TRACE(level);

        const auto& fights = FightsAt(level);
        // The set refuses a duplicate, so this fails as soon as two levels share an ID.
        EXPECT_TRUE(ids.insert(Mode().GetLevelOn()->ID).second) << Mode().GetLevelOn()->ID;
        for (const auto& fight : fights) {
            SCOPED_TRACE(fight->FightIndex());
            if (!Mode().GetLevelOn()->DoUseCustomFights)
                EXPECT_EQ(fight->ValueOfFight, 20 + 2 * fight->FightIndex());
            // A fight without enemies is sound as long as it has a structure to break.
            EXPECT_TRUE(fight->HasStructure() || !fight->Enemies.empty());
            EXPECT_GT(fight->FightGearPower, 0);
            for (const auto& enemy : fight->Enemies) {
                EXPECT_GE(enemy.Delay, 0);
                EXPECT_EQ(enemy.Power, fight->FightGearPower);
            }
        }
        // A structure closes the last fight of levels with ten or more fights, and of no shorter
        // ones. The first fight never has one.
        EXPECT_EQ(fights.back()->HasStructure(), Progress().FightCount() >= 10);
        EXPECT_FALSE(fights.front()->HasStructure());
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(FightGeneratorServiceTest, WhoBeginsTheCampaignAnewMeetsOtherEnemiesForTheSameCoins) {
    std::set<TroopCategory> met;
    const int levels = CurrentChaptersProgression()->TotalLevels();
    for (int level = 0; level < levels; ++level) {
        SCOPED_TRACE(level);
        // Plain auto makes copies here. With references, both names would refer to the fights of
        // the second call. Level numbers from the total onwards are the second round: with 25
        // levels, 25 would be the first level again.
        const auto first = FightsAt(level), again = FightsAt(levels + level);
        ASSERT_EQ(again.size(), first.size());
        for (std::size_t i = 0; i < first.size(); ++i)
            EXPECT_EQ(again[i]->ValueOfFight, first[i]->ValueOfFight);
        EXPECT_NE(Names(*again.back()), Names(*first.back()));
        EXPECT_EQ(again.back()->HasStructure(), first.back()->HasStructure());
        // In the second round, a rule that raises structure health is present in exactly those
        // levels whose last fight has a structure.
        const bool isFirmer = std::ranges::any_of(again, [](const auto& fight) {
            return fight->template TryGetExtraFightRule<StructureHealthMultiplierComponent>() != nullptr;
        });
        EXPECT_EQ(isFirmer, again.back()->HasStructure());
        for (const auto& fight : again)
            for (const auto& enemy : fight->Enemies) met.insert(enemy.Character->GetEnemyCategory());
    }
    EXPECT_TRUE(met.contains(TroopCategory::Healer));
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(FightGeneratorServiceTest, AMiniBossWhoTakesTheGatesPlaceBearsWhatHisLevelSays) {
    GetRemoteConfiguration<DailyChestConfig>()->Enable = false;  // or gems in its chests keep him away
    int met = 0, hisLevel = 0;
    const int levels = CurrentChaptersProgression()->TotalLevels();
    for (int level = levels; level < 2 * levels; ++level) {
        for (const auto& fight : FightsAt(level)) {
            if (!fight->HasStructure() || !fight->Structure->IsMiniBoss) continue;
            SCOPED_TRACE(level);
            ++met;
            // Remembers the last level where such a boss was met, to visit it again below with the
            // chests enabled.
            hisLevel = level;
            const auto profile = Mode().GetLevelOn()->difficultyProfile;
            EXPECT_EQ(fight->StructureHealthMultiplier(),
                      profile->miniBossHealthCurve.Evaluate(static_cast<float>(fight->FightIndex())));
        }
    }
    // Keeps the checks inside the loop from passing merely because no boss ever turned up.
    EXPECT_GT(met, 3);
    GetRemoteConfiguration<DailyChestConfig>()->Enable = true;
    for (const auto& fight : FightsAt(hisLevel))
        EXPECT_FALSE(fight->HasStructure() && fight->Structure->IsMiniBoss)
            << "nobody needs the gems that he brings";
}

TEST_F(FightGeneratorServiceTest, ALevelAlwaysHasTheSameFights) {
    const auto first = Names(*FightsAt(7).back());
    // The names were copied into strings, so starting the level again can't change what is
    // compared.
    EXPECT_EQ(Names(*FightsAt(7).back()), first);
}

TEST_F(FightGeneratorServiceTest, AuthoredFightsAreCopiedForEachRun) {
    const auto level = Mode().GetLevelOn();
    level->DoUseCustomFights = true;
    // Both are authored with index 0. The run numbers its copies by position, so the second one
    // reports index 1.
    level->allFights = {std::make_shared<FightDetail>(50, 0), std::make_shared<FightDetail>(60, 0)};
    const auto fights = FightsAt(0);
    ASSERT_EQ(fights.size(), 2u);
    EXPECT_EQ(fights[1]->ValueOfFight, 60);
    EXPECT_EQ(fights[1]->FightIndex(), 1);
    fights[1]->SetNumberKilled(3);
    // The kill was counted on the run's copy and the authored fight still has none. Sharing the
    // object would carry progress over into the next run.
    EXPECT_EQ(level->allFights[1]->NumberKilled(), 0);
    // The level asset itself was edited above, so the assets are reset to keep custom fights out
    // of other tests.
    Assets::Reset();
}

TEST_F(FightGeneratorServiceTest, TacticsPlanEveryEnemy) {
    GetRemoteConfiguration<WaveGenerationConfig>()->UseNewWaveGeneration = true;
    const auto waves = GetRemoteConfiguration<WavesConfig>();
    waves->ShouldOverride = true;
    // Delays are relative and add up: the Cavemen come at 1 and 1.5 seconds, and the CaveBat 2
    // seconds after the last of them, at 3.5. The rule with the unknown unit is skipped with its 9
    // seconds.
    waves->WaveConfigurationsJson = R"({"configurations": [{"configId": "Duel", "power": 70, "spawnRules": [
        {"unitId": "Caveman", "quantity": 2, "startRuleDelay": 1, "betweenUnitDelay": 0.5},
        {"unitId": "Nobody", "quantity": 2, "startRuleDelay": 9},
        {"unitId": "CaveBat", "quantity": 1, "startRuleDelay": 2}]}]})";
    // The levels are listed out of order on purpose, as the lookup must not rely on their order.
    waves->LevelWavesJson = R"({"levels": [
        {"levelIndex": 20, "waves": [{"waveIndex": 4, "configId": "Gone"}, {"waveIndex": 0, "configId": "Duel"}]},
        {"levelIndex": 2, "waves": [{"waveIndex": 2, "configId": "Duel"}]}]})";
    const auto provider = BaseGameContext::Get<WaveTacticsDataProvider>();
    EXPECT_TRUE(provider->InitializeAsync().IsDone());

    EXPECT_FALSE(provider->TryGetLevelEntry(1));
    // A level without an entry of its own uses the nearest one below it: 19 falls back to 2, and
    // 24 to 20. Level 1 has nothing below it and gets none. Waves work alike, so wave 9 finds the
    // entry for wave 4.
    EXPECT_EQ(provider->TryGetLevelEntry(19)->LevelIndex, 2);
    EXPECT_EQ(provider->GetWaveEntry(*provider->TryGetLevelEntry(24), 9)->ConfigId, "Gone");
    // Level 3 uses the entry of level 2. Its single wave entry has index 2, and yet it serves the
    // first fight too. This reference is good until the next call of FightsAt, so all checks on it
    // come before that.
    const auto& fight = *FightsAt(3).front();
    EXPECT_THAT(Names(fight), ElementsAre("Caveman", "Caveman", "CaveBat"));
    EXPECT_FLOAT_EQ(fight.Enemies[1].Delay, 1.5f);
    EXPECT_FLOAT_EQ(fight.Enemies[2].Delay, 3.5f);
    EXPECT_EQ(fight.Enemies[2].Power, 70);
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::Contains(HasSubstr("unknown unit 'Nobody'")));
    FightsAt(20);
    EXPECT_THAT(log.Messages(LogLevel::Error),
                testing::Contains("Level 20 wave 4 references unknown wave configuration 'Gone'."));
    // Where nothing is planned, enemies are as strong as usual.
    for (const int level : {1, 20}) {
        for (const auto& each : FightsAt(level)) EXPECT_GT(each->FightGearPower, 0) << level;
    }
}

TEST_F(FightGeneratorServiceTest, AFightOfBillionsIsCutShort) {
    GetRemoteConfiguration<WaveGenerationConfig>()->UseNewWaveGeneration = true;
    const auto waves = GetRemoteConfiguration<WavesConfig>();
    waves->ShouldOverride = true;
    waves->WaveConfigurationsJson = R"({"configurations": [{"configId": "Flood", "power": 70, "spawnRules": [
        {"unitId": "Caveman", "quantity": 2000000000}, {"unitId": "CaveBat", "quantity": 1}]}]})";
    waves->LevelWavesJson =
        R"({"levels": [{"levelIndex": 0, "waves": [{"waveIndex": 0, "configId": "Flood"}]}]})";
    EXPECT_TRUE(BaseGameContext::Get<WaveTacticsDataProvider>()->InitializeAsync().IsDone());
    // Two billion Cavemen and a CaveBat are asked for, and the list stops at 1000 entries, so a
    // mistyped quantity can't exhaust memory.
    EXPECT_EQ(FightsAt(0).front()->Enemies.size(), 1000u);
}

TEST_F(FightGeneratorServiceTest, BrokenRemoteTextsEndNothing) {
    const auto waves = GetRemoteConfiguration<WavesConfig>();
    waves->ShouldOverride = true;
    // The first text is valid JSON with unusable content, the second breaks off after one
    // character. Both must lead back to the packaged files, which the warnings name.
    waves->WaveConfigurationsJson = R"({"Configurations": [{"Power": "much"}]})";
    waves->LevelWavesJson = "{";
    const auto provider = BaseGameContext::Get<WaveTacticsDataProvider>();
    EXPECT_TRUE(provider->InitializeAsync().IsDone());
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "campaign/WaveConfigurations.txt"));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "campaign/LevelWaves.txt"));
    GetRemoteConfiguration<WaveGenerationConfig>()->UseNewWaveGeneration = true;
    for (const int level : {0, 10, 24}) {  // levels from the package
        for (const auto& fight : FightsAt(level)) EXPECT_GT(fight->FightGearPower, 0);
        // The packaged plans have to be consistent in themselves: each wave of these levels must
        // name a configuration that exists.
        for (const WaveEntry& wave : provider->TryGetLevelEntry(level)->Waves)
            EXPECT_TRUE(provider->TryGetWaveConfiguration(wave.ConfigId)) << wave.ConfigId;
    }
    EXPECT_THAT(log.Messages(LogLevel::Error), testing::IsEmpty());
}

TEST_F(FightGeneratorServiceTest, LevelsCanGetOtherBoardsFromAfar) {
    const auto layouts = GetRemoteConfiguration<LevelLayoutsOverrideConfig>();
    layouts->GridPresetOverridesByLevelJson = R"({"7": "Frost", "8": "Forst"})";
    // The text is parsed here, so a change to it takes effect for lookups after this call.
    layouts->OnRead();
    const ScriptableLevel level;
    EXPECT_EQ(level.GetGridDataOverride(7), Assets::Load<ScriptableGridData>("board/grids/Frost"));
    // A board name that doesn't exist gives no override and a warning, while the valid entry for
    // level 7 still works.
    EXPECT_FALSE(level.GetGridDataOverride(8));
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "level 8 has no board \"Forst\""));
}

}  // namespace
}  // namespace ombrik
