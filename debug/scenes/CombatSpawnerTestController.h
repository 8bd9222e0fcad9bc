#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/input/Input.h"
#include "platform/scene/Component.h"

namespace ombrik {

class ScriptableTroop;
class TroopController;
class TroopHealthController;
class WorldText;

// Sends units into a battle on key presses or on a timer, and shows the damage that all of them take each
// second. The player can't lose meanwhile.
class CombatSpawnerTestController : public Component {
    DESCRIBED_CLASS(CombatSpawnerTestController, Component)

public:
    struct SpawnDetail {
        DESCRIBED_RECORD(SpawnDetail)
        KeyCode Code{};
        Ref<ScriptableTroop> SpawnObject;
        int Level = 0;  // the power of the units
        bool IsActive = true;
        int Num = 1;
        float SpawnIncrementTimer = -1;  // in seconds; below 0 units come only by the key
        double LastSpawnTime = 0;
    };

    std::vector<SpawnDetail> AllySpawnDetails, EnemySpawnDetails;

    Ref<TroopController> Spawn(const SpawnDetail& detail, bool isAlly, Vec2 place);
    // Shows the present number for half a minute more, and begins to count anew.
    void ResetDamage();

    void OnFirstFrame() override;
    void Update() override;

private:
    void SpawnDue(std::vector<SpawnDetail>& details, bool isAlly);
    void OnHealthChanged(TroopHealthController& health, double);

    Ref<WorldText> _damagePerSecondReadout;
    KeyCode _resetKey{};
    double _currentDamagePerSecond = 0;  // since the last reset
    float _timer = 0, _totalTimer = 0;
};

}  // namespace ombrik
