/*
 * Describes the popup's type, which has no fields to list.
 */
#include "collection/upgrade/BreakGearPopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BreakGearPopup)

void BreakGearPopup::Initialize(const std::shared_ptr<Gear>&, std::function<void()>) {}

}  // namespace ombrik
