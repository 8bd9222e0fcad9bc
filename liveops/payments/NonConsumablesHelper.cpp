/*
 * Gives the items of a store product again by building a free transaction and sending it through
 * the registry, the same way as a purchase. This needs the game's function that tells what the
 * player owns; products that come before it are kept in a list, and `Initialize` restores them.
 * The items of a product are looked up in the current package's client at each call.
 */
#include "liveops/payments/NonConsumablesHelper.h"

#include <algorithm>
#include <utility>

#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/TransactionRegistry.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"
#include "platform/system/Device.h"

namespace ombrik::Tesker {

namespace {
NonConsumablesHelper::HasItem hasItem;
std::vector<std::string> waitingProducts;
const ResetHook helperReset([] {
    hasItem = nullptr;
    waitingProducts.clear();
});
}  // namespace

void NonConsumablesHelper::Initialize(HasItem function) {
    if (!function) return;
    hasItem = std::move(function);
    // `hasItem` is set by now, so `TryRestore` doesn't put the products back on the list. The list
    // is taken out first, so that the loop runs over its own copy.
    for (const auto& product : std::exchange(waitingProducts, {})) TryRestore(product);
}

bool NonConsumablesHelper::TryRestore(const std::string& productId) {
    if (!hasItem) {
        waitingProducts.push_back(productId);
        Log::Warning("NonConsumablesHelper is not initialized yet. SKU will be restored later.");
        return false;
    }
    if (productId.empty()) {
        Log::Error("SKU is null or empty and can't, therefore, be restored.");
        return false;
    }
    const auto client = TeskerLive::FeatureClient();
    const auto names =
        client ? client->GetNonConsumableItemNamesBySku(productId) : std::vector<std::string>();
    if (names.empty()) {
        Log::Warning("No items found for SKU: " + productId);
        return false;
    }
    const auto receipt = std::make_shared<TransactionReceipt>();
    // The same for each restore of a product, for example "restore_sword" for "sword", while the
    // Uuid is new each time.
    receipt->PurchaseId = "restore_" + productId;
    receipt->Price = std::make_shared<FreePrice>();
    receipt->Uuid = Device::NewUuid();
    // Names were found, so `client` isn't null here.
    for (const auto& name : names) {
        const auto item = client->GetItemByName(name);
        // If the client has no item of this name, the name serves as the id and `Item` stays null.
        receipt->Rewards.push_back({.ItemId = item ? item->Id : name, .Quantity = 1, .Item = item});
    }
    Log::Information("Restoring non consumable items: " + receipt->ToText());
    const auto transaction = std::make_shared<Transaction>(receipt);
    TransactionRegistry::Restore(transaction);
    // The state right after the call: true only if the transaction has succeeded by then.
    return transaction->IsSuccess();
}

bool NonConsumablesHelper::HasItemPurchased(const std::vector<ItemToQuantity>& items) {
    if (!hasItem) {
        Log::Warning("NonConsumablesHelper is not initialized yet. Cannot check if item is purchased.");
        return false;
    }
    // One owned item is enough, and owning 1 counts, whatever quantity the entry has. Entries
    // without an item are passed over, and an empty list gives false.
    return std::ranges::any_of(items,
                               [](const auto& each) { return each.Item && hasItem(each.Item->Name, 1); });
}

bool NonConsumablesHelper::IsItemNonConsumable(const Item* item) {
    const auto client = TeskerLive::FeatureClient();
    return client && client->IsItemNonConsumable(item);
}

}  // namespace ombrik::Tesker
