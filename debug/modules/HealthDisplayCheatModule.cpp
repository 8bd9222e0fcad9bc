/*
 * Adds one toggle that reads and writes a field of the remote gameplay configuration, where the
 * code that spawns health bars can find it.
 */
#include "battlefield/stage/HealthBarController.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "framework/RemoteConfigService.h"
#include "platform/data/Describe.h"

namespace ombrik {

namespace {

class HealthDisplayCheatModule : public ACheatModule {
    DESCRIBED_CLASS(HealthDisplayCheatModule, ACheatModule)

public:
    std::string Title() const override { return "HP Display"; }
    int Priority() const override { return 7; }

    void InitializeModule(Cheat::Window& window) override {
        window.AddLabel("Enable before starting a fight. HP text is set when a bar spawns.");
        // The configuration is fetched again on a change and not kept from now, so the action
        // writes to the one that is current then.
        window.AddToggle(
            "Show Health Bar Numbers", GetRemoteConfiguration<GameplayConfig>()->ShowHealthBarText,
            [](bool isOn) { GetRemoteConfiguration<GameplayConfig>()->ShowHealthBarText = isOn; });
    }
};
DESCRIBE(HealthDisplayCheatModule)

}  // namespace

}  // namespace ombrik
