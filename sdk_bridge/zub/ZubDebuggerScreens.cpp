/*
 * Adds two pages to the SDK debugger, one for the ad network and one for its contextual signals.
 * Each page reads the present state while SetupScreen runs and turns it into labels, so the values
 * stay fixed until the page is set up again. Switches and buttons hold callbacks that act when
 * they are used.
 */
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/system/Device.h"
#include "sdk_bridge/SdkDebugger.h"
#include "sdk_bridge/zub/ZubSdk.h"
#include "sdk_bridge/zub/signals/ZubContextSignals.h"

namespace ombrik {

namespace {

std::string YesNo(bool value) { return value ? "Yes" : "No"; }

// The SDK debugger's page about the ad network.
class ZubDebuggerScreen : public CustomDebugger {
    DESCRIBED_CLASS(ZubDebuggerScreen, CustomDebugger)

public:
    // The labels hold plain text made during setup, so the page has to be set up anew on each
    // showing to be up to date.
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "Zub Debugger"; }
    int GetOrderIndex() const override { return 0; }

    void SetupScreen(DebuggerScreen& screen) override {
        screen.Label("Status");
        screen.Label("Zub Initialized", YesNo(ZubSdk::IsSdkInitialized()));
        screen.Label("Debug Settings");
        screen.Toggle(
            "Enable Test Ads",
            [](bool enabled) {
                // Stored as well as passed to the SDK, because the switch reads its position back
                // from the preferences.
                ZubPreferences::SetTestAdsEnabled(enabled);
                ZubSdk::SetTestAdsEnabled(enabled);
            },
            &ZubPreferences::IsTestAdsEnabled);
        screen.Toggle(
            "Enable Debug Mode",
            [](bool enabled) {
                ZubPreferences::SetDebugModeEnabled(enabled);
                ZubSdk::SetDebugModeEnabled(enabled);
            },
            &ZubPreferences::IsDebugModeEnabled);
        screen.Button("Copy SDK Info", [] {
            // Without a report the clipboard keeps what it had.
            if (const auto report = ZubSdk::LogSdkStateSnapshot()) Device::SetClipboard(*report);
        });
    }
};
DESCRIBE(ZubDebuggerScreen)

// The SDK debugger's page about contextual signals.
class ZubContextSignalsDebuggerScreen : public CustomDebugger {
    DESCRIBED_CLASS(ZubContextSignalsDebuggerScreen, CustomDebugger)

public:
    bool ReSetupScreenOnShown() const override { return true; }
    std::string GetTitle() const override { return "Ambrel Debugger"; }
    int GetOrderIndex() const override { return 0; }

    // The key itself is never shown.
    void SetupScreen(DebuggerScreen& screen) override {
        screen.Label("Status");
        screen.Label("Initialized", YesNo(ZubContextSignals::IsSdkInitialized()));
        // Says only whether a key is set. The configuration below has a license key of its own,
        // which is checked separately.
        screen.Label("License Key", YesNo(!ZubContextSignals::SDKLicenseKey().empty()));
        const auto& configuration = ZubContextSignals::LoadedContextSignalsConfiguration();
        screen.Label("Plaxon Settings");
        screen.Label("Enabled", YesNo(configuration.enabled));
        screen.Label("Delay", Format("{0} ms", configuration.delay));
        screen.Label("License Key", YesNo(!configuration.licenseKey.empty()));
        screen.Label("Infos");
        screen.Label("SDK Version", ZubContextSignals::SDKVersion());
        screen.Label("Golden Signals", SerializeSignals(false));
        // Serialized again when pressed, so the copy can be newer than the label above. It is
        // indented for reading, while the label is not.
        screen.Button("Copy Golden Signals", [] { Device::SetClipboard(SerializeSignals(true)); });
    }

private:
    static std::string SerializeSignals(bool indented) {
        return ZubContextSignals::LatestSignals().ToText({.Indent = indented ? 2 : 0});
    }
};
DESCRIBE(ZubContextSignalsDebuggerScreen)

}  // namespace

}  // namespace ombrik
