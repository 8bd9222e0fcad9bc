#pragma once

#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class PurchaseShopController;

// Changes of the shop between two fights, for the lessons of the first level. Missing parts of the shop are ignored.
namespace FTUE::LessonShop {

// False while the shop's scene or the game is ending, because parts of the shop may be destroyed.
bool IsUsable(const Ref<PurchaseShopController>& shop);
std::vector<Ref<GearController>> Offers();  // one for each slot, null for an empty one
void Close();                               // blocks fight, reroll and selling
void Reopen();                              // undoes Close, except for the reroll button
void UnlockReroll();
void Restore();  // unlocks everything, and brings the usual offers back
void LockSelling(bool isLocked);
// Gives the player the coins that he lacks to buy all of these.
void MakeAffordable(const std::vector<Ref<GearController>>& gears);

}  // namespace FTUE::LessonShop

}  // namespace ombrik
