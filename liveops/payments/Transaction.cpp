/*
 * Leads one purchase from its receipt to its end. The transaction listens to its payment: Paid
 * makes it ask for the rewards, and the answer is set as the next payment state, Rewarded or
 * Failed, which completes it. Rewards are looked up and checked both before paying and before
 * giving. Public calls hold a reference to the transaction, since completing it may release all
 * others.
 */
#include "liveops/payments/Transaction.h"

#include <fmt/format.h>

#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/OneFlush.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/system/Device.h"

namespace ombrik::Tesker {

DESCRIBE(TransactionReceipt, (PurchaseId, "purchaseId"), (Price, "price"), (Rewards, "rewards"),
         (Uuid, "uuid"))

namespace {

std::string NameOf(const ItemToQuantity& reward) { return reward.Item ? reward.Item->Name : std::string(); }

std::shared_ptr<TransactionReceipt> NewReceipt(const std::string& purchaseId, std::shared_ptr<IPrice> price,
                                               const Reward& reward) {
    auto receipt = std::make_shared<TransactionReceipt>();
    receipt->PurchaseId = purchaseId;
    receipt->Price = std::move(price);
    receipt->Rewards = reward.Items;
    // Tells apart two purchases of the same offer; the registry notes given rewards by it.
    receipt->Uuid = Device::NewUuid();
    return receipt;
}

}  // namespace

std::string TransactionReceipt::ToText() const {
    std::string text = fmt::format("PurchaseId: {}, Price: {}, UUID: {}, Rewards: ", PurchaseId,
                                   Price ? Price->ToText() : std::string(), Uuid);
    if (Rewards.empty()) return text + "No rewards";
    for (const auto& reward : Rewards) text += fmt::format("{} x{}, ", NameOf(reward), reward.Quantity);
    return text;
}

std::string TransactionReceipt::GetAnalyticsName() const {
    Reward reward;
    reward.Items = Rewards;
    return reward.ToText();
}

std::string TransactionReceipt::GetRewardSha256Hash() const {
    // Covers only the rewards, so the same rewards at another price, or in another purchase, give
    // the same hash. Their order matters.
    return Rewards.empty() ? std::string() : Sha256Hex(JsonWriter().Write(*this).At("rewards").ToText());
}

Transaction::Transaction(std::shared_ptr<TransactionReceipt> receipt)
    : _payment(PurchaseFactory::Create(receipt->Price)), _receipt(std::move(receipt)) {
    if (!_payment) throw InvalidOperationError("Purchase is null");
    _paymentStates = _payment->StateChanged.Add([this](PaymentState state) { OnPaymentState(state); });
}

Transaction::Transaction(const std::string& purchaseId, std::shared_ptr<IPrice> price, const Reward& reward)
    : Transaction(NewReceipt(purchaseId, std::move(price), reward)) {}

void Transaction::Start() {
    const auto self = shared_from_this();
    // Holds back the flush until the debit, the rewards and their note have all been made.
    const OneFlush flush;
    // No answer to `CanReward` counts as yes, because the question is optional. `RewardingFunc` is
    // the opposite: no answer means that nothing was given.
    if (RefreshRewards() && CanReward.Ask(self).value_or(true))
        _payment->Start();
    else
        _payment->SetState(PaymentState::Failed);
}

void Transaction::ValidatePayment() {
    const auto self = shared_from_this();
    const OneFlush flush;
    // Rewarding and completion happen inside this call, before `flush` ends.
    _payment->SetState(PaymentState::Paid);
}

void Transaction::Fail() {
    const auto self = shared_from_this();
    _payment->SetState(PaymentState::Failed);
}

void Transaction::OnPaymentState(PaymentState state) {
    if (state == PaymentState::Failed) return Complete(false);
    if (state == PaymentState::Rewarded) return Complete(true);
    if (state != PaymentState::Paid) return;
    bool isRewarded = false;
    try {
        // The items are looked up again, since a receipt from an earlier start may come here
        // without having passed through `Start`.
        isRewarded = RefreshRewards() && RewardingFunc.Ask(shared_from_this()).value_or(false);
    } catch (const std::exception& error) {
        // An exception counts as not rewarded; if it escaped, the payment would stay Paid and the
        // purchase would never complete.
        Log::Error(std::string("Transaction Rewarding Failed with exception: ") + error.what());
    }
    // This runs while Paid is still being told, so the new state waits in the queue and reaches
    // this method after Paid has been told to all listeners.
    _payment->SetState(isRewarded ? PaymentState::Rewarded : PaymentState::Failed);
}

// Each reward needs an item that can be named to the game.
bool Transaction::RefreshRewards() {
    for (auto& reward : _receipt->Rewards) {
        // Items that are already valid are kept; only missing or unnamed ones are looked up by id.
        if (reward.Item && reward.Item->IsValid()) continue;
        const auto client = TeskerLive::FeatureClient();
        const auto item = client ? client->GetItemById(reward.ItemId) : nullptr;
        if (!item || !item->IsValid()) {
            Log::Error("Transaction Rewarding Failed: Invalid or unnamed item " + reward.ItemId);
            return false;
        }
        reward.Item = item;
    }
    return true;
}

void Transaction::Complete(bool succeeded) {
    const auto self = shared_from_this();
    // Disconnects first, so that a later payment state can't complete the purchase twice.
    _paymentStates = {};
    // Set before the announcement, so that listeners can already read `IsSuccess`.
    _isSuccess = succeeded;
    TransactionCompleted.Raise(self, succeeded);
    // The listeners are dropped with all that they captured, since no question or announcement
    // follows.
    RewardingFunc.RemoveAll();
    CanReward.RemoveAll();
    TransactionCompleted.RemoveAll();
}

}  // namespace ombrik::Tesker
