#include "tutorial/pointing/TutorialReminder.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(TutorialReminder, _bubble, _seconds)

void TutorialReminder::Show(Vec2 touch) {
    const bool isNew = !_bubble->IsActive();
    _bubble->SetActive(true);
    const Vec2 half = RectTransform::Of(*_bubble)->Size() * (_bubble->Scale().X / 2);
    const Vec2 screen = Display::Size();
    const float above = touch.Y + 2 * half.Y, below = touch.Y - 2 * half.Y;
    _bubble->SetPosition({std::clamp(touch.X, half.X, std::max(half.X, screen.X - half.X)),
                          above + half.Y < screen.Y ? above : below, 0});
    if (isNew) {
        Tween::CompleteAll(_bubble);
        Tween::Scale(_bubble, 0.15f, 0.3f).AsPunch(1, 0.5f).SetRealTime();
    }
    _end.Kill();
    _end = Tween::DelayedCall(_seconds, [this] { Hide(); });
    _end.SetRealTime().BindTo(Ref<Object>(this));
}

void TutorialReminder::Hide() { _bubble->SetActive(false); }

}  // namespace ombrik
