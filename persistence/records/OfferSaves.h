#pragma once

#include <optional>
#include <string>
#include <vector>

#include "common/names/OfferType.h"
#include "persistence/ServerBaseData.h"
#include "platform/data/DateTime.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

struct OfferRewardData {
    DESCRIBED_RECORD(OfferRewardData)
    std::string Item;  // a name of ItemNames
    double Amount = 0;
};

// What a purchase has given, in a list for each of its days: what its product alone doesn't tell, such as a player's picks.
struct PurchasedGoods {
    DESCRIBED_RECORD(PurchasedGoods)
    std::vector<std::vector<OfferRewardData>> Days;
};

struct OfferPackSave {
    DESCRIBED_RECORD(OfferPackSave)
    int ClaimedAmount = 0;
    std::optional<DateTime> PurchaseDate;
    std::optional<DateTime> StartDate;
    std::optional<DateTime> SeenDate;                                          // when its popup was open last
    std::optional<std::vector<std::vector<OfferRewardData>>> RewardsSnapshot;  // from the time of purchase
};

class IapOfferSave : public ServerBaseData {
    DESCRIBED_CLASS(IapOfferSave, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    OrderedMap<OfferType, OfferPackSave> Offers;
};

class DailyDealsSaveData : public ServerBaseData {
    DESCRIBED_CLASS(DailyDealsSaveData, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    std::optional<std::string> Day;   // the weekday to which the purchases belong
    std::optional<std::string> Date;  // and its date: "2026-12-24"
    OrderedMap<std::string, bool> PurchasedPacks;
};

class FirstTopOpOfferSave : public ServerBaseData {
    DESCRIBED_CLASS(FirstTopOpOfferSave, ServerBaseData)

public:
    bool IsAlreadyClaimed(const std::string& offerId) const;
    void RegisterOffer(const std::string& productId);

    std::vector<std::string> AlreadyClaimedOffers;
    // Products that are being bought, and for which the player saw a bonus. The store may answer days later.
    std::vector<std::string> PromisedOffers;
};

class BulkOfferingsSave : public ServerBaseData {
    DESCRIBED_CLASS(BulkOfferingsSave, ServerBaseData)

public:
    bool CountsAsPlaying() const override { return false; }
    void SetBulkOfferingBool(const std::string& id, bool isSet);
    bool GetBulkOfferingBool(const std::string& id) const { return BulkOfferingSave.contains(id); }
    void ClearBulkOffering();

    int ActiveOfferIndex = 0;
    OrderedMap<std::string, bool> BulkOfferingSave;
};

}  // namespace ombrik
