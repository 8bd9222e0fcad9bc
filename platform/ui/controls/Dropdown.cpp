/*
 * Keeps the index of the chosen option and shows that option in the caption. A click copies the
 * list template and fills it with one button per option; clicking one closes the list and sets the
 * value. The open list moves to the canvas, so only _openList and the focus tie it to the
 * dropdown: losing the focus or being disabled destroys it.
 */
#include "platform/ui/controls/Dropdown.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Image.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "platform/ui/layout/Layout.h"

namespace ombrik {

DESCRIBE(Dropdown::Option, (Text, "text"), (Sprite, "sprite"))
DESCRIBE(Dropdown, _options, _value, (_list, Optional), (_item, Optional), (_caption, Optional),
         (ValueChanged, "changed"))

void Dropdown::SetOptions(std::vector<Option> options) {
    _options = std::move(options);
    // An open list shows the old options, and its buttons carry their indices.
    Close();
    // Value 4 becomes 2 when only three options are left, and the event is raised. An index that
    // still fits raises nothing, but the caption is redrawn.
    SetValue(_value);
}

void Dropdown::SetValue(int value) {
    const int before = _value;
    SetValueWithoutNotify(value);
    if (_value != before) ValueChanged.Raise(_value);
}

void Dropdown::SetValueWithoutNotify(int value) {
    // Without options the value is 0, which is no valid index then: Show checks for that.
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
    // Under the canvas the list is no longer below the dropdown. Without this, a press on an item
    // would count as one elsewhere and close the list before the click.
    return Selectable::Owns(element) || (_openList && element.IsBelow(*_openList->Owner()));
}

void Dropdown::Open() {
    if (IsOpen() || !_list || !_item) return;
    EventSystem::SetFocus(this);  // a press elsewhere closes the list
    _openList = Instantiate(_list, Owner());
    for (int i = 0; i < int(_options.size()); ++i) {
        const Ref<SceneObject> item = Instantiate(_item, _openList->Content()->Owner());
        Fill(*item, _options[std::size_t(i)]);
        item->SetActive(true);
        item->GetComponentInChildren<Button>(true)->Clicked.Add(this, [this, i] {
            // Closed first, so listeners of ValueChanged find the list gone.
            Close();
            SetValue(i);
        });
    }
    // Over everything else.
    if (const auto canvas = Owner()->GetComponentInParent<Canvas>())
        _openList->Owner()->SetParent(canvas->Owner());
    _openList->Owner()->SetActive(true);
    PlaceList();
}

// What doesn't fit on the screen is scrolled.
void Dropdown::PlaceList() const {
    const Ref<SceneObject> screen = _openList->Owner()->Parent();
    const Rect room = RectTransform::Of(*screen)->Area();
    const auto corners = RectTransform::Of(*Owner())->WorldCorners();
    const float bottom = screen->ToLocal(corners[0]).Y, top = screen->ToLocal(corners[1]).Y;
    const float below = bottom - room.Min().Y, above = room.Max().Y - top;

    // Comes first, as the height read below has to include the items just added.
    Layout::Rebuild(_openList->Content());
    const Ref<RectTransform> list = RectTransform::Of(*_openList->Owner());
    const float border = list->Height() - _openList->Viewport()->Height();
    const float scale = _openList->Owner()->LocalScale().Y;
    const float wanted = (_openList->Content()->Height() + border) * scale;
    // With room from -540 to 540 and the dropdown from -300 to -220, there are 240 units below and
    // 760 above. A list that wants 520 opens upwards in full; one that wants 900 gets 760 and
    // scrolls.
    const bool opensUp = wanted > below && above > below;
    const float height = std::min(wanted, opensUp ? above : below);
    list->SetHeight(height / scale);
    Vec3 place = list->LocalPosition();
    place.Y = (opensUp ? top : bottom - height) + height * list->Pivot().Y;
    list->SetLocalPosition(place);
    // The first option scrolls to 1, the top, and the last to 0. A single option would divide by
    // zero without the lower bound.
    const int last = std::max(int(_options.size()) - 1, 1);
    _openList->SetVerticalNormalizedPosition(1 - float(_value) / float(last));
}

void Dropdown::Close() {
    if (!IsOpen()) return;
    // _openList is emptied before the focus is given up, so that a Close called from
    // OnFocusChanged finds nothing open and returns.
    Destroy(std::exchange(_openList, nullptr)->Owner());
    if (EventSystem::Focus() == this) EventSystem::SetFocus(nullptr);
}

void Dropdown::OnPointerClick(const PointerEvent& event) {
    if (!IsInteractable()) return;
    if (IsOpen())
        Close();
    else
        Open();
}

void Dropdown::OnFocusChanged(bool hasFocus) {
    if (!hasFocus) Close();
}

void Dropdown::OnEnabled() {
    Selectable::OnEnabled();
    if (_list) _list->Owner()->SetActive(false);
    if (_item) _item->SetActive(false);
    SetValueWithoutNotify(_value);
}

void Dropdown::OnDisabled() {
    Close();
    Selectable::OnDisabled();
}

}  // namespace ombrik
