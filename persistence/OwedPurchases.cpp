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

// A wallet's note is "purchase:TRANSACTION": "PRODUCT GOODS", with "owed" before it until it is delivered again. The goods
// may be missing.
const std::string PurchasePrefix = "purchase:";
const std::string OwedPrefix = "owed ";

// Debts that no wallet has taken yet, a line each: "TRANSACTION@ACCOUNT PRODUCT GOODS".
constexpr const char* DebtsKey = "OwedPurchases";

constexpr const char* OrderPrefix = "Order:";  // before the product

using Notes = OrderedMap<std::string, std::string>;  // products and goods by transaction

std::set<std::string> tried;  // since the records were loaded
Ref<CurrencySave> triedFor;
const ResetHook reset([] {
    tried.clear();
    OwedPurchases::Deliver = nullptr;
});

bool IsOwed(const std::string& note) { return note.starts_with(OwedPrefix); }
std::string WithoutOwed(const std::string& note) {
    return IsOwed(note) ? note.substr(OwedPrefix.size()) : note;
}
std::string ProductOf(const std::string& note) {
    const std::string product = WithoutOwed(note);
    return product.substr(0, product.find(' '));
}

Notes NotesOf(const CurrencySave& wallet) {
    Notes notes;
    for (const auto& [event, note] : wallet.CurrencyRewardsEvents)
        if (event.starts_with(PurchasePrefix)) notes[event.substr(PurchasePrefix.size())] = note;
    return notes;
}

Notes NotesOf(const std::string& wallet) {
    CurrencySave record;
    if (!wallet.empty()) Guarded("the purchases of a wallet", [&] { ReadRecord(record, wallet); });
    return NotesOf(record);
}

// Moves the debts of this account into its wallet.
void TakeDebts(CurrencySave& wallet, const std::string& account) {
    const std::string debts = LocalValues::GetText(DebtsKey);
    if (debts.empty()) return;
    std::string others;
    std::istringstream lines(debts);
    for (std::string line; std::getline(lines, line);) {
        const auto owner = line.find('@'), end = line.find(' ', owner);
        if (line.substr(owner + 1, end - owner - 1) != account)
            others += line + '\n';
        else
            wallet.CurrencyRewardsEvents.try_emplace(PurchasePrefix + line.substr(0, owner),
                                                     OwedPrefix + line.substr(end + 1));
    }
    if (others == debts) return;
    LocalValues::SetText(DebtsKey, others);
    wallet.Save();
}

}  // namespace

// The wallet's notes

namespace {

void Note(CurrencySave& wallet, const std::string& transactionId, const std::string& productId,
          const std::string& note) {
    const bool isNew =
        wallet.CurrencyRewardsEvents.insert_or_assign(PurchasePrefix + transactionId, note).second;
    if (isNew && OwedPurchases::OrderedGoods(productId)) LocalValues::SetText(OrderPrefix + productId, "");
    wallet.Save();
}

}  // namespace

void CurrencySave::NotePurchase(const std::string& transactionId, const std::string& productId) {
    Note(*this, transactionId, productId, productId);
}

void CurrencySave::NotePurchase(const std::string& transactionId, const std::string& productId,
                                const PurchasedGoods& goods) {
    Note(*this, transactionId, productId, productId + ' ' + JsonWriter().Write(goods).ToText());
}

bool CurrencySave::HasPurchase(const std::string& transactionId) const {
    const auto found = CurrencyRewardsEvents.find(PurchasePrefix + transactionId);
    return found != CurrencyRewardsEvents.end() && !IsOwed(found->second);
}

std::optional<PurchasedGoods> CurrencySave::OwedGoods(const std::string& transactionId) const {
    const std::string note = GetCurrencyRewardEvent(PurchasePrefix + transactionId);
    const auto goods = note.find(' ', OwedPrefix.size());
    if (!IsOwed(note) || goods == std::string::npos) return std::nullopt;
    return ReadJson<PurchasedGoods>(note.substr(goods + 1));
}

// Debts

void OwedPurchases::Compare(const std::string& beaten, const std::string& chosen,
                            const std::string& account) {
    std::string debts;
    const Notes known = NotesOf(chosen);
    for (const auto& [transaction, note] : NotesOf(beaten)) {
        if (known.contains(transaction)) continue;
        Log::Warning("Another wallet counts, without the purchase of " + ProductOf(note) +
                     ": it is delivered again.");
        debts += transaction + '@' + account + ' ' + WithoutOwed(note) + '\n';
    }
    if (!debts.empty()) LocalValues::SetText(DebtsKey, LocalValues::GetText(DebtsKey) + debts);
}

void OwedPurchases::DeliverAll() {
    const auto wallet = Deliver ? GetData<CurrencySave>() : nullptr;
    if (!wallet) return;
    if (triedFor != wallet) TryAgain();
    triedFor = wallet;
    TakeDebts(*wallet, NakamaManager::Instance()->UserId());
    for (const auto& [transaction, note] : NotesOf(*wallet)) {
        if (!IsOwed(note) || !tried.insert(transaction).second) continue;
        Deliver(transaction, ProductOf(note));
    }
}

void OwedPurchases::TryAgain() { tried.clear(); }

void OwedPurchases::NoteArrived(const std::string& wallet) {
    CurrencySave arrived;
    for (const auto& [transaction, note] : NotesOf(wallet))
        arrived.CurrencyRewardsEvents[PurchasePrefix + transaction] = ProductOf(note);
    const std::string text = WriteRecord(arrived);
    if (text != LocalValues::GetText(ArrivedKey)) LocalValues::SetText(ArrivedKey, text);
}

bool OwedPurchases::HaveAllArrived() {
    const std::string account = '@' + NakamaManager::Instance()->UserId() + ' ';
    if (LocalValues::GetText(DebtsKey).find(account) != std::string::npos) return false;
    const auto wallet = GetData<CurrencySave>();
    const Notes arrived = NotesOf(LocalValues::GetText(ArrivedKey));
    return !wallet || std::ranges::all_of(NotesOf(*wallet),
                                          [&](const auto& note) { return arrived.contains(note.first); });
}

bool OwedPurchases::HasNoted(const std::function<bool(const std::string&)>& isMeant) {
    return std::ranges::any_of(NotesOf(*GetData<CurrencySave>()), [&](const auto& note) {
        return !IsOwed(note.second) && isMeant(ProductOf(note.second));
    });
}

void OwedPurchases::NoteOrder(const std::string& productId, const PurchasedGoods& goods) {
    LocalValues::SetText(OrderPrefix + productId, JsonWriter().Write(goods).ToText());
}

std::optional<PurchasedGoods> OwedPurchases::OrderedGoods(const std::string& productId) {
    const std::string goods = LocalValues::GetText(OrderPrefix + productId);
    return goods.empty() ? std::nullopt : std::optional(ReadJson<PurchasedGoods>(goods));
}

}  // namespace ombrik
