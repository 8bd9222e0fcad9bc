#pragma once

#include "platform/data/Enumeration.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

class Scrollbar;

DESCRIBED_ENUM(MovementType, Unrestricted, Elastic, Clamped)

// A window onto a larger rectangle that the player drags. The content is a child of the viewport, which cuts
// it off. Positions go from 0 to 1, where 1 is the top or the right end.
class ScrollRect : public Component, public IDragHandler, public IScrollHandler {
    DESCRIBED_CLASS(ScrollRect, Component)

public:
    using Requires = RectTransform;

    Ref<RectTransform> Content() const { return _content; }
    Ref<RectTransform> Viewport() const;  // its own rectangle when there is none

    // Where everything fits it is 1 vertically and 0 horizontally.
    float VerticalNormalizedPosition() const { return PositionAlong(Vertical); }
    void SetVerticalNormalizedPosition(float position) { SetPositionAlong(Vertical, position); }
    float HorizontalNormalizedPosition() const { return PositionAlong(Horizontal); }
    void SetHorizontalNormalizedPosition(float position) { SetPositionAlong(Horizontal, position); }
    // With the horizontal and the vertical position, at the end of each frame in which one has changed.
    AuthoredEvent<Vec2> ValueChanged;
    AuthoredEvent<> DragBegan;

    ombrik::MovementType MovementType() const { return _movementType; }
    void SetMovementType(ombrik::MovementType type) { _movementType = type; }
    Vec2 Velocity() const { return _velocity; }  // in units a second
    void SetVelocity(Vec2 velocity) { _velocity = velocity; }
    // Whether the player can move it up and down.
    bool IsVertical() const { return _vertical; }
    void SetVertical(bool isOn) { _vertical = isOn; }

    bool OnDragPossible(const PointerEvent& event) override;
    bool TakesDrag(const PointerEvent& event) const override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;
    void LateUpdate() override;
    void OnDisabled() override;

private:
    using Axis = float Vec2::*;
    static constexpr Axis Horizontal = &Vec2::X, Vertical = &Vec2::Y;

    struct Span {  // of the content and of its window, seen from the viewport
        float ContentMin, ContentMax, ViewMin, ViewMax;
        float Hidden() const { return (ContentMax - ContentMin) - (ViewMax - ViewMin); }
    };
    Span SpanAlong(Axis axis) const;
    float PositionAlong(Axis axis) const;
    void SetPositionAlong(Axis axis, float position);
    float ReturnAlong(Axis axis) const;  // how far the content has to move until there is no gap
    void MoveAlong(Axis axis, float seconds);
    void ShowBar();

    Ref<RectTransform> _content;
    Ref<RectTransform> _viewport;
    bool _horizontal = false;
    bool _vertical = true;
    ombrik::MovementType _movementType = ombrik::MovementType::Elastic;
    float _elasticity = 0.1f;          // the time that the way back takes, roughly
    float _decelerationRate = 0.135f;  // what is left of the speed after a second
    float _wheelStep = 200;            // in units
    Ref<Scrollbar> _scrollbar;         // the vertical one

    Vec2 _velocity{0, 0};
    std::optional<int> _finger;  // the touch that drags it
    Vec2 _dragStart{0, 0};       // of the pointer, seen from the viewport
    Vec2 _contentStart{0, 0};    // of the content's anchored position
    Vec2 _lastPlace{0, 0};       // likewise
    std::optional<Vec2> _lastValue;
};

// Shows which part of the content is seen. It may be dragged.
class Scrollbar : public Component, public IPointerDownHandler, public IDragHandler {
    DESCRIBED_CLASS(Scrollbar, Component)

public:
    using Requires = RectTransform;

    void Show(const Ref<ScrollRect>& scrollRect, float shownPart);
    void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
    void OnDrag(const PointerEvent& event) override;

private:
    Ref<RectTransform> _handle;
    Ref<ScrollRect> _scrollRect;
    float _shownPart = 1;
};

}  // namespace ombrik
