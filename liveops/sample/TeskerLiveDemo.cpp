/*
 * Brings the demo up in two stages. The preloader waits for the SDK's event, switches the shop on
 * and loads the scene; there the demo connects its buttons and starts TeskerLive. Buttons can be
 * clicked before that start has finished, so the shop and the TeskerLive debugger test a flag
 * first, while the SDK's debugger opens without it.
 */
#include "liveops/sample/TeskerLiveDemo.h"

#include "liveops/conditions/OperatorFactory.h"
#include "liveops/debugger/TeskerLiveDebugger.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/payments/InventorySystem.h"
#include "liveops/payments/TeskerLiveBridge.h"
#include "liveops/sample/GameShopUI.h"
#include "liveops/sample/UIFactory.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/ui/controls/Button.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/SdkDebugger.h"

namespace ombrik::Tesker {

DESCRIBE(TeskerLiveDemo, _tlDebuggerBtn, _grDebuggerBtn, _shopBtn, (_mainMenuTriggerBtn, Optional),
         (_clearInventoryBtn, Optional), (_restoreBtn, Optional), (_giftBtn, Optional),
         (_gameShopUI, Optional))
DESCRIBE(Preloader, _scene)

void Preloader::OnFirstFrame() { Grindle::SubscribeOnInitFinishedEvent(this, &Preloader::OnSdkReady); }

void Preloader::OnSdkReady(GrindleInitCallbackResult) {
    // Set before the scene is loaded, so that nothing in the scene can run ahead of it.
    TeskerLiveSettings::Load()->IsShopEnabled = true;  // the game itself has a shop of its own
    Scenes::Load(_scene);
}

void TeskerLiveDemo::OnFirstFrame() {
    // Skips a null button, which lets a scene leave out the optional ones without a test at each
    // call below.
    const auto onClick = [this](const Ref<Button>& button, std::function<void()> action) {
        if (button) button->Clicked.Add(this, std::move(action));
    };
    onClick(_tlDebuggerBtn, [this] { ShowTeskerLiveDebugger(); });
    onClick(_grDebuggerBtn, [this] { ShowGrindleDebugger(); });
    onClick(_shopBtn, [this] { ShowTeskerLiveShop(); });
    onClick(_clearInventoryBtn, [] { InventorySystem::ClearInventory(); });
    onClick(_giftBtn, [] { InventorySystem::AddItem("Diamonds", 100); });
    onClick(_mainMenuTriggerBtn, [] { TeskerLive::FeatureClient()->Trigger("MainMenu"); });
    onClick(_restoreBtn, [] { Grindle::RestorePurchases(); });
    // Subscribed before Initialize is called, so the event can't be missed even if it is raised
    // during that call. The task itself isn't awaited; this event is how the demo learns of the
    // end.
    _initialized = TeskerLive::SubscribeOnInitFinishedEvent([this] { TeskerLiveInitialized(); });
    TeskerLive::Initialize(std::make_shared<TeskerLiveBridge>(), std::make_shared<OperatorFactory>(),
                           std::make_shared<DecoratorFactory>(), std::make_shared<UIFactory>(), nullptr)
        .Forget();
}

void TeskerLiveDemo::TeskerLiveInitialized() {
    _isInitialized = true;
    // A repeated event stops here, so the purchase manager is created once and the two SDK calls
    // below are made once. The manager exists before unfinished purchases are asked for.
    if (_teskerLivePurchaseManager) return;
    _teskerLivePurchaseManager = std::make_unique<TeskerLivePurchaseManager>();
    Grindle::OnGameInteractable();
    Grindle::DeliverUnfinished();
}

// A click that comes too early is dropped with a warning, not kept for later.
bool TeskerLiveDemo::CheckInitialized() const {
    if (!_isInitialized) Log::Warning("TeskerLive hasn't been initialized yet. Please retry later.");
    return _isInitialized;
}

void TeskerLiveDemo::ShowTeskerLiveDebugger() {
    if (CheckInitialized()) TeskerLiveDebuggerManager::ShowDebugScreen();
}

void TeskerLiveDemo::ShowGrindleDebugger() { SdkDebugger::TryOpen(); }

void TeskerLiveDemo::ShowTeskerLiveShop() {
    if (CheckInitialized() && _gameShopUI) _gameShopUI->OpenShop("MainMenuBtn", "Main Menu");
}

}  // namespace ombrik::Tesker
