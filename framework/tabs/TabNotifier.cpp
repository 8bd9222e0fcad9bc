#include "framework/tabs/TabNotifier.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(TabNotifier, (_notif, Optional), (_shine, Optional))

void TabNotifier::SetActive(bool isActive) {
    for (const auto& object : {_notif, _shine}) {
        if (object) object->SetActive(isActive);
    }
}

}  // namespace ombrik
