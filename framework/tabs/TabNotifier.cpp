/*
 * Chooses the look of a tab's badge and, separately, whether the badge is shown.
 */
#include "framework/tabs/TabNotifier.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TabNotifier, (_notif, Optional), (_shine, Optional), (_call, Optional), (_hint, Optional))

void TabNotifier::SetActive(bool isActive) {
    // Chosen on each call whatever isActive is, so a change in IsForGifts shows only after the
    // next SetActive.
    if (_call) _call->SetActive(IsForGifts());
    if (_hint) _hint->SetActive(!IsForGifts());
    for (const auto& object : {_notif, _shine}) {
        if (object) object->SetActive(isActive);
    }
}

}  // namespace ombrik
