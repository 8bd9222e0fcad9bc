#pragma once

namespace ombrik {

class GearController;
class GearPeg;

// How an experienced player judges a change of the board: by what it will release until the run ends. So places count less
// that freeze their gear or are about to fall, and ice counts that a chain would thaw.
double OutlookOf(GearController& gear, const GearPeg& peg);

}  // namespace ombrik
