#pragma once

namespace ombrik {

// Prints for players of several levels what the shop, its deals and the chains of offers give, what that is worth in gems, and
// how often it is worth its price. Tells whether all of that is as the shop wants it.
bool PrintShop();

}  // namespace ombrik
