#include "platform/data/Describe.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Marks the object of the gem gears in content; it has no behaviour of its own.
class GemGearsController : public Component {
    DESCRIBED_CLASS(GemGearsController, Component)
};
DESCRIBE(GemGearsController)

}  // namespace ombrik
