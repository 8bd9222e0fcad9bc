/*
 * Keeps a number within bounds and shows it by the anchors of a fill and a handle. Every change
 * passes through Fit and Show; pointer input goes through SetNormalizedValue and SetValue, so
 * dragging raises ValueChanged just as code does.
 */
#include "platform/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Slider, _value, _minValue, _maxValue, _wholeNumbers, (_fill, Optional), (_handle, Optional),
         (ValueChanged, "changed"), SetValue)

float Slider::Fit(float value) const {
    // std::clamp needs bounds in order, so a reversed range yields the minimum. Halves are rounded
    // to the even neighbour by default: 2.5 gives 2, 3.5 gives 4.
    value = std::clamp(value, _minValue, std::max(_minValue, _maxValue));
    return _wholeNumbers ? std::nearbyint(value) : value;
}

void Slider::SetValue(float value) {
    const float before = _value;
    SetValueWithoutNotify(value);
    if (_value != before) ValueChanged.Raise(_value);
}

void Slider::SetValueWithoutNotify(float value) {
    _value = Fit(value);
    Show();
}

float Slider::NormalizedValue() const {
    return _maxValue > _minValue ? (_value - _minValue) / (_maxValue - _minValue) : 0;
}

void Slider::SetNormalizedValue(float value) { SetValue(Lerp(_minValue, _maxValue, value)); }

void Slider::SetRange(float min, float max) {
    _minValue = min;
    _maxValue = max;
    // May raise ValueChanged: value 8 becomes 5 in a range of 0 to 5. Set the range before a value
    // outside the old one, since SetValue(8) within 0 to 1 keeps just 1.
    SetValue(_value);
}

void Slider::SetWholeNumbers(bool wholeNumbers) {
    _wholeNumbers = wholeNumbers;
    SetValue(_value);
}

void Slider::OnEnabled() {
    Selectable::OnEnabled();
    SetValueWithoutNotify(_value);
}

void Slider::OnPointerDown(const PointerEvent& event) {
    Selectable::OnPointerDown(event);
    Follow(event);
}

void Slider::OnDrag(const PointerEvent& event) { Follow(event); }

// The handle moves between the ends of its parent, and so does the edge of the fill.
void Slider::Show() const {
    const float part = NormalizedValue();
    if (_fill) _fill->SetAnchors({0, _fill->AnchorMin().Y}, {part, _fill->AnchorMax().Y});
    if (_handle) _handle->SetAnchors({part, _handle->AnchorMin().Y}, {part, _handle->AnchorMax().Y});
}

void Slider::Follow(const PointerEvent& event) {
    if (!IsInteractable()) return;
    // Anchors count from the parent, so the pointer is measured there too. Without a handle the
    // slider's own rectangle serves.
    Ref<RectTransform> line = _handle ? RectTransform::Of(*_handle->Owner()->Parent()) : nullptr;
    if (!line) line = RectTransform::Of(*Owner());
    const Rect area = line->Area();
    if (area.Width <= 0) return;
    // On a line from -200 with width 400, a pointer at 100 gives 0.75; in whole numbers from 0 to
    // 10 that is 7.5, rounded to 8.
    const float part = (line->ScreenToLocal(event.Position).X - area.X) / area.Width;
    SetNormalizedValue(std::clamp(part, 0.f, 1.f));
}

}  // namespace ombrik
