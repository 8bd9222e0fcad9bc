/*
 * Builds the table of offer packs and turns concluded store purchases into rewards. Initialization
 * copies the asset's packs, lays the remote overrides over them and completes the starter packs'
 * product keys; only then does it listen for purchases, because these are matched by key. Rewards
 * can also be converted to a form with item names for saving, and back; the overrides use the way
 * back too.
 */
#include "commerce/offers/OfferPackConfigService.h"

#include <algorithm>
#include <functional>

#include "commerce/offers/FirstOpUp.h"
#include "commerce/offers/IOfferService.h"
#include "commerce/offers/OfferVariants.h"
#include "common/names/ItemNames.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/screens/UIManager.h"
#include "items/ItemService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/OwedPurchases.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(CustomizableOfferRewards, BaseReward, SelectableRewards, SelectionAmount)
DESCRIBE(OfferPackConfig, Family, ProductKey, UnlockTabId, Rewards, StockAmount, CustomizableOfferRewards)
DESCRIBE(OfferPackSO, Configs)
DESCRIBE(OfferPackConfigService, _remoteConfigService, _itemService)

void OfferPackSO::OnLoaded() {
    // FamilyOf answers None for an offer that isn't there, so a configured pack must not have that
    // family.
    for (const auto& [type, config] : Configs)
        if (config.Family == OfferFamily::None)
            throw Error(Format(R"(configs.{0}: "family" is missing)", NameOf(type)));
}

OfferPackConfigService::OfferPackConfigService()
    : _settings(Assets::Load<OfferPackSO>("shop/offers/Packs")) {}

namespace {

// Both fields are optional: what the remote text leaves out keeps the value from the asset.
struct OfferPackRemoteRewards {
    DESCRIBED_RECORD(OfferPackRemoteRewards)
    std::optional<int> Stock;
    std::optional<OfferPackConfigService::SavedDays> Days;
};
DESCRIBE(OfferPackRemoteRewards, Stock, Days)

}  // namespace

Task<> OfferPackConfigService::InitializeAsync() {
    if (_isInitialized) return Task<>::Completed();
    if (_settings) _configs = _settings->Configs;
    // Overrides change only packs that are in the table already, so the asset's packs have to be
    // copied before.
    ApplyOverrides(_remoteConfigService->GetRemoteConfiguration<ABOfferPacks>()->OfferOverridesJson);
    ResolveProducts();
    _purchases = IAPPurchaseHandler::OnPurchaseConcluded().Add(
        [this](const ProductReceivedInfo& product, bool succeeded) {
            OnPurchaseConcluded(product, succeeded);
        });
    return Service::InitializeAsync();
}

// Packs are applied one by one. A key that is unknown or null is skipped with a log entry, and the
// others go on. An error while parsing or reading ends the loop: if the third pack can't be read,
// the first two stay changed and the rest keep their defaults.
void OfferPackConfigService::ApplyOverrides(const std::string& json) {
    if (json.empty()) return;
    try {
        const Json packs = Json::Parse(json);
        for (const auto& [key, value] : packs.AsObject()) {
            const auto type = EnumFromName<OfferType>(key);
            if (!type || !_configs.contains(*type) || value.IsNull()) {
                Log::Error("Remote offer pack '" + key + "' is unknown, ignoring it");
                continue;
            }
            OfferPackRemoteRewards remote;
            JsonReader().Read(remote, value);
            // Without days the rewards stay as they are. With invalid days the whole pack is
            // skipped, so its stock isn't changed either.
            const auto days = remote.Days ? TryCreateRewards(*remote.Days) : std::nullopt;
            if (remote.Days && !days) {
                Log::Error("Remote offer pack '" + key + "' has invalid rewards, keeping defaults");
                continue;
            }
            OfferPackConfig& config = _configs[*type];
            if (days) config.Rewards = *days;
            // A stock of 0 counts as given and replaces the default; it means that there is no
            // limit.
            config.StockAmount = remote.Stock.value_or(config.StockAmount);
        }
    } catch (const Error& error) {
        Log::Error(std::string("The remote offer packs can't be read: ") + error.what());
    }
}

// A variant test sets the prices of the starter packs.
void OfferPackConfigService::ResolveProducts() {
    // The first flag that is set wins, in the order default, medium, high. With medium pricing the
    // key "pack" becomes "pack.mediumprice"; with default pricing or no flag it stays "pack".
    const auto pricing = _remoteConfigService->GetRemoteConfiguration<ABTestingStarterPackPricing>();
    const char* variant = pricing->DefaultPricing  ? ""
                          : pricing->MediumPricing ? ".mediumprice"
                          : pricing->HighPricing   ? ".highprice"
                                                   : nullptr;
    if (!variant) return;
    for (const OfferType type : GetConfiguredOfferTypes(OfferFamily::StarterPack))
        _configs[type].ProductKey += variant;
}

OfferFamily OfferPackConfigService::FamilyOf(OfferType offerType) const {
    return HasOffer(offerType) ? GetOfferConfig(offerType).Family : OfferFamily::None;
}

std::vector<OfferType> OfferPackConfigService::GetConfiguredOfferTypes() const {
    std::vector<OfferType> types;
    for (const auto& entry : _configs) types.push_back(entry.first);
    return types;
}

std::vector<OfferType> OfferPackConfigService::GetConfiguredOfferTypes(OfferFamily family) const {
    auto types = GetConfiguredOfferTypes();
    std::erase_if(types, [&](OfferType type) { return FamilyOf(type) != family; });
    return types;
}

// Restricted items are left out for this player. One reward with options makes the whole snapshot
// fail, even if its item is restricted.
std::optional<OfferPackConfigService::SavedDays> OfferPackConfigService::CreateRewardsSnapshot(
    OfferType offerType) const {
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    SavedDays days;
    for (const auto& rewards : GetOfferConfig(offerType).Rewards) {
        auto& day = days.emplace_back();
        for (const RewardAmountPair& reward : rewards) {
            if (!reward.Options.empty()) return std::nullopt;
            if (!ages->IsItemRestricted(reward.Reward->Id))
                day.push_back({NameOf(reward.Reward->Id), reward.Amount});
        }
        // TryCreateRewards refuses empty days, so they are dropped here and later ones move up: of
        // three days whose second is wholly restricted, two are saved.
        if (day.empty()) days.pop_back();
    }
    return days;
}

// All or nothing: an empty day, an unknown item or an amount below 1 rejects the whole list, so no
// pack ends up with only a part of its days. A list without days gives no result either.
std::optional<OfferPackConfig::Days> OfferPackConfigService::TryCreateRewards(const SavedDays& days) const {
    OfferPackConfig::Days rewards;
    for (const auto& saved : days) {
        if (saved.empty()) return std::nullopt;
        auto& day = rewards.emplace_back();
        for (const OfferRewardData& entry : saved) {
            const auto id = EnumFromName<ItemNames>(entry.Item);
            const auto item = id ? _itemService->TryGet(*id) : nullptr;
            if (!item || entry.Amount <= 0) return std::nullopt;
            day.push_back({item, entry.Amount, {}});
        }
    }
    return rewards.empty() ? std::nullopt : std::optional(rewards);
}

namespace {

// The starter pack may have been bought for another price than today's, which is the last part of its key.
bool IsProductOf(const OfferPackConfig& config, const std::string& product) {
    // Other families need the exact key. For a starter pack the price part is cut off first: with
    // the key "pack.mediumprice" the product "pack.highprice" is compared with "pack" and matches.
    // A key that names no price is the prefix as it stands, so "pack" matches "pack.mediumprice"
    // as well.
    const std::string& key = config.ProductKey;
    if (config.Family != OfferFamily::StarterPack) return product == key;
    const bool namesPrice = key.find("price") != std::string::npos;
    return product.starts_with(namesPrice ? key.substr(0, key.rfind('.')) : key);
}

}  // namespace

// Also called for purchases that were made before the game was closed.
void OfferPackConfigService::OnPurchaseConcluded(const ProductReceivedInfo& product, bool succeeded) const {
    if (!succeeded) return;
    if (!product.IsRestorationPurchase) FirstOpUpObserver::PayPromised(product);
    // The loop goes on after a match, so each pack with this product gets its turn.
    for (const auto& [type, config] : _configs) {
        if (!IsProductOf(config, product.ProductId)) continue;
        // Other packs can be bought again, so a restored purchase doesn't grant them once more.
        const bool isStarter = config.Family == OfferFamily::StarterPack;
        // A restored starter pack is given only while it can still be bought, so restoring twice
        // doesn't give it twice.
        if (product.IsRestorationPurchase && (!isStarter || !IOfferService::CanPurchase(type))) continue;
        const auto wallet = GetData<CurrencySave>();
        const auto owed = wallet->OwedGoods(product.TransactionID);
        // Goods owed for this transaction come before what is sold now. They are fixed before
        // Purchase runs, since the note below has to tell what this transaction was for.
        const PurchasedGoods goods = owed ? *owed : IOfferService::GetGoods(type);
        // The store may have restored the pack already, without its transaction: then this debt is for the same purchase.
        const bool isRestored = owed && isStarter && !IOfferService::CanPurchase(type) &&
                                !OwedPurchases::HasNoted(std::bind_front(IsProductOf, config));
        // For a pack that was restored before, nothing is given again, but the transaction is
        // still noted below, like any purchase that isn't a restoration.
        const auto rewards = isRestored ? std::vector<RewardData>() : IOfferService::Purchase(type, owed);
        // Restorations leave no note. The check above relies on it: a starter pack that is owned
        // but has no noted purchase is taken as restored.
        if (!product.IsRestorationPurchase)
            wallet->NotePurchase(product.TransactionID, product.ProductId, goods);
        if (const auto flight = FlyingCurrencyService::Instance())
            flight->BurstRewards(rewards, {UIManager::ScreenCenter.X, UIManager::ScreenCenter.Y});
    }
}

}  // namespace ombrik
