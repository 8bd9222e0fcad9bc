/*
 * Keeps a chosen index within a list of options, shows that option in the caption, and builds a
 * pop-up list from copies of a template item. Opening takes the focus; choosing, losing the focus
 * or being disabled closes the list. While open, the list hangs below the canvas, if there is one;
 * closing brings it back below the dropdown and destroys the copies.
 */
#include "platform/ui/Dropdown.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(Dropdown::Option, (Text, "text"), (Sprite, "sprite"))
DESCRIBE(Dropdown, _options, _value, _list, _item, _caption, (ValueChanged, "changed"))

void Dropdown::SetOptions(std::vector<Option> options) {
    _options = std::move(options);
    Close();
    // The options are new even if the index isn't, so this also refreshes the caption. With three
    // options an index of 4 becomes 2, which raises ValueChanged.
    SetValue(_value);
}

void Dropdown::SetValue(int value) {
    const int before = _value;
    SetValueWithoutNotify(value);
    if (_value != before) ValueChanged.Raise(_value);
}

void Dropdown::SetValueWithoutNotify(int value) {
    // Without options the upper bound is 0 rather than -1, since clamp needs its bounds in order;
    // Show then uses an empty option.
    _value = std::clamp(value, 0, std::max(int(_options.size()) - 1, 0));
    Show();
}

void Dropdown::Fill(const SceneObject& item, const Option& option) {
    if (const auto text = item.GetComponentInChildren<ombrik::Text>(true)) text->SetText(option.Text);
    const Ref<SceneObject> icon = item.FindBelow("Icon");
    if (!icon) return;
    icon->SetActive(bool(option.Sprite));
    if (const auto image = icon->GetComponent<Image>()) image->SetSprite(option.Sprite);
}

void Dropdown::Show() const {
    if (_caption) Fill(*_caption, _options.empty() ? Option() : _options[std::size_t(_value)]);
}

bool Dropdown::Owns(const SceneObject& element) const {
    // The open list may lie outside this object, so without the second test a press on an item
    // would take the focus and close the list before the click.
    return Selectable::Owns(element) || (_list && element.IsBelow(*_list));
}

void Dropdown::Open() {
    if (_isOpen || !_list || !_item) return;
    _isOpen = true;
    EventSystem::SetFocus(this);  // a press elsewhere closes the list
    _item->SetActive(false);
    for (int i = 0; i < int(_options.size()); ++i) {
        const Ref<SceneObject> item = Instantiate(_item, _item->Parent());
        Fill(*item, _options[std::size_t(i)]);
        item->SetActive(true);
        item->GetComponentInChildren<Button>()->Clicked.Add(this, [this, i] {
            Close();
            SetValue(i);
        });
        _items.push_back(item);
    }
    // Over everything else.
    if (const auto canvas = Owner()->GetComponentInParent<Canvas>()) _list->SetParent(canvas->Owner());
    _list->SetActive(true);
}

void Dropdown::Close() {
    // Cleared first, because giving up the focus below calls Close again through OnFocusChanged.
    if (!std::exchange(_isOpen, false)) return;
    _list->SetActive(false);
    _list->SetParent(Owner());
    for (const Ref<SceneObject>& item : std::exchange(_items, {})) Destroy(item);
    if (EventSystem::Focus() == this) EventSystem::SetFocus(nullptr);
}

void Dropdown::OnPointerClick(const PointerEvent& event) {
    if (!IsInteractable()) return;
    if (_isOpen)
        Close();
    else
        Open();
}

void Dropdown::OnFocusChanged(bool hasFocus) {
    if (!hasFocus) Close();
}

void Dropdown::OnEnabled() {
    Selectable::OnEnabled();
    if (_list) _list->SetActive(false);
    SetValueWithoutNotify(_value);
}

void Dropdown::OnDisabled() {
    Close();
    Selectable::OnDisabled();
}

}  // namespace ombrik
