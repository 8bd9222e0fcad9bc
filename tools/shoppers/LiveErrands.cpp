// Errands with live offers: the steps of chains, and the offers of the package, whose purse is saved at once.

#include <fmt/format.h>

#include "commerce/chains/ChainedOfferButton.h"
#include "commerce/chains/ChainedOfferUtility.h"
#include "commerce/chains/OfferTracking.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/screens/UIManager.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/offers/Spin.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/payments/InventorySystem.h"
#include "platform/content/Assets.h"
#include "platform/scene/SceneObject.h"
#include "tools/shoppers/Shopper.h"
#include "trials/Possessions.h"

namespace ombrik {

namespace {

// Keeps the active features that are chains, have the trigger MainMenu and can be used now. For a
// feature of another type the cast gives null, and the test stops before it reads the triggers.
std::vector<std::shared_ptr<Tesker::NPO>> Chains() {
    std::vector<std::shared_ptr<Tesker::NPO>> chains;
    for (const auto& feature : Tesker::TeskerLive::FeatureClient()->GetActiveFeatures()) {
        const auto chain = std::dynamic_pointer_cast<Tesker::NPO>(feature);
        const bool isForPlayers =
            chain && std::ranges::find(chain->Triggers, "MainMenu") != chain->Triggers.end();
        if (isForPlayers && chain->CanUse()) chains.push_back(chain);
    }
    return chains;
}

// Takes one chain one step further. The saved index decides which step it is, so repeated errands
// walk through a chain in order, and closing a finished chain is an errand of its own.
void BuyChainStep(Shopper& shopper) {
    const auto chains = Chains();
    if (chains.empty()) return;
    const auto chain = shopper.Any(chains);
    const LiveFeatureDefinition run(*chain);
    const auto save = SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(run);
    // The index counts from 0: in a chain of 4 steps, 0 to 3 are steps and 4 means that all are
    // done. No step may be looked up then.
    if (save->CurrentStepIndex >= chain->TotalChainSteps()) {
        shopper.Begin("the end of " + chain->Id);
        return SaveHandler::TerminateLiveFeature(run);
    }
    const auto step = ChainedOfferUtility::ToStep(*chain, save->CurrentStepIndex);
    const auto view =
        Instantiate(Assets::Load<ChainedOfferButton>("liveops/chains/Step"), UIManager::Instance()->Owner());
    view->Initialize(chain, step.Index, run, std::make_shared<ChainedOfferTracking>(chain, save));
    view->SetState(ChainedOfferButton::State::Current);
    shopper.Begin(fmt::format("step {} of {}", step.Index + 1, chain->Id));
    const auto button = view->Owner()->GetComponentInChildren<PurchaseButton>();
    // A step without a product is paid in the game and just pressed. One with a product goes
    // through the store, so its goods are named in the order, and it is ordered only if the button
    // allows it.
    if (step.ProductId.empty())
        Shopper::Press(*button);
    else if (button->IsPurchasable())
        shopper.Order(GoodsOf(run.DictionaryID, step), [&] { button->Purchase(); });
    Destroy(view->Owner());
}

// Offers of the package

template <class T>
std::shared_ptr<T> Find(const char* id) {
    // Gives null if there is no such feature or if it has another type. Only BuyInPackageStore
    // checks for that; the other errands need their features to exist.
    return std::dynamic_pointer_cast<T>(Tesker::TeskerLive::FeatureClient()->GetFeatureById(id));
}

// Writes entries such as "A=2 B=1 ". The space at the end matters, because callers join these
// words with others.
std::string ToWords(const Tesker::Reward& reward) {
    std::string words;
    for (const auto& entry : reward.Items) words += fmt::format("{}={} ", entry.Item->Name, entry.Quantity);
    return words;
}

// Buys an offer. The result must be one of these outcomes, or nothing.
void BuyOfPackage(Shopper& shopper, const Tesker::IFeature& feature, const std::vector<std::string>& outcomes,
                  const std::function<void()>& purchase) {
    // Writes down every permitted result before the purchase starts, so that the report already
    // holds them if the game ends in the middle. What is really owned follows afterwards.
    const LifeReport purse = shopper.Report().OfPurse("package");
    purse.Write("begins", feature.Id);
    // The dearest purchase here costs 50. A player with 49 gets 100 more and has 149; one with 50
    // gets nothing. The new amount is reported before it is added, as with a purchase.
    if (Tesker::InventorySystem::GetItemAmount("Diamonds") < 50) {
        purse.Write("owns", PossessionsInPackage() + "Diamonds=100");
        Tesker::InventorySystem::AddItem("Diamonds", 100);
    }
    // Read after the gift of diamonds, or the outcomes would start from too small a purse.
    const std::string before = PossessionsInPackage();
    // An outcome is a change and not a total, so an item can stand twice in a line, once as owned
    // and once as the difference.
    for (const std::string& outcome : outcomes) purse.Write("owns", before + outcome);
    purchase();
    // The purchase may still be under way when the call returns. Possessions read before the
    // status changes could be those from before it.
    Shopper::WaitFor([&] { return feature.Status() != Tesker::FeatureStatus::PurchaseStarted; });
    purse.Write("owns", PossessionsInPackage());
    purse.Write("saved");
}

void BuyPackageOffer(Shopper& shopper) {
    const auto offer = Find<Tesker::Offer>("demoGems");
    BuyOfPackage(shopper, *offer, {"Diamonds=-20 " + ToWords(*offer->Reward)}, [&] { offer->Purchase(); });
}

void BuyPackageSet(Shopper& shopper) {
    const auto set = Find<Tesker::FeatureSet>("demoSet");
    BuyOfPackage(shopper, *set, {"Diamonds=-50 " + ToWords(*set->CombineFeaturesRewards())},
                 [&] { set->PurchaseAllFeatures(); });
}

void SpinForGems(Shopper& shopper) {
    const auto wheel = Find<Tesker::Spin>("demoLuck");
    std::vector<std::string> outcomes;
    // The wheel decides during the paid spin, so any of its rewards is a permitted outcome, each
    // less the price of 15.
    for (const auto& reward : wheel->Rewards) outcomes.push_back("Diamonds=-15 " + ToWords(*reward));
    BuyOfPackage(shopper, *wheel, outcomes, [&] { wheel->SpinWheel(); });
}

void SpinForVideo(Shopper& shopper) {
    const auto wheel = Find<Tesker::Spin>("demoWheel");
    // Here the spin comes before the report and only Purchase hands out the reward. So the reward
    // is known by then, and just one outcome is permitted.
    wheel->SpinWheel();
    BuyOfPackage(shopper, *wheel, {ToWords(*wheel->RewardObtained())}, [&] { wheel->Purchase(); });
}

void Reroll(Shopper& shopper) {
    const auto wheel = Find<Tesker::Spin>("demoWheel");
    BuyOfPackage(shopper, *wheel, {"Diamonds=-5 rerolls=1"}, [&] { wheel->Reroll(); });
}

// The store may answer at any time. What it owes counts as owned, see PossessionsInPackage.
void BuyInPackageStore(Shopper& shopper) {
    const auto offer = Find<Tesker::Offer>("demoStore");
    if (!offer || offer->Status() == Tesker::FeatureStatus::PurchaseStarted)
        return;  // the player has it already, or is waiting for it
    const LifeReport purse = shopper.Report().OfPurse("package");
    purse.Write("begins", offer->Id);
    shopper.Order(purse, ToWords(*offer->Reward), [&] { offer->Purchase(); });
    purse.Write("owns", PossessionsInPackage());
    // Waits 0 to 29, so the next errand may start before the store's answer or after it.
    Shopper::Wait(shopper.Below(30));
}

}  // namespace

const std::vector<Errand> ChainErrands{BuyChainStep, BuyChainStep, BuyChainStep};
const std::vector<Errand> PackageErrands{BuyPackageOffer, BuyPackageSet, SpinForGems,
                                         SpinForVideo,    Reroll,        BuyInPackageStore};

}  // namespace ombrik
