#pragma once

#include "common/names/ItemId.h"

namespace ombrik {

// Turns one currency into another, at a rate that depends on the player's level.
class ICurrencyConverter {
public:
    virtual ~ICurrencyConverter() = default;
    virtual ItemNames InCurrency() const = 0;
    virtual ItemNames OutCurrency() const = 0;

    // How much of OutCurrency that amount of InCurrency gives.
    virtual double GetAmountOut(double inAmount) const = 0;
    virtual double GetAmountOut(int level, double inAmount) const = 0;
    // How much of InCurrency is needed for that amount of OutCurrency.
    virtual double GetAmountIn(double outAmount) const = 0;
    virtual double GetAmountIn(int level, double outAmount) const = 0;
};

}  // namespace ombrik
