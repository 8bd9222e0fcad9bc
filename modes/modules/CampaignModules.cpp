#include "modes/modules/CampaignModules.h"

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Numbers.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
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

    const double multiplier = settings.GetMultiplier(level, chapterLevel, fight);
    std::string multipliers;
    for (int index = 0; index < std::ssize(settings.GetLevelWavesMultipliers(chapterLevel)); ++index)
        multipliers += (index > 0 ? ", " : "") +
                       NumberToText(static_cast<float>(settings.GetMultiplier(level, chapterLevel, index)));
    const double power = settings.GetEnemyPower(level);
    return Format("Level: {0} (Index: {1})\n", level + 1, level) +
           Format("Level requirement: {0}\n", settings.GetRequiredPlayerPower(level)) +
           Format("Player Power: {0}\n", settings.GetTotalPower()) +
           Format("Wave Multipliers: [{0}]\n", multipliers) +
           Format("Wave Multiplier: {0}\n", static_cast<float>(multiplier)) +
           Format("Power Range: [{0}, {1}]\n", settings.GetMinimumGearPower(level),
                  settings.GetMaximumGearPower(level)) +
           Format("Power in Range: {0}\n", power) +
           // Includes what the mode adds by itself, such as the power of a boss's level.
           Format("Enemy Power: {0}\n", GameProgressManager::Instance()->CurrentFight()->FightGearPower);
}

}  // namespace ombrik
