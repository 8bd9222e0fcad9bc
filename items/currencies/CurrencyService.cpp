/*
 * Keeps one Currency object for each currency definition and directs the wallet's calls to it by
 * item id. InitializeAsync has to come first, since it creates these objects and collects the
 * converters. Add and Consume change the Currency and then report to analytics, while Claim, the
 * way in for rewards, passes the result to its callback instead.
 */
#include "items/currencies/CurrencyService.h"

#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/config/Economy.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace Items {

DESCRIBE(CurrencyService, _itemService, _remoteConfigService, _nakamaManager)

Task<> CurrencyService::InitializeAsync() {
    // Creating the objects a second time would replace them and lose whoever listens to their
    // onAmountChanged.
    if (_isInitialized) return Task<>::Completed();
    Currencies = _itemService->GetAll<CurrencySO>();
    for (const auto& currency : Currencies) _currencyDictionnary[currency->Id] = currency->CreateInstance();
    // These point into the configuration objects and own nothing, so those objects must live as
    // long as the converters are used.
    _converters = {&*GetRemoteConfiguration<BlueCoinsPerGemValue>(),
                   &*GetRemoteConfiguration<GreenCoinsPerGemValue>()};
    return Service::InitializeAsync();
}

Task<> CurrencyService::OnBeforeSceneLoadAsync(std::string sceneName) {
    // Each Refresh raises onAmountChanged with 0, which listeners have to tell apart from a real
    // change.
    for (const auto& [id, currency] : _currencyDictionnary) currency->Refresh();
    return Task<>::Completed();
}

std::shared_ptr<Currency> CurrencyService::Find(ItemNames id) const {
    const auto found = _currencyDictionnary.find(id);
    if (found == _currencyDictionnary.end()) throw NotFoundError(NameOf(id) + " is no currency.");
    return found->second;
}

Currency& CurrencyService::GetCurrency(ItemNames id) const { return *Find(id); }

Ref<CurrencySO> CurrencyService::Get(const std::string& name) const {
    const auto& names = _itemService->Settings()->NameToId;
    // Only an unknown name gives null. A known name of an item that is no currency throws, because
    // the overload by id goes through Find.
    if (const auto found = names.find(name); found != names.end()) return Get(found->second);
    Log::Error("Name not found: " + name + ".");
    return nullptr;
}

void CurrencyService::Add(ItemNames id, double amount, TransactionLocation location) {
    const auto currency = Find(id);
    currency->Add(amount);
    EconomyReports::ItemTransaction(*currency, amount, location);
}

void CurrencyService::Add(ItemNames id, double amount, Vec2 position, TransactionLocation location) {
    Add(id, amount, location);
    Animate(id, ToInt(amount), position);
}

bool CurrencyService::Consume(ItemNames id, double amount, TransactionLocation location,
                              const Json& analyticsProperties) {
    const auto currency = Find(id);
    // A refused payment leaves no report. An accepted one is reported with a negative amount.
    if (!currency->Consume(amount)) return false;
    EconomyReports::ItemTransaction(*currency, -amount, location, {}, analyticsProperties);
    return true;
}

const ICurrencyConverter* CurrencyService::GetConversion(ItemNames in, ItemNames out) const {
    for (const ICurrencyConverter* converter : _converters) {
        // The direction matters: a converter from gems to coins is not found when asked for coins
        // to gems.
        if (converter->InCurrency() == in && converter->OutCurrency() == out) return converter;
    }
    return nullptr;
}

bool CurrencyService::HasUse(ItemNames id) const {
    const auto use = _uses.find(id);
    // A currency for which nobody called SetUse counts as useful. The function is asked anew each
    // time, so its answer may change during play; registering an empty one would throw here.
    return use == _uses.end() || use->second();
}

void CurrencyService::Claim(const Ref<ItemSO>& definition, double amount, const RewardOptionList& options,
                            const RegisterRewardData& onGranted) {
    const auto currency = Find(definition->Id);
    currency->Add(amount);
    onGranted({currency, amount, options});
}

}  // namespace Items

Ref<Items::CurrencyService> GetWallet() { return BaseGameContext::Get<Items::CurrencyService>(); }

}  // namespace ombrik
