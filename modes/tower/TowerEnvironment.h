#pragma once

#include "platform/motion/Ease.h"
#include "platform/scene/Component.h"
#include "run/generation/FightRules.h"

namespace ombrik {

class Animator;

// The look of one floor of the tower.
class FloorEnvironment : public Component {
    DESCRIBED_CLASS(FloorEnvironment, Component)

public:
    float Offset() const { return _offset; }
    const Ref<ombrik::Animator>& Animator() const { return _animator; }
    void IncreaseOrderInLayer(int amount);

private:
    float _offset = 0;  // its height in the stack
    Ref<ombrik::Animator> _animator;
};

// The backdrop of the tower: a stack of floors. After each fight the next one is built on top, and the whole stack slides
// down, so the player climbs without moving. Only the floor of the fight stays.
class TowerEnvironmentHandler : public Component {
    DESCRIBED_CLASS(TowerEnvironmentHandler, Component)

public:
    // The one of the tower that is being played; null if there is none.
    static Ref<TowerEnvironmentHandler> Current();

    float MoveRange() const { return _moveRange; }
    const Ref<SceneObject>& Root() const { return _floorParent; }
    Ref<FloorEnvironment> CreateFloor(int index);  // for that fight of the run
    Task<> PlayTransitionAsync();

    void OnFirstFrame() override { _currentFloor = CreateFloor(0); }
    void LateUpdate() override;  // follows the camera

private:
    static void FadeBoard(float alpha);

    Ref<SceneObject> _floorParent;
    Vec3 _offset;
    float _startAnimDuration = 1, _animDuration = 25;  // until a floor moves, and until it has gone
    float _moveRange = 25, _moveDuration = 25;
    Easing _moveEase;
    float _stackedYOffset = 0;
    Ref<FloorEnvironment> _currentFloor;
};

class TowerEnvironmentTransition : public ITransition {
public:
    Task<> PlayTransitionAsync() override;
};

}  // namespace ombrik
