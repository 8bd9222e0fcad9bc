#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "liveops/payments/Prices.h"
#include "liveops/payments/StateQueue.h"
#include "platform/core/Event.h"
#include "platform/core/Task.h"
#include "platform/data/Enumeration.h"

namespace ombrik::Tesker {

DESCRIBED_ENUM(PaymentState, None, Started, Failed, Paid, Rewarded)

// Pays one price, once. Subscribe before calling `Start`, since a free price is paid during that call.
class IPayment {
public:
    virtual ~IPayment() = default;
    virtual PaymentState State() const = 0;
    Event<PaymentState> StateChanged;  // in the order in which the states were set
    virtual bool CanAfford() const = 0;
    virtual void SetState(PaymentState state) = 0;
    virtual void Start() = 0;
};

// Create it only with std::make_shared: it may be released while it reports that it is paid.
class Payment : public IPayment, public std::enable_shared_from_this<Payment> {
public:
    virtual std::string_view Type() const = 0;
    PaymentState State() const override { return _states.Current(); }
    void SetState(PaymentState state) override;

private:
    StateQueue<PaymentState> _states{PaymentState::None};
};

class FreePayment : public Payment {
public:
    std::string_view Type() const override { return "free"; }
    bool CanAfford() const override { return true; }
    void Start() override;
};

// Waits until the store's answer is passed on to it.
class IAPPayment : public Payment {
public:
    explicit IAPPayment(std::shared_ptr<RealCurrencyPrice> price) : _price(std::move(price)) {}
    std::string_view Type() const override { return "iap"; }
    bool CanAfford() const override { return true; }
    void Start() override;

    std::function<void(const std::string& productId)> PurchaseIAP;

private:
    std::shared_ptr<RealCurrencyPrice> _price;
};

class RewardedVideoPayment : public Payment {
public:
    explicit RewardedVideoPayment(std::shared_ptr<RewardedVideoPrice> price) : _price(std::move(price)) {}
    std::string_view Type() const override { return "rv"; }
    bool CanAfford() const override;
    void Start() override;

    int RVLeft = 0;  // videos still to be watched

private:
    void ShowNext();
    static Task<> ShowLater(std::weak_ptr<Payment> payment);

    std::shared_ptr<RewardedVideoPrice> _price;
    int _secondsWaited = 0;  // while no video is available
};

class VirtualCurrencyPayment : public Payment {
public:
    explicit VirtualCurrencyPayment(std::shared_ptr<VirtualCurrencyPrice> price) : _price(std::move(price)) {}
    std::string_view Type() const override { return "virtual_currency"; }
    bool CanAfford() const override;
    void Start() override;

    std::function<bool(const std::string& currency, int amount)> CurrencyAvailability;
    std::function<void(const std::string& currency, int amount)> CurrencyDebit;

private:
    std::shared_ptr<VirtualCurrencyPrice> _price;
};

// Creates the payment for a price. The bridge to the game is only asked when it is needed, so a payment may
// be created before it.
class PurchaseFactory {
public:
    // Null for null; raises an InvalidArgumentError for an unknown kind of price.
    static std::shared_ptr<IPayment> Create(const std::shared_ptr<IPrice>& price);

    static std::function<bool(const std::string& currency, int amount)> CurrencyAvailability;
    static std::function<void(const std::string& currency, int amount)> CurrencyDebit;
    static std::function<void(const std::string& productId)> PurchaseIAP;
};

}  // namespace ombrik::Tesker
