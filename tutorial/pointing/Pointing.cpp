#include "tutorial/pointing/Pointing.h"

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Button.h"
#include "tutorial/TutorialSystem.h"
#include "tutorial/pointing/TutorialInputInterceptor.h"

namespace ombrik {

DESCRIBE(APointingStep, FingerType, Position, Rotation, Scale, AttachAsTargerChild)

Routine PointAndWait(Ref<TutorialSystem> system, Ref<Button> button, std::optional<Finger> finger,
                     Press* result) {
    constexpr double mostHidden = 1;  // second
    if (result) *result = Press::Gone;
    if (!button) co_return;
    const auto interceptor = system->InputInterceptor();
    if (finger) system->UI()->ShowFinger(*finger, button->Owner());
    interceptor->SetTarget(button);

    const auto hasClicked = std::make_shared<bool>();
    const ScopedConnection click = button->Clicked.Add([hasClicked] { *hasClicked = true; });
    const auto lastSeen = std::make_shared<double>(Clock::UnscaledTime());
    co_await wait::Until([=] {
        if (*hasClicked || !button) return true;
        if (button->Owner()->IsActiveInHierarchy()) *lastSeen = Clock::UnscaledTime();
        return Clock::UnscaledTime() - *lastSeen > mostHidden;
    });
    if (result && *hasClicked) *result = Press::Done;
    if (interceptor->GetCurrentTarget() == button) interceptor->ClearTarget();
    if (finger) system->UI()->HideFinger();
}

}  // namespace ombrik
