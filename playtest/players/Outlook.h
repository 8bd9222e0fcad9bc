#pragma once

namespace ombrik {

class GearController;
class GearPeg;

bool IsLastShop();  // coins that are kept now will never buy anything

// How an experienced player judges a change of the board: by what it will release until the run ends. So places count less
// that freeze their gear or are about to fall, ice counts that a chain would thaw, and coins don't count in the last shop.
double OutlookOf(GearController& gear, const GearPeg& peg);

}  // namespace ombrik
