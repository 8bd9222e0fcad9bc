#pragma once

#include "items/Item.h"
#include "items/currencies/CurrencySO.h"

namespace ombrik {

struct CurrencySerializer;
class NotificationEvent;

// The player's amount of one currency. Only this class changes it: it stays between 0 and 2^53 - 1, the largest
// whole number that is exact; each change is saved, and listeners get the change that really happened.
class Currency : public Item {
    DESCRIBED_CLASS(Currency, Item)

public:
    static constexpr double MaximumAmount = 9007199254740991;

    Currency() = default;
    explicit Currency(Ref<CurrencySO> settings);

    Ref<ItemSO> Settings() const override { return CurrencySettings; }
    double GetBalance() const override { return Amount(); }
    void Animate(int amount, Vec2 position, const RewardOptionList& options = {}) override;
    // From now on DisplayAmount keeps its value until the icons fly.
    void PrepareAnimate() override;

    virtual void Add(double amount);
    virtual void Add(double amount, Vec2 position);
    // False if the player has too little or `amount` is negative; then nothing is taken.
    virtual bool Consume(double amount);

    double Amount() const;
    double DisplayAmount() const { return _hasAnimSetup ? _tempAmount : Amount(); }
    double PreviousAmount() const { return _hasAnimSetup ? _tempAmount : _prevAmount; }
    bool HasBeenCollected() const;
    bool RanOut() const;
    void ResetRanOut();
    // Called when another account may have been loaded: tells the new amount, and forgets an animation never played.
    void Refresh();
    // The price as text, in a colour that tells whether the player can pay it.
    std::string GetPrice(double price, Color purchasable, Color notPurchasable, bool withIcon = true) const;

    Ref<CurrencySO> CurrencySettings;
    Event<double> onAmountChanged;  // with the signed change, 0 after a load

private:
    CurrencySerializer& Saved() const;  // in the save record that is loaded now
    void Change(double amount, const NotificationEvent& notification);

    double _tempAmount = 0;
    double _prevAmount = 0;
    bool _hasAnimSetup = false;
};

}  // namespace ombrik
