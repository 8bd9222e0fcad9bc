// Converts the records of the service into the offers that players see.

#include <fmt/format.h>

#include "liveops/offers/Campaign.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/offers/FeaturesConfig.h"

namespace ombrik::Tesker {

void ServerFeature::ConvertToValidFormat(IFeature& feature) const {
    // These members are copied before the conditions are built, because ToConditions receives the
    // feature itself and may read them.
    feature.Id = Id;
    feature.Name = Name;
    feature.Triggers = Triggers;
    feature.Multiplier = Multiplier;
    feature.Campaign = Campaign;
    feature.Type = Type;
    feature.Visual = *this;
    if (OfferConditions) OfferConditions->ToConditions(feature, EntityType::Feature);
}

std::shared_ptr<IFeature> ServerOffer::ToValidFormat() {
    auto offer = std::make_shared<Offer>();
    offer->Reward = Reward;
    offer->Price = Price;
    ConvertToValidFormat(*offer);
    return offer;
}

std::shared_ptr<IFeature> ServerNPO::ToValidFormat() {
    auto chain = std::make_shared<NPO>();
    // The chain keeps a reference to its record. shared_from_this needs a record that a shared_ptr
    // already owns, and raises std::bad_weak_ptr otherwise.
    chain->Server = std::static_pointer_cast<ServerNPO>(shared_from_this());
    chain->OnePurchaseOnly = OnePurchaseOnly;
    chain->IsChained = IsChained;
    chain->IsEndless = IsEndless;
    chain->BuyAllPrice = BuyAllPrice;
    for (std::size_t i = 0; i < Features.size(); ++i) {
        // A null step is skipped but still counts in i, so the ids made below follow the position
        // in the record: title "Gift" at index 2 gives "Gift2", even if step 1 is null.
        if (!Features[i]) continue;
        // Set before the conditions, which need it.
        if (Features[i]->Id.empty()) Features[i]->Id = fmt::format("{}{}", Features[i]->Title, i);
        chain->Features.push_back(Features[i]->ToValidFormat());
    }
    ConvertToValidFormat(*chain);
    // This must follow ConvertToValidFormat, which adds the conditions. The general purchase
    // condition gives way to one for chains, which takes over its cooldown.
    if (const auto purchases = chain->GetCondition<PurchaseConditions>()) {
        chain->RemoveCondition(purchases);
        chain->AddCondition(std::make_shared<NPOPurchaseConditions>(
            EntityType::Feature, purchases->CooldownAfterPurchaseInHours(), 0));
    }
    // Comes last, when the steps and the final conditions are in place.
    chain->Initialize();
    return chain;
}

std::shared_ptr<IFeature> ServerSpin::ToValidFormat() {
    auto wheel = std::make_shared<Spin>();
    wheel->Probabilities = Probabilities;
    wheel->Rewards = Rewards;
    wheel->SpinType = SpinType;
    wheel->SpinPrice = SpinPrice;
    wheel->RerollPrice = RerollPrice;
    wheel->RerollLimit = RerollLimit;
    ConvertToValidFormat(*wheel);
    auto limit = std::make_shared<SpinConditions>(EntityType::Feature);
    // The callback holds a plain pointer: a shared one would make a cycle from the wheel through
    // its condition back to the wheel, and neither would be freed. When the cooldown is over, the
    // stored index, the used flag and the reroll count are cleared together.
    limit->CooldownOver.Add([wheel = wheel.get()] { wheel->ResetRerollCount(); });  // the wheel owns it
    wheel->AddCondition(std::move(limit));
    return wheel;
}

std::shared_ptr<IFeature> ServerSpinSet::ToValidFormat() {
    auto set = std::make_shared<SpinSet>();
    ConvertToValidFormat(*set);
    for (const auto& wheel : Features) {
        // Null records are left out here, because SpinSet::IsDataValid refuses a set that holds a
        // null wheel.
        if (wheel) set->Features.push_back(std::dynamic_pointer_cast<Spin>(wheel->ToValidFormat()));
    }
    return set;
}

std::shared_ptr<Campaign> ServerCampaign::ToValidFormat() const {
    auto campaign = std::make_shared<Campaign>(Id, Name);
    campaign->OffersId = {OfferIds.begin(), OfferIds.end()};
    if (CampaignConditions) CampaignConditions->ToConditions(*campaign, EntityType::Campaign);
    return campaign;
}

}  // namespace ombrik::Tesker
