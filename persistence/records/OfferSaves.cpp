/*
 * Describes the fields of the offer records and holds the methods that change claimed offers and
 * bulk flags. The bulk methods save at once, while RegisterOffer changes just the list in memory.
 */
#include "persistence/records/OfferSaves.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(OfferRewardData, Item, Amount)
DESCRIBE(PurchasedGoods, Days)
DESCRIBE(OfferPackSave, ClaimedAmount, PurchaseDate, StartDate, SeenDate, RewardsSnapshot)
DESCRIBE(IapOfferSave, Offers)
DESCRIBE(DailyDealsSaveData, Day, Date, PurchasedPacks)
DESCRIBE(FirstTopOpOfferSave, AlreadyClaimedOffers, PromisedOffers)
DESCRIBE(BulkOfferingsSave, ActiveOfferIndex, BulkOfferingSave)

bool FirstTopOpOfferSave::IsAlreadyClaimed(const std::string& offerId) const {
    return std::ranges::find(AlreadyClaimedOffers, offerId) != AlreadyClaimedOffers.end();
}

void FirstTopOpOfferSave::RegisterOffer(const std::string& productId) {
    if (!IsAlreadyClaimed(productId)) AlreadyClaimedOffers.push_back(productId);
}

void BulkOfferingsSave::SetBulkOfferingBool(const std::string& id, bool isSet) {
    // An entry's presence is the flag, since GetBulkOfferingBool asks for the key and not its
    // value. False therefore has to remove the entry.
    if (isSet)
        BulkOfferingSave.try_emplace(id, true);
    else
        BulkOfferingSave.erase(id);
    Save();
}

void BulkOfferingsSave::ClearBulkOffering() {
    BulkOfferingSave.clear();
    Save();
}

}  // namespace ombrik
