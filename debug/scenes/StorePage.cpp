/*
 * Lets purchases and rewarded videos be tried against the local store, by hand on StorePage or by
 * the scripted run of StoreTrial. Results arrive later through callbacks and end in Note, which
 * keeps them in a list that both classes share. SetupScreen draws its labels from that list, so it
 * shows what has happened up to the moment it is called.
 */
#include "debug/scenes/StorePage.h"

#include "items/prices/IAPPurchaseHandler.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

DESCRIBE(StorePage)
DESCRIBE(StoreTrial)

namespace {

std::vector<std::string> outcomes;
// The list outlives the page and the trial, so it is emptied by the hook rather than by either of
// them.
const ResetHook reset([] { outcomes.clear(); });

void Note(std::string outcome) {
    Log::Information("[Store] " + outcome);
    outcomes.push_back(std::move(outcome));
    // The outcome is stored before the refresh, so that the page can already show it. Without a
    // debugger in the scene it is only logged and kept.
    if (const auto debugger = Scenes::FindFirst<SdkDebugger>()) debugger->Refresh();
}

void ShowVideo() {
    Grindle::ShowRewardedVideo(
        [](bool isRewarded) {
            Note(isRewarded ? "The video earned its reward." : "The video earned nothing.");
        },
        "store_page");
}

}  // namespace

void StorePage::SetupScreen(DebuggerScreen& screen) {
    screen.Label("Store", NameOf(Grindle::GetIAPStatus().iapInitializationState));
    screen.Label("Rewarded video", Grindle::IsRewardedVideoAvailable() ? "ready" : "not ready");
    for (const std::string& outcome : outcomes) screen.Label(outcome);
    screen.Button("Watch a video", &ShowVideo);
    screen.Button("Restore purchases", [] { Grindle::RestorePurchases(); });
    for (const auto& product : Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Products) {
        // The id is copied into the handler, which runs long after the loop.
        screen.Button(product.Name + " " + Grindle::GetLocalizedProductPrice(product.Id),
                      [id = product.Id] { Grindle::Purchase(Bundle(id)); });
    }
}

void StoreTrial::OnFirstFrame() {
    // Listens before the routine starts, so that the end of its purchase can't be missed.
    IAPPurchaseHandler::OnPurchaseConcluded().Add(this, &StoreTrial::OnPurchaseConcluded);
    StartRoutine(Play());
}

Routine StoreTrial::Play() {
    co_await Scenes::Load("Boot")->Done();
    co_await wait::Until([] { return Scenes::Find("MainScene") && IAPPurchaseHandler::IsInitialized(); });
    // Created before the purchase, so that Note finds a debugger to refresh.
    Instantiate(Assets::Load<SceneObject>("sdk/Debugger"));
    Grindle::Purchase(Bundle("com.ombrik.pass.main"));
    // Waits only for a video to be ready, not for the purchase to conclude, so the two outcomes
    // can come in either order.
    co_await wait::Until([] { return Grindle::IsRewardedVideoAvailable(); });
    ShowVideo();
}

void StoreTrial::OnPurchaseConcluded(ProductReceivedInfo product, bool isBought) {
    Note((isBought ? "Bought " : "Did not buy ") + product.ProductId + ".");
}

}  // namespace ombrik
