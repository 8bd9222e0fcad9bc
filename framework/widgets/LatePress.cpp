/*
 * Makes an object's CanvasGroup ignore input whenever it is enabled, and frees it after _seconds
 * of real time.
 */
#include "framework/widgets/LatePress.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/CanvasGroup.h"

namespace ombrik {

DESCRIBE(LatePress, _seconds)

void LatePress::OnCreated() {
    _group = Owner()->GetComponent<CanvasGroup>();
    if (!_group) _group = Owner()->AddComponent<CanvasGroup>();
}

void LatePress::OnEnabled() {
    _group->SetInteractable(false);
    // An earlier wait would otherwise free the group too soon.
    _waiting.Kill();
    _waiting = Tween::DelayedCall(_seconds, [this] { _group->SetInteractable(true); });
    _waiting.SetRealTime().BindTo(this);
}

}  // namespace ombrik
