/*
 * Moves the main camera to the view that wins and fits a camera's size to the screen. Enabled
 * views are in one shared list; each asks for the winner in LateUpdate, and only the winner moves
 * the camera, gliding from where it stood at the change. PixelPerfectCamera then scales the size
 * that it finds.
 */
#include "platform/draw/VirtualCamera.h"

#include <algorithm>
#include <vector>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(VirtualCamera, (Follow, Optional), FollowOffset, Offset, OrthographicSize, Priority, BlendTime)
DESCRIBE(PixelPerfectCamera, ReferenceWidth, ReferenceHeight, PixelsPerUnit)

namespace {

std::vector<Ref<VirtualCamera>> views;  // in the order in which they were enabled
Ref<VirtualCamera> current;

const ResetHook resetHook([] {
    views.clear();
    current = nullptr;
});

}  // namespace

void VirtualCamera::OnEnabled() {
    // A view enabled again moves to the end, so it counts as the last one.
    std::erase(views, Ref(this));
    views.push_back(this);
}

Ref<VirtualCamera> VirtualCamera::Winner() {
    // Views that are gone or disabled leave the list here, not when that happens.
    std::erase_if(views, [](const Ref<VirtualCamera>& view) { return !view || !view->IsActiveAndEnabled(); });
    Ref<VirtualCamera> winner;
    for (const Ref<VirtualCamera>& view : views) {
        if (!winner || view->Priority >= winner->Priority) winner = view;
    }
    return winner;
}

Vec3 VirtualCamera::Position() const {
    return Follow ? Follow->Position() + FollowOffset + Offset : Owner()->Position() + Offset;
}

void VirtualCamera::LateUpdate() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera || Winner() != this) return;
    if (current != this) {
        _startPosition = camera->Owner()->Position();
        _startSize = camera->OrthographicSize();
        // The first one jumps.
        _startTime = current.TargetId() == 0 ? Clock::Time() - BlendTime : Clock::Time();
        current = this;
    }
    const auto elapsed = float(Clock::Time() - _startTime);
    const float way = BlendTime > 0 ? std::clamp(elapsed / BlendTime, 0.f, 1.f) : 1;
    // Starts and ends gently: a way of 0.25 gives 0.15625.
    const float eased = way * way * (3 - 2 * way);
    camera->Owner()->SetPosition(Lerp(_startPosition, Position(), eased));
    camera->SetOrthographicSize(Lerp(_startSize, OrthographicSize, eased));
}

// Remembers its own result, so that the factor isn't applied to it again in the next frame.
void PixelPerfectCamera::LateUpdate() {
    const auto camera = Owner()->GetComponent<Camera>();
    if (!camera || ReferenceWidth <= 0 || ReferenceHeight <= 0 || PixelsPerUnit <= 0) return;
    // What somebody else has set since is a new size to start from.
    if (camera->OrthographicSize() != _givenSize) _meantSize = camera->OrthographicSize();
    const float referenceAspect = float(ReferenceWidth) / float(ReferenceHeight);
    // Size 5 with reference aspect 0.5625 on a screen of 0.45 becomes 5 * 1.25 = 6.25; with 50
    // pixels per unit, 12.5.
    _givenSize = _meantSize * std::max(1.f, referenceAspect / camera->Aspect()) * 100 / float(PixelsPerUnit);
    camera->SetOrthographicSize(_givenSize);
}

}  // namespace ombrik
