#pragma once

#include "battlefield/structures/EnemyStructureController.h"

namespace ombrik {

class AudioSource;
class EnemyMiniBossEntranceController;
class Sprite;
enum class GameState;

// A structure that fights alone. It breaks out of the ground, with music of its own, and leaves its head behind.
class EnemyMiniBossController : public EnemyStructureController {
    DESCRIBED_CLASS(EnemyMiniBossController, EnemyStructureController)

public:
    static bool MiniBossThisWave;          // one was on the battlefield when the shop opened
    static bool MiniBossDefeatedThisWave;  // set by the code that runs the wave

    const Ref<Sprite>& HeadSprite() const { return _headSprite; }
    const Ref<SceneObject>& HeadSpawnTransform() const { return _headSpawnTransform; }

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnDestroyed() override;

protected:
    void OnKilled(TroopHealthController& health) override;

private:
    Routine Enter();
    void Show(bool isVisible);
    void EndMusic();
    void OnGameStateChanged(GameState state);

    Ref<Sprite> _headSprite;
    Ref<Sprite> _headSpottedSprite;
    Ref<SceneObject> _headSpawnTransform;
    float _startingDelay = 1;
    Ref<EnemyMiniBossEntranceController> _entranceController;
    Ref<SceneObject> _rootDisplayObject;
    Ref<SceneObject> _rootShadowObject;
    Ref<AudioSource> _bossMusic;
    Ref<SceneObject> _dieSoundEffect;
};

}  // namespace ombrik
