#pragma once

#include <memory>
#include <vector>

#include "framework/IService.h"
#include "platform/core/Announcement.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

class InvulnerableStatus;
class SiegeTowerHealConfig;
class SiegeTowerPlayer;
enum class GameState;

DESCRIBED_ENUM(SiegeTowerHealOption, NONE, RV, DIAMOND)

// Knows the tower that the player defends in some runs, and offers to mend it while it is badly hurt: for a video first, then
// for diamonds.
class SiegeTowerService : public Service {
    DESCRIBED_CLASS(SiegeTowerService, Service)

public:
    Announcement<> HealOptionChanged;  // what is offered may be something else now

    // For one run.
    void StartAttempt(Ref<SiegeTowerPlayer> playerTower);
    void EndAttempt();
    Ref<SiegeTowerPlayer> PlayerTower() const { return _playerTower; }  // null when none stands
    // False without a tower. Units don't stop there.
    bool IsBehindPlayerTower(float x) const;

    SiegeTowerHealOption GetAvailableHealOption() const;
    int GetCurrentDiamondCost() const;
    void HealWithRv();  // the video has been watched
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
