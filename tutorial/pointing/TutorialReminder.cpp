/*
 * Puts a bubble above or below a touch, where the caller's cost function rates the covered area
 * lowest, and hides it after a delay. Calling Show again moves the bubble and restarts the delay.
 */
#include "tutorial/pointing/TutorialReminder.h"

#include <algorithm>
#include <limits>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(TutorialReminder, _bubble, _seconds)

void TutorialReminder::Show(Vec2 touch, const std::function<float(const Rect&)>& cost) {
    const bool isNew = !_bubble->IsActive();
    _bubble->SetActive(true);
    const Vec2 half = RectTransform::Of(*_bubble)->Size() * (_bubble->Scale().X / 2);
    const Vec2 screen = Display::Size();
    // The inner max keeps the upper bound from falling below the lower one if the bubble is wider
    // than the screen, which std::clamp doesn't allow.
    const float x = std::clamp(touch.X, half.X, std::max(half.X, screen.X - half.X));
    // Half the screen's height remains if no place fits.
    float best = screen.Y / 2, leastCost = std::numeric_limits<float>::max();
    constexpr float nearest = 2, farthest = 10;  // half bubbles away
    for (float steps = nearest; steps <= farthest; ++steps) {
        // With half a height of 30 and a touch at 400, it tries 460 and 340, then 490 and 310, up
        // to 700 and 100. On a tie the nearer place wins.
        for (const float away : {steps * half.Y, -steps * half.Y}) {
            const float y = touch.Y + away;
            if (y < half.Y || y > screen.Y - half.Y) continue;
            const float here = cost({x - half.X, y - half.Y, 2 * half.X, 2 * half.Y});
            if (here >= leastCost) continue;
            best = y;
            leastCost = here;
        }
    }
    _bubble->SetPosition({x, best, 0});
    if (isNew) {
        // Ends running animations first, so that the punch doesn't start from a scale in
        // mid-change.
        Tween::CompleteAll(_bubble);
        Tween::Scale(_bubble, 0.15f, 0.3f).AsPunch(1, 0.5f).SetRealTime();
    }
    _end.Kill();
    _end = Tween::DelayedCall(_seconds, [this] { Hide(); });
    _end.SetRealTime().BindTo(Ref<Object>(this));
}

void TutorialReminder::Hide() { _bubble->SetActive(false); }

}  // namespace ombrik
