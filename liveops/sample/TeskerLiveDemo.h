#pragma once

#include <memory>

#include "liveops/debugger/MonoSingleton.h"
#include "liveops/payments/TeskerLivePurchaseManager.h"
#include "platform/core/Event.h"
#include "sdk_bridge/GrindleTypes.h"

namespace ombrik {
class Button;
}

namespace ombrik::Tesker {

namespace Shop {
class GameShopUI;
}

// `./play --scene TeskerLive`: the package alone, without the game. It shows how a game uses the package.
class TeskerLiveDemo : public MonoSingleton<TeskerLiveDemo> {
    DESCRIBED_CLASS(TeskerLiveDemo, Component)

public:
    void ShowTeskerLiveDebugger();
    void ShowGrindleDebugger();
    void ShowTeskerLiveShop();
    void TeskerLiveInitialized();

    void OnFirstFrame() override;

private:
    bool CheckInitialized() const;

    Ref<Button> _tlDebuggerBtn, _grDebuggerBtn, _shopBtn;
    Ref<Button> _mainMenuTriggerBtn, _clearInventoryBtn, _restoreBtn, _giftBtn;  // may be null
    Ref<Shop::GameShopUI> _gameShopUI;                                           // may be null
    std::unique_ptr<TeskerLivePurchaseManager> _teskerLivePurchaseManager;
    bool _isInitialized = false;
    ScopedConnection _initialized;
};

// Waits for the publisher SDK, and then shows the demo.
class Preloader : public Component {
    DESCRIBED_CLASS(Preloader, Component)

public:
    void OnFirstFrame() override;

private:
    void OnSdkReady(GrindleInitCallbackResult);

    std::string _scene;
};

}  // namespace ombrik::Tesker
