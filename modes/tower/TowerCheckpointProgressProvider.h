#pragma once

#include "modes/tower/TowerModeService.h"
#include "progression/battlepass/BattlePassProgress.h"

namespace ombrik {

// The progress in the tower's battle pass: the number of won checkpoints.
class TowerCheckpointProgressProvider : public IBattlePassProgressProvider {
public:
    explicit TowerCheckpointProgressProvider(Ref<TowerModeService> towerModeService)
        : _towerModeService(std::move(towerModeService)),
          _progress(_towerModeService->OnProgressChanged.Add([this] { OnValueChanged.Raise(); })) {}

    // The last checkpoint that was won, from 1.
    int GetCurrentValue() const override {
        return _towerModeService->GetCheckpointRawIndex(_towerModeService->Save().CurrentFloor) + 1;
    }

private:
    Ref<TowerModeService> _towerModeService;
    ScopedConnection _progress;
};

}  // namespace ombrik
