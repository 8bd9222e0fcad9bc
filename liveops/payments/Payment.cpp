/*
 * Turns a price into a payment and runs it. `Create` picks the class by the price's dynamic type,
 * and `Start` reports Started first. Free and virtual currency payments end within that call,
 * while store and video payments end when an answer arrives later. Each state passes through the
 * queue of `SetState`, so listeners hear the states in the order in which they were set.
 */
#include "liveops/payments/Payment.h"

#include "platform/core/Error.h"
#include "platform/data/Type.h"
#include "platform/scene/Engine.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

std::function<bool(const std::string&, int)> PurchaseFactory::CurrencyAvailability;
std::function<void(const std::string&, int)> PurchaseFactory::CurrencyDebit;
std::function<void(const std::string&)> PurchaseFactory::PurchaseIAP;
namespace {
// Drops the functions with all that they captured; until they are set again, no currency can be
// afforded.
const ResetHook factoryReset([] {
    PurchaseFactory::CurrencyAvailability = nullptr;
    PurchaseFactory::CurrencyDebit = nullptr;
    PurchaseFactory::PurchaseIAP = nullptr;
});
}  // namespace

void Payment::SetState(PaymentState state) {
    // A listener may release the last reference while `_states` is still looping, so the payment
    // holds itself until the loop ends.
    const auto self = shared_from_this();
    _states.Set(state, [this](PaymentState told) { StateChanged.Raise(told); });
}

void FreePayment::Start() {
    const auto self = shared_from_this();
    SetState(PaymentState::Started);
    SetState(PaymentState::Paid);
}

void IAPPayment::Start() {
    const auto self = shared_from_this();
    SetState(PaymentState::Started);
    // The payment stays Started after this. Paid or Failed is set from outside, once the store has
    // answered.
    if (PurchaseIAP) PurchaseIAP(_price->ProductId);
}

bool RewardedVideoPayment::CanAfford() const { return Grindle::IsRewardedVideoAvailable(); }

void RewardedVideoPayment::Start() {
    const auto self = shared_from_this();
    SetState(PaymentState::Started);
    // The first video must be available at once; waiting is only done between videos.
    if (!CanAfford()) return SetState(PaymentState::Failed);
    // With an amount of 3, the watched videos count 3, 2, 1, 0, and the payment is Paid at 0. One
    // unwatched video fails it all.
    RVLeft = _price->Amount;
    ShowNext();
}

void RewardedVideoPayment::ShowNext() {
    // The counter only rises while no video is available. After 20 waits of one second the video
    // is requested anyway, and its callback decides.
    if (!CanAfford() && _secondsWaited++ < 20) {  // it is still being loaded
        ShowLater(weak_from_this()).Forget();
        return;
    }
    _secondsWaited = 0;
    // The callback holds the payment weakly, so `this` may only be used after `lock` has
    // succeeded.
    Grindle::ShowRewardedVideo([payment = std::weak_ptr(shared_from_this()), this](bool watched) {
        const auto self = payment.lock();
        if (!self) return;
        if (!watched)
            SetState(PaymentState::Failed);
        else if (--RVLeft < 1)
            SetState(PaymentState::Paid);
        else
            ShowNext();
    });
}

// Static, with a weak pointer, so that nothing touches a payment that was released during the
// delay.
Task<> RewardedVideoPayment::ShowLater(std::weak_ptr<Payment> payment) {
    co_await tasks::DelayRealtime(1);
    if (const auto self = std::dynamic_pointer_cast<RewardedVideoPayment>(payment.lock())) self->ShowNext();
}

bool VirtualCurrencyPayment::CanAfford() const {
    return CurrencyAvailability && CurrencyAvailability(_price->CurrencyType, _price->Amount);
}

void VirtualCurrencyPayment::Start() {
    const auto self = shared_from_this();
    SetState(PaymentState::Started);
    if (!CanAfford()) return SetState(PaymentState::Failed);
    // The debit comes before Paid, because listeners may give the rewards while Paid is being
    // told.
    if (CurrencyDebit) CurrencyDebit(_price->CurrencyType, _price->Amount);
    SetState(PaymentState::Paid);
}

std::shared_ptr<IPayment> PurchaseFactory::Create(const std::shared_ptr<IPrice>& price) {
    if (!price) return nullptr;
    if (const auto store = std::dynamic_pointer_cast<RealCurrencyPrice>(price)) {
        auto payment = std::make_shared<IAPPayment>(store);
        // Looks up the factory's function at the time of the call, so one that is set after
        // `Create` still counts.
        payment->PurchaseIAP = [](const std::string& productId) {
            if (PurchaseFactory::PurchaseIAP) PurchaseFactory::PurchaseIAP(productId);
        };
        return payment;
    }
    if (const auto currency = std::dynamic_pointer_cast<VirtualCurrencyPrice>(price)) {
        auto payment = std::make_shared<VirtualCurrencyPayment>(currency);
        payment->CurrencyAvailability = [](const std::string& name, int amount) {
            return PurchaseFactory::CurrencyAvailability &&
                   PurchaseFactory::CurrencyAvailability(name, amount);
        };
        payment->CurrencyDebit = [](const std::string& name, int amount) {
            if (PurchaseFactory::CurrencyDebit) PurchaseFactory::CurrencyDebit(name, amount);
        };
        return payment;
    }
    if (const auto video = std::dynamic_pointer_cast<RewardedVideoPrice>(price))
        return std::make_shared<RewardedVideoPayment>(video);
    if (std::dynamic_pointer_cast<FreePrice>(price)) return std::make_shared<FreePayment>();
    throw InvalidArgumentError("Type " + price->GetType().Name() + " unexpected.");
}

}  // namespace ombrik::Tesker
