/*
 * Describes the popup to the platform; its two methods accept their calls and change nothing.
 */
#include "collection/upgrade/GearUpgradePopup.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearUpgradePopup)

void GearUpgradePopup::Initialize(const std::shared_ptr<Gear>&, std::function<void()>,
                                  std::function<void()>) {}
void GearUpgradePopup::ActivateRankUpModule() {}

}  // namespace ombrik
