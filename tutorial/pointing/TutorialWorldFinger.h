#pragma once

#include <functional>

#include "platform/data/Geometry.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Camera;
class GearPeg;

// The finger that points at the gear board: at a peg, or on its way from one place to another. It follows the board when that
// moves on the screen.
class TutorialWorldFinger : public Component {
    DESCRIBED_CLASS(TutorialWorldFinger, Component)

public:
    void ShowAt(const Ref<GearPeg>& cell);
    void ShowDrag(Vec3 worldStart, const Ref<GearPeg>& cell);
    void Sweep(Vec2 screenStart, Vec2 screenEnd);  // again and again
    void ShowTargetCue(const Ref<GearPeg>& cell);  // only the glow
    void ShowTargetGlow(Vec3 worldPosition);
    void Hide();
    void HideTargetGlow();

    bool IsShown() const;
    // Where its tip starts and ends, in pixels; the same for one that only points.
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
    Ref<Camera> _camera;  // the main one without

    Place _start, _end;
    float _way = 0;  // from start to end, 0 to 1
    Tween _dragTween;
    Ref<SceneObject> _targetGlow;
};

}  // namespace ombrik
