/*
 * Stores the receipts of purchases and reconnects unfinished ones after a restart. A purchase is
 * registered and saved before it starts, and its receipt moves to the archive when it ends.
 * Receipts are in a file of their own, while rewards and the note of them are in the preferences.
 * The order of the writes makes up for a stop between the two.
 */
#include "liveops/payments/TransactionRegistry.h"

#include <algorithm>
#include <vector>

#include "liveops/offers/OfferJson.h"
#include "liveops/package/CacheSystem.h"
#include "liveops/payments/NotedIds.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

// The whole file.
struct TransactionReceipts {
    DESCRIBED_RECORD(TransactionReceipts)
    std::vector<std::shared_ptr<TransactionReceipt>> PendingTransactions;
    // Holds every ended purchase whose end was flushed, failed ones too.
    std::vector<std::shared_ptr<TransactionReceipt>> ArchivedTransactions;
};
DESCRIBE(TransactionReceipts, (PendingTransactions, "pendingTransactions"),
         (ArchivedTransactions, "archivedTransactions"))

namespace {

// Purchases whose rewards were given, though their receipts may still be stored. This list is in the same
// file as the rewards, so it can't contradict them.
NotedIds rewarded("TeskerLive.RewardedTransactions");

// Owns the receipts and the running transactions. Its listeners capture `this`, so it must outlive
// the transactions it is attached to.
class Registry {
public:
    Registry() {
        const std::string text = _cache.ReadCache();
        if (text.empty()) return;
        std::vector<std::string> problems;
        try {
            auto options = OfferReadOptions();
            // Collects the problems of single entries, so that the readable receipts are kept.
            options.Problems = &problems;
            JsonReader(options).Read(_receipts, Json::Parse(text));
        } catch (const Error& error) {
            problems.emplace_back(error.what());
        }
        // The other methods dereference each receipt without a check, so null entries must go.
        for (auto* list : {&_receipts.PendingTransactions, &_receipts.ArchivedTransactions})
            std::erase(*list, nullptr);
        if (problems.empty()) return;
        for (const auto& problem : problems)
            Log::Error("Error deserializing transaction receipts: " + problem);
        Guarded("keeping the damaged receipts", [&] { _cache.Replace(WriteOfferJson(_receipts)); });
    }

    void Initialize(TransactionRegistry::Rewarding rewarding, TransactionRegistry::Rewarding canReward) {
        _rewarding = std::move(rewarding);
        _canReward = std::move(canReward);
        // Only connects the purchases and doesn't start them: nothing is charged again, and the
        // store's next report finds them by product id.
        for (const auto& receipt : _receipts.PendingTransactions) {
            // Keeps a second call from creating another transaction for the same receipt.
            if (IsUnderWay(receipt->Uuid)) continue;
            // Creating a transaction throws if its receipt has no price; the guard confines this
            // to that one receipt.
            Guarded("a purchase of an earlier start", [&] {
                const auto transaction = std::make_shared<Transaction>(receipt);
                Attach(transaction);
                _relaunched.push_back(transaction);
            });
        }
    }

    // False if the purchase couldn't be saved, so that a restart would lose it.
    bool Register(const std::shared_ptr<Transaction>& transaction) {
        Attach(transaction);
        _begun.push_back(transaction);
        // Saved before any payment, so that an answer from the store after a restart still finds
        // its rewards.
        _receipts.PendingTransactions.push_back(transaction->Receipt());
        return Write();
    }

    std::shared_ptr<Transaction> Find(const auto& fits) const {
        // The order of the lists makes a purchase of this start win over an older one with the
        // same id.
        for (const auto* list : {&_begun, &_relaunched}) {
            const auto found =
                std::ranges::find_if(*list, [&](const auto& each) { return fits(*each->Receipt()); });
            if (found != list->end()) return *found;
        }
        return nullptr;
    }

    Event<std::shared_ptr<TransactionReceipt>, bool> Completed;

private:
    bool IsUnderWay(const std::string& uuid) const {
        return Find([&](const TransactionReceipt& receipt) { return receipt.Uuid == uuid; }) != nullptr;
    }

    void Attach(const std::shared_ptr<Transaction>& transaction) {
        transaction->CanReward.Add([this](auto asked) { return !_canReward || _canReward(asked); });
        transaction->RewardingFunc.Add([this](auto paid) {
            const std::string uuid = paid->Receipt()->Uuid;
            // If the program stops after the rewards are flushed but before the receipt is
            // archived, the next start finds it pending. A new report then gets true here, and the
            // purchase ends as a success without a second reward.
            if (rewarded.Contains(uuid)) return true;
            if (!_rewarding || !_rewarding(paid)) return false;
            // Noted only after the rewards were given, so a refusal leaves the purchase open to
            // another try.
            rewarded.Add(uuid);
            return true;
        });
        transaction->TransactionCompleted.Add(
            [this](auto ended, bool succeeded) { OnCompleted(ended, succeeded); });
    }

    void OnCompleted(const std::shared_ptr<Transaction>& transaction, bool succeeded) {
        std::erase(_begun, transaction);
        std::erase(_relaunched, transaction);
        const auto& receipt = transaction->Receipt();
        // The receipt is kept until the rewards are on the disk.
        if (Preferences::Flush()) {
            // If the flush fails, the receipt stays pending and is taken up again at the next
            // start.
            std::erase(_receipts.PendingTransactions, receipt);
            _receipts.ArchivedTransactions.push_back(receipt);
            // The note is needed until the archived state is stored; after a failed write it
            // stays.
            if (Write()) rewarded.Remove(receipt->Uuid);
        }
        Completed.RaiseGuarded("the end of a purchase", receipt, succeeded);
    }

    bool Write() {
        return Guarded("the receipts of purchases", [&] { _cache.WriteCache(WriteOfferJson(_receipts)); });
    }

    const CacheSystem _cache{"teskerlive_local_transactions.json"};
    TransactionReceipts _receipts;
    // Purchases of this start, and unfinished ones of an earlier start.
    std::vector<std::shared_ptr<Transaction>> _begun, _relaunched;
    TransactionRegistry::Rewarding _rewarding, _canReward;
};

std::unique_ptr<Registry> registry;
const ResetHook registryReset([] { registry.reset(); });

// Created on first use, which is when the file is read.
Registry& Shared() {
    if (!registry) registry = std::make_unique<Registry>();
    return *registry;
}

}  // namespace

void TransactionRegistry::Initialize(Rewarding rewarding, Rewarding canReward) {
    Shared().Initialize(std::move(rewarding), std::move(canReward));
}

void TransactionRegistry::Start(const std::shared_ptr<Transaction>& transaction) {
    if (Shared().Register(transaction))
        transaction->Start();
    else
        transaction->Fail();
}

void TransactionRegistry::Restore(const std::shared_ptr<Transaction>& transaction) {
    // The result is ignored on purpose: the purchase is already paid, so it is rewarded even if
    // its receipt couldn't be saved.
    Shared().Register(transaction);
    transaction->ValidatePayment();
}

std::shared_ptr<Transaction> TransactionRegistry::GetTransactionByPurchaseId(const std::string& purchaseId) {
    return Shared().Find([&](const TransactionReceipt& receipt) { return receipt.PurchaseId == purchaseId; });
}

std::shared_ptr<Transaction> TransactionRegistry::GetTransactionBySKU(const std::string& productId) {
    return Shared().Find([&](const TransactionReceipt& receipt) {
        // Prices of other kinds give null here and never match.
        const auto price = std::dynamic_pointer_cast<RealCurrencyPrice>(receipt.Price);
        return price && price->ProductId == productId;
    });
}

Event<std::shared_ptr<TransactionReceipt>, bool>& TransactionRegistry::TransactionCompleted() {
    return Shared().Completed;
}

}  // namespace ombrik::Tesker
