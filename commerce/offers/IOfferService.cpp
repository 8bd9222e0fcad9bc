/*
 * Decides when an offer can be seen, bought and claimed, and hands out its rewards. The answers
 * come from the offer's family, the weekday calendars in the config and the offer's save. GetSave
 * is the way to that save: it repairs dates and renews pyramid offers before anyone reads them.
 * Purchase notes the time and the content, and Claim then gives one day's rewards; consumables
 * give everything at the purchase. Saved dates are in UTC while calendar days are local, so they
 * pass through ToLocal before the two are compared.
 */
#include "commerce/offers/IOfferService.h"

#include <algorithm>
#include <limits>

#include "commerce/offers/CustomizableOfferPopup.h"
#include "commerce/offers/OfferPackTabPopup.h"
#include "commerce/offers/OfferVariants.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/ContextVariables.h"
#include "items/EconomyReports.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/rewards/RewardSystem.h"
#include "persistence/OwedPurchases.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/TextCase.h"
#include "platform/system/Device.h"
#include "sdk_bridge/Grindle.h"
#include "sdk_bridge/GrindleHelper.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

namespace {

Ref<OfferPackConfigService> Configs() { return BaseGameContext::Get<OfferPackConfigService>(); }

OfferFamily FamilyOf(OfferType type) { return Configs()->FamilyOf(type); }
bool IsStarter(OfferType type) { return FamilyOf(type) == OfferFamily::StarterPack; }
bool IsRankPyramid(OfferType type) { return FamilyOf(type) == OfferFamily::RankPyramid; }
bool IsSummonPyramid(OfferType type) { return FamilyOf(type) == OfferFamily::SummonPyramid; }
bool IsCustomizable(OfferType type) { return FamilyOf(type) == OfferFamily::Customizable; }
// The starter pack is left out because it runs for a number of hours from its own start.
bool IsCalendarBased(OfferType type) { return FamilyOf(type) != OfferFamily::None && !IsStarter(type); }

using Calendar = std::vector<std::string>;
// Other families get an empty calendar, which holds no day. Offers without a calendar therefore
// have no current run.
Calendar GetCalendarForOffer(OfferType type) {
    const auto packs = ABOfferPacks::GetConfig();
    if (IsRankPyramid(type)) return packs->PyramidRankCalendar;
    if (IsSummonPyramid(type)) return packs->PyramidSummonCalendar;
    if (IsCustomizable(type)) return GetRemoteConfiguration<CustomizableOfferConfig>()->OfferCalendar;
    return {};
}

// Uses the offset at the given instant, not the present one, so a saved date from before a clock
// change still falls on its right day.
DateTime ToLocal(DateTime utc) { return utc + Clock::LocalOffset(utc); }
DateTime LocalNow() { return ToLocal(Realtime::UtcNow()); }

bool Holds(const Calendar& calendar, DateTime local) {
    // Calendar entries must be weekday names in lower case, or they won't be found.
    return std::ranges::find(calendar, ToLower(NameOf(local.DayOfWeek()))) != calendar.end();
}

constexpr int DaysOfWeek = 7;
const TimeSpan ADay = TimeSpan::FromDays(1);

// Seven days in a row cover each weekday once.
bool IsAlwaysThere(const Calendar& calendar) {
    for (int day = 0; day < DaysOfWeek; ++day) {
        if (!Holds(calendar, LocalNow() + TimeSpan::FromDays(day))) return false;
    }
    return true;
}

// The first of the days up to today on which the offer was there without a break; none if it isn't there today.
std::optional<DateTime> GetCurrentStreakStartDate(const Calendar& calendar) {
    DateTime start = LocalNow().Date();
    if (!Holds(calendar, start)) return std::nullopt;
    // Goes back six days at most, since a calendar with all seven days would otherwise never end
    // the loop. With Friday to Sunday in the calendar, a Sunday leads back to Friday at midnight.
    for (int days = 1; days < DaysOfWeek && Holds(calendar, start - ADay); ++days) start -= ADay;
    return start;
}

// The number of full cycles of a pyramid offer that is always there.
std::int64_t CyclesBetween(OfferType type, DateTime start, DateTime end) {
    const auto packs = ABOfferPacks::GetConfig();
    const int hours = IsRankPyramid(type)
                          ? packs->PyramidRankHourDuration + packs->PyramidRankHourCooldown
                          : packs->PyramidSummonHourDuration + packs->PyramidSummonHourCooldown;
    // The division drops the unfinished cycle: with 48 hours of duration and 24 of cooldown, 200
    // hours make 2 full cycles. A length of zero or less gives 0 and avoids dividing by zero.
    return hours <= 0 ? 0 : (end - start).Ticks() / TimeSpan::FromHours(hours).Ticks();
}

// Whether the pyramid offer has come anew since it was bought: with each run of its days in the week.
bool HasComeAnew(OfferType type, const OfferPackSave& save) {
    const Calendar calendar = GetCalendarForOffer(type);
    if (!IsAlwaysThere(calendar)) {
        const auto start = GetCurrentStreakStartDate(calendar);
        // A purchase at or after the start of the present run belongs to it. If the offer isn't
        // there today, it hasn't come anew.
        return start && !(save.PurchaseDate && ToLocal(*save.PurchaseDate) >= *start);
    }
    // Relies on a start date, which GetSave checks before it calls this.
    const auto now = CyclesBetween(type, *save.StartDate, Realtime::UtcNow());
    // Cycle 0 is the first appearance and doesn't count as new. A purchase in cycle 1 allows
    // renewal from cycle 2 on.
    return now > 0 && !(save.PurchaseDate && CyclesBetween(type, *save.StartDate, *save.PurchaseDate) >= now);
}

void StoreSave() { GetData<IapOfferSave>()->Save(); }

// With dates from when the clock was far ahead, offers would last for years, and what was paid for would wait as long.
void CorrectDates(OfferPackSave& save, int daysOwned) {
    if (!Realtime::Source().IsInitialized()) return;  // the network may still correct the clock
    const DateTime now = Realtime::UtcNow();
    // Pulls a date that is too late back to the latest possible one and tells whether it did.
    // Missing dates stay missing.
    const auto keepUntil = [](std::optional<DateTime>& date, DateTime latest) {
        constexpr double tolerance = 60;  // seconds by which two times of the network may differ
        if (!date || *date <= latest + TimeSpan::FromSeconds(tolerance)) return false;
        date = latest;
        return true;
    };
    // The array makes all three corrections run. Joined by a logical or, they would stop at the
    // first wrong date. The purchase must also lie far enough back for the rewards that were
    // already claimed.
    const bool areWrong[] = {keepUntil(save.StartDate, now), keepUntil(save.SeenDate, now),
                             keepUntil(save.PurchaseDate, now - TimeSpan::FromDays(daysOwned))};
    if (std::ranges::count(areWrong, true) > 0) StoreSave();
}

}  // namespace

// A pyramid offer that was bought can be bought again when it comes anew, but only once all its rewards have been claimed.
OfferPackSave& IOfferService::GetSave(OfferType offerType) {
    // The reference points into the save itself, so callers change it directly and then call
    // StoreSave.
    auto& save = GetData<IapOfferSave>()->Offers[offerType];
    // The first reward needs no wait and each later one a day more. With 3 claimed, the purchase
    // is at least 2 days old. Consumables have no such wait.
    CorrectDates(save, save.ClaimedAmount > 1 && !IsConsumable(offerType) ? save.ClaimedAmount - 1 : 0);
    const bool isPyramid = IsRankPyramid(offerType) || IsSummonPyramid(offerType);
    if (isPyramid && save.StartDate && (save.PurchaseDate || save.ClaimedAmount > 0)) {
        const auto& paid = save.RewardsSnapshot;
        // The saved content decides how many days were paid for, even if the config has changed
        // since. The config serves only when nothing was saved.
        const auto days = paid && !paid->empty() ? std::ssize(*paid)
                                                 : std::ssize(Configs()->GetOfferConfig(offerType).Rewards);
        const bool isOwed = save.PurchaseDate && save.ClaimedAmount < days;
        if (!isOwed && HasComeAnew(offerType, save)) {
            // The start date stays because cycles are counted from it. The rest is cleared,
            // including SeenDate, so the offer counts as news again.
            save = {.StartDate = save.StartDate};
            StoreSave();
        }
    }
    return save;
}

// The type comes from the store's product. While that is unknown, the offer is treated as not
// consumable.
bool IOfferService::IsConsumable(OfferType offerType) {
    const auto product = Grindle::GetProduct(Configs()->GetOfferConfig(offerType).ProductKey);
    if (!product) Log::Warning("Product is null for " + NameOf(offerType));
    return product && product->ProductType == PurchaseProductType::Consumable;
}

bool IOfferService::IsOwned(OfferType offerType) {
    return !IsConsumable(offerType) && GetSave(offerType).PurchaseDate;
}

// Availability

bool IOfferService::WasPurchasedInCurrentPeriod(OfferType offerType) {
    const auto purchase = TryGetPurchaseDate(offerType);
    // Without a calendar there is no run, so the answer is false for the starter pack.
    const auto start = GetCurrentStreakStartDate(GetCalendarForOffer(offerType));
    return purchase && start && ToLocal(*purchase) >= *start;
}

// Counts full local days up to the first one that isn't in the calendar. With Saturday and Sunday
// in it, 30 hours remain on Saturday at 18:00. The limit of seven days ends the loop for offers
// that are always there.
TimeSpan IOfferService::GetRemainingUntilEndOfStreak(OfferType offerType) {
    const Calendar calendar = GetCalendarForOffer(offerType);
    const DateTime now = LocalNow();
    if (!Holds(calendar, now)) return {};
    DateTime end = now.Date() + ADay;
    for (int days = 1; days < DaysOfWeek && Holds(calendar, end); ++days) end += ADay;
    return end - now;
}

std::optional<DateTime> IOfferService::TryGetTimedOfferEnd(OfferType offerType) {
    // On a day without the offer nothing remains, so the end is the present moment and IsActive
    // takes the offer as over.
    if (IsCalendarBased(offerType)) return Realtime::UtcNow() + GetRemainingUntilEndOfStreak(offerType);
    const auto start = GetSave(offerType).StartDate;
    if (!IsStarter(offerType) || !start) return std::nullopt;
    return *start + TimeSpan::FromHours(ABOfferPacks::GetConfig()->StarterRevampHourDuration);
}

namespace {

// Nobody pays for a pack that gives him nothing, or what he can't use any more.
bool IsWorthBuying(const OfferPackConfig& config) {
    const auto ages = BaseGameContext::Get<MinorRestrictionService>();
    bool isAnyAllowed = false;
    for (const auto& day : config.Rewards) {
        for (const RewardAmountPair& reward : day) {
            // One reward without a use rules out the whole pack, whereas a restricted one just
            // doesn't count. A pack needs at least one allowed reward, so an empty one isn't worth
            // buying.
            if (!GetWallet()->HasUse(reward.Reward->Id)) return false;
            isAnyAllowed |= !ages->IsItemRestricted(reward.Reward->Id);
        }
    }
    return isAnyAllowed;
}

}  // namespace

bool IOfferService::IsActive(OfferType offerType) {
    const auto& config = Configs()->GetOfferConfig(offerType);
    if (!GetData<UIUnlockSave>()->IsUnlocked(config.UnlockTabId)) return false;
    const OfferPackSave& save = GetSave(offerType);
    const bool isOwned = IsOwned(offerType);
    const auto end = TryGetTimedOfferEnd(offerType);
    // The end applies to buyers. Owners keep the offer, as they still have rewards to claim.
    if (!isOwned && end && *end <= Realtime::UtcNow()) return false;
    // Once its last reward is claimed, an offer that isn't consumable disappears, also for its
    // owner.
    if (!IsConsumable(offerType) && save.ClaimedAmount >= std::ssize(GetRewards(offerType))) return false;
    if (IsStarter(offerType) && BaseGameContext::Get<MinorRestrictionService>()->IsMinor()) return false;
    // What follows concerns new purchases. Switching an offer off in the config doesn't take it
    // from those who paid.
    if (isOwned) return true;
    if (!IsWorthBuying(config)) return false;
    const auto packs = ABOfferPacks::GetConfig();
    if (IsStarter(offerType)) return packs->RevampStarterPackEnabled;
    if (IsRankPyramid(offerType)) return packs->PyramidRankEnabled;
    if (IsSummonPyramid(offerType)) return packs->PyramidSummonEnabled;
    return IsCustomizable(offerType) && GetRemoteConfiguration<CustomizableOfferConfig>()->OfferEnabled &&
           !WasPurchasedInCurrentPeriod(offerType);
}

// Buying and claiming

std::optional<DateTime> IOfferService::TryGetPurchaseDate(OfferType offerType) {
    return GetSave(offerType).PurchaseDate;
}

bool IOfferService::CanPurchase(OfferType offerType) {
    return IsConsumable(offerType) || !GetSave(offerType).PurchaseDate;
}

PurchasedGoods IOfferService::GetGoods(OfferType offerType) {
    // The content noted with the order comes first, then the picks in the save, and last a new
    // snapshot of the config.
    if (const auto picks = OwedPurchases::OrderedGoods(Configs()->GetOfferConfig(offerType).ProductKey))
        return *picks;
    const auto& picks = GetSave(offerType).RewardsSnapshot;
    if (IsConsumable(offerType) && picks) return {*picks};
    return {Configs()->CreateRewardsSnapshot(offerType).value_or(OfferPackConfigService::SavedDays())};
}

std::vector<RewardData> IOfferService::Purchase(OfferType offerType,
                                                const std::optional<PurchasedGoods>& owed) {
    OfferPackSave& save = GetSave(offerType);
    const bool isConsumable = IsConsumable(offerType);
    // An offer that isn't consumable and already has a purchase date skips this block, so its
    // first date and content stay untouched.
    if (isConsumable || !save.PurchaseDate) {
        save.PurchaseDate = Realtime::UtcNow();
        if (!isConsumable)
            save.RewardsSnapshot = owed ? owed->Days : Configs()->CreateRewardsSnapshot(offerType);
        else if (const auto picks =
                     OwedPurchases::OrderedGoods(Configs()->GetOfferConfig(offerType).ProductKey))
            save.RewardsSnapshot = picks->Days;  // as ordered: another device's save may have come since
        StoreSave();
        // The purchase by itself gives nothing here. The rewards follow day by day through Claim.
        if (!isConsumable) return {};
        if (!owed) return Claim(offerType);
    }
    // Reached by a consumable with owed goods, or by an offer that was already bought. Both get
    // the rewards of all days at once, without touching ClaimedAmount. If the owed content is
    // missing or can't be created, the config's rewards are given.
    const auto days = owed ? Configs()->TryCreateRewards(owed->Days) : std::nullopt;
    std::vector<RewardAmountPair> all;
    for (const auto& day : days.value_or(Configs()->GetOfferConfig(offerType).Rewards))
        all.insert(all.end(), day.begin(), day.end());
    return Give(offerType, all);
}

bool IOfferService::CanClaim(OfferType offerType) {
    if (IsConsumable(offerType)) return true;
    const OfferPackSave& save = GetSave(offerType);
    // Bought, not yet fully claimed, and past the wait for the next reward.
    return save.PurchaseDate && save.ClaimedAmount < std::ssize(GetRewards(offerType)) &&
           !GetCooldownEndTime(offerType);
}

bool IOfferService::SavePicks(OfferType offerType, const std::vector<RewardAmountPair>& rewards) {
    // The waiting purchase was made with the earlier picks, so they must not be replaced before it
    // is settled.
    if (GrindleHelper::IsPurchaseWaiting(Configs()->GetOfferConfig(offerType).ProductKey)) return true;
    // Replaces earlier picks with a single day that holds everything, which is why Claim reads day
    // 0 for consumables.
    auto& day = GetSave(offerType).RewardsSnapshot.emplace().emplace_back();
    for (const RewardAmountPair& reward : rewards) day.push_back({NameOf(reward.Reward->Id), reward.Amount});
    StoreSave();
    // Also noted as an order, because GetGoods and Purchase look there before they turn to the
    // save.
    OwedPurchases::NoteOrder(Configs()->GetOfferConfig(offerType).ProductKey, {{day}});
    return NakamaManager::Instance()->SavePendingDataNow();
}

std::vector<RewardData> IOfferService::Give(OfferType offerType,
                                            const std::vector<RewardAmountPair>& rewards) {
    const TransactionLocation location = GetTransactionLocation(offerType);
    std::vector<IReward> things;
    std::vector<RewardAmountPair> chests;
    for (const RewardAmountPair& reward : rewards) {
        // Chests are opened through OpenChests if that is set. Otherwise they are claimed like
        // other rewards. The returned list covers only what was claimed here, not the chests that
        // were opened.
        if (OpenChests && ItemNamesHelper::IsDailyChest(reward.Reward->Id))
            chests.push_back(reward);
        else
            things.push_back(reward);
    }
    if (!chests.empty()) OpenChests(chests, location);
    return GetItemService()->Reward().Claim(things, location);
}

std::vector<RewardData> IOfferService::Claim(OfferType offerType) {
    OfferPackSave& save = GetSave(offerType);
    const int day = IsConsumable(offerType) ? 0 : save.ClaimedAmount;
    const auto days = GetRewards(offerType);
    // Nothing is left to give, so neither the save nor the reports change.
    if (day >= std::ssize(days)) return {};
    auto granted = Give(offerType, days[static_cast<std::size_t>(day)]);
    ++save.ClaimedAmount;
    StoreSave();
    const int daysSince =
        static_cast<int>((Realtime::UtcNow() - save.PurchaseDate.value_or(Realtime::UtcNow())).TotalDays());
    // Reports the reward's number, counted from 1, and how many days late it was claimed. The
    // third reward, claimed 6 days after the purchase, is reported as 3 and 4.
    EconomyReports::IAPClaimed(Configs()->GetOfferConfig(offerType).ProductKey, offerType, day + 1,
                               daysSince - day);
    return granted;
}

void IOfferService::StartOffer(OfferType offerType) {
    OfferPackSave& save = GetSave(offerType);
    // Only the first start counts. Moving it would prolong the starter pack and shift the cycles
    // of a pyramid offer.
    if (save.StartDate) return;
    save.StartDate = Realtime::UtcNow();
    StoreSave();
}

// A reward can be claimed a day after the one before became available.
std::optional<DateTime> IOfferService::GetCooldownEndTime(OfferType offerType) {
    const OfferPackSave& save = GetSave(offerType);
    if (!save.PurchaseDate) return std::nullopt;
    // With 2 rewards claimed, the third opens 2 days after the purchase. Claiming late doesn't
    // push back the later ones, since the count starts at the purchase.
    const DateTime end = *save.PurchaseDate + TimeSpan::FromDays(save.ClaimedAmount);
    return Realtime::HasPassed(end) ? std::nullopt : std::optional(end);
}

int IOfferService::GetRemainingStock(OfferType offerType) {
    const int stock = Configs()->GetOfferConfig(offerType).StockAmount;
    // A stock below 1 in the config means that there is no limit.
    if (stock < 1) return std::numeric_limits<int>::max();
    const OfferPackSave& save = GetSave(offerType);
    // Claims use up the stock: 3 with 2 claimed leaves 1. The result stays at 0 if the config is
    // later lowered below what was claimed.
    return save.PurchaseDate ? std::max(0, stock - save.ClaimedAmount) : stock;
}

OfferState IOfferService::GetOfferState(OfferType offerType) {
    if (!IsActive(offerType)) return OfferState::Inactive;
    // Buying is asked before claiming, because a consumable allows both and has to show as
    // purchasable. What remains is Locked while rewards are left, for example during the wait for
    // the next day.
    if (GetRemainingStock(offerType) > 0) {
        if (CanPurchase(offerType)) return OfferState::Purchasable;
        if (CanClaim(offerType)) return OfferState::Claimable;
    }
    return GetClaimedAmount(offerType) < std::ssize(GetRewards(offerType)) ? OfferState::Locked
                                                                           : OfferState::Completed;
}

int IOfferService::GetClaimedAmount(OfferType offerType) { return GetSave(offerType).ClaimedAmount; }

OfferPackConfig::Days IOfferService::GetRewards(OfferType offerType) {
    const auto& snapshot = GetSave(offerType).RewardsSnapshot;
    // Owners get what was on offer at their purchase, even if the config has changed. The config
    // steps in only for a missing or unreadable snapshot.
    if (snapshot) {
        if (const auto rewards = Configs()->TryCreateRewards(*snapshot)) return *rewards;
        Log::Error(Format("Invalid rewards snapshot for {0}, using config", NameOf(offerType)));
    }
    return Configs()->GetOfferConfig(offerType).Rewards;
}

TransactionLocation IOfferService::GetTransactionLocation(OfferType offerType) {
    if (IsStarter(offerType)) return TransactionLocation::IAPStarterPack;
    if (IsRankPyramid(offerType)) return TransactionLocation::IAPRankUpOffers;
    if (IsSummonPyramid(offerType)) return TransactionLocation::IAPSummonOffers;
    return IsCustomizable(offerType) ? TransactionLocation::CUSTOMIZABLE_OFFER_POPUP
                                     : TransactionLocation::None;
}

OfferType IOfferService::GetPreferredOffer(std::span<const OfferType> offerTypes) {
    // Two passes over the list: an offer that can be bought wins over an earlier one that can only
    // be claimed. If neither exists, the first offer is taken, or None from an empty list.
    for (const auto& isWanted : {&CanPurchase, &CanClaim}) {
        const auto found = std::ranges::find_if(offerTypes, *isWanted);
        if (found != offerTypes.end()) return *found;
    }
    return offerTypes.empty() ? OfferType::None : offerTypes.front();
}

// Popups

bool IOfferService::CanAutoShow(OfferType offerType) {
    const IAPStatus store = Grindle::GetIAPStatus();
    if (!Device::IsInternetReachable() || store.iapInitializationState != IAPInitializationState::Initialized)
        return false;
    // MarkAsShown fills ShownOffers, so an offer that was opened once doesn't come up by itself
    // again while that record lasts.
    if (!IsActive(offerType) || BaseGameContext::Get<ContextVariables>()->ShownOffers.contains(offerType))
        return false;
    if (IsCustomizable(offerType)) {
        const auto& results = GetData<TutorialData>()->MissionResults;
        // Results are kept per player level. This offer shows up by itself only if the present
        // level has a result and it is false.
        const auto last = results.find(Format("LastMissionResult_{0}", PlayerLevel()));
        return last != results.end() && !last->second && (CanPurchase(offerType) || CanClaim(offerType));
    }
    return HasNews(offerType);
}

bool IOfferService::HasNews(OfferType offerType) {
    const OfferPackSave& save = GetSave(offerType);
    if (CanPurchase(offerType)) {
        const auto start = GetCurrentStreakStartDate(GetCalendarForOffer(offerType));
        // A buyable offer is news if it was never seen, or was last seen before the present run of
        // days began.
        return !save.SeenDate || (start && ToLocal(*save.SeenDate) < *start);
    }
    // The date exists here, since CanPurchase is false only after a purchase. A claimable reward
    // is news until the offer is seen after the reward became available.
    const auto claimableSince = *save.PurchaseDate + TimeSpan::FromDays(save.ClaimedAmount);
    return CanClaim(offerType) && !(save.SeenDate && *save.SeenDate >= claimableSince);
}

void IOfferService::MarkAsShown(OfferType offerType) {
    BaseGameContext::Get<ContextVariables>()->ShownOffers.insert(offerType);
    GetSave(offerType).SeenDate = Realtime::UtcNow();
    StoreSave();
}

Ref<OfferPackTabPopup> IOfferService::Open(OfferType offerType, std::function<void()> onClose) {
    if (!IsStarter(offerType) && !IsCalendarBased(offerType))
        throw OutOfRangeError("offerType: " + NameOf(offerType));
    // Comes before the check below, so an offer that turns out to be inactive counts as shown too.
    MarkAsShown(offerType);
    if (!IsActive(offerType)) {
        // No popup will report its end, so the caller is told at once and can go on.
        onClose();
        return nullptr;
    }
    if (IsStarter(offerType)) return OfferPackTabPopup::Show<RevampStarterPackPopup>(offerType, onClose);
    if (IsCustomizable(offerType)) {
        Popup::New<CustomizableOfferPopup>().SetBackdrop(BackdropUsage::TriggerEvent).OnEnd(onClose);
        // This popup isn't a tab popup, so null is returned although it opens. Callers should wait
        // for onClose rather than read null as a failure.
        return nullptr;
    }
    if (IsRankPyramid(offerType)) return OfferPackTabPopup::Show<RankPyramidPopup>(offerType, onClose);
    return OfferPackTabPopup::Show<SummonPyramidPopup>(offerType, onClose);
}

}  // namespace ombrik
