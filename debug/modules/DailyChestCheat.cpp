/*
 * Forwards clicks and toggles to the daily chest service and keeps just one value itself, the
 * index of the chest in the dropdown. Choosing a chest has no effect on the service until "Set
 * Drop" reads that index.
 */
#include "common/names/ItemNames.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "platform/data/Describe.h"
#include "progression/chests/DailyChestService.h"

namespace ombrik {

namespace {

// The daily chests: their reset, the luck of upgrades, and the chest that the next run gives.
class DailyChestCheat : public ACheatModule {
    DESCRIBED_CLASS(DailyChestCheat, ACheatModule)

public:
    std::string Title() const override { return "Daily Chest"; }
    int Priority() const override { return 9; }

    void InitializeModule(Cheat::Window& window) override {
        window.AddButton("Reset", [] {
            // OnReset follows only when ResetTimer returns true.
            if (GetDailyChestService()->ResetTimer()) GetDailyChestService()->OnReset();
        });
        // Starts as off whatever the service holds, and creating it doesn't call the action. An
        // override from before stays until the toggle is used.
        window.AddToggle("Give 100% upgraderate", false,
                         [](bool isOn) { GetDailyChestService()->SetOverrideUpgradeRate(isOn ? 1 : -1); });
        window.AddLabel("SetNextChestToDrop");
        std::vector<Dropdown::Option> options;
        // The options keep the order of the settings, so "Set Drop" can use the index of an option
        // for Chests.
        for (const auto& chest : GetDailyChestService()->Settings().Chests)
            options.push_back({NameOf(chest->Id), chest->Icon});
        // Matches the first option, which a new dropdown shows without calling its action.
        _chest = 0;
        window.BeginHorizontal();
        window.AddDropdown(
            std::move(options), [this](int index) { _chest = index; },
            Cheat::CheatDropdown::Setup::TextAndImage);
        window.AddButton("Set Drop", [this] {
            const auto service = GetDailyChestService();
            service->SetOverrideChestAndGemDrops(service->Settings().Chests.at(_chest)->Id, 0);
        });
        window.EndHorizontal();
    }

private:
    int _chest = 0;
};
DESCRIBE(DailyChestCheat)

}  // namespace

}  // namespace ombrik
