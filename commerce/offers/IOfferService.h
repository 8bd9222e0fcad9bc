#pragma once

#include <functional>
#include <optional>
#include <span>

#include "commerce/offers/OfferPackConfigService.h"
#include "items/rewards/TransactionLocation.h"
#include "persistence/records/OfferSaves.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class OfferPackTabPopup;

// How an offer stands for the player.
DESCRIBED_ENUM(OfferState, Inactive, Completed, Claimable, Purchasable, Locked)

// The rules of the offer packs: when they are available, whether they were bought, and what can be claimed
// today. A pack that can be bought only once gives something each day; one that can be bought again gives
// everything at once. Weekdays are those of the device, everything else goes by the network's clock.
class IOfferService {
public:
    // Whether there is something to see now. An offer that players put together is sold once in its days.
    static bool IsActive(OfferType offerType);
    static bool WasPurchasedInCurrentPeriod(OfferType offerType);
    static std::optional<DateTime> TryGetTimedOfferEnd(OfferType offerType);
    static TimeSpan GetRemainingUntilEndOfStreak(OfferType offerType);  // until a day without the offer

    static std::optional<DateTime> TryGetPurchaseDate(OfferType offerType);
    static bool CanPurchase(OfferType offerType);
    // Call it once the store has confirmed. `owed` has what a purchase gave that is delivered again. Who owns the pack
    // already, because he has bought it on two devices, gets all days of the second one at once.
    static std::vector<RewardData> Purchase(OfferType offerType,
                                            const std::optional<PurchasedGoods>& owed = {});
    static bool CanClaim(OfferType offerType);
    // Check CanClaim before. The result has no chests, since they are opened at once.
    static std::vector<RewardData> Claim(OfferType offerType);
    static void StartOffer(OfferType offerType);  // its time begins, only once
    // Saves what the player has picked for an offer that can be bought again. Call it before asking the store: the purchase
    // then gives these, even after a restart. While an earlier one is pending its picks stay. False if saving fails.
    static bool SavePicks(OfferType offerType, const std::vector<RewardAmountPair>& rewards);
    // Opens chests of the day at once and shows their contents. Set by the service of these chests.
    static inline std::function<void(const std::vector<RewardAmountPair>& chests,
                                     TransactionLocation location)>
        OpenChests;

    static OfferState GetOfferState(OfferType offerType);
    static int GetRemainingStock(OfferType offerType);
    // Empty when there is no waiting time.
    static std::optional<DateTime> GetCooldownEndTime(OfferType offerType);
    static int GetClaimedAmount(OfferType offerType);
    static OfferPackConfig::Days GetRewards(OfferType offerType);  // as they were at the time of purchase
    // What is sold at the moment: of an offer that players put together, their picks.
    static PurchasedGoods GetGoods(OfferType offerType);
    static OfferPackSave& DEBUG_GetSave(OfferType offerType) { return GetSave(offerType); }
    static TransactionLocation GetTransactionLocation(OfferType offerType);
    static OfferType GetPreferredOffer(std::span<const OfferType> offerTypes);

    // Whether it may open by itself in the lobby: once for each time it comes, and for each reward that waits in it. The
    // offer that players put together does so after each start as long as the last mission was lost.
    static bool CanAutoShow(OfferType offerType);
    static void MarkAsShown(OfferType offerType);
    // Raises an OutOfRangeError for an offer without a popup. If there is nothing to show today, calls `onClose` at once.
    static Ref<OfferPackTabPopup> Open(OfferType offerType, std::function<void()> onClose);

private:
    static OfferPackSave& GetSave(OfferType offerType);
    static bool HasNews(OfferType offerType);  // since the player has seen it last
    static bool IsConsumable(OfferType offerType);
    static bool IsOwned(OfferType offerType);  // bought, and it can't be bought again
    static std::vector<RewardData> Give(OfferType offerType, const std::vector<RewardAmountPair>& rewards);
};

}  // namespace ombrik
