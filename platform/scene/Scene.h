#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/core/Task.h"

namespace ombrik {

class SceneObject;

// A set of root objects that come and go together.
class Scene : public Object {
    DESCRIBED_CLASS(Scene, Object)

public:
    Scene() = default;
    explicit Scene(std::string name) : _name(std::move(name)) {}

    std::string Name() const override { return _name; }
    // From its activation until its unloading begins.
    bool IsLoaded() const { return _isLoaded; }
    const std::vector<std::unique_ptr<SceneObject>>& Roots() const { return _roots; }
    Ref<SceneObject> FindRoot(std::string_view name) const;

private:
    friend class Scenes;
    friend class SceneObject;
    friend class SceneTree;

    std::string _name;
    bool _isLoaded = false;
    std::vector<std::unique_ptr<SceneObject>> _roots;
};

// A scene on its way in or out. Share it freely.
class SceneOperation {
public:
    // 0 to 1; a scene that may not be activated yet stays at 0.9.
    double Progress() const { return _progress; }
    bool IsDone() const { return _done.IsDone(); }
    void AllowActivation(bool allowed) { _isActivationAllowed = allowed; }
    // Fails when the scene cannot be built.
    const Task<>& Done() const { return _done; }

private:
    friend class Scenes;
    double _progress = 0;
    bool _isActivationAllowed = true;
    Task<> _done = Task<>::Completed();
};

// The loaded scenes. Scenes are added to those that are there.
class Scenes {
public:
    // Raises a NotFoundError through the operation's task when there is no such scene. An unloaded scene's
    // destroyed callbacks have all run when its operation is done.
    static std::shared_ptr<SceneOperation> Load(std::string name);
    static std::shared_ptr<SceneOperation> Unload(Ref<Scene> scene);

    // New objects without a parent go to the active scene, or to the one that is being activated.
    static Ref<Scene> Active();
    static void SetActive(Ref<Scene> scene);
    static Ref<Scene> Find(std::string_view name);  // null unless it is loaded
    static std::vector<Ref<Scene>> Loaded();        // the one for surviving objects included

    // Objects of the loaded scenes, by class, base class or interface, in tree order.
    template <class T>
    static std::vector<Ref<T>> FindAll(bool withInactive = false);
    template <class T>
    static Ref<T> FindFirst(bool withInactive = false);

    // Makes an empty scene at once: for tests, and for the boot.
    static Ref<Scene> Create(std::string name);
    // Who fills a scene by its name, without activating anything. Returns the one before.
    using Builder = std::function<void(Scene& scene)>;
    static Builder SetBuilder(Builder builder);

    // For the tree.
    static Ref<Scene> ForNewObjects();
    static Ref<Scene> ForSurvivors();
    static void Reset();

private:
    static Task<> LoadAsync(std::string name, std::shared_ptr<SceneOperation> operation);
    static Task<> UnloadAsync(Ref<Scene> scene, std::shared_ptr<SceneOperation> operation);
    static void Activate(Scene& scene);
    static void Remove(Scene& scene);
};

}  // namespace ombrik

#include "platform/scene/SceneObject.h"

namespace ombrik {

template <class T>
std::vector<Ref<T>> Scenes::FindAll(bool withInactive) {
    std::vector<Ref<T>> found;
    for (const Ref<Scene>& scene : Loaded()) {
        for (const auto& root : scene->Roots()) root->CollectComponents(found, withInactive);
    }
    return found;
}

template <class T>
Ref<T> Scenes::FindFirst(bool withInactive) {
    for (const Ref<Scene>& scene : Loaded()) {
        for (const auto& root : scene->Roots()) {
            if (const Ref<T> found = root->GetComponentInChildren<T>(withInactive)) return found;
        }
    }
    return nullptr;
}

}  // namespace ombrik
