#pragma once

#include "battlefield/units/TroopController.h"

namespace ombrik {

// The unit of a structure. It takes damage as a structure does, and joins its side anew in each combat.
class TroopStructureController : public TroopController {
    DESCRIBED_CLASS(TroopStructureController, TroopController)

public:
    ItemNames ItemID() const override;
    bool IsStructureKind() const override { return true; }

    void OnFirstFrame() override;

private:
    void JoinSide(GameState state);
};

}  // namespace ombrik
