#pragma once

#include <vector>

#include "platform/core/Ref.h"

namespace ombrik {

class GearController;
class PurchaseShopController;

// What the lessons of the first level do to the shop between two fights. Whatever isn't there is passed over.
namespace FTUE::LessonShop {

// Not while its scene or the game ends: what it would ask may have gone.
bool IsUsable(const Ref<PurchaseShopController>& shop);
std::vector<Ref<GearController>> Offers();  // one for each slot, null for an empty one
void Close();                               // no fight, no reroll, no selling
void Reopen();                              // the reroll button stays as it is
void UnlockReroll();
void Restore();  // all of it, with its own offers
void LockSelling(bool isLocked);
// Gives the coins that are missing for all of these.
void MakeAffordable(const std::vector<Ref<GearController>>& gears);

}  // namespace FTUE::LessonShop

}  // namespace ombrik
