#pragma once

#include "items/prices/CurrencyPrice.h"
#include "items/prices/ITransaction.h"

namespace ombrik {

// Follows the player's amounts of several currencies.
class MultiCurrencyRefresher : public PurchasableChecker {
    DESCRIBED_CLASS(MultiCurrencyRefresher, PurchasableChecker)

public:
    MultiCurrencyRefresher() = default;
    explicit MultiCurrencyRefresher(std::vector<CurrencyPrice> prices);
    std::vector<Ref<CurrencySO>> GetBlockingCurrencies() const;

private:
    // Tells listeners of every change of an amount, because a single price may have changed its colour.
    void Refresh(double change);
    std::vector<CurrencyPrice> _prices;
};

// Follows one currency, and tells listeners only when the price becomes payable or stops being so.
class CurrencyRefresher : public PurchasableChecker {
    DESCRIBED_CLASS(CurrencyRefresher, PurchasableChecker)

public:
    CurrencyRefresher() = default;
    CurrencyRefresher(Ref<CurrencySO> currency, double amount);

private:
    void Refresh(double change) { SetPurchasable(_currency->Amount() >= _amount); }
    Ref<CurrencySO> _currency;
    double _amount = 0;
};

class CurrencyTransaction : public ITransaction, public INotPurchasableCallback {
    DESCRIBED_CLASS(CurrencyTransaction, ITransaction)

public:
    CurrencyTransaction() = default;
    CurrencyTransaction(Ref<CurrencySO> currency, double amount);
    CurrencyTransaction(Ref<CurrencySO> currency, double amount, std::vector<GetMoreOption> getMoreOptions);

    const Ref<CurrencySO>& Currency() const { return _currency; }
    double Amount() const { return _amount; }
    void OnRead() const;  // refuses a price below 0, which would pay the player
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override;
    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override;
    void OnNotPurchasable() override;

    bool PriceWithIcon = true;

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override;

private:
    Ref<CurrencySO> _currency;
    double _amount = 0;
    std::vector<GetMoreOption> _getMoreOptions;
};

// The price, without what wraps it, if it is one in gems; otherwise null.
std::shared_ptr<CurrencyTransaction> AsGemPrice(const std::shared_ptr<ITransaction>& price);

class MultiCurrencyTransaction : public ITransaction, public INotPurchasableCallback {
    DESCRIBED_CLASS(MultiCurrencyTransaction, ITransaction)

public:
    MultiCurrencyTransaction() = default;
    explicit MultiCurrencyTransaction(std::vector<CurrencyPrice> prices);

    const std::vector<CurrencyPrice>& Price() const { return _prices; }
    std::string GetPriceText(Color purchasable, Color notPurchasable) const override;
    void ExecuteTransaction(OnComplete onComplete, TransactionLocation location) override;
    void OnNotPurchasable() override;

    std::string Separator = " ";

protected:
    std::shared_ptr<ombrik::PurchasableChecker> MakeChecker() override;

private:
    std::vector<CurrencyPrice> _prices;
};

}  // namespace ombrik
