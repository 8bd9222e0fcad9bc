#pragma once

#include <functional>
#include <string>
#include <vector>

#include "debug/menu/Window.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// The developers' menu over the running game: a page with a section for each module, and one with switches. It is built once
// for each main scene, and closed at first.
class CheatMenu : public Component {
    DESCRIBED_CLASS(CheatMenu, Component)

public:
    void ShowWindow();
    void HideWindow();
    void SelectTab(const Ref<Button>& button, const Ref<SceneObject>& page);
    // The choosers of levels lie over the menu.
    void ActivateLevelSelection() { _editorMenuLevelSelection->SetActive(true); }
    void DeactivateLevelSelection() { _editorMenuLevelSelection->SetActive(false); }
    void ActivatePreciseLevelSelection() { _editorMenuPreciseLevelSelection->SetActive(true); }
    void DeactivatePreciseLevelSelection() { _editorMenuPreciseLevelSelection->SetActive(false); }
    // Null when no section has such a module.
    template <class T>
    T* GetModule() const {
        for (const auto& section : _cheats) {
            if (auto* module = dynamic_cast<T*>(section->Module())) return module;
        }
        return nullptr;
    }
    void OpenOptions();
    void OpenSdkDebugger();

    void OnCreated() override;
    void OnDisabled() override { HideWindow(); }

    struct Tab {
        DESCRIBED_RECORD(Tab)
        Ref<ombrik::Button> Button;
        Ref<SceneObject> Window;  // the page
    };

private:
    void MapTabs();
    void InitCheats();
    void InitSettings();
    void AddSetting(const std::string& label, bool isOn, std::function<void(bool)> changed);

    Ref<CheatSettings> _cheatSettings;
    std::vector<Tab> _tabs;
    Ref<SceneObject> _root;
    Ref<Button> _openCheatMenuButton;
    Ref<Button> _exitButton;
    Ref<Button> _backdrop;
    Ref<SceneObject> _cheatModulesRoot;
    Ref<Cheat::Window> _cheatModuleWindow;
    Ref<SceneObject> _editorMenuLevelSelection;
    Ref<SceneObject> _editorMenuPreciseLevelSelection;
    Ref<SceneObject> _settingsRoot;
    Ref<Cheat::CheatToggle> _settingsTogglePrefab;
    std::vector<Ref<Cheat::Window>> _cheats;
};

}  // namespace ombrik
