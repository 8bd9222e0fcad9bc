#pragma once

#include <vector>

#include "debug/simulator/SimulatorFight.h"
#include "framework/modes/Mode.h"

namespace ombrik {

class GearGridController;
class SimulatorScreen;
enum class GameState;

// For developers: chosen units fight each other on the battlefield of the main scene, one fight or a chain of them, at any
// speed. Leaving it leads back to the lobby.
class TroopFightSimulatorMode : public Mode {
    DESCRIBED_CLASS(TroopFightSimulatorMode, Mode)

public:
    // Only from the lobby. The mode and its screen are created when a developer first opens them.
    static void Open();

    void SetState(SimulatorState state);
    SimulatorState State() const { return _state; }

    void OnDestroyed() override;

protected:
    void Initialize() override;
    void OnEnterInternal() override;
    void OnExitInternal() override;

private:
    void SubscribeToEvents();
    void ApplyState();
    void OnStartFight(const SimulatorFightConfig& config);
    void SkipCurrentFight();
    void OnStartChain(const SimulatorChainConfig& config);
    void OnChainFightStarting(int number, int total, const Ref<ScriptableTroop>& opponent);
    void OnStopChainPressed();
    void OnLeave();
    void HideAllPanels();

    Ref<SimulatorScreen> _screen;
    SimulatorState _state = SimulatorState::CONFIGURING;
    SimulatorFightController _fightController;
    SimulatorChainController _chainController;
    GameState _previousGameState{};
    Ref<GearGridController> _board;  // of the next run
    std::vector<ScopedConnection> _subscriptions;
};

}  // namespace ombrik
