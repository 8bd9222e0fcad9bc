#include "platform/data/Describe.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

// Keeps an element at its place, even if other code moves it.
class ContentPositionHolder : public Component {
    DESCRIBED_CLASS(ContentPositionHolder, Component)

public:
    void LateUpdate() override { t->SetAnchoredPosition(pos); }

private:
    Ref<RectTransform> t;
    Vec2 pos;
};
DESCRIBE(ContentPositionHolder, t, pos)

}  // namespace ombrik
