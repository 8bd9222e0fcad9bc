/*
 * Adds a button that opens the debug screen to the SDK's debugger, and creates or replaces that
 * screen on demand. Until the package is initialized, a button with a notice stands there instead,
 * and the end of initialization refreshes the debugger.
 */
#include "liveops/debugger/TeskerLiveDebugger.h"

#include "liveops/debugger/DebugScreen.h"
#include "liveops/package/TeskerLive.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Scene.h"

namespace ombrik::Tesker {

DESCRIBE(TeskerLiveDebugger)

void TeskerLiveDebuggerManager::ShowDebugScreen() {
    static std::weak_ptr<FeatureClient> shown;  // tells whether the package was started again since
    const auto client = TeskerLive::FeatureClient();
    // The weak pointer doesn't keep an old client alive. If the client has changed, the screen
    // must be gone at once, so that the next check finds none and loads a new one.
    if (DebugScreen::HasInstance() && shown.lock() != client) DestroyNow(DebugScreen::Instance()->Owner());
    if (!DebugScreen::HasInstance())
        Instantiate(Assets::Load<SceneObject>("liveops/debugger/TeskerLiveDebugger"));
    shown = client;
    DebugScreen::Instance()->Owner()->SetActive(true);
}

void TeskerLiveDebugger::SetupScreen(DebuggerScreen& screen) {
    screen.Image = Assets::Load<Sprite>("teskerlivelogo");
    if (TeskerLive::IsInitialized()) {
        screen.Button("Open TeskerLive Debugger", [] { TeskerLiveDebuggerManager::ShowDebugScreen(); });
        return;
    }
    screen.Button("!!! TeskerLive hasn't been initialized", [] {});
    _initialized = TeskerLive::SubscribeOnInitFinishedEvent([] {
        if (const auto debugger = Scenes::FindFirst<SdkDebugger>()) debugger->Refresh();
    });
}

}  // namespace ombrik::Tesker
