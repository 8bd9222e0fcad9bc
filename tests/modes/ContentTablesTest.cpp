/*
 * Compares content tables that are kept apart but have to agree in length, index or item name. One
 * side mostly comes from packaged assets or a service that reads them, the other from the remote
 * configuration or the server's content. The tests play no fights, so a failure points to data,
 * and the messages name the entry or the file to correct. Whoever adds a level, floor, boss or
 * deal has to extend each table that is counted here.
 */
#include <set>

#include "commerce/deals/DailyDealsRemoteConfig.h"
#include "commerce/deals/DailyDealsService.h"
#include "common/config/Difficulty.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeService.h"
#include "modes/tower/TowerModeConfig.h"
#include "modes/tower/TowerModeService.h"
#include "platform/content/Assets.h"
#include "run/generation/ChapterSettings.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"
#include "run/generation/ScriptableLevel.h"
#include "run/generation/TroopSetSO.h"
#include "server_client/local/ServerContent.h"
#include "tests/modes/Tower.h"

namespace ombrik {
namespace {

// Checks the packaged tables of bosses, tower and daily deals against each other.
using ContentTablesTest = GameTest;

TEST_F(ContentTablesTest, EachLevelOfTheCampaignHasItsStrengthInAllRounds) {
    const auto campaign = BaseGameContext::Get<ProgressService>()->ProgressionSettings();
    const int levels = campaign->TotalLevels();
    // An insert that finds the id already there returns false, which exposes two levels sharing
    // one.
    std::set<std::string> ids;
    for (const auto& chapter : campaign->Chapters)
        for (const auto& level : chapter->Levels)
            EXPECT_TRUE(ids.insert(level->ID).second)
                << level->Path() << " has the id and so the fights of another level";
    const auto difficulty = GetRemoteConfiguration<ABDifficultyByLevel>();
    for (const auto* powers :
         {&difficulty->RequiredPlayerPower, &difficulty->MinimumGearPower, &difficulty->MaximumGearPower})
        EXPECT_EQ(std::ssize(*powers), 678) << "ABDifficultyByLevel in assets/sdk/LocalSdk.json";
    // The boards come again with the same fights, against players who have grown.
    const auto multipliers = difficulty->GetLevelSpecificWavePowerMultiplers();
    SCOPED_TRACE(
        "assets/sdk/LocalSdk.json: a new level has a place in each round of ABDifficultyByLevel, and in its "
        "BoardsOfARound");
    // Compares each round with the next, from the second round on. With 100 levels, entry 100
    // would be held against 200, and the last pair would be 577 and 677. The bound keeps the later
    // index inside the 678 entries.
    for (int level = levels; level + levels < 678; ++level) {
        // The weakest gear of a level may stay the same from round to round but never get weaker.
        ASSERT_GE(difficulty->MinimumGearPower[level + levels], difficulty->MinimumGearPower[level]) << level;
        const auto now = multipliers.find(level), later = multipliers.find(level + levels);
        // Either both rounds have special multipliers for this level or neither has. If both do,
        // they need equally many, since the fights are the same.
        ASSERT_EQ(now == multipliers.end(), later == multipliers.end()) << level;
        if (now != multipliers.end()) ASSERT_EQ(now->second.size(), later->second.size()) << level;
    }
}

TEST_F(ContentTablesTest, EachFloorOfTheTowerHasItsStrengthAndEachCheckpointItsTier) {
    OpenTower();
    const auto tower = GetTowerModeService();
    const auto floors = static_cast<std::size_t>(tower->GetFloorCount());
    const auto& difficulty =
        GetRemoteConfiguration<ABTowerModeDifficulty>()->TowerModeNakamaConfig().Difficulty;
    // Each floor needs an entry of its own in all three lists, so adding a floor means extending
    // each of them.
    EXPECT_EQ(difficulty.FloorXMultipliers.size(), floors)
        << "FloorXMultiplierJson in assets/sdk/LocalSdk.json";
    EXPECT_EQ(difficulty.FloorXMinPowerMultipliers.size(), floors) << "FloorXMinPowerMultiplier, there";
    EXPECT_EQ(difficulty.FloorXMaxPowerMultipliers.size(), floors) << "FloorXMaxPowerMultiplier, there";
    const auto armies = std::ssize(Assets::Load<TroopSetsSO>("campaign/tower/TroopSets")->TroopSets);
    for (const auto& floor : tower->GetCurrentChapterData().Floors) {
        // The index counts from zero, so it has to stay below the number of armies.
        EXPECT_LT(floor.TroopSetIndex, armies) << "floor " << floor.FloorIndex;
        for (const auto& tier : floor.LevelRewards)
            for (const auto& reward : tier.LevelRewards)
                EXPECT_TRUE(GetItemService()->TryGet(reward.Id)) << "floor " << floor.FloorIndex;
    }
    for (const auto& feature : Assets::Load<ServerContent>("server/Content")->Features) {
        if (feature.Name != "tower") continue;
        // The pass has one tier for each checkpoint, so the two change together.
        EXPECT_EQ(feature.Configuration.At("Tiers").AsArray().size(), tower->GetCheckpointCount())
            << "tiers of the tower's pass in assets/server/Content.json";
    }
}

TEST_F(ContentTablesTest, EachBossHasFortyLevelsThatPay) {
    std::size_t bosses = 0;
    for (const auto& mission :
         Assets::Load<BossMissionSettingsSO>("campaign/bosses/Missions")->AllBossMissions) {
        // Foreshadowed bosses are left out of the count too, so they need no room in the
        // difficulty tables below.
        if (mission->IsForeshadowed) continue;
        ++bosses;
        const BossInfo& boss = GetBossModeService()->ProgressionSubService().GetBossInfo(*mission);
        // Levels and rewards are parallel lists, where one index stands for the same level in
        // both.
        EXPECT_EQ(boss.Levels.size(), 40u) << boss.Name;
        EXPECT_EQ(boss.Rewards.size(), 40u) << boss.Name;
        for (std::size_t level = 0; level < boss.Rewards.size(); ++level)
            for (const auto& reward : boss.Rewards[level])
                EXPECT_TRUE(GetItemService()->TryGet(reward.Item)) << boss.Name << ", level " << level + 1;
        for (const auto& level : boss.Levels) EXPECT_GT(level.NumberOfFights, 0) << boss.Name << level.Level;
    }
    // Each boss begins ten levels after the one before.
    const auto difficulty = GetRemoteConfiguration<BossModeDifficultyByLevel>();
    // The last boss begins at 10 * (bosses - 1) and needs 40 entries, which adds up to 10 *
    // (bosses + 3). Five bosses would need 80: the fifth begins at 40 and ends with 79.
    for (const std::size_t values :
         {difficulty->RequiredPlayerPower.size(), difficulty->MinimumGearPower.size(),
          difficulty->MaximumGearPower.size()})
        EXPECT_EQ(values, 10 * (bosses + 3)) << "BossModeDifficultyByLevel in assets/sdk/LocalSdk.json";
}

TEST_F(ContentTablesTest, EachDayHasThreeDealsOfThingsThatThereAre) {
    for (int weekday = 0; weekday < 7; ++weekday) {
        const std::string day = DailyDealsService::ToDayKey(weekday);
        for (const char* pack : DailyDealsService::PACK_IDS) {
            const auto rewards = GetDailyDealsService()->GetDealByDay(day, pack);
            EXPECT_FALSE(rewards.empty()) << day << " has no " << pack;
            // Rewards are stored by name, so a misspelt one shows up only when it is looked up
            // among the items.
            for (const auto& reward : rewards)
                EXPECT_TRUE(EnumFromName<ItemNames>(reward.Type, true))
                    << day << ", " << pack << ": there is no item " << reward.Type;
        }
    }
}

}  // namespace
}  // namespace ombrik
