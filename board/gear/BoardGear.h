#pragma once

#include "board/gear/GearController.h"
#include "platform/content/Asset.h"

namespace ombrik {

// What a gear is on the board: a line of assets/board/Gears.json, by the text id of its definition. It stands apart from
// that because it brings all units and spells along, and the lobby starts without them.
class BoardGear : public Asset {
    DESCRIBED_CLASS(BoardGear, Asset)

public:
    Ref<GearController> gearController;  // its template
};

}  // namespace ombrik
