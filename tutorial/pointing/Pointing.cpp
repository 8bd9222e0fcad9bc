/*
 * Runs the wait for one button press from start to end. PointAndWait shows the finger, makes the
 * button the interceptor's target and then, until ButtonWatch says that it is over, keeps the
 * button inside its scrolled list and the target set. Afterwards it reports the result and takes
 * back the target and the finger.
 */
#include "tutorial/pointing/Pointing.h"

#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/ScrollRect.h"
#include "tutorial/Tutorial.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/ButtonWatch.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"

namespace ombrik {

DESCRIBE(APointingStep, FingerType, Position, Rotation, Scale, AttachAsTargerChild)

void APointingStep::CleanUp(TutorialSystem& system) {
    system.UI()->HideFinger();
    system.InputInterceptor()->ClearTarget();
}

namespace {

// Lists can be longer than low screens, and the player can't scroll while a lesson waits for this button.
void BringIntoSight(const Button& button) {
    const auto list = button.Owner()->GetComponentInParent<ScrollRect>();
    if (!list || !list->IsVertical() || !list->Content()) return;
    const Rect view = list->Viewport()->WorldRect();
    const Rect area = RectTransform::Of(*button.Owner())->WorldRect();
    const float below = view.Min().Y - area.Min().Y, above = area.Max().Y - view.Max().Y;
    // Positive moves the content up, negative down. With a view from 100 to 500, a button from 60
    // to 120 gives 40, and one from 480 to 540 gives -40. If it sticks out at both ends, the lower
    // edge wins.
    const float way = below > 0 ? below : above > 0 ? -above : 0;
    if (way == 0) return;
    const auto content = list->Content();
    // The distance is in world units but the anchored position is in the parent's, so at a scale
    // of 2 a way of 40 becomes 20.
    content->SetAnchoredY(content->AnchoredY() + way / content->Owner()->Parent()->Scale().Y);
}

}  // namespace

Routine PointAndWait(Ref<TutorialSystem> system, Ref<Button> button, std::optional<Finger> finger,
                     Press* result) {
    // Set before the first exit, so that a missing button also counts as gone.
    if (result) *result = Press::Gone;
    if (!button) co_return;
    const auto interceptor = system->InputInterceptor();
    if (finger) system->UI()->ShowFinger(*finger, button->Owner());
    interceptor->SetTarget(button);

    ButtonWatch watch(button);
    co_await wait::Until([&] {
        // This has to come first: the button may have been destroyed, and the next lines use it.
        if (watch.IsOver()) return true;
        BringIntoSight(*button);
        if (!interceptor->HasTarget()) interceptor->SetTarget(button);  // the player slid off the button
        return false;
    });
    if (result && watch.HasClicked()) *result = Press::Done;
    if (const auto lesson = system->CurrentTutorial(); finger && lesson && !watch.HasClicked())
        Log::Warning(lesson->PlaceOf(lesson->CurrentStep()) + ": its button has gone before it was pressed");
    // Another target may have been set during the wait, and it has to survive.
    if (interceptor->GetCurrentTarget() == button) interceptor->ClearTarget();
    if (finger) system->UI()->HideFinger();
}

}  // namespace ombrik
