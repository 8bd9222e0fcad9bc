/*
 * Hands an item's icon animation to the flying currency service, and skips it while there is no
 * such service.
 */
#include "items/Item.h"

#include "items/flight/FlyingCurrencyService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(Item)

void Item::Animate(int amount, Vec2 position, const RewardOptionList& options) {
    if (const auto flight = FlyingCurrencyService::Instance())
        flight->BurstCurrency(amount, position, Id(), options);
}

}  // namespace ombrik
