#include "tutorial/spare/ContentPositionHolder.h"

#include "platform/data/Describe.h"
#include "platform/ui/RectTransform.h"

namespace ombrik {

DESCRIBE(ContentPositionHolder, t, pos)

void ContentPositionHolder::LateUpdate() { t->SetAnchoredPosition(pos); }

}  // namespace ombrik
