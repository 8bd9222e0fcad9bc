/*
 * Ends waves or the whole fight by a click, adds coins, and shows a text about the wave. The
 * buttons that end something fetch the current mode when clicked, use it as Gameplay and close the
 * menu afterwards. The text is made again each time the menu opens during a run, provided that the
 * mode has a module that can explain it.
 */
#include <algorithm>

#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/ui/Text.h"
#include "platform/ui/layout/LayoutElement.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/Gameplay.h"
#include "run/generation/FightDetail.h"
#include "run/rules/GameplayService.h"

namespace ombrik {

namespace {

// The present run, and an explanation of its enemies' strength.
class InGameCheatModule : public ACheatModule {
    DESCRIBED_CLASS(InGameCheatModule, ACheatModule)

public:
    std::string Title() const override { return "Gameplay"; }

    void InitializeModule(Cheat::Window& window) override {
        window.BeginHorizontal();
        AddEnd("Skip Wave", [](Gameplay& run) { run.CheatWinWave(1); });
        AddEnd("Win", [](Gameplay& run) { run.CheatWinFight(); });
        AddEnd("Lose", [](Gameplay& run) { run.CheatLoseFight(); });
        window.EndHorizontal();
        window.AddButton("Skip to next structure / boss", [this] { SkipToNextStructureWave(); });
        window.AddButton("+50<sprite=1>", [] { GameWorldStatsManager::Instance()->IncrementCoins(50); });
        // This text stands until OnMenuActivated replaces it.
        _info = window.AddLabel("Infos");
    }

    void OnMenuActivated() override {
        ShowOnlyIn<Gameplay>();
        if (!IsShowable()) return;
        // A mode without such a module empties the label, so that no text of an earlier run
        // remains.
        const auto explanation = CurrentMode()->TryGetModuleOfType<ICheatWaveInfoModeModule>();
        _info->Text->SetText(explanation ? explanation->GenerateGameplayInfo() : "");
    }

private:
    void AddEnd(const char* label, std::function<void(Gameplay&)> end) {
        _window
            ->AddButton(label,
                        [this, end] {
                            // The mode has to be a Gameplay at this moment. OnMenuActivated keeps
                            // the section to that mode.
                            end(*_modeManager->CurrentMode().As<Gameplay>());
                            _window->CloseCheatWindow();
                        })
            ->LayoutElement()
            ->SetSize(LayoutAxis::Horizontal, {150, -1, 1});
    }

    void SkipToNextStructureWave() {
        const auto progress = GameProgressManager::Instance();
        const auto structures = progress->AllStructureIndices();
        // Takes the first index after the present fight, so the indices have to be in ascending
        // order. With structures at 4, 9 and 14 and the run at 5 it finds 9 and wins 4 waves; at 9
        // it finds 14 and wins 5.
        const auto next =
            std::ranges::find_if(structures, [&](int fight) { return fight > progress->FightIndex(); });
        // Here the menu stays open, as nothing has changed.
        if (next == structures.end()) return Log::Warning("No structure or boss is left in this run.");
        _modeManager->CurrentMode().As<Gameplay>()->CheatWinWave(*next - progress->FightIndex());
        _window->CloseCheatWindow();
    }

    Ref<Cheat::CheatLabel> _info;
};
DESCRIBE(InGameCheatModule)

}  // namespace

}  // namespace ombrik
