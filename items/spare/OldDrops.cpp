#include "items/spare/OldDrops.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(BaseDrop, Weight, Percentage)
DESCRIBE(Drop, Item, RarityOverride, MinAmount, MaxAmount)
DESCRIBE(EmptyDrop)

}  // namespace ombrik
