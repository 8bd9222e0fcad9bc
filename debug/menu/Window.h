#pragma once

#include <functional>
#include <string>
#include <vector>

#include "debug/menu/Widgets.h"
#include "platform/data/Type.h"
#include "platform/ui/controls/Dropdown.h"

namespace ombrik {

class ACheatModule;
class CheatSettings;
class ModeManager;
class Sprite;
class VerticalLayoutGroup;

namespace Cheat {

// A section of the debug menu: a title, and the widgets that a module adds below each other. Each Add returns the new
// widget, or null when the settings have no template of its class; that is an error in the log. Without developers' access
// the actions aren't called. A ToolReport says what a button has done, so its action logs a warning when it can't.
class Window : public View {
    DESCRIBED_CLASS(Window, View)

public:
    Ref<CheatButton> AddButton(const std::string& label, std::function<void()> clicked);
    // Creating it doesn't call the action.
    Ref<CheatToggle> AddToggle(const std::string& label, bool isOn, std::function<void(bool)> changed);
    Ref<CheatLabel> AddLabel(const std::string& text);
    // Creating it calls the action when the value differs from the
    // template's, which is 0 or the nearest that the bounds allow.
    Ref<CheatSlider> AddSlider(float minimum, float maximum, std::function<void(float)> changed, float value,
                               bool wholeNumbers);
    // The action gets the index of the option. Creating it doesn't call the action.
    Ref<CheatDropdown> AddDropdown(std::vector<Dropdown::Option> options, std::function<void(int)> changed,
                                   CheatDropdown::Setup setup, int value = 0);
    Ref<CheatDropdown> AddDropdown(const std::vector<std::string>& options, std::function<void(int)> changed,
                                   int value = 0);
    Ref<CheatInputButton> AddInputButton(const std::string& label, const std::string& text,
                                         std::function<void(std::string)> submitted);
    Ref<CheatImage> AddImage(const Ref<Sprite>& sprite);
    Ref<CheatInputField> AddInputfield(const std::string& text);
    template <class T>
    Ref<T> AddCustomView() {
        return InstantiateView(T::StaticType()).template As<T>();
    }

    // Widgets that are added until EndHorizontal stand side by side.
    void BeginHorizontal();
    void EndHorizontal() { _horizontalLayoutRoot = nullptr; }
    void SetSpacing(float spacing);

    void CloseCheatWindow() { _closeCheat(); }  // the whole menu

    // Called by the menu.
    void Initialize(const Ref<CheatSettings>& settings, ACheatModule& module,
                    const Ref<ModeManager>& modeManager, std::function<void()> closeCheat);
    void OnMenuActive(bool isActive);
    ACheatModule* Module() const { return _module; }

private:
    Ref<View> InstantiateView(const Type& type);

    Ref<ombrik::Image> _background;
    Ref<ombrik::Image> _icon;
    Ref<ombrik::Text> _title;
    Ref<VerticalLayoutGroup> _layout;
    std::vector<Ref<View>> _views;
    ACheatModule* _module = nullptr;  // lives as long as the program
    Ref<CheatSettings> _settings;
    Ref<SceneObject> _horizontalLayoutRoot;
    std::function<void()> _closeCheat;
};

}  // namespace Cheat
}  // namespace ombrik
