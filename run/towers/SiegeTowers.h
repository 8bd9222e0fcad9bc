#pragma once

#include "battlefield/structures/SiegeTowerPlayer.h"
#include "platform/content/Asset.h"
#include "run/towers/SiegeTowerEnemy.h"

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
