#pragma once

#include <memory>
#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class Component;
class Scene;
class SceneObject;
class Type;

// The life of scene objects: who is called when, and when memory goes. Used by SceneObject, Component, Scenes
// and the frame loop; game code has no business here.
class SceneTree {
public:
    // After a change of flag, parent or scene: starts or stops the components below.
    static void RefreshActivity(SceneObject& object);
    static void ActivateScene(Scene& scene);
    // After a change of the component's own flag, or when it is new.
    static void RefreshComponent(Component& component);

    // Frame loop.
    static void RunFirstFrames();
    static void RunFixedUpdates();
    static void RunUpdates();
    static void RunLateUpdates();
    static void NotifyPause(bool isPaused);
    static void RunDestructions();

    static void DestroyLater(const Ref<Object>& target, double delay);
    static void DestroyNow(const Ref<Object>& target);
    // Retires an object, and keeps its memory until the end of the frame and of the coroutines that run in
    // its functions. For other objects that their owner ends while code may be in them, too.
    static void Bury(std::unique_ptr<Object> object);
    static void Bury(std::unique_ptr<SceneObject> object);  // with all that belongs to it

    // Between parents: gives the object up to the caller, or takes it.
    static std::unique_ptr<SceneObject> Detach(SceneObject& object);
    static void Attach(std::unique_ptr<SceneObject> object, SceneObject* parent, const Ref<Scene>& scene);

    // A copy that belongs to nobody yet.
    static std::unique_ptr<SceneObject> Copy(const SceneObject& source);

    static void Reset();

private:
    static void SetActivity(SceneObject& object, bool isActive, std::vector<Ref<Component>>& changed);
    static void Switch(std::vector<Ref<Component>>& components, bool isStarting);
    static void SetScene(SceneObject& object, const Ref<Scene>& scene);
    // Runs its last callbacks; false when one of them has done the rest.
    static bool End(SceneObject& object);
    static void DestroyComponent(Component& component);
    static void EndComponent(Component& component);
    static void MarkDestroyed(SceneObject& object, std::vector<Ref<Component>>& components);
};

}  // namespace ombrik
