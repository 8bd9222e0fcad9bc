#pragma once

#include <functional>
#include <vector>

#include "platform/core/Event.h"

namespace ombrik {

class AllyManager;
class EnemyManager;
class ScriptableTroop;
class TroopController;

enum class SimulatorState { CONFIGURING, FIGHTING, FIGHT_ENDED };

struct SimulatorTroopEntry {
    Ref<ScriptableTroop> Troop;
    double Power = 0;
};
struct SimulatorFightConfig {
    std::vector<SimulatorTroopEntry> AllyTroops, EnemyTroops;
};
struct SimulatorChainConfig {
    SimulatorTroopEntry Ally;
    std::vector<Ref<ScriptableTroop>> Opponents;  // to be fought one after the other
    double EnemyPower = 0;
};

// Events between the parts of the simulator. Leaving the simulator removes all subscribers.
class SimulatorEvents {
public:
    static inline Event<SimulatorState, SimulatorState> OnStateChanged;  // the old one, the new one
    static inline Event<> OnFightStarted;
    static inline Event<> OnFightEnded;

    static void RaiseStateChanged(SimulatorState from, SimulatorState to) { OnStateChanged.Raise(from, to); }
    static void RaiseFightStarted() { OnFightStarted.Raise(); }
    static void RaiseFightEnded() { OnFightEnded.Raise(); }
    static void ClearAll();
};

// One fight, until the last unit of a side has fallen or is gone. It neither hurts nor pays the player: his
// health and his quests ignore these units and those that they summon.
class SimulatorFightController {
public:
    void StartFight(const SimulatorFightConfig& config);
    void Cleanup();

private:
    void Send(const std::vector<SimulatorTroopEntry>& entries, bool isAlly);
    static void Disarm(TroopController& unit);
    void OnTroopKilled(TroopController& unit);

    Ref<AllyManager> _allyManager;
    Ref<EnemyManager> _enemyManager;
    std::vector<ScopedConnection> _watches;
    bool _fightActive = false;
};

// Lets one ally fight a list of opponents. Each fight begins as soon as the one before has been cleared away.
class SimulatorChainController {
public:
    // With the number of the fight from 1, the number of all fights, and the opponent.
    Event<int, int, Ref<ScriptableTroop>> OnFightStarting;
    Event<> OnChainCompleted;  // raised also when the chain was stopped

    // Does nothing without opponents.
    void StartChain(const SimulatorChainConfig& config,
                    std::function<void(const SimulatorFightConfig&)> startFight);
    void StopChain();
    bool IsActive() const { return _isActive; }

private:
    void TriggerCurrentFight();
    void OnStateChanged(SimulatorState from, SimulatorState to);

    SimulatorTroopEntry _ally;
    std::vector<Ref<ScriptableTroop>> _opponents;
    double _enemyPower = 0;
    std::size_t _currentIndex = 0;
    bool _isActive = false;
    std::function<void(const SimulatorFightConfig&)> _startFightCallback;
    ScopedConnection _states;
};

}  // namespace ombrik
