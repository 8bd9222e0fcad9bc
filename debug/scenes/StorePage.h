#pragma once

#include "platform/scene/Component.h"
#include "sdk_bridge/SdkDebugger.h"

namespace ombrik {

struct ProductReceivedInfo;

// A page of the SDK's debugger: buys what the local store sells and plays its ads.
class StorePage : public CustomDebugger {
    DESCRIBED_CLASS(StorePage, CustomDebugger)

public:
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "Store"; }
    int GetOrderIndex() const override { return -1; }  // before the pages of the ad networks
    void SetupScreen(DebuggerScreen& screen) override;
};

// `ombrik --scene Store`: starts the game, buys something, watches a video, and reports the results on the
// page and in the log. After that the page can be used by hand.
class StoreTrial : public Component {
    DESCRIBED_CLASS(StoreTrial, Component)

public:
    void OnFirstFrame() override;

private:
    Routine Play();
    void OnPurchaseConcluded(ProductReceivedInfo product, bool isBought);
};

}  // namespace ombrik
