/*
 * Moves a content rectangle behind a viewport by dragging, wheel, momentum or a scrollbar.
 * SpanAlong measures both rectangles along an axis, and positions, limits and the bar are worked
 * out from that. While a finger holds the content, OnDrag places it and LateUpdate measures its
 * speed; after the release, LateUpdate lets it run on with that speed and brings it back from
 * beyond an end. LateUpdate also updates the bar and reports changed positions, so changes made
 * during a frame are reported together.
 */
#include "platform/ui/controls/ScrollRect.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ScrollRect, _content, (_viewport, Optional), _horizontal, _vertical, _movementType, _elasticity,
         _decelerationRate, _wheelStep, (_scrollbar, Optional), (ValueChanged, "changed"),
         (DragBegan, "dragBegan"))
DESCRIBE(Scrollbar, (_handle, Optional))

namespace {

// The next place on the way to a target that is reached smoothly, whatever the frame times are.
float Approach(float from, float to, float& velocity, float time, float seconds) {
    // A critically damped spring, solved exactly for the time step. With time 0.1, a gap of 100
    // and no speed, 0.1 seconds give rate 20, fade 0.135 and pull 200, so (100 + 200) * 0.135,
    // about 41 units, are left. The velocity has to be kept between calls. The lower bound on the
    // time avoids a division by zero.
    const float rate = 2 / std::max(time, 1e-4f);
    const float fade = std::exp(-rate * seconds);
    const float gap = from - to;
    const float pull = (velocity + rate * gap) * seconds;
    velocity = (velocity - rate * pull) * fade;
    return to + (gap + pull) * fade;
}

// Beyond the end the content follows the finger less and less.
float Stretched(float gap, float viewLength) {
    // The result stays below the view's length however far the finger goes: in a view of 1000, a
    // gap of 200 shows as about 99.
    const float part = 1 - 1 / (std::abs(gap) * 0.55f / viewLength + 1);
    return std::copysign(part * viewLength, gap);
}

}  // namespace

Ref<RectTransform> ScrollRect::Viewport() const {
    return _viewport ? _viewport : RectTransform::Of(*Owner());
}

ScrollRect::Span ScrollRect::SpanAlong(Axis axis) const {
    const Rect view = Viewport()->Area();
    // Content and view are the same then, so nothing is hidden and callers need no case of their
    // own.
    if (!_content) return {view.Min().*axis, view.Max().*axis, view.Min().*axis, view.Max().*axis};
    const Rect content = _content->Area();
    // The content's area is in its own units. Its scale and local position bring it into those of
    // its parent, which has to be the viewport for the two to be comparable.
    const Vec2 place = Vec2::Of(_content->LocalPosition());
    const Vec2 scale = Vec2::Of(_content->Owner()->LocalScale());
    return {place.*axis + content.Min().*axis * scale.*axis, place.*axis + content.Max().*axis * scale.*axis,
            view.Min().*axis, view.Max().*axis};
}

float ScrollRect::PositionAlong(Axis axis) const {
    const Span span = SpanAlong(axis);
    if (span.Hidden() <= 0) return axis == Vertical ? 1 : 0;
    return (span.ViewMin - span.ContentMin) / span.Hidden();
}

void ScrollRect::SetPositionAlong(Axis axis, float position) {
    if (!_content) return;
    const Span span = SpanAlong(axis);
    Vec2 place = _content->AnchoredPosition();
    // PositionAlong solved for the shift. With a view from -200 to 200 and 600 units hidden,
    // position 1 puts the content's lower end at -800, position 0 at -200. Positions outside 0 to
    // 1 aren't clamped here.
    place.*axis +=
        span.Hidden() > 0 ? span.ViewMin - position * span.Hidden() - span.ContentMin : ReturnAlong(axis);
    _content->SetAnchoredPosition(place);
    _velocity.*axis = 0;
}

// If the content fits, it is moved to the top or the left.
float ScrollRect::ReturnAlong(Axis axis) const {
    const Span span = SpanAlong(axis);
    // A negative toMin is a gap at the lower or left end, a positive toMax one at the other. As
    // the content is larger than the view here, both can't occur at once; 0 means there is no gap.
    const float toMin = span.ViewMin - span.ContentMin, toMax = span.ViewMax - span.ContentMax;
    if (span.Hidden() <= 0) return axis == Vertical ? toMax : toMin;
    return toMin < 0 ? toMin : std::max(toMax, 0.f);
}

// A touch that stops a moving list isn't meant for a button.
bool ScrollRect::OnDragPossible(const PointerEvent& event) {
    constexpr float slow = 100;
    if (_finger) return true;
    // The exchange also stops the content at the touch, whatever the answer is.
    return Distance(std::exchange(_velocity, {0, 0}), {0, 0}) > slow;
}

// Only along an axis on which there is more to see: other movements may be meant for a list around this one,
// or the finger has slipped on a button.
bool ScrollRect::TakesDrag(const PointerEvent& event) const {
    const Vec2 way = event.Position - event.PressPosition;
    const Axis axis = std::abs(way.X) > std::abs(way.Y) ? Horizontal : Vertical;
    const bool isFree = _movementType == ombrik::MovementType::Unrestricted;
    return (axis == Vertical ? _vertical : _horizontal) && (isFree || SpanAlong(axis).Hidden() > 0.5f);
}

void ScrollRect::OnBeginDrag(const PointerEvent& event) {
    if (!_content || _finger) return;
    _finger = event.PointerId;
    // Measured from the press and not from the present position, so the way covered before the
    // drag was recognised counts too.
    _dragStart = Viewport()->ScreenToLocal(event.PressPosition);
    _contentStart = _content->AnchoredPosition();
    DragBegan.Raise();
}

void ScrollRect::OnDrag(const PointerEvent& event) {
    if (_finger != event.PointerId || !_content) return;
    const Vec2 way = Viewport()->ScreenToLocal(event.Position) - _dragStart;
    Vec2 place = _content->AnchoredPosition();
    if (_horizontal) place.X = _contentStart.X + way.X;
    if (_vertical) place.Y = _contentStart.Y + way.Y;
    // Set before it is corrected, because ReturnAlong measures the content where it really is.
    _content->SetAnchoredPosition(place);
    if (_movementType == ombrik::MovementType::Unrestricted) return;
    const Vec2 view = Viewport()->Size();
    for (const Axis axis : {Horizontal, Vertical}) {
        if (!(axis == Vertical ? _vertical : _horizontal)) continue;
        const float back = ReturnAlong(axis);
        place.*axis += back;
        // Adding back has put the content at the edge. A part of the overshoot is taken off again,
        // so it stays beyond the edge, but less far than the finger went.
        if (_movementType == ombrik::MovementType::Elastic) place.*axis -= Stretched(back, view.*axis);
    }
    _content->SetAnchoredPosition(place);
}

void ScrollRect::OnEndDrag(const PointerEvent& event) {
    if (_finger == event.PointerId) _finger.reset();
}

void ScrollRect::OnScroll(const PointerEvent& event) {
    if (!_content) return;
    const Axis axis = _vertical ? Vertical : Horizontal;
    Vec2 place = _content->AnchoredPosition();
    place.*axis -= event.Scroll * _wheelStep;
    _content->SetAnchoredPosition(place);
    place.*axis += ReturnAlong(axis);
    _content->SetAnchoredPosition(place);
    _velocity = {0, 0};
}

void ScrollRect::MoveAlong(Axis axis, float seconds) {
    // Unrestricted content has no end to return to. Clamped content runs on freely first and is
    // put back at the end of this method.
    const float back = _movementType == ombrik::MovementType::Unrestricted ? 0 : ReturnAlong(axis);
    Vec2 place = _content->AnchoredPosition();
    if (back != 0 && _movementType == ombrik::MovementType::Elastic) {
        const float target = place.*axis + back;
        place.*axis = Approach(place.*axis, target, _velocity.*axis, _elasticity, seconds);
        if (std::abs(place.*axis - target) < 0.1f && std::abs(_velocity.*axis) < 1) {
            place.*axis = target;
            _velocity.*axis = 0;
        }
    } else {
        // The power makes the slowdown independent of the frame rate: at 0.135, a speed of 1000
        // falls to 135 in a second, in however many frames.
        _velocity.*axis *= std::pow(_decelerationRate, seconds);
        if (std::abs(_velocity.*axis) < 1) _velocity.*axis = 0;
        place.*axis += _velocity.*axis * seconds;
    }
    _content->SetAnchoredPosition(place);
    if (_movementType != ombrik::MovementType::Clamped) return;
    const float rest = ReturnAlong(axis);
    if (rest == 0) return;
    place.*axis += rest;
    // Otherwise the speed would go on pushing against the end.
    _velocity.*axis = 0;
    _content->SetAnchoredPosition(place);
}

void ScrollRect::LateUpdate() {
    if (!_content) return;
    const float seconds = float(Clock::UnscaledDeltaTime());
    // A frame without time passing would divide by zero. While a finger holds the content, nothing
    // else moves it then either.
    if (_finger && seconds > 0) {
        const Vec2 speed = (_content->AnchoredPosition() - _lastPlace) / seconds;
        // Smoothed, so that one uneven frame doesn't decide the speed at release. At 60 frames a
        // second each new speed counts for about 42 percent, from 0.04 seconds a frame for all of
        // it.
        _velocity = Lerp(_velocity, speed, std::min(seconds * 25, 1.f));
    } else if (!_finger) {
        if (_horizontal) MoveAlong(Horizontal, seconds);
        if (_vertical) MoveAlong(Vertical, seconds);
    }
    _lastPlace = _content->AnchoredPosition();
    ShowBar();

    const Vec2 value{HorizontalNormalizedPosition(), VerticalNormalizedPosition()};
    const std::optional<Vec2> before = std::exchange(_lastValue, value);
    // The first frame after enabling only stores the value, as OnDisabled has emptied _lastValue.
    if (before && !(*before == value)) ValueChanged.Raise(value);
}

void ScrollRect::OnDisabled() {
    _finger.reset();
    _velocity = {0, 0};
    _lastValue.reset();
}

void ScrollRect::ShowBar() {
    if (!_scrollbar) return;
    const Span span = SpanAlong(Vertical);
    const float content = span.ContentMax - span.ContentMin;
    _scrollbar->Show(this, content > 0 ? std::min((span.ViewMax - span.ViewMin) / content, 1.f) : 1);
}

void Scrollbar::Show(const Ref<ScrollRect>& scrollRect, float shownPart) {
    _scrollRect = scrollRect;
    _shownPart = shownPart;
    // The bar goes when everything fits. It can come back because the ScrollRect calls this, not
    // the bar itself.
    Owner()->SetActive(shownPart < 1);
    if (!_handle) return;
    const float position = std::clamp(scrollRect->VerticalNormalizedPosition(), 0.f, 1.f);
    // With 0.4 of the content shown, position 0.5 puts the handle from 0.3 to 0.7 of the bar;
    // position 1 ends it exactly at the top.
    const float bottom = position * (1 - shownPart);
    _handle->SetAnchors({_handle->AnchorMin().X, bottom}, {_handle->AnchorMax().X, bottom + shownPart});
}

// The middle of the handle goes to the pointer.
void Scrollbar::OnDrag(const PointerEvent& event) {
    if (!_scrollRect || _shownPart >= 1) return;
    const auto bar = RectTransform::Of(*Owner());
    const Rect area = bar->Area();
    const float part = (bar->ScreenToLocal(event.Position).Y - area.Y) / area.Height;
    // The inverse of Show: with 0.4 shown, a pointer at 0.5 gives (0.5 - 0.2) / 0.6 = 0.5. The
    // check above keeps the divisor above zero.
    _scrollRect->SetVerticalNormalizedPosition(
        std::clamp((part - _shownPart / 2) / (1 - _shownPart), 0.f, 1.f));
}

}  // namespace ombrik
