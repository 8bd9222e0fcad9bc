/*
 * Adds a button to the cheat menu, in the lobby only, that opens the troop simulator.
 */
#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "debug/simulator/TroopFightSimulatorMode.h"
#include "lobby/MainMenu.h"
#include "platform/data/Describe.h"

namespace ombrik {

namespace {

class TroopSimulatorCheatModule : public ACheatModule {
    DESCRIBED_CLASS(TroopSimulatorCheatModule, ACheatModule)

public:
    std::string Title() const override { return "Troop Simulator"; }
    int Priority() const override { return 10; }
    void InitializeModule(Cheat::Window& window) override {
        window.AddButton("Open Simulator", [&window] {
            // The window closes even if Open then does nothing, because Open checks the access and
            // the current mode itself.
            window.CloseCheatWindow();
            TroopFightSimulatorMode::Open();
        });
    }
    void OnMenuActivated() override { ShowOnlyIn<MainMenu>(); }
};
DESCRIBE(TroopSimulatorCheatModule)

}  // namespace

}  // namespace ombrik
