#include "collection/upgrade/UpgradeScreen.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(UpgradeScreen)

void UpgradeScreen::Initialize(const std::shared_ptr<Gear>&, std::function<void()>) {}
void UpgradeScreen::ActivateRankUpModule() {}

}  // namespace ombrik
