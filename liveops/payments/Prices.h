/*
 * Data classes for what an offer can cost. Payments and buttons tell the kinds apart by the C++
 * class, not by the text in `Type`, which each constructor fills in for the JSON.
 */
#pragma once

#include <string>

#include "platform/data/Described.h"

namespace ombrik::Tesker {

// A price. `Type` is the name of its class in the answers of the service.
class IPrice : public Described {
    DESCRIBED_CLASS(IPrice, Described)

public:
    // Looks only at the price's own fields, not at whether the player can pay; that is asked of
    // the payment.
    virtual bool IsValid() const = 0;
    virtual std::string ToText() const = 0;

    std::string Type;
};

class RealCurrencyPrice : public IPrice {
    DESCRIBED_CLASS(RealCurrencyPrice, IPrice)

public:
    RealCurrencyPrice() { Type = "IAP"; }
    bool IsValid() const override { return !ProductId.empty(); }
    std::string ToText() const override;

    std::string ProductId;
};

class VirtualCurrencyPrice : public IPrice {
    DESCRIBED_CLASS(VirtualCurrencyPrice, IPrice)

public:
    VirtualCurrencyPrice() { Type = "VIRTUAL_CURRENCY"; }
    // An amount of 0 is invalid here: what costs nothing is a `FreePrice`.
    bool IsValid() const override { return !CurrencyType.empty() && Amount > 0; }
    std::string ToText() const override;

    std::string CurrencyType;  // the name of an item
    int Amount = 0;
};

class RewardedVideoPrice : public IPrice {
    DESCRIBED_CLASS(RewardedVideoPrice, IPrice)

public:
    RewardedVideoPrice() { Type = "REWARD_VIDEO"; }
    // At least one video is needed, since the payment counts watched videos down from this amount.
    bool IsValid() const override { return Amount > 0; }
    std::string ToText() const override;

    int Amount = 0;  // of videos
};

class FreePrice : public IPrice {
    DESCRIBED_CLASS(FreePrice, IPrice)

public:
    FreePrice() { Type = "FREE"; }
    bool IsValid() const override { return true; }
    std::string ToText() const override { return "Free"; }
};

}  // namespace ombrik::Tesker
