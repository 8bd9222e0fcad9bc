#include "modes/modules/CampaignModules.h"

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Numbers.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/ScriptableLevel.h"
#include "run/rules/GameplayService.h"
#include "run/rules/ModeDifficultySettings.h"

namespace ombrik {

int DefaultCoinModeModule::GetStartingCoins() const {
    const auto& table = GetRemoteConfiguration<ABDifficultyByLevel>()->StartingCoin;
    return table.empty() ? _mode.GetLevelOn()->StartingCoins : EntryAt(table, _mode.GetProgressionLevel());
}

// After a victory the player's progress has moved on already, so the level before it is the one that was won.
void DefaultRewardModeModule::GivePendingRewards(float fightPercent) {
    const bool isWon = fightPercent >= 1;
    GetDataProvider()->Rewards().GivePendingLevelReward(
        _mode.GetProgressionLevel() - (isWon ? 1 : 0), isWon,
        isWon ? TransactionLocation::LevelWinningRewards : TransactionLocation::LevelLosingRewards);
}

void DefaultAnalyticsModeModule::Notify(bool isWin, bool isBossLevel) {
    NotificationEventData data;
    data.SetValue("isBossLevel", isBossLevel);
    GetNotificationService()->Notify(isWin ? NotificationGameplay::GameWon : NotificationGameplay::GameLost,
                                     data);
}

std::string CheatWaveInfoModeModule::GenerateGameplayInfo() const {
    const auto& mode = *CurrentMode();
    const auto& settings = mode.GetDifficultySettings();
    const int level = mode.GetProgressionLevel(), chapterLevel = mode.GetChapterLevel();
    const int fight = GameProgressManager::Instance()->FightIndex();

    const auto specific = settings.TryGetLevelSpecificWavesMultipliers(level);
    const auto isSpecific = [&](int index) { return specific && index < std::ssize(*specific); };
    const double multiplier =
        isSpecific(fight) ? (*specific)[fight] : settings.GetFightPowerMultiplier(chapterLevel, fight);
    std::string multipliers;
    for (int index = 0; const float usual : settings.GetLevelWavesMultipliers(chapterLevel)) {
        multipliers += (index > 0 ? ", " : "") + NumberToText(isSpecific(index) ? (*specific)[index] : usual);
        ++index;
    }

    const double minimum = settings.GetMinimumGearPower(level), maximum = settings.GetMaximumGearPower(level);
    const double total = settings.GetTotalPower();
    const int required = settings.GetRequiredPlayerPower(level);
    const float shortfall =
        total >= required ? 0 : Clamp01(static_cast<float>((required - total) / settings.PowerThreshold()));
    const double powerInRange = minimum + (maximum - minimum) * shortfall;
    return Format("Level: {0} (Index: {1})\n", level + 1, level) +
           Format("Level requirement: {0}\n", required) + Format("Player Power: {0}\n", total) +
           Format("Wave Multipliers: [{0}]\n", multipliers) +
           Format("Wave Multiplier: {0}\n", static_cast<float>(multiplier)) +
           Format("Power Range: [{0}, {1}]\n", minimum, maximum) +
           Format("Power in Range: {0}\n", powerInRange) +
           Format("Enemy Power: {0}\n", multiplier * powerInRange);
}

}  // namespace ombrik
