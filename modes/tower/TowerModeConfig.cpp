/*
 * Maps the tower's configuration records to the keys they are read from, and unpacks the two
 * settings that arrive as JSON text inside a string. ABTowerModeDifficulty and ABTowerModeRevive
 * first get that string as a plain field; OnRead then parses it into the typed record that their
 * getter returns. A getter used before OnRead therefore gives the defaults of the structs.
 */
#include "modes/tower/TowerModeConfig.h"

#include "common/config/JsonText.h"

namespace ombrik {

// A pair names a field and the key it is stored under where the two differ, as with
// FloorXMultipliers and "FloorXMultiplierJson".
DESCRIBE(TowerModeReward, LevelRewards)
DESCRIBE(TowerModeFloorData, FloorIndex, IsCheckpoint, PremiumShop, TroopSetIndex, CoinReward, LevelRewards,
         PortalHealthMultiplier, DelayBetweenEnemyMin, DelayBetweenEnemyMax, InitialDelay, DelayPerWave,
         InitialNumberOfEnemiesPerWave, NumberOfEnemiesPerWaveIncrement, InitialEnemyPowerPerWaveMultiplier,
         EnemyPowerPerWaveIncrement)
DESCRIBE(TowerModeTier, DeckPowerMin, DeckPowerMax)
DESCRIBE(TowerModeChapterData, TowerLocalizedName, TicketsToRestore, CoinsAtStart, RewardTiers,
         FreeRerollsCount, AutoReroll, PlayerStartingHealth, TroopSetEvolutionWaveSample,
         FactionStatsModifiers, Floors)
DESCRIBE(TowerModeConfig, Chapters)
DESCRIBE(TowerModeDifficultyByLevel, PowerThreshold, EnemyPowerRatio,
         (FloorXMultipliers, "FloorXMultiplierJson"), (FloorXMinPowerMultipliers, "FloorXMinPowerMultiplier"),
         (FloorXMaxPowerMultipliers, "FloorXMaxPowerMultiplier"))
DESCRIBE(TowerModeRemoteConfig, (TowerModeConfig, "TowerModeJson"),
         (InitialAmountOfTickets, "GetInitialAmountOfTickets"), (MaxTicketCapping, "GetMaxTicketCapping"),
         FreeTicketIntervalHours, FreeTicketIntervalMinutes, FreeTicketIntervalSeconds, CostInTickets,
         TicketPrices, TicketsTransactions, TicketsAvailableToday)
DESCRIBE(TowerModeNakamaConfig, Remote, Difficulty)
DESCRIBE(ABTowerModeDifficulty, Enabled, TowerModeNakamaConfigJson)
DESCRIBE(ReviveEntry, Floor, Costs)
DESCRIBE(TowerModeReviveConfig, ReviveOption, ReviveEntries)
DESCRIBE(ABTowerModeRevive, ReviveJson)

void ABTowerModeDifficulty::OnRead() { ReadJsonText(*this, TowerModeNakamaConfigJson, _config); }
// Until this has run, ReviveConfig() holds NO_REVIVE and no entries.
void ABTowerModeRevive::OnRead() { ReadJsonText(*this, ReviveJson, _reviveConfig); }

}  // namespace ombrik
