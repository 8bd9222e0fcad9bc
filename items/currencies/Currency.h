#pragma once

#include "items/Item.h"
#include "items/currencies/CurrencySO.h"

namespace ombrik {

struct CurrencySerializer;
class NotificationEvent;

// The player's amount of one currency. Nobody else writes it: it stays between 0 and 2^53 - 1, the last whole number
// that is exact, and every change is saved and tells the change that really happened.
class Currency : public Item {
    DESCRIBED_CLASS(Currency, Item)

public:
    static constexpr double MaximumAmount = 9007199254740991;

    Currency() = default;
    explicit Currency(Ref<CurrencySO> settings);

    Ref<ItemSO> Settings() const override { return CurrencySettings; }
    double GetBalance() const override { return Amount(); }
    void Animate(int amount, Vec2 position, const RewardOptionList& options = {}) override;
    // From now on DisplayAmount stays what it is, until the icons fly.
    void PrepareAnimate() override;

    virtual void Add(double amount);
    virtual void Add(double amount, Vec2 position);
    // False, and nothing is taken, when there isn't enough or the amount is none.
    virtual bool Consume(double amount);

    double Amount() const;
    double DisplayAmount() const { return _hasAnimSetup ? _tempAmount : Amount(); }
    double PreviousAmount() const { return _hasAnimSetup ? _tempAmount : _prevAmount; }
    bool HasBeenCollected() const;
    bool RanOut() const;
    void ResetRanOut();
    // Another account may have come: tells its amount, and forgets an animation that never came.
    void Refresh();
    // The price in the colour that tells whether it can be paid.
    std::string GetPrice(double price, Color purchasable, Color notPurchasable, bool withIcon = true) const;

    Ref<CurrencySO> CurrencySettings;
    Event<double> onAmountChanged;  // with the signed change, 0 after a load

private:
    CurrencySerializer& Saved() const;  // of the record that counts now
    void Change(double amount, const NotificationEvent& notification);

    double _tempAmount = 0;
    double _prevAmount = 0;
    bool _hasAnimSetup = false;
};

}  // namespace ombrik
