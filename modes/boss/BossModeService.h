#pragma once

#include "framework/IService.h"
#include "framework/Inject.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/boss/BossModeConfig.h"

namespace ombrik {

class RemoteConfigService;

// How far the player has come with each boss. A tier is over after so many victories, and the next one begins anew; the last
// one never ends.
class BossModeProgressionSubService {
public:
    BossModeProgressionSubService(const BossesConfig& config, Ref<BossMissionSettingsSO> missions)
        : _config(config), _missions(std::move(missions)) {}

    BossInfo GetBossInfo(const BossMissionSO& mission) const;  // raises a NotFoundError
    int GetCurrentLevel(const BossMissionSO& mission) const;   // in the tier; -1 while it is locked
    BossLevel GetBossLevel(const BossMissionSO& mission) const;
    int GetHardModeLevel(const BossMissionSO& mission) const;    // the tier, from 0
    int GetBossLevelIndex(const BossMissionSO& mission) const;   // among all missions; 0 when it isn't there
    int GetLevelEquivalent(const BossMissionSO& mission) const;  // decides the difficulty
    int GetLockDuration(const BossMissionSO& mission) const;     // after a victory, in seconds
    bool IsLock(const BossMissionSO& mission) const;
    bool IsMaxLevel(const BossMissionSO& mission) const;
    // Of the level now.
    std::vector<BossRewardData> GetRewards(const BossMissionSO& mission, bool isWin) const;

    void IncrementBossLevel(const BossMissionSO& mission);  // it was beaten

private:
    bool IsPreviousBossCompleted(const BossInfo& boss) const;

    const BossesConfig& _config;
    Ref<BossMissionSettingsSO> _missions;
};

// Everything around the boss missions.
class BossModeService : public Service {
    DESCRIBED_CLASS(BossModeService, Service)

public:
    BossModeService();
    Task<> InitializeAsync() override;

    bool AB_BossTicketSystemActivated() const;
    bool AB_BossReviveSystemActivated() const;
    BossModeProgressionSubService& ProgressionSubService() { return _progressionSubService; }
    const BossesConfig& Config() const { return _config; }
    const std::vector<Ref<BossMissionSO>>& GetBossMissions() const { return _missions->AllBossMissions; }

    // The one on the screen or in play; null before there is one.
    const Ref<BossMissionSO>& CurrentBossMission() const { return _currentBossMission; }
    void SetCurrentBossMission(const Ref<BossMissionSO>& mission) { _currentBossMission = mission; }

private:
    Inject<RemoteConfigService> _remoteConfigService;
    Ref<BossMissionSettingsSO> _missions;
    BossesConfig _config;
    BossModeProgressionSubService _progressionSubService{_config, _missions};
    Ref<BossMissionSO> _currentBossMission;
};

Ref<BossModeService> GetBossModeService();

}  // namespace ombrik
