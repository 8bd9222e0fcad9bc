/*
 * Looks up the link under a click in the text on the same object and hands its address to the
 * device.
 */
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Device.h"
#include "platform/ui/PointerEvents.h"
#include "platform/ui/Text.h"

namespace ombrik {

// Opens the links of its text: <link="https://...">.
class HyperLinkOpener : public Component, public IPointerClickHandler {
    DESCRIBED_CLASS(HyperLinkOpener, Component)

public:
    void OnPointerClick(const PointerEvent& event) override {
        // The object needs a Text beside this component. An empty result means that there is
        // nothing to open.
        const std::string link = Owner()->GetComponent<Text>()->LinkAt(event.Position);
        if (!link.empty()) Device::OpenAddress(link);
    }
};
DESCRIBE(HyperLinkOpener)

}  // namespace ombrik
