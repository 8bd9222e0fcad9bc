#include "modes/modules/CampaignModules.h"

#include "common/config/Difficulty.h"
#include "common/config/Tables.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "framework/RemoteConfigService.h"
#include "items/balancing/DataProvider.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ScriptableLevel.h"

namespace ombrik {

int DefaultCoinModeModule::GetStartingCoins() const {
    const auto& table = GetRemoteConfiguration<ABDifficultyByLevel>()->StartingCoin;
    return table.empty() ? _mode.GetLevelOn()->StartingCoins : EntryAt(table, _mode.GetProgressionLevel());
}

// A won run has moved the player on already.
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
    const auto progress = GameProgressManager::Instance();
    std::string info =
        Format("Gear power {0:0} to {1:0}\n", progress->MinimumGearPower(), progress->MaximumGearPower());
    for (const auto& fight : progress->AllFights()) {
        info +=
            Format("Fight {0}: {1} enemies, power {2:0}{3}\n", fight->FightIndex() + 1, fight->Enemies.size(),
                   fight->FightGearPower, fight->HasStructure() ? ", structure" : "");
    }
    return info;
}

}  // namespace ombrik
