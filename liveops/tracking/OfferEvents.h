/*
 * Declares the analytics events for offers, chains, wheels and shops, and the helper that fills
 * them. Each event is a BaseEvent with a name and a list of parameters; its constructor appends to
 * the list through a short-lived Parameters object, and the caller then calls Track once.
 * Constructors run from base to derived, so the common parameters come first and a derived class
 * can still replace the name. AnalyticsTracker wraps the shop, badge and configuration events in
 * static calls.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "liveops/package/ConfigLoader.h"
#include "liveops/shop/GameShop.h"
#include "platform/data/Json.h"

namespace ombrik::Tesker {

// Declaring these types is enough here, as they appear only behind pointers and references.
class IFeature;
class IPrice;
class TransactionReceipt;

int CostOf(const IPrice* price);  // in gems or videos; 0 for real money or none

// Collects the parameters of an event. Numbers are sent as texts.
class Parameters {
public:
    // Keeps a reference and writes straight into the list, so the list must outlive this object.
    // The constructors here use it as a temporary on _parameters.
    explicit Parameters(Json::Members& members) : _members(members) {}
    // Appends without looking for the key, so adding a key twice makes two entries. Returns
    // itself, so that calls can be chained.
    Parameters& Add(const char* key, Json value) {
        _members.emplace_back(key, std::move(value));
        return *this;
    }
    // Leaves the key out only when there is no value; an empty text is still added.
    Parameters& AddIfPresent(const char* key, const std::optional<std::string>& value) {
        return value ? Add(key, *value) : *this;
    }
    // 3 is added as "3" and 0 is left out. Use Add with std::to_string where 0 has a meaning, as
    // the spin count does.
    Parameters& AddUnless0(const char* key, int value) {
        return value != 0 ? Add(key, std::to_string(value)) : *this;
    }
    // An offer without a trigger counts as opened from its badge. An empty trigger gives "badge"
    // and an empty trigger_source; "level_up" gives "trigger" and "level_up".
    Parameters& AddTrigger(const std::string& trigger) {
        return Add("offer_open_source", trigger.empty() ? "badge" : "trigger").Add("trigger_source", trigger);
    }
    // Adds the three keys together, so that events which describe a feature use the same names.
    // The arguments are all texts, so a wrong order compiles: id, name, type.
    Parameters& AddFeature(const std::string& id, const std::string& name, const std::string& type) {
        return Add("feature_id", id).Add("feature_name", name).Add("feature_type", type);
    }
    // The order is name before id, the reverse of AddFeature.
    Parameters& AddReward(const std::string& name, const std::string& id, const std::string& paymentType) {
        return Add("reward_name", name).Add("reward_id", id).Add("payment_type", paymentType);
    }

private:
    Json::Members& _members;
};

// Events about offers, for the publisher's own analytics.
// Missing texts are empty, unless they are optional.
class BaseEvent {
public:
    explicit BaseEvent(std::string name, Json::Members parameters = {})
        : _eventName(std::move(name)), _parameters(std::move(parameters)) {}
    virtual ~BaseEvent() = default;
    const std::string& EventName() const { return _eventName; }
    // Track calls this when it sends, so an override can change or add parameters without touching
    // the stored list.
    virtual Json::Members GetParameters() const { return _parameters; }
    void Track() const;

protected:
    // Open to derived classes, whose constructors append parameters and in some cases replace the
    // name. Both must be done before Track.
    std::string _eventName;
    Json::Members _parameters;
};

class OfferEvent : public BaseEvent {
public:
    OfferEvent(std::string eventName, std::string offerId, std::string offerName);

    // Copies of what the parameters already hold, for code that has the event and needs the offer.
    // Being const, they also make events impossible to assign to.
    const std::string OfferId;
    const std::string OfferName;
};

struct OfferTryShowEvent : OfferEvent {
    OfferTryShowEvent(const std::string& offerId, const std::string& offerName, const std::string& offerType,
                      const std::string& trigger)
        : OfferEvent("offer_try_to_show", offerId, offerName) {
        Parameters(_parameters).AddTrigger(trigger).Add("offer_type", offerType);
    }
};
// Unlike the events for trying to show and showing an offer, this one carries no offer type.
struct OfferInQueueEvent : OfferEvent {
    OfferInQueueEvent(const std::string& offerId, const std::string& offerName, const std::string& trigger)
        : OfferEvent("offer_in_queue", offerId, offerName) {
        Parameters(_parameters).AddTrigger(trigger);
    }
};
struct OfferShownEvent : OfferEvent {
    OfferShownEvent(const std::string& offerId, const std::string& offerName, const std::string& campaignName,
                    const std::string& campaignId, const std::string& offerType, const std::string& trigger)
        : OfferEvent("offer_shown", offerId, offerName) {
        Parameters(_parameters)
            .Add("offer_type", offerType)
            .Add("offer_campaign_name", campaignName)
            .Add("offer_campaign_id", campaignId)
            .AddTrigger(trigger);
    }
};
// Has no feature name. Chains send the same event name through NPOClickedEvent, which adds the
// name and the step.
struct OfferClickedEvent : OfferEvent {
    OfferClickedEvent(const std::string& offerId, const std::string& offerName, const std::string& offerType,
                      const std::string& featureId, const std::string& featureType)
        : OfferEvent("offer_product_clicked", offerId, offerName) {
        Parameters(_parameters)
            .Add("offer_type", offerType)
            .Add("feature_id", featureId)
            .Add("feature_type", featureType);
    }
};

// For chains. Steps are counted from 1. A cost, a step or a number of steps is left out if it is 0.
struct NPOClickedEvent : OfferEvent {
    // Cycle count and step type are left out when they have no value, the step number when it is
    // 0. For a set, which has no steps, the event is thus an ordinary click with a feature name.
    NPOClickedEvent(const std::string& offerId, const std::string& offerName, const std::string& offerType,
                    const std::string& featureId, const std::string& featureName,
                    const std::string& featureType, const std::optional<std::string>& cycleCount,
                    int stepNumber, const std::optional<std::string>& stepType)
        : OfferEvent("offer_product_clicked", offerId, offerName) {
        Parameters(_parameters)
            .Add("offer_type", offerType)
            .AddFeature(featureId, featureName, featureType)
            .AddIfPresent("endless_offer_cycle_count", cycleCount)
            .AddUnless0("offer_step_number", stepNumber)
            .AddIfPresent("offer_step_type", stepType);
    }
};
// The base constructor has already added the offer, campaign and trigger, so only the chain's
// position is added here. Step 2 of 5 is sent as "2" and "5".
struct NPOOfferShownEvent : OfferShownEvent {
    NPOOfferShownEvent(const std::string& offerId, const std::string& offerName,
                       const std::string& campaignName, const std::string& campaignId,
                       const std::string& offerType, const std::string& trigger,
                       const std::optional<std::string>& cycleCount, int stepNumber, int stepTotal,
                       const std::optional<std::string>& stepType)
        : OfferShownEvent(offerId, offerName, campaignName, campaignId, offerType, trigger) {
        Parameters(_parameters)
            .AddIfPresent("endless_offer_cycle_count", cycleCount)
            .AddUnless0("offer_step_number", stepNumber)
            .AddUnless0("offer_step_total", stepTotal)
            .AddIfPresent("offer_step_type", stepType);
    }
};
// Takes finished values and looks nothing up, whereas NonCashTransactionEvent works them out from
// the feature and the receipt.
struct NPONonCashTransactionEvent : OfferEvent {
    NPONonCashTransactionEvent(const std::string& offerId, const std::string& offerName,
                               const std::string& offerType, const std::string& featureId,
                               const std::string& featureName, const std::string& featureType,
                               const std::string& rewardName, const std::string& rewardId,
                               const std::string& paymentType, int currencyCost,
                               const std::optional<std::string>& cycleCount, int stepNumber,
                               const std::optional<std::string>& stepType)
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
};
// Passes its arguments on unchanged and then replaces the name, so a failure has the same
// parameters as a success. The arguments are those of the base constructor, in the same order.
struct NPONonCashTransactionFailedEvent : NPONonCashTransactionEvent {
    template <class... Arguments>
    explicit NPONonCashTransactionFailedEvent(const Arguments&... arguments)
        : NPONonCashTransactionEvent(arguments...) {
        _eventName = "non_cash_transaction_failed";
    }
};

// For purchases without real money.
struct NonCashTransactionEvent : BaseEvent {
    // The flag chooses between the names for success and failure. The clicked feature may be null,
    // and its parameters are then empty texts unless a whole set is being bought.
    NonCashTransactionEvent(bool isSuccess, IFeature& feature,
                            const std::shared_ptr<IFeature>& clickedFeature,
                            const TransactionReceipt& receipt);
};

// For wheels.
class SpinNonCashTransactionEvent : public OfferEvent {
protected:
    // Protected, so that events are made through the derived classes, which supply the name. The
    // transaction id has a different key here than in NonCashTransactionEvent.
    SpinNonCashTransactionEvent(const std::string& eventName, const std::string& offerId,
                                const std::string& offerName, const std::string& offerType,
                                const std::string& featureId, const std::string& featureName,
                                const std::string& featureType, const std::string& rewardName,
                                const std::string& rewardId, const std::string& paymentType,
                                const std::string& uuid, int currencyCost)
        : OfferEvent(eventName, offerId, offerName) {
        Parameters(_parameters)
            .Add("offer_type", offerType)
            .AddFeature(featureId, featureName, featureType)
            .AddReward(rewardName, rewardId, paymentType)
            .Add("non_cash_iap_transaction_uuid", uuid)
            .AddUnless0("currency_cost", currencyCost);
    }
};
// Supplies the event name as the first argument; the caller gives the other eleven, from the offer
// id to the currency cost.
struct SpinNonCashTransactionSucceedEvent : SpinNonCashTransactionEvent {
    template <class... Arguments>
    explicit SpinNonCashTransactionSucceedEvent(const Arguments&... arguments)
        : SpinNonCashTransactionEvent("non_cash_transaction", arguments...) {}
};
struct SpinNonCashTransactionFailedEvent : SpinNonCashTransactionEvent {
    template <class... Arguments>
    explicit SpinNonCashTransactionFailedEvent(const Arguments&... arguments)
        : SpinNonCashTransactionEvent("non_cash_transaction_failed", arguments...) {}
};
// Holds just the offer's id; wheel events built on it have no offer name.
struct SpinEvent : BaseEvent {
    SpinEvent(std::string eventName, const std::string& offerId)
        : BaseEvent(std::move(eventName), {{"offer_id", offerId}}) {}
};
struct RerollLimitReachedEvent : SpinEvent {
    RerollLimitReachedEvent(const std::string& offerId, int maxSpinThreshold)
        : SpinEvent("spin_limit_reached", offerId) {
        // Converted with std::to_string, so a limit of 0 is sent as "0" and not left out.
        Parameters(_parameters).Add("max_spin_threshold", std::to_string(maxSpinThreshold));
    }
};
struct RerollSucceededEvent : SpinEvent {
    RerollSucceededEvent(const std::string& offerId, const std::string& featureId,
                         const std::string& rewardId, const std::string& rewardName)
        : SpinEvent("spin_reroll", offerId) {
        Parameters(_parameters)
            .Add("feature_id", featureId)
            .Add("reward_id", rewardId)
            .Add("reward_name", rewardName);
    }
};
// The count is sent even when it is 0: the first result, before any reroll, has "0" and the one
// after the first reroll "1".
struct SpinCompletedEvent : SpinEvent {
    SpinCompletedEvent(const std::string& offerId, int spinCount, const std::string& featureId,
                       const std::string& rewardId, const std::string& rewardName)
        : SpinEvent("spin_roll_result", offerId) {
        Parameters(_parameters)
            .Add("spin_count_since_offer_opened", std::to_string(spinCount))
            .Add("feature_id", featureId)
            .Add("reward_id", rewardId)
            .Add("reward_name", rewardName);
    }
};
// Same parameters as a completed spin, since the player pays for the result that is showing. Only
// the name is replaced, after the base constructor has set its own.
struct SpinPayClickedEvent : SpinCompletedEvent {
    template <class... Arguments>
    explicit SpinPayClickedEvent(const Arguments&... arguments) : SpinCompletedEvent(arguments...) {
        _eventName = "spin_pay_clicked";
    }
};

// The result of a request for offers or a shop; without an answer all numbers are 0.
struct ConfigStatus : BaseEvent {
    // The answer is read during construction and not kept; derived classes add what identifies the
    // request.
    ConfigStatus(std::string eventName, const std::optional<ConfigResponse>& answer);
};
struct OfferConfigStatus : ConfigStatus {
    OfferConfigStatus(const std::optional<ConfigResponse>& answer, std::string_view version)
        : ConfigStatus("teskerlive_offer_config_status", answer) {
        Parameters(_parameters).Add("tl_version", version);
    }
};
// The list is passed on as one text, exactly as the caller wrote it.
struct ShopConfigStatus : ConfigStatus {
    ShopConfigStatus(const std::optional<ConfigResponse>& answer, const std::string& shopList)
        : ConfigStatus("teskerlive_shop_config_status", answer) {
        Parameters(_parameters).Add("shop_list", shopList);
    }
};

// The parameters of events about a shop and its products. Null means that there is none.
Json::Members ShopPayload(const Shop::GameShop* shop);
// The source tells from where the shop was opened; its empty parts are left out.
Json::Members ShopSourcePayload(const Shop::GameShop* shop, const Shop::ShopSource& source);
Json::Members ShopProductPayload(const Shop::GameShop* shop, const Shop::Product* product);

// Holds no state of its own. What lasts between calls is the session context that a product click
// sets, so each click needs a later RemoveIAPContextParameters, or following purchase events would
// still name that product.
class AnalyticsTracker {
public:
    static void TrackOfferConfigStatus(const std::optional<ConfigResponse>& answer, std::string_view version);
    static void TrackShopConfigStatus(const std::optional<ConfigResponse>& answer,
                                      const std::string& shopList);
    static void TrackOfferBadgeShown(const std::string& offerId, const std::string& offerName);
    static void TrackOfferBadgeClicked(const std::string& offerId, const std::string& offerName);
    // Adds the product to the SDK's events about purchases...
    static void TrackShopProductClicked(const Shop::GameShop& shop, const Shop::Product& product);
    static void RemoveIAPContextParameters();  // ...until this is called
    static void TrackShopProductShown(const Shop::GameShop& shop, const Shop::Product& product);
    static void TrackShopOpened(const Shop::GameShop& shop);
    static void TrackShopClosed(const Shop::GameShop& shop);
    // Takes no shop, because none was opened. A missing source is treated like an empty one.
    static void TrackShopOpenFailed(const std::optional<Shop::ShopSource>& source);
};

}  // namespace ombrik::Tesker
