#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "items/EconomyReports.h"
#include "items/rewards/Rewards.h"
#include "items/skills/ScriptableSkill.h"
#include "persistence/records/LocalSaves.h"
#include "platform/data/DateTime.h"
#include "run/flow/RunFacts.h"

namespace ombrik {

class ActivityTrack;
class QuestSO;
struct SlotSave;

// Reports what happens in the game to the publisher's analytics, above all in its runs. These functions never raise
// errors: failures are only logged. Folders that know nothing of runs use the EconomyReports alone, or raise events
// that are heard here.
class GameplayAnalyticsService : public Service, public EconomyReports {
    DESCRIBED_CLASS(GameplayAnalyticsService, Service)

public:
    GameplayAnalyticsService();

    // Returns facts about the run. The run sets it while it is played, and calls the functions below.
    std::function<RunFacts()> Run;
    std::string GameMode;         // "normal", "boss" or "tower_mode"
    int PickaxeCycleCounter = 0;  // stones that were mined in this wave
    void RegisterStaticGears(const std::vector<BoardGearFacts>& board);  // call it once the board is built
    bool IsStaticGear(int number) const;
    void RegisterExtraCoinGenerated(int coins, ItemNames gear);
    void RegisterKillCoinEarned(int coins) { _waveKillCoins += coins; }
    void RegisterShopReroll() { ++Counters.ShopRerolls; }
    void OnInGameBlessingRVWatched() { ++Counters.BlessingVideos; }
    RunCounters Counters;  // go on with an unfinished run

    // Coins of the run.
    static constexpr const char* GOLD_COIN_ITEM_NAME = "GoldCoin";
    static constexpr const char* GOLD_COIN_PLACEMENT_REROLL = "reroll";
    static constexpr const char* GOLD_COIN_PLACEMENT_WAVE_FINISH = "waveFinish";
    static constexpr const char* GOLD_COIN_PLACEMENT_SELLING_GEAR = "sellingGear";
    static constexpr const char* GOLD_COIN_PLACEMENT_PRODUCTION_GEAR = "GoldCoinGear";
    void GoldCoinTransaction(int amount, TransactionType type, const std::string& placement,
                             const std::optional<std::string>& subPlacement = {});
    // Reports the coins that gears have produced so far. Also called at a revive and when a fight is left.
    void FlushGoldCoinProductionTransactions();

    // Fights, counted from 0.
    void StartWave(int fight, bool isLastWave);
    void WinWave(int fight, bool isLastWave, bool wasMiniBoss, bool didDefeatMiniBoss);
    void LoseWave(int fight, bool isLastWave, bool wasMiniBoss);
    void OnMissionFinish(bool isWon);  // call it after the last WinWave or LoseWave
    // Reports the result of a fight with the deck's power.
    void ReportNIV(bool isWon, int level, float netInvestment);
    void EndMissionRewardClaimed(const std::vector<PendingReward>& rewards);

    void OnSkillNodeUpgraded(SkillID skill, int column, int row, double amount, double cost);
    void TrackChest(TimeSpan timeLeft, int slot, const SlotSave& chest);
    void MainBattlePassTierUnlocked(bool isPaidTrack, int tier, std::string seasonId);

    static void SettingsChanged();
    // The track is "daily", "weekly" or another one.
    static void QuestInitialized(const ActivityTrack& track);
    static void QuestFeatureUnlocked();
    static void QuestCompleted(const QuestSO& quest, const std::string& track);
    static void QuestRewardClaimed(const QuestSO& quest, const std::string& track);

private:
    RunFacts Facts() const { return Run ? Run() : RunFacts(); }
    void TrackOnboardFreePlacement(int fight, double coins);
    void EndWave(int fight, bool isLastWave, std::optional<bool> didDefeatMiniBoss, bool isWon);
    // The names of registered gears that are still on the board.
    std::string StaticGears(const std::vector<BoardGearFacts>& board, bool onlyConnected = false) const;

    std::map<ItemNames, int> _coinGenerator;  // extra coins of this wave, by the gear that made them
    int _extraGold = 0;
    int _waveKillCoins = 0;
    std::vector<int> _staticGears;
};

// Null where there is none.
Ref<GameplayAnalyticsService> GetGameplayAnalyticsService();

}  // namespace ombrik
