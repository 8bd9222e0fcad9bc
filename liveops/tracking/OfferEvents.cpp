#include "liveops/tracking/OfferEvents.h"

#include <algorithm>

#include "liveops/offers/FeatureSet.h"
#include "liveops/payments/Transaction.h"
#include "sdk_bridge/Grindle.h"

namespace ombrik::Tesker {

namespace {

using Text = std::string;

// Collects the parameters of an event. Numbers are sent as texts.
class Parameters {
public:
    explicit Parameters(Json::Members& members) : _members(members) {}
    Parameters& Add(const char* key, Json value) {
        _members.emplace_back(key, std::move(value));
        return *this;
    }
    Parameters& AddIfPresent(const char* key, const std::optional<Text>& value) {
        return value ? Add(key, *value) : *this;
    }
    Parameters& AddUnless0(const char* key, int value) {
        return value != 0 ? Add(key, std::to_string(value)) : *this;
    }
    Parameters& AddTrigger(const Text& trigger) {
        return Add("offer_open_source", trigger.empty() ? "badge" : "trigger").Add("trigger_source", trigger);
    }
    Parameters& AddFeature(const Text& id, const Text& name, const Text& type) {
        return Add("feature_id", id).Add("feature_name", name).Add("feature_type", type);
    }
    Parameters& AddReward(const Text& name, const Text& id, const Text& paymentType) {
        return Add("reward_name", name).Add("reward_id", id).Add("payment_type", paymentType);
    }

private:
    Json::Members& _members;
};

int CostOf(const IPrice* price) {
    if (const auto* currency = dynamic_cast<const VirtualCurrencyPrice*>(price)) return currency->Amount;
    if (const auto* videos = dynamic_cast<const RewardedVideoPrice*>(price)) return videos->Amount;
    return 0;
}

void SetHeaders(const Json::Members& payload) {
    for (const auto& [key, value] : payload) Grindle::AddTANSessionContextParameter(key, value);
}

}  // namespace

void BaseEvent::Track() const {
    Grindle::TrackCustomEventWithContext(_eventName, GetParameters(), {},
                                         {AnalyticsProvider::TeskerAnalytics});
}

OfferEvent::OfferEvent(Text eventName, Text offerId, Text offerName)
    : BaseEvent(std::move(eventName), {{"offer_id", offerId}, {"offer_name", offerName}}),
      OfferId(std::move(offerId)),
      OfferName(std::move(offerName)) {}

OfferTryShowEvent::OfferTryShowEvent(const Text& offerId, const Text& offerName, const Text& offerType,
                                     const Text& trigger)
    : OfferEvent("offer_try_to_show", offerId, offerName) {
    Parameters(_parameters).AddTrigger(trigger).Add("offer_type", offerType);
}

OfferInQueueEvent::OfferInQueueEvent(const Text& offerId, const Text& offerName, const Text& trigger)
    : OfferEvent("offer_in_queue", offerId, offerName) {
    Parameters(_parameters).AddTrigger(trigger);
}

OfferShownEvent::OfferShownEvent(const Text& offerId, const Text& offerName, const Text& campaignName,
                                 const Text& campaignId, const Text& offerType, const Text& trigger)
    : OfferEvent("offer_shown", offerId, offerName) {
    Parameters(_parameters)
        .Add("offer_type", offerType)
        .Add("offer_campaign_name", campaignName)
        .Add("offer_campaign_id", campaignId)
        .AddTrigger(trigger);
}

OfferClickedEvent::OfferClickedEvent(const Text& offerId, const Text& offerName, const Text& offerType,
                                     const Text& featureId, const Text& featureType)
    : OfferEvent("offer_product_clicked", offerId, offerName) {
    Parameters(_parameters)
        .Add("offer_type", offerType)
        .Add("feature_id", featureId)
        .Add("feature_type", featureType);
}

NPOClickedEvent::NPOClickedEvent(const Text& offerId, const Text& offerName, const Text& offerType,
                                 const Text& featureId, const Text& featureName, const Text& featureType,
                                 const std::optional<Text>& cycleCount, int stepNumber,
                                 const std::optional<Text>& stepType)
    : OfferEvent("offer_product_clicked", offerId, offerName) {
    Parameters(_parameters)
        .Add("offer_type", offerType)
        .AddFeature(featureId, featureName, featureType)
        .AddIfPresent("endless_offer_cycle_count", cycleCount)
        .AddUnless0("offer_step_number", stepNumber)
        .AddIfPresent("offer_step_type", stepType);
}

NPOOfferShownEvent::NPOOfferShownEvent(const Text& offerId, const Text& offerName, const Text& campaignName,
                                       const Text& campaignId, const Text& offerType, const Text& trigger,
                                       const std::optional<Text>& cycleCount, int stepNumber, int stepTotal,
                                       const std::optional<Text>& stepType)
    : OfferEvent("offer_shown", offerId, offerName) {
    Parameters(_parameters)
        .Add("offer_type", offerType)
        .Add("offer_campaign_name", campaignName)
        .Add("offer_campaign_id", campaignId)
        .AddTrigger(trigger)
        .AddIfPresent("endless_offer_cycle_count", cycleCount)
        .AddUnless0("offer_step_number", stepNumber)
        .AddUnless0("offer_step_total", stepTotal)
        .AddIfPresent("offer_step_type", stepType);
}

NPONonCashTransactionEvent::NPONonCashTransactionEvent(const Text& offerId, const Text& offerName,
                                                       const Text& offerType, const Text& featureId,
                                                       const Text& featureName, const Text& featureType,
                                                       const Text& rewardName, const Text& rewardId,
                                                       const Text& paymentType, int currencyCost,
                                                       const std::optional<Text>& cycleCount, int stepNumber,
                                                       const std::optional<Text>& stepType)
    : OfferEvent("non_cash_transaction", offerId, offerName) {
    Parameters(_parameters)
        .Add("offer_type", offerType)
        .AddFeature(featureId, featureName, featureType)
        .AddReward(rewardName, rewardId, paymentType)
        .AddUnless0("currency_cost", currencyCost)
        .AddIfPresent("endless_offer_cycle_count", cycleCount)
        .AddUnless0("offer_step_number", stepNumber)
        .AddIfPresent("offer_step_type", stepType);
}

NonCashTransactionEvent::NonCashTransactionEvent(bool isSuccess, IFeature& feature,
                                                 const std::shared_ptr<IFeature>& clickedFeature,
                                                 const TransactionReceipt& receipt)
    : BaseEvent(isSuccess ? "non_cash_transaction" : "non_cash_transaction_failed",
                {{"offer_id", feature.Id}, {"offer_name", feature.Name}, {"offer_type", feature.Type}}) {
    Parameters parameters(_parameters);
    Text rewardId = receipt.GetRewardSha256Hash();
    const auto* set = dynamic_cast<FeatureSet*>(&feature);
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
        parameters.Add("offer_step_number", nullptr);
    }
}

SpinNonCashTransactionEvent::SpinNonCashTransactionEvent(const Text& eventName, const Text& offerId,
                                                         const Text& offerName, const Text& offerType,
                                                         const Text& featureId, const Text& featureName,
                                                         const Text& featureType, const Text& rewardName,
                                                         const Text& rewardId, const Text& paymentType,
                                                         const Text& uuid, int currencyCost)
    : OfferEvent(eventName, offerId, offerName) {
    Parameters(_parameters)
        .Add("offer_type", offerType)
        .AddFeature(featureId, featureName, featureType)
        .AddReward(rewardName, rewardId, paymentType)
        .Add("non_cash_iap_transaction_uuid", uuid)
        .AddUnless0("currency_cost", currencyCost);
}

RerollLimitReachedEvent::RerollLimitReachedEvent(const Text& offerId, int maxSpinThreshold)
    : SpinEvent("spin_limit_reached", offerId) {
    Parameters(_parameters).Add("max_spin_threshold", std::to_string(maxSpinThreshold));
}

RerollSucceededEvent::RerollSucceededEvent(const Text& offerId, const Text& featureId, const Text& rewardId,
                                           const Text& rewardName)
    : SpinEvent("spin_reroll", offerId) {
    Parameters(_parameters)
        .Add("feature_id", featureId)
        .Add("reward_id", rewardId)
        .Add("reward_name", rewardName);
}

SpinCompletedEvent::SpinCompletedEvent(const Text& offerId, int spinCount, const Text& featureId,
                                       const Text& rewardId, const Text& rewardName)
    : SpinEvent("spin_roll_result", offerId) {
    Parameters(_parameters)
        .Add("spin_count_since_offer_opened", std::to_string(spinCount))
        .Add("feature_id", featureId)
        .Add("reward_id", rewardId)
        .Add("reward_name", rewardName);
}

ConfigStatus::ConfigStatus(Text eventName, const std::optional<ConfigResponse>& answer)
    : BaseEvent(std::move(eventName)) {
    const auto response = answer.value_or(ConfigResponse{.ResponseCode = 0, .TimeoutInMilliseconds = 0});
    Parameters(_parameters)
        .Add("time_to_download", response.RequestDuration.TotalMilliseconds())
        .Add("is_timeout", response.HasTimeout)
        .Add("timeout", response.TimeoutInMilliseconds)
        .Add("payload_size", response.PayloadSize)
        .Add("response_code", response.ResponseCode)
        .Add("error_message", response.ErrorMessage);
}

OfferConfigStatus::OfferConfigStatus(const std::optional<ConfigResponse>& answer, std::string_view version)
    : ConfigStatus("teskerlive_offer_config_status", answer) {
    Parameters(_parameters).Add("tl_version", version);
}

ShopConfigStatus::ShopConfigStatus(const std::optional<ConfigResponse>& answer, const Text& shopList)
    : ConfigStatus("teskerlive_shop_config_status", answer) {
    Parameters(_parameters).Add("shop_list", shopList);
}

Json::Members ShopPayload(const Shop::GameShop* shop) {
    return {{"shop_id", shop ? shop->Id : ""}, {"shop_name", shop ? shop->Name : ""}};
}

Json::Members ShopSourcePayload(const Shop::GameShop* shop, const Shop::ShopSource& source) {
    Json::Members payload = ShopPayload(shop);
    if (!source.Id.empty()) payload.emplace_back("shop_open_source_id", source.Id);
    if (!source.Name.empty()) payload.emplace_back("shop_open_source_name", source.Name);
    return payload;
}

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
void AnalyticsTracker::TrackShopProductClicked(const Shop::GameShop& shop, const Shop::Product& product) {
    const Json::Members payload = ShopProductPayload(&shop, &product);
    BaseEvent("shop_product_clicked", payload).Track();
    SetHeaders(payload);
}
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
void AnalyticsTracker::TrackShopOpenFailed(const std::optional<Shop::ShopSource>& source) {
    BaseEvent("shop_open_failed", ShopSourcePayload(nullptr, source.value_or(Shop::ShopSource()))).Track();
}

}  // namespace ombrik::Tesker
