/*
 * Exercises prices from both sides: paying them, and the checkers that tell a listener whether
 * they can be paid. A price takes its amount from the wallet and reports through a callback, a
 * checker follows the balance, and a decorator adds a cooldown around another price. The cooldown
 * lives in a named timer, so price objects with the same id share it.
 */
#include "items/prices/Transactions.h"

#include "common/names/ItemNames.h"
#include "items/currencies/CurrencyService.h"
#include "items/prices/CurrencyTransactions.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/TimerManager.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class TransactionsTest : public GameTest {
protected:
    // Returns false also when the answer has not come by the time the call returns, so it suits
    // prices that answer at once.
    static bool Pay(ITransaction& price) {
        bool isPaid = false;
        price.ExecuteTransaction([&](bool paid) { isPaid = paid; }, TransactionLocation::MainShop);
        return isPaid;
    }
    Ref<CurrencySO> gems = GetWallet()->Get(ItemNames::Diamonds);
    Ref<CurrencySO> coins = GetWallet()->Get(ItemNames::BlueCoins);
};

TEST_F(TransactionsTest, PricesInTheSameCurrencyAddUpAndAllArePaidOrNone) {
    gems->Add(10);
    coins->Add(100);
    // Each 6 alone fits into 10 gems but the sum of 12 does not; the coins must stay untouched by
    // the failed attempt.
    MultiCurrencyTransaction price({{gems, 6}, {coins, 50}, {gems, 6}});
    EXPECT_FALSE(price.PurchasableChecker()->IsPurchasable());
    EXPECT_FALSE(Pay(price));
    EXPECT_EQ(coins->Amount(), 100);
    gems->Add(2);
    EXPECT_TRUE(Pay(price));
    EXPECT_EQ(gems->Amount(), 0);
    EXPECT_EQ(coins->Amount(), 50);
    EXPECT_FALSE(Pay(price));
}

TEST_F(TransactionsTest, CheckersFollowThePurse) {
    std::vector<bool> single, several;
    CurrencyTransaction one(gems, 5);
    MultiCurrencyTransaction two({{gems, 5}, {coins, 0}});
    const ScopedConnection first =
        one.PurchasableChecker()->Register([&](bool can) { single.push_back(can); });
    const ScopedConnection second =
        two.PurchasableChecker()->Register([&](bool can) { several.push_back(can); });
    // The balance goes 4, 5, 6. Both report on registering; after that the single checker speaks
    // only when its answer changes, the other at each change of gems.
    for (const double change : {4, 1, 1}) gems->Add(change);
    EXPECT_THAT(single, ElementsAre(false, true));
    EXPECT_THAT(several, ElementsAre(false, false, true, true));

    // Written past the wallet, so the checker learns of it through the scene hook.
    GetData<CurrencySave>()->GetOrCreateData(ItemNames::Diamonds).Amount = 0;  // as after a change of account
    GetWallet()->OnBeforeSceneLoadAsync("MainScene").Forget();
    EXPECT_FALSE(one.PurchasableChecker()->IsPurchasable());
}

TEST_F(TransactionsTest, ACooldownBlocksUntilItsEndAlsoForLaterCheckers) {
    const auto free = std::make_shared<FreeTransaction>();
    const auto make = [&](int hours) {
        return AnchoredCooldownTransactionDecorator(free, "free_summon", hours);
    };
    auto price = make(12);
    EXPECT_TRUE(Pay(price));
    EXPECT_FALSE(Pay(price));
    price.ModifyCooldown(1);
    EXPECT_FALSE(price.PurchasableChecker()->IsPurchasable());
    auto later = make(12);
    EXPECT_FALSE(later.PurchasableChecker()->IsPurchasable());
    // ModifyCooldown(1) has not shortened the wait already running, which a price made later finds
    // by the shared id.
    EXPECT_NEAR(later.GetTimeLeft()->TotalHours(), 12, 0.1);
    Timer::TryGet("free_summon:anchored")->Complete();
    EXPECT_TRUE(later.PurchasableChecker()->IsPurchasable());
    EXPECT_FALSE(later.GetTimeLeft());
    EXPECT_TRUE(Pay(price));
    auto always = make(0);
    EXPECT_TRUE(Pay(always) && Pay(always));
    EXPECT_TRUE(Unwrap<FreeTransaction>(std::make_shared<AnchoredCooldownTransactionDecorator>(price)));
}

TEST_F(TransactionsTest, ACooldownBeginsWithTheAnswerAlsoForWhoeverShowsThePriceAnewMeanwhile) {
    struct Video : FreeTransaction {
        void ExecuteTransaction(OnComplete onComplete, TransactionLocation) override {
            Answer = std::move(onComplete);
        }
        OnComplete Answer;
    };
    const auto video = std::make_shared<Video>();
    AnchoredCooldownTransactionDecorator price(video, "video_summon", 12);
    price.ExecuteTransaction(nullptr, TransactionLocation::RVSummon);
    price.DisposeChecker();  // happens when its page closes and opens again
    EXPECT_TRUE(price.PurchasableChecker()->IsPurchasable());
    // The checker asked for above is newer than the payment and must still turn false with this
    // answer.
    video->Answer(true);
    EXPECT_FALSE(price.PurchasableChecker()->IsPurchasable());
}

}  // namespace
}  // namespace ombrik
