/*
 * Runs single fights and chains of them. A fight sends both sides, watches their units and raises
 * OnFightEnded when one side has nobody left; Cleanup then has to empty the field and restore what
 * StartFight changed. A chain starts its fights through a callback and moves on when the
 * simulator's state returns to CONFIGURING.
 */
#include "debug/simulator/SimulatorFight.h"

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "debug/simulator/FightSetup.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

const ResetHook reset([] { SimulatorEvents::ClearAll(); });

}  // namespace

void SimulatorEvents::ClearAll() {
    OnStateChanged.RemoveAll();
    OnFightStarted.RemoveAll();
    OnFightEnded.RemoveAll();
}

// One fight

void SimulatorFightController::StartFight(const SimulatorFightConfig& config) {
    const auto sides = CharacterManagerContainer::Instance();
    _allyManager = sides->AllyManager;
    _enemyManager = sides->EnemyManager;
    // Stays off until Cleanup turns it on again.
    _enemyManager->ReportsKills = false;
    const auto watch = [this](CharacterManager& side) {
        _watches.emplace_back(side.OnCharacterSpawned.Add(&Disarm));
        _watches.emplace_back(
            side.OnCharacterKilled.Add([this](TroopController& unit) { OnTroopKilled(unit); }));
    };
    // The watches must exist before the units are sent, or the first ones would keep their damage
    // and kill value.
    watch(*_allyManager);
    watch(*_enemyManager);
    Send(config.AllyTroops, true);
    Send(config.EnemyTroops, false);
    // Set after both sides have been sent, so a death in between can't end a fight that hasn't
    // started.
    _fightActive = true;
    SimulatorEvents::RaiseFightStarted();
}

void SimulatorFightController::Send(const std::vector<SimulatorTroopEntry>& entries, bool isAlly) {
    for (const auto& [troop, power] : entries) FightSetup::Send(*troop, isAlly, power);
}

void SimulatorFightController::Disarm(TroopController& unit) {
    unit.Data.DamageWhenReachingOtherSide = 0;
    unit.KillValue = 0;
}

void SimulatorFightController::OnTroopKilled(TroopController& unit) {
    // A possessed unit counts for its own side, so its death can end the fight, too.
    if (!_fightActive || (FightSetup::Stands(true, &unit) && FightSetup::Stands(false, &unit))) return;
    // Cleared before the event, so further deaths, for example from the same blow, don't end the
    // fight twice.
    _fightActive = false;
    SimulatorEvents::RaiseFightEnded();
}

void SimulatorFightController::Cleanup() {
    _fightActive = false;
    // Dropped before the field is cleared, so that OnTroopKilled isn't called for units that are
    // merely removed.
    _watches.clear();
    // No fight was ever started, so there is nothing to restore.
    if (!_allyManager || !_enemyManager) return;
    FightSetup::Clear();
    _enemyManager->ReportsKills = true;
    // Leaving the phase removes spells and units that are still in the air.
    const auto phase = GameStateManager::Instance();
    if (!IsInCombat()) return;
    phase->SetGameState(GameState::Transition);
    phase->SetGameState(GameState::Combat);
}

// One after the other

void SimulatorChainController::StartChain(const SimulatorChainConfig& config,
                                          std::function<void(const SimulatorFightConfig&)> startFight) {
    if (config.Opponents.empty()) return;
    _ally = config.Ally;
    _opponents = config.Opponents;
    _enemyPower = config.EnemyPower;
    _startFightCallback = std::move(startFight);
    _currentIndex = 0;
    _isActive = true;
    _states = SimulatorEvents::OnStateChanged.Add(
        [this](SimulatorState from, SimulatorState to) { OnStateChanged(from, to); });
    // Comes last, because the callback may change the state at once, and OnStateChanged needs the
    // index and the subscription.
    TriggerCurrentFight();
}

void SimulatorChainController::TriggerCurrentFight() {
    const auto opponent = _opponents[_currentIndex];
    OnFightStarting.Raise(static_cast<int>(_currentIndex) + 1, static_cast<int>(_opponents.size()), opponent);
    _startFightCallback({{_ally}, {{opponent, _enemyPower}}});
}

void SimulatorChainController::OnStateChanged(SimulatorState, SimulatorState to) {
    if (to != SimulatorState::CONFIGURING || !_isActive) return;
    // With 3 opponents the index goes 0, 1, 2; the next step to 3 ends the chain.
    if (++_currentIndex < _opponents.size())
        TriggerCurrentFight();
    else
        StopChain();
}

void SimulatorChainController::StopChain() {
    // A second call finds the flag cleared and returns, so completion is raised once per chain.
    if (!std::exchange(_isActive, false)) return;
    _states = {};
    OnChainCompleted.Raise();
}

}  // namespace ombrik
