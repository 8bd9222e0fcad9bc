#pragma once

#include <string>
#include <vector>

#include "framework/BaseGameContext.h"
#include "platform/core/Cancellation.h"

namespace ombrik {

class AppUpdatePopup;
class CanvasGroup;
class FtueLevelSetupSO;
class IAPPurchaseHandler;
class SceneObject;
class Text;
class UIProgressBar;

// What the designers give the context. Services load their own settings.
class OmbrikContextSettings : public BaseContextSettings {
    DESCRIBED_CLASS(OmbrikContextSettings, BaseContextSettings)

public:
    std::vector<Ref<SceneObject>> LoadObjectsOnInitialization;
    std::vector<Ref<SceneObject>> LoadObjectsOnPostInitialization;
    Ref<AppUpdatePopup> AppUpdatePopupTemplate;
    float FadeOutDuration = 0.55f;  // of the loading cover, in seconds
    std::vector<Ref<FtueLevelSetupSO>> FtueLevelSetups;
};

// The game's context. It lives in the boot scene, behind the loading screen, and outlives every scene: on its
// first frame it builds, wires and initialises all services and loads the main scene.
class OmbrikContext : public BaseGameContext {
    DESCRIBED_CLASS(OmbrikContext, BaseGameContext)

public:
    Ref<OmbrikContextSettings> Settings() const;
    // Call this before the boot. Sets the scene that follows it, and that is loaded again by a restart.
    static void SetMainScene(const std::string& name);

    // Cancelled at the end of the game: for work that lasts that long.
    const CancellationSource& ContextCancellationTokenSource() const {
        return _contextCancellationTokenSource;
    }
    // Reloads the main scene: after a run, a change of language or of the account. The services stay and are
    // told. Refused, with a line in the log, while another restart is running.
    Task<> RestartAsync(std::shared_ptr<ISceneTransition> transition) override;

    void Update() override;
    void OnDestroyed() override;
    void OnApplicationPause(bool isPaused) override;

protected:
    Task<> PreInitializeAsync() override;
    Task<> InitializeAsync() override;
    Task<> PostInitializeAsync() override;

private:
    // Creates all services. Their order counts where their dependencies leave a choice.
    std::vector<Ref<IService>> ConstructServices();
    template <class T, class... Args>
    Ref<IService> Construct(Args&&... args);  // the context owns the service
    Task<> ReloadMainScene(std::shared_ptr<ISceneTransition> transition);
    static void NoteFirstBuild();
    void SayThatThereIsNoVideo();
    void UpdateProgressBar(std::string service, float progress);
    void FadeOutCover();
    void TrimMemory();  // frees pictures, which are drawn again when they are needed

    Ref<Text> _progressText;
    Ref<UIProgressBar> _uiProgressBar;
    Ref<SceneObject> _appUpdatePopupContainer;
    Ref<CanvasGroup> _fullscreenImageCanvas;  // the loading cover

    std::vector<std::unique_ptr<Object>> _ownedServices;
    std::unique_ptr<IAPPurchaseHandler> _purchaseHandler;
    CancellationSource _contextCancellationTokenSource;
    bool _isRestarting = false;
    double _lastTouch = 0;  // in real time since start-up
};

Ref<OmbrikContext> GetOmbrikContext();  // null without a context

}  // namespace ombrik
