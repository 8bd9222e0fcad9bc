#pragma once

namespace ombrik {

// Prints what the shop, its deals and the chains of offers give to players of several levels, its value in
// gems, and the ratio to the price. Returns whether all ratios are as wanted.
bool PrintShop();

}  // namespace ombrik
