#include "persistence/OwedPurchases.h"

#include <algorithm>
#include <set>
#include <sstream>

#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

const std::string PurchasePrefix = "purchase:";
constexpr const char* NoProduct = "granted";
constexpr int RememberedPurchases = 20;
constexpr const char* DebtsKey = "OwedPurchases";

using Purchases = OrderedMap<std::string, std::string>;  // products by transaction

std::set<std::string> tried;  // since the start
const ResetHook reset([] {
    tried.clear();
    OwedPurchases::Deliver = nullptr;
});

Purchases NotesOf(const std::string& wallet) {
    CurrencySave record;
    ReadRecord(record, wallet);
    Purchases notes;
    for (const auto& [event, product] : record.CurrencyRewardsEvents)
        if (event.starts_with(PurchasePrefix)) notes[event.substr(PurchasePrefix.size())] = product;
    return notes;
}

// What `known` doesn't have. It may have forgotten its oldest purchases: then only those after the last one that both have
// are sure to be unknown to it.
Purchases Unknown(const Purchases& notes, const Purchases& known) {
    const bool hasForgotten = std::ssize(known) >= RememberedPurchases;
    bool isSure = !hasForgotten;
    Purchases unknown;
    for (const auto& [transaction, product] : notes) {
        if (!known.contains(transaction)) {
            if (product != NoProduct) unknown[transaction] = product;
        } else if (hasForgotten) {
            unknown.clear();
            isSure = true;
        }
    }
    return isSure ? unknown : Purchases();
}

Purchases Debts() {
    Purchases debts;
    std::istringstream text(LocalValues::GetText(DebtsKey));
    for (std::string transaction, product; text >> transaction >> product;) debts[transaction] = product;
    return debts;
}

void SetDebts(const Purchases& debts) {
    std::string text;
    for (const auto& [transaction, product] : debts) text += transaction + ' ' + product + '\n';
    LocalValues::SetText(DebtsKey, text);
}

}  // namespace

// The wallet's notes

void CurrencySave::NotePurchase(const std::string& transactionId) {
    CurrencyRewardsEvents[PurchasePrefix + transactionId] = NoProduct;
    const auto isPurchase = [](const auto& event) { return event.first.starts_with(PurchasePrefix); };
    while (std::ranges::count_if(CurrencyRewardsEvents, isPurchase) > RememberedPurchases)
        CurrencyRewardsEvents.erase(std::ranges::find_if(CurrencyRewardsEvents, isPurchase));
    Save();
}

bool CurrencySave::HasPurchase(const std::string& transactionId) const {
    return CurrencyRewardsEvents.contains(PurchasePrefix + transactionId);
}

void OwedPurchases::NameProduct(CurrencySave& wallet, const std::string& transactionId,
                                const std::string& productId) {
    if (!wallet.HasPurchase(transactionId)) return;
    wallet.CurrencyRewardsEvents[PurchasePrefix + transactionId] = productId;
    wallet.Save();
}

// Debts

void OwedPurchases::Compare(const std::string& beaten, const std::string& chosen) {
    const Purchases lost = Unknown(NotesOf(beaten), NotesOf(chosen));
    if (lost.empty()) return;
    Purchases debts = Debts();
    for (const auto& [transaction, product] : lost) {
        Log::Warning("Another wallet counts, without the purchase of " + product +
                     ": it is delivered again.");
        debts[transaction] = product;
        tried.erase(transaction);
    }
    SetDebts(debts);
}

void OwedPurchases::DeliverAll() {
    if (!Deliver) return;
    Purchases debts = Debts();
    for (const auto& [transaction, product] : Debts()) {
        if (tried.insert(transaction).second) Deliver(transaction, product);
        const auto wallet = GetData<CurrencySave>();
        if (wallet && wallet->HasPurchase(transaction)) debts.erase(transaction);
    }
    if (debts != Debts()) SetDebts(debts);
}

}  // namespace ombrik
