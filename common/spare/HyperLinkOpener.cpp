#include "common/spare/HyperLinkOpener.h"

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/ui/Text.h"

namespace ombrik {

DESCRIBE(HyperLinkOpener)

void HyperLinkOpener::OnPointerClick(const PointerEvent& event) {
    const std::string link = Owner()->GetComponent<Text>()->LinkAt(event.Position);
    if (!link.empty()) Device::OpenAddress(link);
}

}  // namespace ombrik
