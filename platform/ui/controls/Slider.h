#pragma once

#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/controls/Selectable.h"

namespace ombrik {

// A number that is dragged along a line, from left to right. The rectangles of the fill and of the handle lie in parents that say
// how far they can go.
class Slider : public Selectable, public IDragHandler {
    DESCRIBED_CLASS(Slider, Selectable)

public:
    float Value() const { return _value; }
    void SetValue(float value);  // kept within the bounds
    void SetValueWithoutNotify(float value);
    float NormalizedValue() const;  // 0 to 1
    void SetNormalizedValue(float value);
    AuthoredEvent<float> ValueChanged;

    float MinValue() const { return _minValue; }
    float MaxValue() const { return _maxValue; }
    void SetRange(float min, float max);
    void SetWholeNumbers(bool wholeNumbers);

    void OnPointerDown(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEnabled() override;

private:
    float Fit(float value) const;
    void Show() const;
    void Follow(const PointerEvent& event);

    float _value = 0;
    float _minValue = 0, _maxValue = 1;
    bool _wholeNumbers = false;
    Ref<RectTransform> _fill;
    Ref<RectTransform> _handle;
};

}  // namespace ombrik
