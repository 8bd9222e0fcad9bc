/*
 * Runs payments made by PurchaseFactory without transactions or rewards and compares the states
 * they report. Cinema holds back the callback that closes a video, and Watch calls it with the
 * outcome a test wants. Pay attaches its listener before Start, since a free or virtual price
 * reports its states during that call.
 */
#include "liveops/payments/Payment.h"

#include <gmock/gmock.h>

#include "platform/core/Error.h"
#include "platform/scene/Engine.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik::Tesker {
namespace {

using testing::ElementsAre;
using enum PaymentState;

// The test decides whether videos are watched to their end.
class Cinema : public LocalGrindleBackend {
public:
    bool IsAdAvailable(bool) const override { return IsOpen; }
    void ShowAd(bool, std::function<void()>, std::function<void(bool)> onClosed) override {
        Closed = std::move(onClosed);
    }
    bool IsOpen = true;
    std::function<void(bool)> Closed;
};

class PaymentTest : public testing::Test {
protected:
    PaymentTest() {
        Engine::Reset();
        auto owned = std::make_unique<Cinema>();
        cinema = owned.get();
        Grindle::SetBackend(std::move(owned));
    }
    ~PaymentTest() override { Engine::Reset(); }

    template <class Price>
    std::shared_ptr<IPayment> Pay(Price price) {
        // Expectations after this concern the new payment alone.
        states.clear();
        const auto payment = PurchaseFactory::Create(std::make_shared<Price>(std::move(price)));
        payment->StateChanged.Add([this](PaymentState state) { states.push_back(state); });
        payment->Start();
        return payment;
    }
    // Closed is emptied before the call, because the payment may ask for the next video inside it
    // and set Closed again; emptying it afterwards would lose that video.
    void Watch(bool toTheEnd) { std::exchange(cinema->Closed, nullptr)(toTheEnd); }

    Cinema* cinema;
    std::vector<PaymentState> states;
};

TEST_F(PaymentTest, AVideoPriceIsPaidByTheLastVideo) {
    RewardedVideoPrice price;
    price.Amount = 2;
    const auto payment = Pay(price);
    // The price is two videos, so the first one changes no state and the second one pays. An empty
    // Closed then shows that no third was asked for.
    Watch(true);
    EXPECT_THAT(states, ElementsAre(Started));
    Watch(true);
    EXPECT_THAT(states, ElementsAre(Started, Paid));
    EXPECT_FALSE(cinema->Closed);

    const auto givenUp = Pay(price);
    // Leaving the first video fails the payment at once, without a second try.
    Watch(false);
    EXPECT_THAT(states, ElementsAre(Started, Failed));
    EXPECT_FALSE(cinema->Closed);

    cinema->IsOpen = false;
    Pay(price);
    EXPECT_THAT(states, ElementsAre(Started, Failed));
}

TEST_F(PaymentTest, OnlyWhatThePlayerHasIsTaken) {
    int purse = 0;
    PurchaseFactory::CurrencyAvailability = [&](const std::string&, int amount) { return purse >= amount; };
    PurchaseFactory::CurrencyDebit = [&](const std::string&, int amount) { purse -= amount; };
    VirtualCurrencyPrice price;
    price.CurrencyType = "gems";
    price.Amount = 5;
    Pay(price);
    EXPECT_THAT(states, ElementsAre(Started, Failed));
    // 7 gems cover the price of 5 and leave 2. The failed payment before took nothing, or the
    // purse would be below that.
    purse = 7;
    Pay(price);
    EXPECT_THAT(states, ElementsAre(Started, Paid));
    EXPECT_EQ(purse, 2);
}

TEST_F(PaymentTest, AStateThatAListenerSetsFollowsWhenAllHaveHeardTheOneBefore) {
    const auto payment = PurchaseFactory::Create(std::make_shared<FreePrice>());
    payment->StateChanged.Add([&](PaymentState state) {
        if (state == Paid) payment->SetState(Rewarded);
    });
    payment->StateChanged.Add([this](PaymentState state) { states.push_back(state); });
    payment->Start();
    // Rewarded is already set by the first listener, so setting it again tells nobody.
    payment->SetState(Rewarded);
    EXPECT_THAT(states, ElementsAre(Started, Paid, Rewarded));
}

}  // namespace
}  // namespace ombrik::Tesker
