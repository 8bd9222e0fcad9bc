/*
 * Blocks input on the grid from opening to closing; both calls pass the same name for the block.
 */
#include "tutorial/GearPlacementPopup.h"

#include "framework/BaseGameContext.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GearPlacementPopup)

void GearPlacementPopup::OnOpen() { BaseGameContext::BlockInputOnGrid("GearPlacementPopup"); }
void GearPlacementPopup::OnClose() { BaseGameContext::UnblockInputOnGrid("GearPlacementPopup"); }

}  // namespace ombrik
