/*
 * Checks a single offer, a chained set and a wheel directly, with no configuration loaded. The
 * fixture answers reward requests with isGiven, so clearing that flag lets a free price be paid
 * and the purchase still fail. Free prices finish inside the call, which is why statuses can be
 * compared right after it. Listen appends the statuses of a feature to one shared list and Heard
 * empties that list, so an expectation covers what was told since the last Heard.
 */
#include <gmock/gmock.h>

#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/TeskerLiveSettings.h"
#include "liveops/payments/TransactionRegistry.h"
#include "platform/core/Log.h"
#include "platform/data/Random.h"
#include "platform/scene/Engine.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {
namespace {

using testing::ElementsAre;
using testing::Optional;

std::shared_ptr<Reward> Goods(const std::string& name, int quantity) {
    const auto item = std::make_shared<Item>();
    item->Id = item->Name = name;
    const auto reward = std::make_shared<Reward>();
    reward->Items = {{.ItemId = name, .Quantity = quantity, .Item = item}};
    return reward;
}

std::shared_ptr<Offer> FreeOffer(const std::string& id, int coins = 100) {
    const auto offer = std::make_shared<Offer>();
    offer->Id = id;
    // The test asks with "shop_open", so triggers have to match without regard to case.
    offer->Triggers = {"Shop_Open"};
    offer->Price = std::make_shared<FreePrice>();
    offer->Reward = Goods("coins", coins);
    return offer;
}

// The game grants all rewards, unless the test says otherwise.
class FeatureTest : public testing::Test {
protected:
    FeatureTest() {
        Engine::Reset();
        // The callback reads isGiven when it is called, so a test can change the outcome between
        // two purchases.
        TransactionRegistry::Initialize([this](auto&) { return isGiven; });
    }
    ~FeatureTest() override { Engine::Reset(); }

    void Listen(IFeature& feature) {
        feature.StatusChanged.Add([this](const std::string& status, auto) { statuses.push_back(status); });
    }
    std::vector<std::string> Heard() { return std::exchange(statuses, {}); }

    std::vector<std::string> statuses;
    bool isGiven = true;
    LogCapture log;
};

TEST_F(FeatureTest, TellsItsStatusesInOrder) {
    const auto offer = FreeOffer("offer");
    // This listener is added before the recording one. It sets Shown while Triggered is still
    // being told, and it throws at TryTrigger; the recorder must hear TryTrigger nevertheless, and
    // Triggered before Shown.
    offer->StatusChanged.Add([&](const std::string& status, auto) {
        if (status == FeatureStatus::Triggered) offer->SetStatus(FeatureStatus::Shown);
        if (status == FeatureStatus::TryTrigger) throw Error("One of those who listen has a fault.");
    });
    Listen(*offer);
    // A trigger that doesn't match tells no status: the list below has one TryTrigger, from the
    // next call.
    EXPECT_FALSE(offer->TryTrigger("elsewhere", false));
    EXPECT_TRUE(offer->TryTrigger("shop_open", false));
    EXPECT_FALSE(offer->TryTrigger("", true));  // it is already shown
    EXPECT_THAT(Heard(), ElementsAre("TryTrigger", "Triggered", "Shown"));
    offer->Purchase();
    isGiven = false;
    offer->Purchase();
    EXPECT_THAT(Heard(),
                ElementsAre("PurchaseStarted", "PurchaseRewarded", "PurchaseStarted", "PurchaseFailed"));
    offer->InvalidateFeature();
    // InvalidData is final. The Idle set after it reaches no listener.
    offer->SetStatus(FeatureStatus::Idle);
    EXPECT_THAT(Heard(), ElementsAre("InvalidData"));
}

TEST_F(FeatureTest, HighlightTextsAreFoundByTheirKeys) {
    FeatureVisual visual;
    // Without any texts the answer is an empty string; nullopt is kept for a key that is missing
    // among existing texts.
    EXPECT_THAT(visual.GetHighlightTextByKey("Discount"), Optional(std::string()));
    // The first text has two colons and is skipped with a warning, so "a" finds nothing. The
    // second is split at its colon, trimmed and compared without regard to case.
    visual.HighlightTexts = {"a:b:c", "discount : 50%"};
    EXPECT_THAT(visual.GetHighlightTextByKey(" Discount "), Optional(std::string("50%")));
    EXPECT_EQ(visual.GetHighlightTextByKey("a"), std::nullopt);
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "Invalid highlight text format: a:b:c."));
}

class ChainTest : public FeatureTest {
protected:
    // The id is the same in each call, so a new chain finds the step that an earlier one left in
    // Preferences under "currentStepchain". Features are filled before Initialize, which restores
    // that step and checks it against their number.
    std::shared_ptr<NPO> NewChain(bool isEndless, int steps = 3) {
        const auto chain = std::make_shared<NPO>();
        chain->Id = "chain";
        chain->Type = "NPO";
        chain->Triggers = {"menu"};
        chain->IsChained = true;
        chain->IsEndless = isEndless;
        for (int i = 0; i < steps; ++i) chain->Features.push_back(FreeOffer("step" + std::to_string(i)));
        chain->Initialize();
        Listen(*chain);
        return chain;
    }
    // Purchase works on SelectedFeature, which a failed purchase clears, so the current step is
    // selected anew each time.
    static void BuyStep(NPO& chain) {
        chain.SelectedFeature = chain.Features.at(chain.CurrentStep);
        chain.Purchase();
    }
};

TEST_F(ChainTest, ItsStepsAreBoughtOneAfterTheOther) {
    auto chain = NewChain(false);
    BuyStep(*chain);
    // The first step is bought and the chain stands at step 1. Now the goods are refused: the
    // chain goes back to Idle and stays at step 1, which the next chain picks up.
    isGiven = false;
    BuyStep(*chain);
    EXPECT_THAT(Heard(), ElementsAre("PurchaseStarted", "SubFeaturePurchaseSuccess", "PurchaseStarted",
                                     "SubFeaturePurchaseFailed", "Idle"));
    EXPECT_FALSE(chain->SelectedFeature);
    isGiven = true;
    chain = NewChain(false);  // as after a restart
    EXPECT_EQ(chain->CurrentStep, 1);
    BuyStep(*chain);
    BuyStep(*chain);
    EXPECT_EQ(Heard().back(), "NPOCompleted");
    EXPECT_TRUE(chain->AllPurchased());

    chain->Reset();
    // Two steps have the indexes 0 and 1, so a stored 2 is out of range and the chain begins at 0.
    // A chain without steps has to give 0 as well.
    Preferences::SetInt("currentStepchain", 2);
    EXPECT_EQ(NewChain(true, 2)->CurrentStep, 0);  // the new list of steps is shorter
    EXPECT_EQ(NewChain(true, 0)->CurrentStep, 0);
    BuyStep(*NewChain(true, 3));
    EXPECT_EQ(Heard().back(), "Idle");
}

TEST_F(ChainTest, AllOfASetCanBeBoughtAtOnce) {
    const auto chain = NewChain(false);
    // Without a BuyAllPrice nothing is started: the statuses read further down hold a single
    // purchase.
    chain->PurchaseAllFeatures();
    EXPECT_TRUE(log.Contains(LogLevel::Warning, "there is no price defined for that"));
    chain->BuyAllPrice = std::make_shared<FreePrice>();
    // The fourth feature gets gems in place of its coins. Three steps with 100 coins make
    // coins-300, and the other item is added as gems-1.
    chain->Features.push_back(FreeOffer("other"));
    std::dynamic_pointer_cast<Offer>(chain->Features.back())->Reward = Goods("gems", 1);
    EXPECT_EQ(chain->CombineFeaturesRewards()->ToText(), "coins-300_gems-1");
    chain->PurchaseAllFeatures();
    EXPECT_THAT(Heard(), ElementsAre("PurchaseStarted", "SubFeaturePurchaseSuccess", "NPOCompleted"));
    // The parameter is read by its position, so one inserted before it moves this index.
    EXPECT_EQ(chain->GetContextParameters().at(5).second, Json("BuyAll"));
    chain->IsEndless = true;
    EXPECT_FALSE(chain->IsDataValid());
}

class SpinTest : public FeatureTest {
protected:
    // The member initializer of wheel runs before this body, so there is already a wheel to fill.
    SpinTest() {
        wheel->Id = "wheel";
        wheel->Triggers = {"menu"};
        wheel->Probabilities = {1, 0, 3};
        wheel->Rewards = {Goods("coins", 1), Goods("coins", 2), Goods("coins", 3)};
        wheel->SpinPrice = wheel->RerollPrice = std::make_shared<FreePrice>();
        wheel->RerollLimit = 2;
        Listen(*wheel);
    }
    // Value lies between 0 and 1 and is scaled to the sum of the weights.
    int Draw(double value) {
        Random::Shared().Script({value});
        wheel->SpinWheel();
        return wheel->RewardIndex();
    }
    std::shared_ptr<Spin> wheel = std::make_shared<Spin>();
};

TEST_F(SpinTest, DrawsByWeights) {
    EXPECT_EQ(wheel->RewardObtained(), nullptr);
    // The wheel reads the same settings object, so a mode set here counts from the next draw.
    const auto settings = TeskerLiveSettings::Load();
    settings->DrawMode = DrawMode::Replacement;
    // The weights add up to 4. 0.24 gives 0.96, inside the first weight of 1; 0.26 gives 1.04,
    // past it, and index 1 has no width, so index 2 is drawn.
    EXPECT_EQ(Draw(0.24), 0);
    EXPECT_EQ(Draw(0.26), 2);
    EXPECT_EQ(Draw(0.99), 2);
    settings->DrawMode = DrawMode::NoReplacement;
    // The reward drawn last is left out. After 2 just index 0 has weight, so even 0.99 gives 0;
    // after 0 the lowest value gives 2.
    EXPECT_EQ(Draw(0.99), 0);
    EXPECT_EQ(Draw(0), 2);
    EXPECT_TRUE(wheel->IsDataValid());
    // In turn: no weight at all, fewer weights than rewards, a negative weight although the sum is
    // positive, and no weights.
    for (const std::vector<int>& weights : {std::vector{0, 0, 0}, {1, 1}, {3, -1, 1}, {}}) {
        wheel->Probabilities = weights;
        EXPECT_FALSE(wheel->IsDataValid());
    }
    wheel->Rewards.pop_back();
    EXPECT_EQ(wheel->RewardIndex(), -1);  // the selected reward was removed
}

TEST_F(SpinTest, RerollsAreCountedUntilItIsReset) {
    Draw(0);
    wheel->Reroll();
    Heard();
    wheel->Reroll();
    EXPECT_THAT(Heard(),
                ElementsAre("RerollStarted", "RerollPurchased", "SpinLimitedReached", "SpinCompleted"));
    // The limit of 2 doesn't stop a third reroll. SpinLimitedReached is told when the count gets
    // to 2 and not again after that.
    wheel->Reroll();
    EXPECT_THAT(Heard(), ElementsAre("RerollStarted", "RerollPurchased", "SpinCompleted"));
    EXPECT_TRUE(wheel->SpinUsed());
    wheel->ResetRerollCount();
    EXPECT_FALSE(wheel->SpinUsed() || wheel->RerollCount() > 0 || wheel->RewardIndex() >= 0);

    // With PAY_FIRST, SpinWheel pays before it draws, so a failed purchase leaves the wheel unused
    // and Idle.
    wheel->SpinType = SpinType::PAY_FIRST;
    isGiven = false;
    wheel->SpinWheel();
    EXPECT_THAT(Heard(), ElementsAre("PurchaseStarted", "PurchaseFailed", "Idle"));
    EXPECT_FALSE(wheel->SpinUsed());
}

}  // namespace
}  // namespace ombrik::Tesker
