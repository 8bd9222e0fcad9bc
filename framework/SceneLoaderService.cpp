/*
 * Runs scene changes as coroutines that poll an operation once per frame and report to the
 * caller's callbacks. Loading has two phases: the scene is read while its activation is held back,
 * then activated and, in Single mode, the other scenes are unloaded. The completion callback comes
 * last, so it sees the final set of scenes.
 */
#include "framework/SceneLoaderService.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"

namespace ombrik {

DESCRIBE(SceneLoaderService)

Task<> SceneLoaderService::LoadSceneAsync(std::string sceneName, LoadSceneMode mode, Step onStart,
                                          Progress onProgress, Step onComplete, bool setActiveOnLoad) {
    // The progress stops here while activation is held back, so waiting for IsDone alone would
    // never end. Dividing by it stretches the range: 0.45 is reported as 0.5.
    constexpr double heldBackAt = 0.9;
    if (onStart) onStart();
    const auto loading = Scenes::Load(sceneName);
    loading->AllowActivation(false);
    while (loading->Progress() < heldBackAt && !loading->IsDone()) {
        if (onProgress) onProgress(static_cast<float>(loading->Progress() / heldBackAt));
        co_await tasks::NextFrame();
    }
    if (loading->IsDone()) co_await loading->Done();  // only a failed one is done so early: raises its error
    if (onProgress) onProgress(1);
    loading->AllowActivation(true);
    co_await loading->Done();
    const auto scene = Scenes::Find(sceneName);
    if (scene && (setActiveOnLoad || mode == LoadSceneMode::Single)) Scenes::SetActive(scene);
    // The others go only after the new scene is up and active, so there is a loaded scene at every
    // moment.
    if (mode == LoadSceneMode::Single) co_await UnloadAllBut(scene);
    if (onComplete) onComplete();
}

// What survives scene changes stays.
Task<> SceneLoaderService::UnloadAllBut(Ref<Scene> kept) {
    for (const Ref<Scene>& scene : Scenes::Loaded()) {
        if (scene != kept && scene != Scenes::ForSurvivors()) co_await Scenes::Unload(scene)->Done();
    }
}

// The name is taken by value because the coroutine goes on after its caller's expression has
// ended, when a reference could dangle.
Task<> SceneLoaderService::UnloadSceneAsync(std::string sceneName, Step onStart, Progress onProgress,
                                            Step onComplete) {
    const auto scene = Scenes::Find(sceneName);
    if (!scene) co_return;
    if (onStart) onStart();
    const auto unloading = Scenes::Unload(scene);
    while (!unloading->IsDone()) {
        if (onProgress) onProgress(static_cast<float>(unloading->Progress()));
        co_await tasks::NextFrame();
    }
    co_await unloading->Done();
    if (onProgress) onProgress(1);
    if (onComplete) onComplete();
}

Ref<SceneLoaderService> GetSceneLoaderService() { return BaseGameContext::Get<SceneLoaderService>(); }

}  // namespace ombrik
