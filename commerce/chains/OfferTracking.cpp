/*
 * Sends the analytics of offers and chain steps. The trackers write the offer, its source and the
 * clicked step into the session context of Grindle, and later overwrite those keys with blanks.
 * Chain events are built on the spot from the chain and the step at the given index, which counts
 * from 0 and is reported from 1. Badge events don't use the session context: they carry a
 * parameter list, such as GetContextParams makes from the feature and the saved progress.
 */
#include "commerce/chains/OfferTracking.h"

#include "liveops/SaveHandler.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik {

namespace {

void SetContext(std::initializer_list<std::pair<const char*, Json>> parameters) {
    for (const auto& [key, value] : parameters) Grindle::AddTANSessionContextParameter(key, value);
}

// A step without a price gives an empty type, so callers needn't check for null.
std::string PriceType(Tesker::IFeature& step) {
    const auto price = step.GetPrice();
    return price ? price->Type : "";
}

}  // namespace

void OfferTracking::AddContextParams(const std::string& sourceType, const std::string& sourceValue) {
    SetContext({{"offer_id", _feature->Id},
                {"offer_name", _feature->Name},
                {"offer_type", _feature->Type},
                {"offer_source_type", sourceType},
                {"offer_source_value", sourceValue}});
}

// Keys are overwritten, not erased: texts become empty and the two source keys become null. The
// keys of a clicked step are blanked here as well, so they don't outlive the offer if
// RemoveTanClickedFeatureParams wasn't called.
void OfferTracking::RemoveContextParams() {
    SetContext({{"offer_id", ""},
                {"offer_name", ""},
                {"offer_type", ""},
                {"feature_id", ""},
                {"feature_type", ""},
                {"reward_name", ""},
                {"reward_id", ""},
                {"offer_source_type", {}},
                {"offer_source_value", {}}});
}

// Only the lookup of the price is limited to the last step. In a chain of 5, step 2 is reported as
// 3 of 5 with the price type of Features[2], while step 5, all steps done, takes the price type of
// Features[4] instead of throwing.
void ChainedOfferTracking::TrackShown(int step) const {
    const int last = _chain->TotalChainSteps() - 1;
    Tesker::NPOOfferShownEvent(_chain->Id, _chain->Name, _chain->Campaign, _chain->CampaignId, _chain->Type,
                               _chain->LastTrigger, std::nullopt, step + 1, last + 1,
                               PriceType(*_chain->Features.at(std::min(step, last))))
        .Track();
}

void ChainedOfferTracking::TrackClicked(int step) const {
    // Unlike in TrackShown the index isn't limited: at() throws for a step past the end, so pass
    // only a step that exists.
    auto& offer = *_chain->Features.at(step);
    Tesker::NPOClickedEvent(_chain->Id, _chain->Name, _chain->Type, offer.Id, offer.Visual.Title, offer.Type,
                            std::nullopt, step + 1, PriceType(offer))
        .Track();
}

void ChainedOfferTracking::AddTanClickedFeatureParams(int step) const {
    auto& offer = *_chain->Features.at(step);
    const auto reward = offer.GetReward();
    SetContext({{"feature_id", offer.Id},
                {"feature_type", offer.Type},
                {"reward_name", reward->ToText()},
                {"reward_id", reward->HashId},
                {"offer_step_number", step + 1}});
}

void ChainedOfferTracking::RemoveTanClickedFeatureParams() const {
    SetContext({{"feature_id", ""}, {"feature_type", ""}, {"reward_name", ""}, {"reward_id", ""}});
}

void ChainedOfferTracking::TrackNonCashTransactionEvent(int step, bool isSuccess) const {
    auto& offer = *_chain->Features.at(step);
    const auto price = offer.GetPrice();
    // A step without a price passes this test, since casting null gives null. It is therefore
    // reported, with an empty price type.
    if (std::dynamic_pointer_cast<Tesker::RealCurrencyPrice>(price)) return;
    const auto reward = offer.GetReward();
    // Both events take the same arguments, so the lambda gets only the event's type, through an
    // empty type_identity value. A change to the arguments thus reaches success and failure alike.
    const auto track = [&]<class Event>(std::type_identity<Event>) {
        Event(_chain->Id, _chain->Name, _chain->Type, offer.Id, offer.Visual.Title, offer.Type,
              reward->ToText(), reward->HashId, PriceType(offer), Tesker::CostOf(price.get()), std::nullopt,
              step + 1, PriceType(offer))
            .Track();
    };
    if (isSuccess)
        track(std::type_identity<Tesker::NPONonCashTransactionEvent>());
    else
        track(std::type_identity<Tesker::NPONonCashTransactionFailedEvent>());
}

Json::Members OfferTrackingUtility::GetContextParams(const Tesker::IFeature& feature,
                                                     const Json::Members& toAdd) {
    Json::Members params{
        {"offer_id", feature.Id}, {"offer_name", feature.Name}, {"offer_type", feature.Type}};
    const auto* chain = dynamic_cast<const Tesker::NPO*>(&feature);
    // Other features leave here with the three offer keys only.
    if (!chain) return params;
    if (chain->IsBuyAllTransactionStarted())
        throw InvalidOperationError("BuyAll tracking not implemented in ChainedOfferTracking");
    // Both kinds of chain are refused before the save is touched, so callers must be ready for the
    // InvalidOperationError.
    if (chain->IsEndless) throw InvalidOperationError("Endless NPO not implemented in ChainedOfferTracking");
    const auto save = SaveHandler::GetOrCreateOfferSave<ChainedOfferSave>(LiveFeatureDefinition(feature));
    // Endless chains have been refused above, so there is no cycle to count and the value is null.
    params.emplace_back("endless_offer_cycle_count", Json());
    // The saved index counts from 0: index 2 is reported as step 3. Without a save the player is
    // taken to be at step 1.
    params.emplace_back("offer_step_number", save ? save->CurrentStepIndex + 1 : 1);
    params.insert(params.end(), toAdd.begin(), toAdd.end());
    return params;
}

void AnalyticsTrackerExtension::TrackOfferBadgeShown(const std::string& offerId, const std::string& offerName,
                                                     Json::Members contextParams) {
    OmbrikOfferEvent("offer_badge_shown", offerId, offerName, std::move(contextParams)).Track();
}

void AnalyticsTrackerExtension::TrackOfferBadgeClicked(const std::string& offerId,
                                                       const std::string& offerName,
                                                       Json::Members contextParams) {
    OmbrikOfferEvent("offer_badge_clicked", offerId, offerName, std::move(contextParams)).Track();
}

}  // namespace ombrik
