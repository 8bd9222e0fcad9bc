#pragma once

#include <functional>

#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
class GearPeg;

// The finger that points at the gear board: at a peg, or moving from one place to another. It stays with the
// board if that moves on the screen.
class TutorialWorldFinger : public Component {
    DESCRIBED_CLASS(TutorialWorldFinger, Component)

public:
    void ShowAt(const Ref<GearPeg>& cell);
    void ShowDrag(Vec3 worldStart, const Ref<GearPeg>& cell);
    void Sweep(Vec2 screenStart, Vec2 screenEnd);  // repeats the movement
    void ShowTargetCue(const Ref<GearPeg>& cell);  // shows only the glow
    void ShowTargetGlow(Vec3 worldPosition);
    void Hide();
    void HideTargetGlow();

    bool IsShown() const;
    // Where the movement of its tip begins and ends, in pixels. Both are the same if it points at one place.
    Vec2 Start() const { return _start(); }
    Vec2 End() const { return _end(); }

    void LateUpdate() override;
    void OnDisabled() override { Hide(); }
    void OnDestroyed() override;

private:
    using Place = std::function<Vec2()>;

    Place OnScreen(Vec3 world) const;
    void Show(Place start, Place end);
    void Sweep(Place start, Place end);
    void UpdateGlow(const GearPeg& cell);
    void Put() const;

    Ref<SceneObject> _root;
    Vec2 _screenOffset;  // in units of the canvas
    float _dragSeconds = 1;
    Ref<SceneObject> _targetGlowPrefab;
    Ref<Camera> _camera;  // null: the main camera

    Place _start, _end;
    float _way = 0;  // the part of the movement that is done, from 0 to 1
    Tween _dragTween;
    Ref<SceneObject> _targetGlow;
};

}  // namespace ombrik
