#pragma once

#include <memory>
#include <vector>

#include "common/IRemoteConfig.h"
#include "framework/IService.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class InvulnerableStatus;
class SiegeTowerPlayer;
struct SiegeTowerMemory;
enum class GameState;

DESCRIBED_ENUM(SiegeTowerHealOption, NONE, RV, DIAMOND)

class SiegeTowerHealConfig : public IRemoteConfig {
    DESCRIBED_CLASS(SiegeTowerHealConfig, IRemoteConfig)

public:
    bool IsEnabled(int level) const { return Enabled && level >= MinLevel; }

    bool Enabled = false;
    float HealthThresholdPercent = 50;
    int MaxRvHeals = 1;
    int MaxDiamondHeals = 3;
    int BaseDiamondCost = 15;
    int DiamondCostIncrement = 10;
    int DiamondCostCap = 25;
    float InvulnerabilityDurationSeconds = 6;
    int MinLevel = 2;
};

// Holds the tower that the player defends in some runs. When it is badly damaged, offers to repair it: first
// for a video, then for diamonds.
class SiegeTowerService : public Service {
    DESCRIBED_CLASS(SiegeTowerService, Service)

public:
    Announcement<> HealOptionChanged;  // GetAvailableHealOption may have changed

    // Call these at the start and the end of a run.
    void StartAttempt(Ref<SiegeTowerPlayer> playerTower);
    void EndAttempt();
    // For a run that is interrupted.
    SiegeTowerMemory Remember() const;
    void Recall(const SiegeTowerMemory& memory);
    Ref<SiegeTowerPlayer> PlayerTower() const { return _playerTower; }  // null when none stands
    // False if there is no tower. Units don't stop behind it.
    bool IsBehindPlayerTower(float x) const;

    SiegeTowerHealOption GetAvailableHealOption() const;
    int GetCurrentDiamondCost() const;
    void HealWithRv();  // call it after the video
    bool TryHealWithDiamonds();

private:
    bool IsVideoLeft() const;
    void HealTower();
    void RemoveStatuses();
    void StateChanged(GameState state);
    void VideoLoaded(bool) { HealOptionChanged.Raise(); }

    Ref<SiegeTowerHealConfig> _healConfig;
    Ref<SiegeTowerPlayer> _playerTower;
    float _towerClampOffset = 0;
    bool _isHealAttemptActive = false;
    int _rvHealsUsed = 0;
    int _diamondHealsBought = 0;
    std::vector<std::shared_ptr<InvulnerableStatus>> _invulnerableStatuses;
    std::vector<ScopedConnection> _followed;
};

Ref<SiegeTowerService> GetSiegeTowerService();

}  // namespace ombrik
