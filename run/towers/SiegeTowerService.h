#pragma once

#include "framework/IService.h"

namespace ombrik {

class TroopController;

// Knows the tower that the player defends in some modes.
class SiegeTowerService : public Service {
    DESCRIBED_CLASS(SiegeTowerService, Service)

public:
    void StartAttempt(Ref<TroopController> playerTower);
    void EndAttempt() { _playerTower = nullptr; }
    Ref<TroopController> PlayerTower() const { return _playerTower; }  // null when none stands
    // False without a tower. Units don't stop there.
    bool IsBehindPlayerTower(float x) const;

private:
    Ref<TroopController> _playerTower;
    float _towerClampOffset = 0;
};

Ref<SiegeTowerService> GetSiegeTowerService();

}  // namespace ombrik
