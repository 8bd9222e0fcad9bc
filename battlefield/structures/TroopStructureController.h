#pragma once

#include "battlefield/units/TroopController.h"

namespace ombrik {

// The unit that a structure is for everybody else: it takes damage as such, and is there in every combat.
class TroopStructureController : public TroopController {
    DESCRIBED_CLASS(TroopStructureController, TroopController)

public:
    ItemNames ItemID() const override { return ItemNames::GearStructure; }
    bool IsStructureKind() const override { return true; }

    void OnFirstFrame() override;

private:
    void JoinSide(GameState state);
};

}  // namespace ombrik
