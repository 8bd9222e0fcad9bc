/*
 * Takes a snapshot of what the lesson's layer shows in one frame, and judges it. `Now` fills in
 * the lesson and its step first, then the speech box, its button, the fingers and whether the
 * layer catches touches. `FaultOfFinger` compares the stored fingertip with the target and the
 * elements as they are when it is called, so it belongs in the same frame as `Now`.
 */
#include "playtest/lessons/LessonSight.h"

#include <algorithm>

#include "common/GameState.h"
#include "framework/widgets/Dialog.h"
#include "platform/data/Format.h"
#include "platform/data/Type.h"
#include "platform/draw/Display.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Button.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"
#include "tutorial/pointing/TutorialLetterboxView.h"
#include "tutorial/pointing/TutorialUISystem.h"
#include "tutorial/pointing/TutorialWorldFinger.h"

namespace ombrik {

namespace {

// Fingers have the pivot of their picture at the fingertip.
std::optional<Vec2> TipOf(const Ref<SceneObject>& finger) {
    if (!finger || !finger->IsActiveInHierarchy()) return {};
    const Affine toScreen = ElementFrame::ToScreen(*finger);
    // A finger that is scaled to nothing or almost transparent is still active, but players don't
    // see it.
    if (toScreen.ScaleX() == 0 || ElementFrame::Of(*finger).Alpha < 0.05f) return {};
    // An area that starts at (-20, -30) puts the fingertip at (20, 30) before the change to screen
    // pixels.
    return toScreen.Apply(ElementFrame::Of(*finger).Area.Min() * -1.0f);
}

}  // namespace

LessonSight LessonSight::Now() {
    LessonSight sight;
    if (const auto lessons = TutorialSystem::Instance(); lessons && lessons->IsTutorialRunning()) {
        const Tutorial& lesson = *lessons->CurrentTutorial();
        sight.Lesson = lesson.Id;
        const int step = lesson.CurrentStep();
        // Outside of this range `Step` stays empty, and `Name` ends with a bare dot.
        if (step >= 0 && step < lesson.StepsLength())
            sight.Step = lesson.Steps()[static_cast<std::size_t>(step)]->GetType().Name();
    }
    sight.IsAtHome = GamePhase::Current() == GameState::Pregame;
    const auto layer = TutorialUISystem::Instance();
    if (!layer) return sight;
    const auto hits = EventSystem::RaycastAll(Display::Size() * 0.5f);
    // Only the first hit counts: if something else comes before the layer, the screen isn't
    // blocked.
    sight.IsBlocked = !hits.empty() && hits.front()->IsBelow(*layer->Owner());
    sight.IsFilm = layer->Letterbox() && layer->Letterbox()->IsVisible();
    if (const auto dialog = layer->Dialog(); dialog && dialog->Owner()->IsActiveInHierarchy()) {
        sight.Text = dialog->Owner()->GetComponentInChildren<ombrik::Text>()->GetText();
        if (const auto button = dialog->Owner()->GetComponentInChildren<Button>())
            sight.Answer = button->Owner();
    }
    // If several fingers are visible, the last one wins: Idle before Click, and Click before Show.
    for (const FingerType type : {FingerType::Show, FingerType::Click, FingerType::Idle}) {
        if (const auto tip = TipOf(layer->GetFinger(type))) sight.Fingertip = tip;
    }
    if (const auto finger = layer->WorldFinger(); finger && finger->IsShown())
        sight.BoardFingertip = TipOf(finger->Owner()->FindBelow("Root"));
    return sight;
}

bool LessonSight::IsDeadEnd() const {
    return IsBlocked && !IsFilm && Text.empty() && !Answer && !Fingertip && !BoardFingertip;
}

std::string LessonSight::FaultOfFinger() const {
    if (!Fingertip) return "";
    const Vec2 screen = Display::Size();
    // Comes before the search for a target, so a finger off the screen is reported even if nothing
    // is targeted. The edges themselves still count as on the screen.
    if (Fingertip->X < 0 || Fingertip->Y < 0 || Fingertip->X > screen.X || Fingertip->Y > screen.Y)
        return "the finger points beside the screen";
    const auto target = TutorialSystem::Instance()->InputInterceptor()->GetCurrentTarget();
    if (!target) return "";
    const auto hits = EventSystem::RaycastAll(*Fingertip);
    // Any hit will do, not only the first, so a target that lies beneath another element counts as
    // met.
    if (std::ranges::any_of(hits, [&](const auto& hit) { return hit->IsBelow(*target->Owner()); })) return "";
    // The message tells how far to move the finger: from a tip at (100, 200) to a middle at (130,
    // 180) it is 30, -20.
    const Vec2 middle = ElementFrame::MiddleOnScreen(*target->Owner());
    return Format("the fingertip misses {0}, which is {1:0}, {2:0} from there", target->Owner()->Name(),
                  middle.X - Fingertip->X, middle.Y - Fingertip->Y);
}

}  // namespace ombrik
