/*
 * Keeps the program's scenes and takes them through loading, activation and unloading. `scenes`
 * owns them, while the other file-level Refs come up empty once their scene is erased. A load lets
 * the builder fill a new scene and activates it when allowed; an unload destroys the roots before
 * Remove erases the scene. ForNewObjects reads the same state to choose the scene for a new root.
 */
#include "platform/scene/Scene.h"

#include <algorithm>

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneTree.h"

namespace ombrik {

DESCRIBE(Scene)

namespace {

std::vector<std::unique_ptr<Scene>> scenes;
Ref<Scene> active;
Ref<Scene> survivors;
// A stack, since a callback during one activation may start another; the innermost is at the back.
std::vector<Ref<Scene>> beingActivated;
Scenes::Builder& CurrentBuilder() {
    static Scenes::Builder builder;  // set before main
    return builder;
}

}  // namespace

Ref<SceneObject> Scene::FindRoot(std::string_view name) const {
    for (const auto& root : _roots) {
        if (root->Name() == name) return root.get();
    }
    return nullptr;
}

std::shared_ptr<SceneOperation> Scenes::Load(std::string name) {
    auto operation = std::make_shared<SceneOperation>();
    operation->_done = LoadAsync(std::move(name), operation);
    return operation;
}

Task<> Scenes::LoadAsync(std::string name, std::shared_ptr<SceneOperation> operation) {
    co_await tasks::NextFrame();
    if (!CurrentBuilder()) throw InvalidOperationError("No scene can be loaded: nobody builds them.");
    scenes.push_back(std::make_unique<Scene>(std::move(name)));
    Scene& scene = *scenes.back();
    try {
        CurrentBuilder()(scene);
    } catch (...) {
        Remove(scene);
        throw;
    }
    // The scene can be destroyed during the waits below, by Reset for instance. A Ref notices
    // this, where `scene` would dangle.
    const Ref<Scene> built = &scene;
    operation->_progress = 0.9;
    co_await tasks::NextFrame();
    co_await tasks::Until([operation] { return operation->_isActivationAllowed; });
    Activate(*built);
    operation->_progress = 1;
}

void Scenes::Activate(Scene& scene) {
    // While the scene is on the stack, ForNewObjects sends roots created by its callbacks here,
    // even if another scene is active.
    beingActivated.push_back(&scene);
    SceneTree::ActivateScene(scene);
    beingActivated.pop_back();
    if (!active) active = &scene;
}

std::shared_ptr<SceneOperation> Scenes::Unload(Ref<Scene> scene) {
    auto operation = std::make_shared<SceneOperation>();
    operation->_done = UnloadAsync(scene, operation);
    return operation;
}

Task<> Scenes::UnloadAsync(Ref<Scene> scene, std::shared_ptr<SceneOperation> operation) {
    if (!scene || !scene->_isLoaded) throw InvalidOperationError("Only a loaded scene can be unloaded.");
    co_await tasks::NextFrame();
    if (!scene) co_return;  // somebody else has unloaded it meanwhile
    operation->_progress = 0.5;
    // Cleared first, so that destroyed callbacks no longer get this scene from Find or Loaded. The
    // loop looks at the roots anew on each pass, so one added by such a callback goes too.
    scene->_isLoaded = false;
    while (!scene->_roots.empty()) DestroyNow(scene->_roots.back().get());
    Remove(*scene);
    co_await tasks::NextFrame();
    operation->_progress = 1;
}

void Scenes::Remove(Scene& scene) {
    for (auto& root : scene._roots) SceneTree::Bury(std::move(root));
    scene._roots.clear();
    std::erase_if(scenes, [&](const auto& each) { return each.get() == &scene; });
    // Erasing the active scene has emptied its Ref. The first other loaded scene takes over: with
    // Survivors, A and B, removing the active A makes B active. With Survivors alone, none is.
    if (!active) {
        const auto next = std::ranges::find_if(
            scenes, [](const auto& each) { return each->_isLoaded && survivors != each.get(); });
        if (next != scenes.end()) active = next->get();
    }
}

Ref<Scene> Scenes::Active() { return active; }

void Scenes::SetActive(Ref<Scene> scene) {
    if (!scene || !scene->_isLoaded)
        throw InvalidOperationError("Only a loaded scene can become the active one.");
    active = scene;
}

Ref<Scene> Scenes::Find(std::string_view name) {
    for (const auto& scene : scenes) {
        if (scene->_isLoaded && scene->_name == name) return scene.get();
    }
    return nullptr;
}

std::vector<Ref<Scene>> Scenes::Loaded() {
    std::vector<Ref<Scene>> loaded;
    for (const auto& scene : scenes) {
        if (scene->_isLoaded) loaded.push_back(scene.get());
    }
    return loaded;
}

Ref<Scene> Scenes::Create(std::string name) {
    scenes.push_back(std::make_unique<Scene>(std::move(name)));
    const Ref<Scene> scene = scenes.back().get();
    Activate(*scene);
    return scene;
}

Scenes::Builder Scenes::SetBuilder(Builder newBuilder) {
    return std::exchange(CurrentBuilder(), std::move(newBuilder));
}

Ref<Scene> Scenes::ForNewObjects() {
    if (!beingActivated.empty()) return beingActivated.back();
    return active ? active : Create("Scene");
}

Ref<Scene> Scenes::ForSurvivors() {
    if (!survivors) {
        scenes.push_back(std::make_unique<Scene>("Survivors"));
        survivors = scenes.back().get();
        // Marked by hand instead of through Activate, which could make it the active scene.
        survivors->_isLoaded = true;
    }
    return survivors;
}

void Scenes::Reset() {
    while (!scenes.empty()) {
        Scene& scene = *scenes.front();
        scene._isLoaded = false;
        while (!scene._roots.empty()) DestroyNow(scene._roots.back().get());
        Remove(scene);
    }
    // ForNewObjects asks this list before `active`, so no entry may stay for a scene that is gone.
    beingActivated.clear();
}

}  // namespace ombrik
