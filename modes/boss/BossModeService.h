#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeConfig.h"
#include "modes/boss/BossModeTicketSubService.h"

namespace ombrik {

class ABTesting_BossModeImprovement;
class RemoteConfigService;

// The player's progress with each boss. After a number of victories a tier is finished, and the next one
// begins with its first level. The last tier has no end.
class BossModeProgressionSubService {
public:
    BossModeProgressionSubService(const BossesConfig& config, Ref<BossMissionSettingsSO> missions)
        : _config(config), _missions(std::move(missions)) {}

    const BossInfo& GetBossInfo(const BossMissionSO& mission) const;  // raises a NotFoundError
    int GetCurrentLevel(const BossMissionSO& mission) const;          // in its tier; -1 while it is locked
    int GetLevelThroughTiers(const BossMissionSO& mission) const;     // counted on from tier to tier
    const BossLevel& GetBossLevel(const BossMissionSO& mission) const;
    // For what changes with the tier.
    const BossLevel& GetBossLevelOfTier(const BossMissionSO& mission) const;
    int GetHardModeLevel(const BossMissionSO& mission) const;  // the tier, from 0
    int GetFinishedTiers(const BossMissionSO& mission) const;
    int GetBossLevelIndex(const BossMissionSO& mission) const;   // among all missions; 0 if it is missing
    int GetLastUnlockedBossLevelIndex() const;                   // the last one before the first locked boss
    int GetLevelEquivalent(const BossMissionSO& mission) const;  // the campaign level that is as hard
    int GetLockDuration(const BossMissionSO& mission) const;     // after a victory, in seconds
    bool IsLock(const BossMissionSO& mission) const;
    bool IsMaxLevel(const BossMissionSO& mission) const;

    // The rewards of the present level.
    std::vector<IReward> GetRewards(const BossMissionSO& mission, bool isWin) const;
    // What the next victory pays, also while the boss is locked.
    std::vector<IReward> GetNextRewards(const BossMissionSO& mission) const;
    // The rewards of all levels in the present tier, one list for each level.
    std::vector<std::vector<IReward>> GetAllRewardsListForCurrentHardModeLevel(
        const BossMissionSO& mission) const;

    void IncrementBossLevel(const BossMissionSO& mission);          // call it after a victory
    void IncrementBossHardModeLevel(const BossMissionSO& mission);  // does nothing on the last tier
    // Whether the boss has entered a new tier since the last call.
    bool GetHardModeRecentlyUnlocked(const BossMissionSO& mission);
    // Moves players who had won enough levels before there were tiers to the next tier.
    void MigrateHardMode();

private:
    bool IsPreviousBossCompleted(const BossInfo& boss) const;

    const BossesConfig& _config;
    Ref<BossMissionSettingsSO> _missions;
    Ref<const BossMissionSO> _lastHardModeUnlockedBossMission;
};

// Progress, tickets and missions of the bosses.
class BossModeService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(BossModeService, Service)

public:
    BossModeService();  // raises for a mistake in the tables of bosses, which ends the start of the game
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override { return _ticketSubService.PostInitializeAsync(); }

    bool AB_BossTicketSystemActivated() const;
    bool AB_BossReviveSystemActivated() const;
    bool AB_BossUIActivated() const;
    bool IsUnlocked() const;
    const BossesConfig& Config() const { return _config; }
    const std::vector<Ref<BossMissionSO>>& GetBossMissions() const { return _missions->AllBossMissions; }

    BossModeProgressionSubService& ProgressionSubService() { return _progressionSubService; }
    const BossModeProgressionSubService& ProgressionSubService() const { return _progressionSubService; }
    BossModeTicketSubService& TicketSubService() { return _ticketSubService; }

    int GetRequiredPlayerPower(const BossMissionSO& mission) const;
    // Whether the player could beat that boss now; without a mission, any boss.
    bool ShouldDisplayNotif(const BossMissionSO& mission) const;
    bool ShouldDisplayNotif() const;
    void UpdateLeaderboard() const;

    // For developers.
    void Cheat_ResetSave() { _ticketSubService.Cheat_ResetSave(); }
    void Cheat_ResetFirstTimePlayed() const;

private:
    const ABTesting_BossModeImprovement& BossModeImprovementConfig() const;

    Inject<RemoteConfigService> _remoteConfigService;
    Ref<BossMissionSettingsSO> _missions;
    BossesConfig _config;
    BossModeProgressionSubService _progressionSubService{_config, _missions};
    BossModeTicketSubService _ticketSubService{*this};
};

Ref<BossModeService> GetBossModeService();

}  // namespace ombrik
