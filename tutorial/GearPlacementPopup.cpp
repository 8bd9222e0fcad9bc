#include "tutorial/GearPlacementPopup.h"

#include "framework/OmbrikContext.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearPlacementPopup)

void GearPlacementPopup::OnOpen() { OmbrikContext::BlockInputOnGrid("GearPlacementPopup"); }
void GearPlacementPopup::OnClose() { OmbrikContext::UnblockInputOnGrid("GearPlacementPopup"); }

}  // namespace ombrik
