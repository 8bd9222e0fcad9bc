#pragma once

#include "platform/content/Asset.h"
#include "run/towers/SiegeTowerEnemy.h"
#include "run/towers/SiegeTowerPlayer.h"

namespace ombrik {

class ScriptableTroop;

// A variant of the game, in which both sides have a tower that fights.
bool DoSiegeTowersFight();

// The units that are used as the two towers.
class HeroBuildingSettings : public Asset {
    DESCRIBED_CLASS(HeroBuildingSettings, Asset)

public:
    Ref<ScriptableTroop> SiegeTowerPlayerPrefab;
    Ref<ScriptableTroop> SiegeTowerEnemyPrefab;
};

// The two towers of a run. They move with the camera.
struct SiegeTowers {
    void Spawn(const HeroBuildingSettings& settings, const Ref<SceneObject>& cameraTracking);
    void Destroy();

    Ref<SiegeTowerPlayer> Player;
    Ref<SiegeTowerEnemy> Enemy;
};

}  // namespace ombrik
