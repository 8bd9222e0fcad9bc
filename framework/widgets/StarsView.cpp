/*
 * Switches on the stars up to a level and switches the others off, so level 1 shows two.
 */
#include "framework/widgets/StarsView.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Image.h"

namespace ombrik {

DESCRIBE(StarsView, _stars)

void StarsView::SetLevel(int level) {
    // Levels past the end show all stars.
    SetStarsVisible(std::max(0, std::min(level, static_cast<int>(_stars.size()) - 1)));
}

void StarsView::SetStarsVisible(int level) {
    for (int i = 0; i < static_cast<int>(_stars.size()); ++i) _stars[i]->Owner()->SetActive(i <= level);
}

}  // namespace ombrik
