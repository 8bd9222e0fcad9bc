#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "items/currencies/Currency.h"
#include "items/currencies/ICurrencyConverter.h"
#include "items/rewards/RewardSystem.h"

namespace ombrik {

class ItemService;
class NakamaManager;
class RemoteConfigService;

namespace Items {

// The wallet: the player's currencies, by their ids. Raises a NotFoundError for an item that is no currency.
// Reports what it adds and takes to analytics, unless the location is None.
class CurrencyService : public Service, public ISceneAwareServiceAsync, public IItemSystem {
    DESCRIBED_CLASS(CurrencyService, Service)

public:
    Task<> InitializeAsync() override;
    Task<> OnSceneUnloadedAsync(std::string sceneName) override { return Task<>::Completed(); }
    Task<> OnBeforeSceneLoadAsync(std::string sceneName) override;

    Ref<CurrencySO> Get(ItemNames id) const { return GetCurrency(id).CurrencySettings; }
    // "diamonds"; null, with an error, for an unknown name.
    Ref<CurrencySO> Get(const std::string& name) const;
    Currency& GetCurrency(ItemNames id) const;

    double GetAmount(ItemNames id) const { return GetCurrency(id).Amount(); }
    double GetBalance(ItemNames id) const { return GetAmount(id); }
    double GetDisplayAmount(ItemNames id) const { return GetCurrency(id).DisplayAmount(); }
    double GetPreviousAmount(ItemNames id) const { return GetCurrency(id).PreviousAmount(); }
    bool HasBeenCollected(ItemNames id) const { return GetCurrency(id).HasBeenCollected(); }
    bool HasRanOut(ItemNames id) const { return GetCurrency(id).RanOut(); }
    Event<double>& GetOnAmountChanged(ItemNames id) const { return GetCurrency(id).onAmountChanged; }

    void Add(ItemNames id, double amount, TransactionLocation location = TransactionLocation::None);
    void Add(ItemNames id, double amount, Vec2 position,
             TransactionLocation location = TransactionLocation::None);
    bool Consume(ItemNames id, double amount, TransactionLocation location = TransactionLocation::None,
                 const Json& analyticsProperties = {});
    void PrepareAnimate(ItemNames id) { GetCurrency(id).PrepareAnimate(); }
    void Animate(ItemNames id, int amount, Vec2 position) { GetCurrency(id).Animate(amount, position); }
    void ResetRanOut(ItemNames id) { GetCurrency(id).ResetRanOut(); }
    std::string GetPrice(ItemNames id, double price, Color purchasable, Color notPurchasable,
                         bool withIcon = true) const {
        return GetCurrency(id).GetPrice(price, purchasable, notPurchasable, withIcon);
    }
    std::string GetPrice(ItemNames id, double price, bool withIcon = true) const {
        return GetPrice(id, price, {1, 1, 1, 1}, {1, 0, 0, 1}, withIcon);
    }

    // Null when one can't be converted into the other.
    const ICurrencyConverter* GetConversion(ItemNames in, ItemNames out) const;

    // Whoever takes a currency says whether the player can still spend some. Nothing sells what has no use any more.
    void SetUse(ItemNames id, std::function<bool()> hasUse) { _uses[id] = std::move(hasUse); }
    bool HasUse(ItemNames id) const;

    Types Type() const override { return Types::CURRENCY; }
    void Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
               const RegisterRewardData& onGranted) override;

    std::vector<Ref<CurrencySO>> Currencies;

private:
    std::shared_ptr<Currency> Find(ItemNames id) const;

    Inject<ItemService> _itemService;
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
    std::unordered_map<ItemNames, std::shared_ptr<Currency>> _currencyDictionnary;
    std::vector<const ICurrencyConverter*> _converters;
    std::unordered_map<ItemNames, std::function<bool()>> _uses;
};

}  // namespace Items

// Two services are called CurrencyService; this one is the wallet.
Ref<Items::CurrencyService> GetWallet();

}  // namespace ombrik
