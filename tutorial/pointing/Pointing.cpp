#include "tutorial/pointing/Pointing.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/ButtonWatch.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"

namespace ombrik {

DESCRIBE(APointingStep, FingerType, Position, Rotation, Scale, AttachAsTargerChild)

Routine PointAndWait(Ref<TutorialSystem> system, Ref<Button> button, std::optional<Finger> finger,
                     Press* result) {
    if (result) *result = Press::Gone;
    if (!button) co_return;
    const auto interceptor = system->InputInterceptor();
    if (finger) system->UI()->ShowFinger(*finger, button->Owner());
    interceptor->SetTarget(button);

    ButtonWatch watch(button);
    co_await wait::Until([&] {
        if (watch.IsOver()) return true;
        if (!interceptor->HasTarget()) interceptor->SetTarget(button);  // a finger slid off
        return false;
    });
    if (result && watch.HasClicked()) *result = Press::Done;
    if (interceptor->GetCurrentTarget() == button) interceptor->ClearTarget();
    if (finger) system->UI()->HideFinger();
}

}  // namespace ombrik
