#pragma once

#include "board/gear/AGearModule.h"

namespace ombrik {

// What a gear costs while it is in the shop.
class GearPurchaseModule : public AGearModule {
public:
    explicit GearPurchaseModule(GearController& gear) : AGearModule(gear) {}

    int CurrentCost() const { return _currentCost; }  // in coins of the run; 0 once it is paid
    void SetCost(int cost) { _currentCost = cost; }

private:
    int _currentCost = 0;
};

}  // namespace ombrik
