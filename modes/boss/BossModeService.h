#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeConfig.h"
#include "modes/boss/BossModeTicketSubService.h"

namespace ombrik {

class ABTesting_BossModeImprovement;
class RemoteConfigService;

// How far the player has come with each boss. A tier is over after so many victories, and the next one begins anew; the last
// one never ends.
class BossModeProgressionSubService {
public:
    BossModeProgressionSubService(const BossesConfig& config, Ref<BossMissionSettingsSO> missions)
        : _config(config), _missions(std::move(missions)) {}

    const BossInfo& GetBossInfo(const BossMissionSO& mission) const;  // raises a NotFoundError
    int GetCurrentLevel(const BossMissionSO& mission) const;          // in the tier; -1 while it is locked
    const BossLevel& GetBossLevel(const BossMissionSO& mission) const;
    int GetHardModeLevel(const BossMissionSO& mission) const;    // the tier, from 0
    int GetBossLevelIndex(const BossMissionSO& mission) const;   // among all missions; 0 when it isn't there
    int GetLastUnlockedBossLevelIndex() const;                   // before the first that is locked
    int GetLevelEquivalent(const BossMissionSO& mission) const;  // decides the difficulty
    int GetLockDuration(const BossMissionSO& mission) const;     // after a victory, in seconds
    bool IsLock(const BossMissionSO& mission) const;
    bool IsMaxLevel(const BossMissionSO& mission) const;

    // Of the level now.
    std::vector<IReward> GetRewards(const BossMissionSO& mission, bool isWin) const;
    // Of all levels in the present tier: one list for each, or one entry for each item.
    std::vector<std::vector<IReward>> GetAllRewardsListForCurrentHardModeLevel(
        const BossMissionSO& mission) const;
    std::vector<PendingReward> GetAllRewardsForCurrentHardModeLevelSquashed(
        const BossMissionSO& mission) const;

    void IncrementBossLevel(const BossMissionSO& mission);          // it was beaten
    void IncrementBossHardModeLevel(const BossMissionSO& mission);  // nothing happens on the last tier
    // Whether that boss has just entered a new tier. True only once.
    bool GetHardModeRecentlyUnlocked(const BossMissionSO& mission);
    // Players who have piled up levels before there were tiers enter the next one.
    void MigrateHardMode();

private:
    bool IsPreviousBossCompleted(const BossInfo& boss) const;

    const BossesConfig& _config;
    Ref<BossMissionSettingsSO> _missions;
    Ref<const BossMissionSO> _lastHardModeUnlockedBossMission;
};

// Everything around the boss missions.
class BossModeService : public Service, public IPostInitialization {
    DESCRIBED_CLASS(BossModeService, Service)

public:
    BossModeService();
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

    // The one on the screen or in play; null before there is one.
    const Ref<BossMissionSO>& CurrentBossMission() const { return _currentBossMission; }
    void SetCurrentBossMission(const Ref<BossMissionSO>& mission) { _currentBossMission = mission; }

    int GetRequiredPlayerPower(const BossMissionSO& mission) const;
    // Whether that boss, or any, can be played now with hope.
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
    Ref<BossMissionSO> _currentBossMission;
};

Ref<BossModeService> GetBossModeService();

}  // namespace ombrik
