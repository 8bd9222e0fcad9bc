/*
 * Adjusts fights, coins, rewards, analytics and gear discounts for boss missions. Fight setup
 * takes its multipliers from the level table, by the position counted through the tiers.
 * GivePendingRewards collects the rewards and, after a victory, moves that position on, so
 * whatever should describe the fight just won has to be read before it.
 */
#include "modes/boss/BossModules.h"

#include <cmath>

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "modes/boss/BossMode.h"
#include "modes/boss/BossModeService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/config/WaveGenerationConfig.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ScriptableLevel.h"

namespace ombrik {

BossFightModeModule::BossFightModeModule(const BossMode& mode)
    : DefaultFightModeModule(mode), _bossMode(mode) {}

std::vector<int> BossFightModeModule::GetStructureWaves() const {
    return GetRemoteConfiguration<WaveGenerationConfig>()->GetBossStructureWaves(_mode.GetNumberOfWave());
}

const BossLevel& BossFightModeModule::LevelOfTier() const {
    return GetBossModeService()->ProgressionSubService().GetBossLevelOfTier(_bossMode.CurrentMission());
}

std::vector<std::shared_ptr<FightDetail>> BossFightModeModule::GetAllFights() {
    auto fights = DefaultFightModeModule::GetAllFights();
    for (const auto& fight : fights) {
        // The last fight is the boss himself and takes BossHealth with or without a structure.
        // Earlier fights take MiniBossHealth if they have a structure and get no rule otherwise.
        // An empty list skips the loop, so back() isn't reached.
        const bool isBoss = fight == fights.back();
        if (!isBoss && !fight->HasStructure()) continue;
        fight->AddExtraFightRule(std::make_shared<StructureHealthMultiplierComponent>(
            isBoss ? LevelOfTier().BossHealth : LevelOfTier().MiniBossHealth));
    }
    return fights;
}

GearPowerRange BossFightModeModule::CalculateWavesPower(
    const IMode& mode, const std::vector<std::shared_ptr<FightDetail>>& fights) {
    // Runs first, as the loop below scales the power found on the fights afterwards. Example:
    // power 100, EnemyPower 1.5 and FightPower {1, 1.2} make 100 * 1.5 * 1.2 = 180 for the second
    // fight. The returned range doesn't include these factors.
    const auto range = DefaultFightModeModule::CalculateWavesPower(mode, fights);
    const auto& level = LevelOfTier();
    for (int i = 0; i < std::ssize(fights); ++i)
        fights[i]->SetPower(fights[i]->FightGearPower * level.EnemyPower * EntryAt(level.FightPower, i));
    return range;
}

int BossCoinModeModule::GetStartingCoins() const {
    const auto& table = GetRemoteConfiguration<BossModeDifficultyByLevel>()->StartingCoin;
    // An empty remote table leaves the choice to the level's own StartingCoins.
    return table.empty() ? _mode.GetLevelOn()->StartingCoins : EntryAt(table, _mode.GetProgressionLevel());
}

void BossRewardModeModule::GivePendingRewards(float fightPercent) {
    const bool isWon = fightPercent >= 1;
    const auto& mission = _bossMode.CurrentMission();
    auto& progression = GetBossModeService()->ProgressionSubService();
    // Has to come before the increment, after which the next level's rewards would be read.
    const auto rewards = progression.GetRewards(mission, isWon);
    if (isWon) progression.IncrementBossLevel(mission);
    for (const auto& reward : rewards) {
        // Rounds down: an amount of 7 at a fightPercent of 0.5 makes 3.5 and pays 3.
        GetItemService()->Reward().AddPending(
            reward.Item, std::floor(reward.Amount * fightPercent),
            isWon ? TransactionLocation::BossRewards : TransactionLocation::LevelLosingRewards);
    }
}

float BossRewardModeModule::GetRewardProgress() const {
    return _settings->BonusLevelCurveOverride.Evaluate(GameProgressManager::Instance()->GetFightProgress());
}

Json BossAnalyticsModeModule::CollectExtraEventData() const {
    const auto service = GetBossModeService();
    const auto& mission = *service->CurrentBossMission();
    const auto& progression = service->ProgressionSubService();
    // Levels count from 0 inside and from 1 in the event, so a locked boss reports 0.
    const Json boss = Json::Members{{"id", mission.LevelID},
                                    {"current_level", progression.GetCurrentLevel(mission) + 1},
                                    {"max_level", progression.GetBossInfo(mission).NbLevelsPerHardcoreMode},
                                    {"revive_count", GameProgressManager::Instance()->FailCount()},
                                    {"ng_level", progression.GetHardModeLevel(mission)}};
    // The boss goes in as JSON text, not as a nested object.
    Json data = Json::Members{{"chapter", progression.GetBossLevelIndex(mission)}, {"boss", boss.ToText()}};
    if (service->AB_BossTicketSystemActivated()) {
        data.Set("boss_ticket_count", GetWallet()->GetAmount(ItemNames::BossModeTicket));
        data.Set("boss_ticket_max", static_cast<double>(service->Config().MaxTicketCapping));
    }
    return data;
}

int BossGearDiscountModeModule::ComputeExtraDiscountChance() const {
    // The extra is flat: two fails and twenty fails both give 10.
    return GetData<GameParams>()->NumFails >= 2 ? 10 : 0;
}

}  // namespace ombrik
