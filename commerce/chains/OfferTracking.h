#pragma once

#include <memory>
#include <string>

#include "commerce/chains/ChainedOfferSave.h"
#include "liveops/offers/FeatureSet.h"
#include "liveops/tracking/OfferEvents.h"

namespace ombrik {

// Reports to analytics while an offer is open, and marks all events in this time with the offer.
class OfferTracking {
public:
    OfferTracking(std::shared_ptr<Tesker::IFeature> feature, std::shared_ptr<OfferSave> save)
        : _feature(std::move(feature)), _save(std::move(save)) {}
    virtual ~OfferTracking() = default;
    virtual void AddContextParams(const std::string& sourceType, const std::string& sourceValue);
    virtual void RemoveContextParams();

protected:
    std::shared_ptr<Tesker::IFeature> _feature;
    std::shared_ptr<OfferSave> _save;
};

// Reports what happens in a chain. Steps are counted from 0.
class ChainedOfferTracking : public OfferTracking {
public:
    ChainedOfferTracking(const std::shared_ptr<Tesker::NPO>& chain,
                         const std::shared_ptr<ChainedOfferSave>& save)
        : OfferTracking(chain, save), _chain(chain) {}
    void TrackShown(int step) const;
    void TrackClicked(int step) const;  // a purchase begins
    void AddTanClickedFeatureParams(int step) const;
    void RemoveTanClickedFeatureParams() const;
    // Does nothing for real money, since the store reports that.
    void TrackNonCashTransactionEvent(int step, bool isSuccess) const;

private:
    std::shared_ptr<Tesker::NPO> _chain;
};

namespace OfferTrackingUtility {
// Parameters of events about an offer's badge. `toAdd` is only used for chains.
Json::Members GetContextParams(const Tesker::IFeature& feature, const Json::Members& toAdd);
}  // namespace OfferTrackingUtility

// An event with exactly the parameters that it is created with.
struct OmbrikOfferEvent : Tesker::BaseEvent {
    OmbrikOfferEvent(std::string eventName, std::string offerId, std::string offerName,
                     Json::Members contextParams)
        : BaseEvent(std::move(eventName), std::move(contextParams)),
          OfferId(std::move(offerId)),
          OfferName(std::move(offerName)) {}

    const std::string OfferId, OfferName;
};

namespace AnalyticsTrackerExtension {
void TrackOfferBadgeShown(const std::string& offerId, const std::string& offerName,
                          Json::Members contextParams);
void TrackOfferBadgeClicked(const std::string& offerId, const std::string& offerName,
                            Json::Members contextParams);
}  // namespace AnalyticsTrackerExtension

}  // namespace ombrik
