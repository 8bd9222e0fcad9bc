#pragma once

#include <memory>

#include "items/ItemSO.h"

namespace ombrik {

class Gear;
class GearPerk;
class IGearPerkUnlockCondition;

// When an ability of a gear can be used, as content writes it.
class IGearPerkUnlockConditionData : public Described {
    DESCRIBED_CLASS(IGearPerkUnlockConditionData, Described)

public:
    virtual std::shared_ptr<IGearPerkUnlockCondition> CreateCondition(
        const std::shared_ptr<GearPerk>& perk, const std::shared_ptr<Gear>& gear) const = 0;
};

// An ability that comes with its gear, and goes with it.
struct SpecificGearPerk {
    DESCRIBED_RECORD(SpecificGearPerk)
    Ref<ItemSO> Perk;  // a GearPerkSO
    int DefaultSlot = -1;
    std::shared_ptr<const IGearPerkUnlockConditionData> UnlockCondition;  // none: from the start
};

}  // namespace ombrik
