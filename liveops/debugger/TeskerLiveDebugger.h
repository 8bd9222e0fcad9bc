#pragma once

#include "platform/core/Event.h"
#include "sdk_bridge/SdkDebugger.h"

namespace ombrik::Tesker {

// Opens the package's debugger.
class TeskerLiveDebuggerManager {
public:
    // After a reload of the package it creates a new screen with the new data.
    static void ShowDebugScreen();
};

// The package's page in the SDK's debugger.
class TeskerLiveDebugger : public CustomDebugger {
    DESCRIBED_CLASS(TeskerLiveDebugger, CustomDebugger)

public:
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "TeskerLive"; }
    int GetOrderIndex() const override { return 0; }
    void SetupScreen(DebuggerScreen& screen) override;

private:
    ScopedConnection _initialized;
};

}  // namespace ombrik::Tesker
