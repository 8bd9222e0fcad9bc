#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "platform/core/Event.h"
#include "platform/physics/Physics.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class Image;
class Sprite;
class TextLabel;

// Moves its object through the world, after the updates.
class SimpleMoveController : public Component {
    DESCRIBED_CLASS(SimpleMoveController, Component)

public:
    Vec3 MovementVector;  // units a second
    bool IsActive = false;

    void LateUpdate() override;
};

class DestroyAfterDelay : public Component {
    DESCRIBED_CLASS(DestroyAfterDelay, Component)

public:
    void OnFirstFrame() override;

private:
    float _delay = 10;
};

// Activates other objects while it is enabled, at once or after some real time.
class ActivateObjects : public Component {
    DESCRIBED_CLASS(ActivateObjects, Component)

public:
    void SetActive(bool active);  // all of them, now

    void OnEnabled() override;
    void OnDisabled() override;

private:
    Routine ActivateLater();

    float _delay = 0;
    std::vector<Ref<SceneObject>> _objects;
};

// Tells others when its object is enabled, disabled or destroyed.
class SimpleActivationTrackingController : public Component {
    DESCRIBED_CLASS(SimpleActivationTrackingController, Component)

public:
    std::string Guid;
    Event<bool> ActivationStatusChanged;
    Event<const std::string&> Destroyed;  // with the Guid

    // Makes this object a child of `target` at the same place, so that it reports whether the target is active.
    void AttachToObject(const Ref<SceneObject>& target);

    void OnEnabled() override { ActivationStatusChanged.Raise(true); }
    void OnDisabled() override { ActivationStatusChanged.Raise(false); }
    void OnDestroyed() override { Destroyed.Raise(Guid); }
};

// Told by a DestroyHelper when that is destroyed.
class IOnDestroyHelper {
public:
    virtual ~IOnDestroyHelper() = default;
    virtual void OnHelperDestroyed() = 0;
};

class DestroyHelper : public Component {
    DESCRIBED_CLASS(DestroyHelper, Component)

public:
    Ref<IOnDestroyHelper> AttachedObject;

    void OnDestroyed() override;
};

// A text and a picture that are always set together; either may be missing.
class TextAndImageSetter : public Component {
    DESCRIBED_CLASS(TextAndImageSetter, Component)

public:
    void Set(const std::string& text, const Ref<Sprite>& sprite);

private:
    Ref<TextLabel> _text;
    Ref<Image> _image;
};

// Keeps an object on the ground below a point.
class SimpleGroundCaster : public Component {
    DESCRIBED_CLASS(SimpleGroundCaster, Component)

public:
    static constexpr int GroundLayer = 3;
    // What lies below a point, or below a ball of that radius around it.
    static std::optional<RayHit> FindGround(Vec2 point, float distance, float radius = 0,
                                            int layerMask = 1 << GroundLayer);

    void LateUpdate() override;

private:
    Ref<SceneObject> _transformToMove;
    Ref<SceneObject> _raycastOrigin;
    Vec3 _raycastOffset;
    float _raycastLength = std::numeric_limits<float>::infinity();
    Vec3 _groundOffset;
    bool _useLocalOffset = false;  // the offset is relative to the parent instead of the world
};

}  // namespace ombrik
