#pragma once

#include <optional>

#include "common/utility/Singleton.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Camera;
class VirtualCamera;
enum class GameState;

// The battle's camera: it looks where the phase of the game wants it to, and knows where the battlefield begins and ends.
// Units ask for these edges all the time, so they are kept until the zoom or the screen changes.
class CameraManager2D : public Singleton<CameraManager2D> {
    DESCRIBED_CLASS(CameraManager2D, Singleton<CameraManager2D>)

public:
    // x in the world. The buffer makes the field a little narrower.
    float GetLeftBound(bool includeBuffer = false) const;
    float GetRightBound(bool includeBuffer = false) const;
    bool IsInBounds(Vec3 position, float additionalX = 0) const;
    // Converts a point as the main camera sees it into the same height of the battlefield. Its x stays, for the table moves
    // with the view.
    Vec3 ConvertFrom3DWorldspace(Vec3 point) const;
    Ref<Camera> Cam() const { return _cam; }
    // All that the camera sees, unless it shows more than the field.
    Rect Field() const;
    void SetField(const Rect& field) { _field = field; }
    void EnableCombatCamera();
    // Lets those who fight use the ground down to the lower edge of what the camera sees; `fight` is how much of it: 0 to 1.
    // While one shops, whoever already stands there is only drawn higher if he would be cut; `shop` is how much of that.
    void SpreadLanes(float fight, float shop = 0) const;

    void OnFirstFrame() override;

private:
    void StateChanged(GameState state);
    void RefreshBounds() const;

    Ref<Camera> _cam;
    Ref<VirtualCamera> _storeCamera;
    Ref<VirtualCamera> _combatCamera;
    Ref<VirtualCamera> _pregameCamera;
    float _xBuffer = 0.5f;

    std::optional<Rect> _field;

    // Relative to this object, since the manager moves with the view.
    mutable float _cachedLeftBound = 0;
    mutable float _cachedRightBound = 0;
    mutable float _cachedHeight = -1;
    mutable float _cachedAspect = -1;
};

}  // namespace ombrik
