/*
 * Names _assets as the described field of each of the four registries.
 */
#include "items/Registries.h"

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(CurrencyRegistry, _assets)
DESCRIBE(PopupRegistry, _assets)
DESCRIBE(RewardRegistry, _assets)
DESCRIBE(ScreenRegistry, _assets)

}  // namespace ombrik
