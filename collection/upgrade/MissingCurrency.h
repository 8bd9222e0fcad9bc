#pragma once

#include <string>

#include "common/names/ItemId.h"

namespace ombrik {

class PurchaseButton;

// Says that the player has too little of a currency, if that keeps him from paying this button's price.
void SayMissing(const PurchaseButton& button, ItemNames currency, const std::string& nameKey = {});

}  // namespace ombrik
