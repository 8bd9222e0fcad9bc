/*
 * Stretches one sprite over a rectangle of the battlefield and shows or hides it by switching its
 * whole object, so the active flag is the only record of whether it is visible.
 */
#include "battlefield/spells/SpellRangeIndicator.h"

#include <cmath>

#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(SpellRangeIndicator, _band)

void SpellRangeIndicator::Show(float centerX, float bottomY, float topY, float halfWidth) {
    Owner()->SetPosition({centerX, (bottomY + topY) / 2, Owner()->Position().Z});
    // The two heights may come in either order.
    _band->SetSize({2 * halfWidth, std::abs(topY - bottomY)});
    Owner()->SetActive(true);
}

void SpellRangeIndicator::Hide() { Owner()->SetActive(false); }
bool SpellRangeIndicator::IsShown() const { return Owner()->IsActive(); }

}  // namespace ombrik
