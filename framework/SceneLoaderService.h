#pragma once

#include <functional>
#include <string>

#include "framework/IService.h"

namespace ombrik {

class Scene;

enum class LoadSceneMode { Single, Additive };

// Loads and unloads scenes over several frames, with callbacks on the way; each may be none.
class SceneLoaderService : public Service {
    DESCRIBED_CLASS(SceneLoaderService, Service)

public:
    using Step = std::function<void()>;
    using Progress = std::function<void(float)>;

    // Adds the scene to those that are loaded, or puts it in their place. The progress runs from 0 to 1 before
    // the scene is activated. Fails when the scene cannot be loaded.
    Task<> LoadSceneAsync(std::string sceneName, LoadSceneMode mode, Step onStart, Progress onProgress,
                          Step onComplete, bool setActiveOnLoad);
    // A scene that is not loaded needs nothing: no callback runs.
    Task<> UnloadSceneAsync(std::string sceneName, Step onStart, Progress onProgress, Step onComplete);

private:
    static Task<> UnloadAllBut(Ref<Scene> kept);
};

Ref<SceneLoaderService> GetSceneLoaderService();

}  // namespace ombrik
