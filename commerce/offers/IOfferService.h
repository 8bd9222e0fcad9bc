#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string_view>

#include "commerce/offers/OfferPackConfigService.h"
#include "items/rewards/TransactionLocation.h"
#include "platform/data/DateTime.h"

namespace ombrik {

class OfferPackTabPopup;
struct OfferPackSave;

// How an offer stands for the player.
DESCRIBED_ENUM(OfferState, Inactive, Completed, Claimable, Purchasable, Locked)

// The rules of the offer packs: when they are there, what was bought, and what can be claimed of it today. A pack that is bought
// once gives something each day; one that can be bought again gives everything at once. Days of the week are those of the
// device, everything else goes by the network's clock.
class IOfferService {
public:
    static bool IsActive(OfferType offerType);
    static bool IsOfferAvailableForToday(OfferType offerType);
    static bool IsOfferAvailableForDay(std::string_view day, OfferType offerType);  // "monday"
    static bool WasPurchasedInCurrentPeriod(OfferType offerType);
    static std::optional<DateTime> TryGetTimedOfferEnd(OfferType offerType);
    static TimeSpan GetRemainingUntilEndOfStreak(OfferType offerType);  // of the days on which it is there

    static std::optional<DateTime> TryGetPurchaseDate(OfferType offerType);
    static bool CanPurchase(OfferType offerType);
    static std::vector<RewardData> Purchase(OfferType offerType);  // once the store has said so
    static bool CanClaim(OfferType offerType);
    static std::vector<RewardData> Claim(OfferType offerType);  // asks nothing: see CanClaim. Without chests
    static void StartOffer(OfferType offerType);                // its time begins, once
    // What the player has picked for an offer that can be bought again. It is on the disk before the store is asked, and what
    // the store then sells, in whichever run of the game. While an earlier purchase waits its picks stay.
    static bool SavePicks(OfferType offerType, const std::vector<RewardAmountPair>& rewards);
    // Opens chests of the day at once and shows what was in them. The service of these chests sets it.
    static inline std::function<void(const std::vector<RewardAmountPair>& chests,
                                     TransactionLocation location)>
        OpenChests;

    static OfferState GetOfferState(OfferType offerType);
    static int GetRemainingStock(OfferType offerType);
    static std::optional<DateTime> GetCooldownEndTime(
        OfferType offerType);  // none when nothing is waited for
    static int GetClaimedAmount(OfferType offerType);
    static OfferPackConfig::Days GetRewards(OfferType offerType);  // as they were when it was bought
    static OfferPackSave& DEBUG_GetSave(OfferType offerType) { return GetSave(offerType); }
    static TransactionLocation GetTransactionLocation(OfferType offerType);
    static OfferType GetPreferredOffer(std::span<const OfferType> offerTypes);

    // By itself, in the lobby: once after each start.
    static bool CanAutoShow(OfferType offerType);
    static void MarkAsShown(OfferType offerType);
    // Raises an OutOfRangeError for an offer that has no popup. Without anything to show today, `onClose` is called at once.
    static Ref<OfferPackTabPopup> Open(OfferType offerType, std::function<void()> onClose);

private:
    static OfferPackSave& GetSave(OfferType offerType);
    static bool IsConsumable(OfferType offerType);
};

}  // namespace ombrik
