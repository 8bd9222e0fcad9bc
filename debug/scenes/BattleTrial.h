#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "actions/perks/PlayerReference.h"
#include "debug/scenes/BattleText.h"
#include "framework/BaseGameContext.h"

namespace ombrik {

class ActionSequenceRunner;
class GearTroopSpawnerController;
class ScriptableSkill;
class TroopController;
class WorldText;

// Only the services that a battle needs, so that it begins at once, without accounts, shops and popups.
class BattleContext : public BaseGameContext {
    DESCRIBED_CLASS(BattleContext, BaseGameContext)

public:
    bool IsReady() const { return _isReady; }

protected:
    Task<> InitializeAsync() override;

private:
    Task<> StartServices();

    std::vector<std::unique_ptr<Object>> _ownedServices;
    bool _isReady = false;
};

// Fights one battle, for developers. In a window a tap begins it anew.
class BattleTrial : public Component {
    DESCRIBED_CLASS(BattleTrial, Component)

public:
    // Before the scene "Battle" is loaded.
    struct Plan {
        BattleText Battle;
        int Seed = 1;
        double LongestTime = 180;  // in seconds of game time
    };
    static void Prepare(Plan plan);
    // "Allies won after 23.4 s: 4 Viking, 2 BoneArcher are left."; empty while they fight.
    static const std::string& Outcome();
    static double FoughtSeconds();

    void OnFirstFrame() override;
    void Update() override;

private:
    Routine Begin();
    void Release(const std::vector<CombatSpawnerTestController::SpawnDetail>& army, bool isAlly);
    void GivePowers();
    void CastSpells();
    void NoteEscape(TroopController& troop);
    void End(const std::string& winner, bool isDecided);

    Ref<WorldText> _outcomeText;
    Ref<CombatSpawnerTestController> _spawner;
    double _start = 0;
    std::vector<double> _nextSpells;
    // Units that have crossed the field. They are out of reach, but not beaten.
    std::vector<std::string> _escapedAllies, _escapedEnemies;
    bool _isFighting = false;
    // Performs the perks of the allies. Their abilities belong to one gear, from which all units come.
    PlayerReference _player;
    std::vector<std::shared_ptr<ActionSequenceRunner>> _powers;
    Ref<GearTroopSpawnerController> _gear;
};

}  // namespace ombrik
