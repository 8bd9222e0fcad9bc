#pragma once

#include <string>

#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Button;
class Dropdown;
class HorizontalLayoutGroup;
class Image;
class LayoutElement;
class RectTransform;
class Slider;
class Text;
class TextInput;
class Toggle;

// What the sections of the debug menu are made of. Each class has one template, in assets/debug; its members are the parts
// that a module may change afterwards.
namespace Cheat {

class View : public Component {
    DESCRIBED_CLASS(View, Component)

public:
    Ref<RectTransform> Root() const;
    Ref<ombrik::LayoutElement> LayoutElement() const;
    void SetSize(float width, float height);
};

class CheatButton : public View {
    DESCRIBED_CLASS(CheatButton, View)

public:
    Event<>& OnClick() const;
    Ref<ombrik::Button> Button;
    Ref<ombrik::Text> Text;
};

// A button that passes on what was typed into the field beside it.
class CheatInputButton : public CheatButton {
    DESCRIBED_CLASS(CheatInputButton, CheatButton)

public:
    Event<std::string> OnSubmit;
    Ref<TextInput> InputField;

    void OnCreated() override;
};

class CheatToggle : public View {
    DESCRIBED_CLASS(CheatToggle, View)

public:
    Ref<ombrik::Toggle> Toggle;
    Ref<ombrik::Text> Text;
};

class CheatLabel : public View {
    DESCRIBED_CLASS(CheatLabel, View)

public:
    Ref<ombrik::Text> Text;
};

class CheatSlider : public View {
    DESCRIBED_CLASS(CheatSlider, View)

public:
    void ShowValue(float value);  // with two decimals at most
    Ref<ombrik::Slider> Slider;
    Ref<ombrik::Text> Value;

    void OnCreated() override;
};

class CheatDropdown : public View {
    DESCRIBED_CLASS(CheatDropdown, View)

public:
    enum class Setup { Text, TextAndImage, Image };
    Ref<ombrik::Dropdown> Dropdown;
};

class CheatDropdownWithImage : public CheatDropdown {
    DESCRIBED_CLASS(CheatDropdownWithImage, CheatDropdown)
};

class CheatDropdownImage : public CheatDropdown {
    DESCRIBED_CLASS(CheatDropdownImage, CheatDropdown)
};

class CheatImage : public View {
    DESCRIBED_CLASS(CheatImage, View)

public:
    Ref<ombrik::Image> Image;
};

class CheatInputField : public View {
    DESCRIBED_CLASS(CheatInputField, View)

public:
    Ref<TextInput> InputField;
};

// Holds widgets side by side.
class CheatHorizontaleLayout : public View {
    DESCRIBED_CLASS(CheatHorizontaleLayout, View)

public:
    Ref<HorizontalLayoutGroup> LayoutGroup;
};

}  // namespace Cheat
}  // namespace ombrik
