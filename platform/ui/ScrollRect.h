#pragma once

#include "platform/data/Enumeration.h"
#include "platform/scene/AuthoredEvent.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

class Scrollbar;

DESCRIBED_ENUM(MovementType, Unrestricted, Elastic, Clamped)

// A window onto a larger rectangle that the player drags. The content lies in the viewport, which cuts it
// off; positions go from 0 to 1, where 1 is the top or the right end.
class ScrollRect : public Component,
                   public IPointerDownHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
    DESCRIBED_CLASS(ScrollRect, Component)

public:
    using Requires = RectTransform;

    Ref<RectTransform> Content() const { return _content; }
    Ref<RectTransform> Viewport() const;  // its own rectangle when there is none

    // 1 when everything fits.
    float VerticalNormalizedPosition() const { return PositionAlong(1); }
    void SetVerticalNormalizedPosition(float position) { SetPositionAlong(1, position); }
    float HorizontalNormalizedPosition() const { return PositionAlong(0); }
    void SetHorizontalNormalizedPosition(float position) { SetPositionAlong(0, position); }
    // The normalised position, horizontal and vertical, once a frame in which it has changed.
    AuthoredEvent<Vec2> ValueChanged;
    AuthoredEvent<> DragBegan;

    ombrik::MovementType MovementType() const { return _movementType; }
    void SetMovementType(ombrik::MovementType type) { _movementType = type; }
    Vec2 Velocity() const { return _velocity; }  // in units a second
    void SetVelocity(Vec2 velocity) { _velocity = velocity; }
    void StopMovement() { _velocity = {0, 0}; }
    bool IsVertical() const { return _vertical; }
    void SetVertical(bool isOn) { _vertical = isOn; }
    bool IsHorizontal() const { return _horizontal; }
    void SetHorizontal(bool isOn) { _horizontal = isOn; }

    void OnPointerDown(const PointerEvent& event) override;
    void OnBeginDrag(const PointerEvent& event) override;
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
    void OnScroll(const PointerEvent& event) override;
    void OnEnabled() override;
    void LateUpdate() override;
    void OnDisabled() override;

private:
    struct Span;  // of the content and its window along one axis
    Span SpanAlong(int axis) const;
    float PositionAlong(int axis) const;
    void SetPositionAlong(int axis, float position);
    void MoveContent(Vec2 by);
    Vec2 Overshoot() const;  // how far the content would have to move back
    void ShowBar() const;

    Ref<RectTransform> _content;
    Ref<RectTransform> _viewport;
    bool _horizontal = false;
    bool _vertical = true;
    ombrik::MovementType _movementType = ombrik::MovementType::Elastic;
    float _elasticity = 0.1f;  // seconds until most of the way back is done
    bool _inertia = true;
    float _decelerationRate = 0.135f;  // what is left of the speed after a second
    float _scrollSensitivity = 60;     // units for each step of the wheel
    Ref<Scrollbar> _verticalScrollbar;

    Vec2 _velocity{0, 0};
    bool _isDragging = false;
    Vec2 _dragStart{0, 0};     // of the pointer, in the viewport
    Vec2 _contentStart{0, 0};  // of the content's anchored position
    Vec2 _lastContentPosition{0, 0};
    Vec2 _lastValue{-1, -1};
};

// Shows which part of the content is seen, and may be dragged.
class Scrollbar : public Component, public IPointerDownHandler, public IDragHandler {
    DESCRIBED_CLASS(Scrollbar, Component)

public:
    using Requires = RectTransform;

    void OnPointerDown(const PointerEvent& event) override { OnDrag(event); }
    void OnDrag(const PointerEvent& event) override;

private:
    friend class ScrollRect;
    void Show(ScrollRect& scrollRect, float size, float position);

    Ref<RectTransform> _handle;
    Ref<ScrollRect> _scrollRect;
    float _size = 1;  // of the handle, as a part of the bar
};

}  // namespace ombrik
