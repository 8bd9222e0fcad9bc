/*
 * Gives the debug menu's widgets their small amount of behaviour; several of them only hold
 * described references to the controls in their template. Changes travel by events: an input
 * button turns a click into OnSubmit, and a slider writes each new value into its text. Both
 * connect themselves in OnCreated.
 */
#include "debug/menu/Widgets.h"

#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/TextInput.h"
#include "platform/ui/controls/Toggle.h"
#include "platform/ui/layout/LayoutElement.h"
#include "platform/ui/layout/LayoutGroup.h"

namespace ombrik::Cheat {

DESCRIBE(View)
DESCRIBE(CheatButton, Button, Text)
DESCRIBE(CheatInputButton, InputField)
DESCRIBE(CheatToggle, Toggle, Text)
DESCRIBE(CheatLabel, Text)
DESCRIBE(CheatSlider, Slider, Value)
DESCRIBE(CheatDropdown, Dropdown)
DESCRIBE(CheatDropdownWithImage)
DESCRIBE(CheatDropdownImage)
DESCRIBE(CheatImage, Image)
DESCRIBE(CheatInputField, InputField)
DESCRIBE(CheatHorizontaleLayout, LayoutGroup)

Ref<RectTransform> View::Root() const { return RectTransform::Of(*Owner()); }
Ref<ombrik::LayoutElement> View::LayoutElement() const {
    // Added at the first request if the template has none; later calls find the same one.
    const auto element = Owner()->GetComponent<ombrik::LayoutElement>();
    return element ? element : Owner()->AddComponent<ombrik::LayoutElement>();
}
void View::SetSize(float width, float height) { Root()->SetSize({width, height}); }

Event<>& CheatButton::OnClick() const { return Button->Clicked; }

void CheatInputButton::OnCreated() {
    // The field is read at the moment of the click, so edits made before it are included.
    OnClick().Add(this, [this] { OnSubmit.Raise(InputField->GetText()); });
}

// A value of 0.126 is shown as 0.13.
void CheatSlider::ShowValue(float value) { Value->SetText(NumberToText(Round(double(value), 2))); }

void CheatSlider::OnCreated() { Slider->ValueChanged.Add(this, &CheatSlider::ShowValue); }

}  // namespace ombrik::Cheat
