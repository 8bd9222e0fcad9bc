/*
 * Tracks real-money purchases as notes in a wallet's reward events, and delivers again those that
 * were lost with another wallet. Compare stores what only the beaten wallet had as debts in
 * LocalValues, under the account. DeliverAll moves them into the loaded wallet and hands each to
 * Deliver; once NotePurchase is called for it, the note loses its "owed " and the debt is settled.
 * Orders and arrived purchases are local values too, the latter in the form of a small wallet.
 */
#include "persistence/OwedPurchases.h"

#include <algorithm>
#include <set>
#include <sstream>

#include "persistence/RecordText.h"
#include "persistence/local/LocalValues.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/scene/Engine.h"

namespace ombrik {

namespace {

const std::string PurchasePrefix = "purchase:";  // before the transaction, in a wallet
const std::string Owed = "owed ";                // before the product there, until it is delivered again

// Local values: before an account a wallet with the purchases that its own has yet to take, before a product what is
// ordered.
const std::string DebtsPrefix = "Owed:", OrderPrefix = "Order:";

using Notes = OrderedMap<std::string, std::string>;  // those of a wallet that are purchases

// A wallet's note: "PRODUCT GOODS". The goods may be missing.
struct Purchase {
    // "owed P1 {...}" gives IsOwed, Product "P1" and Goods "{...}"; "P1" alone leaves Goods empty.
    // The goods are the whole rest of the line, so they may contain spaces.
    explicit Purchase(const std::string& note) : IsOwed(note.starts_with(Owed)) {
        std::istringstream words(IsOwed ? note.substr(Owed.size()) : note);
        std::getline(words >> Product >> std::ws, Goods);
    }
    bool IsOwed;
    std::string Product, Goods;
};

std::set<std::string> tried;  // since the records were loaded
Ref<CurrencySave> triedFor;
const ResetHook reset([] {
    tried.clear();
    OwedPurchases::Deliver = nullptr;
});

Notes NotesOf(const CurrencySave& wallet) {
    Notes notes;
    for (const auto& [event, note] : wallet.CurrencyRewardsEvents)
        if (event.starts_with(PurchasePrefix)) notes[event] = note;
    return notes;
}

Notes NotesOf(const std::string& wallet) {
    CurrencySave record;
    if (!wallet.empty()) Guarded("the purchases of a wallet", [&] { ReadRecord(record, wallet); });
    return NotesOf(record);
}

// Puts the notes into an otherwise empty wallet, so that NotesOf can read them back. An unchanged
// text isn't set again.
void SetWallet(const std::string& localValue, Notes purchases) {
    CurrencySave wallet;
    wallet.CurrencyRewardsEvents = std::move(purchases);
    const std::string text = WriteRecord(wallet);
    if (text != LocalValues::GetText(localValue)) LocalValues::SetText(localValue, text);
}

void Owe(const std::string& account, const std::string& event, const std::string& note) {
    Notes debts = NotesOf(LocalValues::GetText(DebtsPrefix + account));
    // A debt that was already open in the beaten wallet keeps its single "owed ", since Purchase
    // strips only one.
    debts[event] = note.starts_with(Owed) ? note : Owed + note;
    SetWallet(DebtsPrefix + account, std::move(debts));
}

// Moves the debts of this account into its wallet.
void TakeDebts(CurrencySave& wallet, const std::string& account) {
    const Notes debts = NotesOf(LocalValues::GetText(DebtsPrefix + account));
    if (debts.empty()) return;
    // A note that the wallet already has wins: if it says "P1", a debt "owed P1" for the same
    // transaction doesn't reopen it.
    for (const auto& [event, note] : debts) wallet.CurrencyRewardsEvents.try_emplace(event, note);
    // Has to be an empty text and not a wallet without notes, because HaveAllArrived takes any
    // text here for an open debt.
    LocalValues::SetText(DebtsPrefix + account, "");
    wallet.Save();
}

// Notes a purchase in the wallet that it belongs to.
void Note(CurrencySave& wallet, const std::string& transactionId, const std::string& productId,
          const std::string& goods) {
    auto& notes = wallet.CurrencyRewardsEvents;
    // Overwrites "owed P1" with "P1", which settles a debt. `second` is true only if the
    // transaction had no note at all.
    const bool isNew = notes.insert_or_assign(PurchasePrefix + transactionId, productId + goods).second;
    // Only a new purchase uses up the order. A repeated delivery leaves it, as it may be meant for
    // a purchase still to come.
    if (isNew && OwedPurchases::OrderedGoods(productId)) LocalValues::SetText(OrderPrefix + productId, "");
    wallet.Save();
}

}  // namespace

void CurrencySave::NotePurchase(const std::string& transactionId, const std::string& productId) {
    Note(*this, transactionId, productId, "");
}

void CurrencySave::NotePurchase(const std::string& transactionId, const std::string& productId,
                                const PurchasedGoods& goods) {
    // The space separates the goods from the product, as Purchase expects.
    Note(*this, transactionId, productId, ' ' + JsonWriter().Write(goods).ToText());
}

bool CurrencySave::HasPurchase(const std::string& transactionId) const {
    const auto found = CurrencyRewardsEvents.find(PurchasePrefix + transactionId);
    // An owed purchase counts as not there, so that it can be granted again.
    return found != CurrencyRewardsEvents.end() && !found->second.starts_with(Owed);
}

std::optional<PurchasedGoods> CurrencySave::OwedGoods(const std::string& transactionId) const {
    const Purchase purchase(GetCurrencyRewardEvent(PurchasePrefix + transactionId));
    if (!purchase.IsOwed || purchase.Goods.empty()) return std::nullopt;
    return ReadJson<PurchasedGoods>(purchase.Goods);
}

void OwedPurchases::Compare(const std::string& beaten, const std::string& chosen,
                            const std::string& account) {
    const Notes known = NotesOf(chosen);
    for (const auto& [event, note] : NotesOf(beaten)) {
        // Only the transaction counts: if the chosen wallet has it, even as owed, no second debt
        // is made.
        if (known.contains(event)) continue;
        Log::Warning("Another wallet counts, without the purchase of " + Purchase(note).Product +
                     ": it is delivered again.");
        Owe(account, event, note);
    }
}

void OwedPurchases::DeliverAll() {
    const auto wallet = Deliver ? GetData<CurrencySave>() : nullptr;
    if (!wallet) return;
    // Another wallet object means that the records were loaded anew, so each debt gets a new try.
    if (triedFor != wallet) TryAgain();
    triedFor = wallet;
    // Comes before the loop, so that debts just taken over are delivered in the same call.
    TakeDebts(*wallet, NakamaManager::Instance()->UserId());
    // NotesOf returns a copy, so Deliver may change the wallet's notes during the loop.
    for (const auto& [event, note] : NotesOf(*wallet)) {
        // Noted as tried before the delivery, so a purchase that nobody takes isn't offered again
        // until TryAgain.
        if (!note.starts_with(Owed) || !tried.insert(event).second) continue;
        Deliver(event.substr(PurchasePrefix.size()), Purchase(note).Product);
    }
}

void OwedPurchases::TryAgain() { tried.clear(); }

void OwedPurchases::NoteArrived(const std::string& wallet) {
    Notes arrived = NotesOf(wallet);
    // Drops "owed " and the goods, as HaveAllArrived compares only the transactions. The new list
    // replaces the old one.
    for (auto& [event, note] : arrived) note = Purchase(note).Product;
    SetWallet(ArrivedKey, std::move(arrived));
}

bool OwedPurchases::HaveAllArrived() {
    // A debt that is still outside the wallet can't have reached the server with it.
    if (!LocalValues::GetText(DebtsPrefix + NakamaManager::Instance()->UserId()).empty()) return false;
    const auto wallet = GetData<CurrencySave>();
    const Notes arrived = NotesOf(LocalValues::GetText(ArrivedKey));
    return !wallet || std::ranges::all_of(NotesOf(*wallet),
                                          [&](const auto& note) { return arrived.contains(note.first); });
}

bool OwedPurchases::HasNoted(const std::function<bool(const std::string&)>& isMeant) {
    // Needs a loaded wallet.
    return std::ranges::any_of(NotesOf(*GetData<CurrencySave>()), [&](const auto& note) {
        return !note.second.starts_with(Owed) && isMeant(Purchase(note.second).Product);
    });
}

void OwedPurchases::NoteOrder(const std::string& productId, const PurchasedGoods& goods) {
    // A second order for the same product replaces the first.
    LocalValues::SetText(OrderPrefix + productId, JsonWriter().Write(goods).ToText());
}

std::optional<PurchasedGoods> OwedPurchases::OrderedGoods(const std::string& productId) {
    const std::string goods = LocalValues::GetText(OrderPrefix + productId);
    // An empty text means no order; Note leaves one behind when it uses an order up.
    return goods.empty() ? std::nullopt : std::optional(ReadJson<PurchasedGoods>(goods));
}

}  // namespace ombrik
