#pragma once

#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Type.h"
#include "platform/scene/IPlacement.h"
#include "platform/scene/Routine.h"

namespace ombrik {

class SceneObject;

// A piece of behaviour of a scene object. Derive from it, list the authored members with DESCRIBE, and
// override the callbacks that are needed; they have to be public. The engine guards each callback: an
// exception is logged, and the frame goes on.
//
//     class Spinner : public Component {
//         DESCRIBED_CLASS(Spinner, Component)
//     public:
//         void Update() override;
//     private:
//         float _speed = 90;  // degrees a second
//     };
//
// Life: created -> enabled -> first frame -> updates -> disabled -> destroyed. Created and enabled run inside
// the call that makes the object active; an object that never was active gets neither them nor the destroyed
// callback.
class Component : public Object {
    DESCRIBED_CLASS(Component, Object)

public:
    // Within one activation, and in each frame, components with a lower number come first; among equals the
    // older one. Give a class its own to change its place.
    static constexpr int Order = 0;
    // A class that needs another component beside it says so: `using Requires = RectTransform;`. The object
    // gets one with it.

    virtual void OnCreated() {}
    virtual void OnEnabled() {}
    virtual void OnFirstFrame() {}
    virtual void FixedUpdate() {}
    virtual void Update() {}
    virtual void LateUpdate() {}
    virtual void OnDisabled() {}
    // All data of the object and its references are still there; other objects may be gone.
    virtual void OnDestroyed() {}
    virtual void OnApplicationPause(bool isPaused) {}

    // The object that this belongs to.
    Ref<SceneObject> Owner() const { return _owner; }
    std::string Name() const override;  // of the object

    // The component's own flag; it works while this is set and its object is active in the hierarchy.
    void SetEnabled(bool enabled);
    bool IsEnabled() const { return _isEnabled; }
    bool IsActiveAndEnabled() const { return _isRunning; }

    // This component as another class or interface; null when it is none. Described classes know their bases,
    // which is much faster to ask than a dynamic cast.
    template <class T>
    T* As() {
        constexpr bool isDescribed = requires { requires std::is_same_v<typename T::DescribedSelf, T>; };
        if constexpr (isDescribed && std::is_base_of_v<Component, T>)
            return GetType().Is(T::StaticType()) ? static_cast<T*>(this) : nullptr;
        else
            return dynamic_cast<T*>(this);
    }

    // Starts frame-stepped work, which runs up to its first wait inside the call. It ends silently when the
    // object is deactivated or the component destroyed; disabling only the component does not end it. On an
    // inactive object it is refused with an error in the log.
    RoutineHandle StartRoutine(Routine routine);
    void StopAllRoutines();

    // Which of the frame's calls the class C wants, and what else objects have to know of it.
    template <class C>
    static constexpr CallbackTraits CallbacksOf() {
        CallbackTraits traits{.Order = C::Order};
        if constexpr (requires { IsOverride(&C::Update); })
            traits.Updates = IsOverride(&C::Update);
        else
            static_assert(
                requires { std::declval<C&>().Update(0.0f); }, "Update has to be public");
        if constexpr (requires { IsOverride(&C::LateUpdate); })
            traits.LateUpdates = IsOverride(&C::LateUpdate);
        else
            static_assert(
                requires { std::declval<C&>().LateUpdate(0.0f); }, "LateUpdate has to be public");
        if constexpr (requires { IsOverride(&C::FixedUpdate); })
            traits.FixedUpdates = IsOverride(&C::FixedUpdate);
        else
            static_assert(
                requires { std::declval<C&>().FixedUpdate(0.0f); }, "FixedUpdate has to be public");
        traits.IsPlacement = std::is_base_of_v<IPlacement, C>;
        if constexpr (requires { typename C::Requires; }) traits.Required = &C::Requires::StaticType;
        return traits;
    }

private:
    template <class Definer>
    static constexpr bool IsOverride(void (Definer::*)()) {
        return !std::is_same_v<Definer, Component>;
    }

    friend class SceneObject;
    friend class SceneTree;

    Ref<SceneObject> _owner;
    bool _isEnabled = true;
    bool _isCreated = false;
    bool _isRunning = false;  // between enabled and disabled
    bool _hasStarted = false;
    bool _isDestroyed = false;
    std::vector<RoutineHandle> _routines;  // those that have ended go when the list would grow
};

}  // namespace ombrik
