/*
 * Makes chosen parts of the battle screen invisible and keeps them so when the screen is replaced.
 * The names of hidden elements are held in _hiddenElements; Apply brings the CanvasGroup of an
 * element in line with that set, both after a toggle and when the menu opens. "Hide All" acts
 * through the other toggles, and the build number is switched apart from the set.
 */
#include <map>
#include <set>

#include "debug/menu/ACheatModule.h"
#include "debug/menu/Window.h"
#include "framework/screens/GameplayScreen.h"
#include "framework/screens/UIManager.h"
#include "lobby/VersionLabel.h"
#include "platform/data/Describe.h"
#include "platform/scene/Scene.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/controls/Toggle.h"
#include "run/flow/Gameplay.h"

namespace ombrik {

namespace {

// Hides parts of the battle screen, for pictures and films.
class HideGameplayUICheatModule : public ACheatModule {
    DESCRIBED_CLASS(HideGameplayUICheatModule, ACheatModule)

public:
    std::string Title() const override { return "Hide Gameplay UI"; }
    int Priority() const override { return 11; }

    void InitializeModule(Cheat::Window& window) override {
        // Drops the toggles of an earlier window, which "Hide All" would otherwise still switch.
        _elementToggles.clear();
        window.AddToggle("Hide All", false, [this](bool isHidden) {
            // Leaves the hiding to the actions of the toggles, so that they show the same state as
            // the elements.
            for (const auto& toggle : _elementToggles) toggle->Toggle->SetIsOn(isHidden);
        });
        for (const auto& [name, label] : ELEMENTS) {
            // The initial state comes from the set, so a section that is filled again shows what
            // is hidden already.
            _elementToggles.push_back(
                window.AddToggle(std::string("Hide ") + label, _hiddenElements.contains(name),
                                 [this, name](bool isHidden) { SetHidden(name, isHidden); }));
        }
        // Joins the list so that "Hide All" covers it too, though it has no entry in ELEMENTS.
        _elementToggles.push_back(
            window.AddToggle("Hide Build Number", false, &HideGameplayUICheatModule::SetBuildNumberHidden));
    }

    // Applied again, since the screen may be a new one.
    void OnMenuActivated() override {
        ShowOnlyIn<Gameplay>();
        if (!IsShowable()) return;
        for (const auto& [name, label] : ELEMENTS) Apply(name);
    }

private:
    // Names of objects directly below the battle screen.
    static constexpr std::pair<const char*, const char*> ELEMENTS[] = {
        {"SettingsButton", "Settings Button"},
        {"Progress Display", "Wave Progress"},
        {"HealthPlacer", "Health"},
        {"EnemyCountPlacer", "Enemy Count"},
        {"Speed up Button", "Speed Up Button"},
        {"Layout", "Diamonds / Skip Tickets"},
        {"LowProductionBanner", "Low Production Banner"},
        {"ProductionBanner", "Production Banner"},
        {"NextWavePreviewPanel", "Next Wave Preview"},
        {"SiegeTower_HP_Replenishment", "Siege Tower Heal"},
    };

    // The set has to change before Apply, which reads it. The choice is thus kept even when the
    // element can't be found now.
    void SetHidden(const std::string& name, bool isHidden) {
        if (isHidden)
            _hiddenElements.insert(name);
        else
            _hiddenElements.erase(name);
        Apply(name);
    }
    void Apply(const std::string& name) {
        // An element that isn't there is skipped; the next opening of the menu in a battle tries
        // again.
        const auto group = TryGetCanvasGroup(name);
        if (!group) return;
        const bool isShown = !_hiddenElements.contains(name);
        group->SetAlpha(isShown ? 1 : 0);
        // Alpha alone would leave an invisible button that still takes touches.
        group->SetBlocksRaycasts(isShown);
        group->SetInteractable(isShown);
    }
    // Adds a CanvasGroup of its own, since others may be animated.
    Ref<CanvasGroup> TryGetCanvasGroup(const std::string& name) {
        // The lookup creates an empty entry for a new name. Empty counts as not found, so the
        // search is repeated until the element exists.
        if (_canvasGroups[name]) return _canvasGroups[name];
        const auto screen = UIManager::Instance()->GetScreen<GameplayScreen>();
        const auto element = screen ? screen->Owner()->Find(name) : nullptr;
        if (!element) return nullptr;
        return _canvasGroups[name] = element->AddComponent<CanvasGroup>();
    }
    static void SetBuildNumberHidden(bool isHidden) {
        for (const auto& version : Scenes::FindAll<VersionLabel>(true))
            version->Owner()->SetActive(!isHidden);
    }

    std::set<std::string> _hiddenElements;
    std::map<std::string, Ref<CanvasGroup>> _canvasGroups;
    std::vector<Ref<Cheat::CheatToggle>> _elementToggles;
};
DESCRIBE(HideGameplayUICheatModule)

}  // namespace

}  // namespace ombrik
