#pragma once

#include <memory>

#include "items/ItemSO.h"
#include "items/rewards/TransactionLocation.h"
#include "platform/core/Event.h"
#include "platform/data/Json.h"

namespace ombrik {

class Currency;

// Where a player can get more of a currency.
DESCRIBED_ENUM(GetMoreOption, None, Shop, CompleteLevel, CompleteQuest, Convert)

// Defines a currency. The functions about the player's amount ask the wallet.
class CurrencySO : public ItemSO {
    DESCRIBED_CLASS(CurrencySO, ItemSO)

public:
    Types Type() const override { return Types::CURRENCY; }
    double GetBalance() const override;
    virtual std::shared_ptr<Currency> CreateInstance();

    double Amount() const;
    double DisplayAmount() const;
    double PreviousAmount() const;
    bool HasBeenCollected() const;
    bool RanOut() const;
    // Raised with the signed change. Only available when there is a wallet.
    Event<double>& onAmountChanged() const;
    void Add(double amount, TransactionLocation location = TransactionLocation::None) const;
    void Add(double amount, Vec2 position, TransactionLocation location = TransactionLocation::None) const;
    // False if the player has too little; then nothing is taken.
    bool Consume(double amount, TransactionLocation location = TransactionLocation::None,
                 const Json& analyticsProperties = {}) const;
    void Animate(int burstAmount, Vec2 position) const;
    void ResetRanOut() const;
    std::string GetPrice(double price, Color purchasable, Color notPurchasable, bool withIcon = true) const;

    int SpriteIndex = 0;  // its sign in texts
    std::vector<GetMoreOption> GetMoreOptions;
    std::string ID;

private:
    Currency& Owned() const;
};

}  // namespace ombrik
