/*
 * Builds the event payloads that need more than their constructor arguments, and sends them. An
 * event gathers its parameters when it is constructed, and Track hands them to Grindle. The shop
 * functions share payload builders that accept null, and the same builder that fills the session
 * context for a clicked product also blanks it. NonCashTransactionEvent does the most work here,
 * because it must describe a purchase after the chain may have advanced.
 */
#include "liveops/tracking/OfferEvents.h"

#include <algorithm>

#include "liveops/offers/FeatureSet.h"
#include "liveops/payments/Transaction.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

namespace {

using Text = std::string;

// Sets each member as a session context parameter, so a key that was set before gets the new
// value.
void SetHeaders(const Json::Members& payload) {
    for (const auto& [key, value] : payload) Grindle::AddTANSessionContextParameter(key, value);
}

}  // namespace

// A null price fails both casts and so costs 0, just like real money. A virtual price of 50 gives
// 50; a price of 2 videos gives 2.
int CostOf(const IPrice* price) {
    if (const auto* currency = dynamic_cast<const VirtualCurrencyPrice*>(price)) return currency->Amount;
    if (const auto* videos = dynamic_cast<const RewardedVideoPrice*>(price)) return videos->Amount;
    return 0;
}

// Parameters are fetched through the virtual getter at this moment, so additions by derived
// constructors are included. The event goes to TeskerAnalytics alone.
void BaseEvent::Track() const {
    Grindle::TrackCustomEventWithContext(_eventName, GetParameters(), {},
                                         {AnalyticsProvider::TeskerAnalytics});
}

// The base class is initialized first and copies both texts into the parameters; only afterwards
// may they be moved into the members.
OfferEvent::OfferEvent(Text eventName, Text offerId, Text offerName)
    : BaseEvent(std::move(eventName), {{"offer_id", offerId}, {"offer_name", offerName}}),
      OfferId(std::move(offerId)),
      OfferName(std::move(offerName)) {}

NonCashTransactionEvent::NonCashTransactionEvent(bool isSuccess, IFeature& feature,
                                                 const std::shared_ptr<IFeature>& clickedFeature,
                                                 const TransactionReceipt& receipt)
    : BaseEvent(isSuccess ? "non_cash_transaction" : "non_cash_transaction_failed",
                {{"offer_id", feature.Id}, {"offer_name", feature.Name}, {"offer_type", feature.Type}}) {
    Parameters parameters(_parameters);
    Text rewardId = receipt.GetRewardSha256Hash();
    const auto* set = dynamic_cast<FeatureSet*>(&feature);
    // For a whole set there is no single clicked item, so one fixed id fills all three feature
    // parameters. The reward id joins it to the set's id: set "s1" gives that id followed by
    // "_s1", in place of the receipt's hash.
    if (set && set->IsBuyAllTransactionStarted()) {
        const Text all = FeatureSet::BuyAllSetPurchaseId;
        parameters.AddFeature(all, all, all);
        rewardId = all + "_" + feature.Id;
    } else if (clickedFeature) {
        parameters.AddFeature(clickedFeature->Id, clickedFeature->Name, clickedFeature->Type);
    } else {
        parameters.AddFeature("", "", "");
    }
    parameters.AddReward(receipt.GetAnalyticsName(), rewardId, receipt.Price ? receipt.Price->Type : "")
        .Add("non_cash_transaction_uuid", receipt.Uuid)
        .AddUnless0("currency_cost", CostOf(receipt.Price.get()));
    // After a success, the step is taken from the bought item's place in the chain. Example with
    // three steps: buying the third has already moved an endless chain from cycle 4 to 5, so index
    // 2 gives step 3, which equals the total, and cycle 5 goes back to 4. After a failure the
    // chain's own numbers are used.
    if (auto* chain = dynamic_cast<NPO*>(&feature)) {
        int step = chain->ChainStepNumber(), cycle = chain->CurrentCycle;
        const auto bought = std::ranges::find(chain->Features, clickedFeature);
        if (isSuccess && chain->IsChained && bought != chain->Features.end()) {
            step = static_cast<int>(bought - chain->Features.begin()) + 1;  // the chain has moved on already
            if (step == chain->TotalChainSteps()) --cycle;
        }
        parameters.Add("endless_offer_cycle_count", chain->IsEndless ? std::to_string(cycle) : "")
            .AddUnless0("offer_step_number", step)
            .Add("offer_step_type", chain->CurrentStepPriceType());
    } else {
        // Features that aren't chains send an explicit null, while a chain at step 0 leaves the
        // key out.
        parameters.Add("offer_step_number", nullptr);
    }
}

ConfigStatus::ConfigStatus(Text eventName, const std::optional<ConfigResponse>& answer)
    : BaseEvent(std::move(eventName)) {
    const auto response = answer.value_or(ConfigResponse{.ResponseCode = 0, .TimeoutInMilliseconds = 0});
    // Added as they are, without AddUnless0, so zeros stay in the event. Both times are in
    // milliseconds.
    Parameters(_parameters)
        .Add("time_to_download", response.RequestDuration.TotalMilliseconds())
        .Add("is_timeout", response.HasTimeout)
        .Add("timeout", response.TimeoutInMilliseconds)
        .Add("payload_size", response.PayloadSize)
        .Add("response_code", response.ResponseCode)
        .Add("error_message", response.ErrorMessage);
}

Json::Members ShopPayload(const Shop::GameShop* shop) {
    return {{"shop_id", shop ? shop->Id : ""}, {"shop_name", shop ? shop->Name : ""}};
}

// Unlike the shop's id and name, which are sent even when empty, an empty source id or name is
// left out.
Json::Members ShopSourcePayload(const Shop::GameShop* shop, const Shop::ShopSource& source) {
    Json::Members payload = ShopPayload(shop);
    if (!source.Id.empty()) payload.emplace_back("shop_open_source_id", source.Id);
    if (!source.Name.empty()) payload.emplace_back("shop_open_source_name", source.Name);
    return payload;
}

// Every key is present whatever is null: texts become empty and positions -1, which can't be
// confused with a first place at 0. RemoveIAPContextParameters relies on this to overwrite each
// key that a click has set.
Json::Members ShopProductPayload(const Shop::GameShop* shop, const Shop::Product* product) {
    const Shop::ShopSections* section = shop && product ? shop->GetSectionByProductId(product->Id) : nullptr;
    Json::Members payload = ShopPayload(shop);
    Parameters(payload)
        .Add("section_id", section ? section->Id : "")
        .Add("section_name", section ? section->Name : "")
        .Add("section_position", section ? section->SectionIndex : -1)
        .Add("shop_product_id", product ? product->Id : "")
        .Add("shop_product_name", product ? product->Name : "")
        .Add("product_position", product ? product->ProductIndex : -1)
        .Add("reward_id", product ? product->Reward.Id : "")
        .Add("reward_name", product ? product->Reward.Name : "")
        .Add("product_id", product ? product->Price.GetProductIAPId() : "");
    return payload;
}

void AnalyticsTracker::TrackOfferConfigStatus(const std::optional<ConfigResponse>& answer,
                                              std::string_view version) {
    OfferConfigStatus(answer, version).Track();
}
void AnalyticsTracker::TrackShopConfigStatus(const std::optional<ConfigResponse>& answer,
                                             const Text& shopList) {
    ShopConfigStatus(answer, shopList).Track();
}
void AnalyticsTracker::TrackOfferBadgeShown(const Text& offerId, const Text& offerName) {
    OfferEvent("offer_badge_shown", offerId, offerName).Track();
}
void AnalyticsTracker::TrackOfferBadgeClicked(const Text& offerId, const Text& offerName) {
    OfferEvent("offer_badge_clicked", offerId, offerName).Track();
}
// One payload serves both the event and the context, so the purchase events that follow carry the
// same values as the click.
void AnalyticsTracker::TrackShopProductClicked(const Shop::GameShop& shop, const Shop::Product& product) {
    const Json::Members payload = ShopProductPayload(&shop, &product);
    BaseEvent("shop_product_clicked", payload).Track();
    SetHeaders(payload);
}
// Nothing is removed: the keys of a product payload are set to their values for no shop and no
// product.
void AnalyticsTracker::RemoveIAPContextParameters() { SetHeaders(ShopProductPayload(nullptr, nullptr)); }
void AnalyticsTracker::TrackShopProductShown(const Shop::GameShop& shop, const Shop::Product& product) {
    BaseEvent("shop_product_shown", ShopProductPayload(&shop, &product)).Track();
}
void AnalyticsTracker::TrackShopOpened(const Shop::GameShop& shop) {
    BaseEvent("shop_opened", ShopSourcePayload(&shop, {shop.SourceId, shop.SourceName})).Track();
}
void AnalyticsTracker::TrackShopClosed(const Shop::GameShop& shop) {
    BaseEvent("shop_closed", ShopSourcePayload(&shop, {shop.SourceId, shop.SourceName})).Track();
}
// No shop could be opened, so its id and name are empty; without a source, both source keys are
// missing.
void AnalyticsTracker::TrackShopOpenFailed(const std::optional<Shop::ShopSource>& source) {
    BaseEvent("shop_open_failed", ShopSourcePayload(nullptr, source.value_or(Shop::ShopSource()))).Track();
}

}  // namespace ombrik::Tesker
