#pragma once

#include <functional>
#include <string>

#include "framework/IService.h"

namespace ombrik {

// Loads and unloads scenes over several frames, with callbacks on the way; each may be none.
class SceneLoaderService : public Service {
    DESCRIBED_CLASS(SceneLoaderService, Service)

public:
    using Step = std::function<void()>;
    using Progress = std::function<void(float)>;

    // Adds the scene to those that are loaded. The progress runs from 0 to 1 before the scene is activated.
    // Fails when the scene cannot be loaded.
    Task<> LoadSceneAsync(std::string sceneName, Step onStart, Progress onProgress, Step onComplete,
                          bool setActiveOnLoad);
    // A scene that is not loaded needs nothing: no callback runs.
    Task<> UnloadSceneAsync(std::string sceneName, Step onStart, Progress onProgress, Step onComplete);
};

Ref<SceneLoaderService> GetSceneLoaderService();

}  // namespace ombrik
