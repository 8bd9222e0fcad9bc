/*
 * Builds one section of the debug menu out of widget templates. Initialize dresses the window for
 * its module and then lets the module add its widgets through the Add methods. Those that take a
 * callback connect it through WithAccess, and buttons and input buttons also run it under
 * ToolReport, so that its outcome is shown. The widget is returned for further changes, or null
 * when it couldn't be made.
 */
#include "debug/menu/Window.h"

#include "debug/menu/ACheatModule.h"
#include "debug/menu/ToolReport.h"
#include "framework/modes/ModeManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/layout/LayoutGroup.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/CheatSettings.h"

namespace ombrik::Cheat {

DESCRIBE(Window, _background, _icon, _title, _layout)

namespace {

// Access is asked for at each call and not when the widget is made: a widget that outlives the
// access stays in place, but its callback no longer runs.
template <class... Args>
std::function<void(Args...)> WithAccess(std::function<void(Args...)> action) {
    return [action = std::move(action)](Args... args) {
        if (AccessProcess::IsGranted()) action(std::move(args)...);
    };
}

}  // namespace

void Window::Initialize(const Ref<CheatSettings>& settings, ACheatModule& module,
                        const Ref<ModeManager>& modeManager, std::function<void()> closeCheat) {
    _closeCheat = std::move(closeCheat);
    _settings = settings;
    _title->SetText(module.Title());
    _icon->SetSprite(module.Icon());
    _icon->Owner()->SetActive(bool(module.Icon()));
    _background->SetColor(module.BackgroundColor());
    // OnMenuActive relies on this, so Initialize has to come before the menu first opens. The
    // module's own part is last, when title, icon and colour are in place.
    _module = &module;
    module.Initialize(*this, modeManager);
}

void Window::OnMenuActive(bool isActive) {
    if (isActive)
        _module->OnMenuActivated();
    else
        _module->OnMenuDeactivated();
}

Ref<View> Window::InstantiateView(const Type& type) {
    // Templates are found by the widget's type. A missing one is logged and gives null, which the
    // Add methods pass on, so a module has to expect it.
    const Ref<SceneObject> view = _settings->ViewOf(type);
    if (!view) {
        Log::Error(Format("There is no prefab {0} found in WhirlexDebuggerElements", type.Name()));
        return nullptr;
    }
    // After BeginHorizontal new views go into its row, otherwise straight into the window's
    // layout.
    const Ref<SceneObject> place = _horizontalLayoutRoot ? _horizontalLayoutRoot : _layout->Owner();
    _views.push_back(Instantiate(view, place)->GetComponent<View>());
    return _views.back();
}

void Window::BeginHorizontal() {
    // Cleared first, because the new row would otherwise be put inside the previous one. If no row
    // can be made, it stays null and the next widgets go into the layout.
    _horizontalLayoutRoot = nullptr;
    if (const auto row = AddCustomView<CheatHorizontaleLayout>()) _horizontalLayoutRoot = row->Owner();
}

void Window::SetSpacing(float spacing) { _layout->SetSpacing(spacing); }

Ref<CheatButton> Window::AddButton(const std::string& label, std::function<void()> clicked) {
    const auto button = AddCustomView<CheatButton>();
    if (!button) return nullptr;
    // The explicit std::function is needed because WithAccess can't deduce its Args from a bare
    // lambda. Label and action are copied, since the click comes after this call has returned.
    button->OnClick().Add(&*button, WithAccess(std::function([=] { ToolReport::Run(label, clicked); })));
    button->Text->SetText(label);
    return button;
}

Ref<CheatToggle> Window::AddToggle(const std::string& label, bool isOn, std::function<void(bool)> changed) {
    const auto toggle = AddCustomView<CheatToggle>();
    if (!toggle) return nullptr;
    // The start value comes before the listener, so that it doesn't count as a change by the user.
    toggle->Toggle->SetIsOn(isOn);
    toggle->Toggle->ValueChanged.Add(&*toggle, WithAccess(std::move(changed)));
    toggle->Text->SetText(label);
    return toggle;
}

Ref<CheatLabel> Window::AddLabel(const std::string& text) {
    const auto label = AddCustomView<CheatLabel>();
    if (label) label->Text->SetText(text);
    return label;
}

Ref<CheatSlider> Window::AddSlider(float minimum, float maximum, std::function<void(float)> changed,
                                   float value, bool wholeNumbers) {
    const auto slider = AddCustomView<CheatSlider>();
    if (!slider) return nullptr;
    // Range and whole numbers come before the start value, so that it is set under the limits
    // meant for it.
    slider->Slider->SetRange(minimum, maximum);
    slider->Slider->SetWholeNumbers(wholeNumbers);
    slider->Slider->ValueChanged.Add(&*slider, WithAccess(std::move(changed)));
    slider->Slider->SetValue(value);
    // Written directly, so that the text is right even if SetValue raises no event, for instance
    // because the slider already had that value.
    slider->ShowValue(value);
    return slider;
}

Ref<CheatDropdown> Window::AddDropdown(std::vector<Dropdown::Option> options,
                                       std::function<void(int)> changed, CheatDropdown::Setup setup,
                                       int value) {
    // The setup decides which template is used: TextAndImage, for instance, leads to the one for
    // CheatDropdownWithImage.
    const Type& type = setup == CheatDropdown::Setup::Text           ? CheatDropdown::StaticType()
                       : setup == CheatDropdown::Setup::TextAndImage ? CheatDropdownWithImage::StaticType()
                                                                     : CheatDropdownImage::StaticType();
    const auto dropdown = InstantiateView(type).As<CheatDropdown>();
    if (!dropdown) return nullptr;
    // Options come first, as the value is an index into them. The listener comes last, so that
    // filling the dropdown doesn't call changed.
    dropdown->Dropdown->SetOptions(std::move(options));
    dropdown->Dropdown->SetValue(value);
    dropdown->Dropdown->ValueChanged.Add(&*dropdown, WithAccess(std::move(changed)));
    return dropdown;
}

Ref<CheatDropdown> Window::AddDropdown(const std::vector<std::string>& options,
                                       std::function<void(int)> changed, int value) {
    std::vector<Dropdown::Option> shown;
    for (const std::string& option : options) shown.push_back({.Text = option});
    return AddDropdown(std::move(shown), std::move(changed), CheatDropdown::Setup::Text, value);
}

Ref<CheatInputButton> Window::AddInputButton(const std::string& label, const std::string& text,
                                             std::function<void(std::string)> submitted) {
    const auto button = AddCustomView<CheatInputButton>();
    if (!button) return nullptr;
    // Listens to OnSubmit, which brings the typed text, and not to the plain click. The inner
    // lambda may hold references, because Run calls it before returning.
    button->OnSubmit.Add(&*button, WithAccess(std::function([=](std::string input) {
        ToolReport::Run(label, [&] { submitted(input); });
    })));
    button->Text->SetText(label);
    button->InputField->SetText(text);
    return button;
}

Ref<CheatImage> Window::AddImage(const Ref<Sprite>& sprite) {
    const auto image = AddCustomView<CheatImage>();
    if (image) image->Image->SetSprite(sprite);
    return image;
}

Ref<CheatInputField> Window::AddInputfield(const std::string& text) {
    const auto field = AddCustomView<CheatInputField>();
    // No callback is connected here; what is typed is reached through the InputField of the
    // returned widget.
    if (field) field->InputField->SetText(text);
    return field;
}

}  // namespace ombrik::Cheat
