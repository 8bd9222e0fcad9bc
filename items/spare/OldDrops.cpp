#include "items/RaritySO.h"
#include "items/rewards/RewardSO.h"
#include "platform/data/Describe.h"

namespace ombrik {

// Lines of tables as content had them before ItemDrop, and may still have them. No claim reads them.
class BaseDrop : public Described {
    DESCRIBED_CLASS(BaseDrop, Described)

public:
    virtual Ref<ItemSO> ItemDrop() const = 0;

    float Weight = 1;
    float Percentage = 100;
};
DESCRIBE(BaseDrop, Weight, Percentage)

class Drop : public BaseDrop {
    DESCRIBED_CLASS(Drop, BaseDrop)

public:
    Ref<ItemSO> ItemDrop() const override { return Item; }

    Ref<ItemSO> Item;
    Ref<RaritySO> RarityOverride;
    double MinAmount = 0, MaxAmount = 0;
};
DESCRIBE(Drop, Item, RarityOverride, MinAmount, MaxAmount)

class EmptyDrop : public BaseDrop {
    DESCRIBED_CLASS(EmptyDrop, BaseDrop)

public:
    Ref<ItemSO> ItemDrop() const override { return nullptr; }
};
DESCRIBE(EmptyDrop)

}  // namespace ombrik
