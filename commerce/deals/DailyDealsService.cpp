/*
 * Turns a remote config keyed by weekday into the deals on sale, and remembers in a save which
 * packs were bought. Today() goes through the packs, takes the first reward of each that ItemOf
 * accepts, and falls back on a built-in reward. The day is the device's local day, worked out from
 * the time of Realtime, so CheckDay waits until that time is known. A completed purchase ends in
 * DailyDealTransactionResult, which marks the pack and then claims its contents.
 */
#include "commerce/deals/DailyDealsService.h"

#include <algorithm>

#include "commerce/deals/DailyDealsRemoteConfig.h"
#include "common/names/ItemNames.h"
#include "common/names/ItemNamesHelper.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "items/ItemService.h"
#include "items/currencies/CurrencyService.h"
#include "items/flight/FlyingCurrencyService.h"
#include "items/gears/GearSystemSO.h"
#include "persistence/records/OfferSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/TextCase.h"
#include "sdk_bridge/age/MinorRestrictionService.h"

namespace ombrik {

DESCRIBE(DailyDealsService, _remoteConfigService, _nakamaManager)
DESCRIBE(DailyDealTransactionResult)

namespace {

// The offset is looked up for the very instant it is added to, so it fits that moment's clock
// setting.
DateTime LocalTime() {
    const DateTime now = Realtime::UtcNow();
    return now + Clock::LocalOffset(now);
}

}  // namespace

Task<> DailyDealsService::PostInitializeAsync() {
    _remoteConfig = _remoteConfigService->GetRemoteConfiguration<DailyDealsRemoteConfig>();
    // The time may become known much later, so the callback first checks that the service still
    // exists.
    Realtime::WhenKnown([self = Ref(this)] {
        if (self) self->CheckDay();
    });
    return Task<>::Completed();
}

bool DailyDealsService::Enabled() const { return _remoteConfig && _remoteConfig->Enabled; }

std::pair<std::string, TimeSpan> DailyDealsService::GetTodayAndRemaining() const {
    // One reading of the clock serves both results, so the key and the remaining time can't come
    // from different sides of midnight. At 21:30 local time, 2 hours and 30 minutes remain.
    const DateTime local = LocalTime();
    // Wrong by an hour on the days when the clocks change, but only until the next call.
    return {ToDayKey(static_cast<int>(local.DayOfWeek())), local.Date() + TimeSpan::FromDays(1) - local};
}

// A number outside 0 to 6 counts as Monday, so 7 gives "monday". The result is in lower case, and
// GetDealByDay looks it up in the config exactly as it is.
std::string DailyDealsService::ToDayKey(int weekday) {
    const bool isDay = weekday >= 0 && weekday < 7;
    return ToLower(NameOf(isDay ? static_cast<DayOfWeek>(weekday) : DayOfWeek::Monday));
}

// The day must match exactly, while the case of the pack's id doesn't matter. The result is a
// copy, which lets Today() append to it.
std::vector<DailyDealReward> DailyDealsService::GetDealByDay(const std::string& day,
                                                             const std::string& packId) const {
    if (!_remoteConfig) return {};
    const auto packs = _remoteConfig->Deals.find(day);
    if (packs == _remoteConfig->Deals.end()) return {};
    for (const DailyDealPack& pack : packs->second)
        if (EqualIgnoringCase(pack.Id, packId)) return pack.Rewards;
    return {};
}

Ref<ItemSO> DailyDealsService::ItemOf(const DailyDealReward& reward) const {
    const auto id = EnumFromName<ItemNames>(reward.Type, true);
    if (!id) return nullptr;
    if (BaseGameContext::Get<MinorRestrictionService>()->IsItemRestricted(*id)) return nullptr;
    if (!GetWallet()->HasUse(*id)) return nullptr;
    if (*id != ItemNames::GearDummy) return GetItemService()->TryGet(*id);
    // A missing rarity becomes -1 and is refused by the same range check as one that is too high.
    const int rarity = reward.Rarity.value_or(-1);
    if (rarity < 0 || rarity >= std::ssize(GetItemService()->Settings()->Rarities)) return nullptr;
    return GearSystemSO::GetDummyDropByRarity(GetItemService()->GetRarity(rarity));
}

std::vector<DailyDeal> DailyDealsService::Today() const {
    // The fallbacks are matched to PACK_IDS by position, so a new pack needs its own entry at the
    // same place.
    const DailyDealReward fallbacks[] = {{.Type = "GearDummy", .Amount = 1, .Rarity = 1},
                                         {.Type = "MysterySummonToken", .Amount = 1},
                                         {.Type = "SpecialSummonToken", .Amount = 1}};
    const std::string today = GetTodayAndRemaining().first;
    std::vector<DailyDeal> deals;
    for (std::size_t i = 0; i < std::size(PACK_IDS); ++i) {
        auto rewards = GetDealByDay(today, PACK_IDS[i]);
        // One pack without configured rewards empties the whole list, whereas a pack whose rewards
        // are merely unusable is skipped.
        if (rewards.empty()) return {};
        // The fallback goes last, so it is reached only if no configured reward passes the checks
        // below.
        rewards.push_back(fallbacks[i]);
        for (const DailyDealReward& reward : rewards) {
            const auto item = ItemOf(reward);
            if (!item || reward.Amount < 1) continue;
            deals.push_back({PACK_IDS[i], item, reward.Amount});
            break;
        }
    }
    return deals;
}

bool DailyDealsService::IsDealOfToday(const ItemSO& item) const {
    // A dummy is compared through the drop of its rarity, which is what ItemOf puts on sale. For
    // other items this is null and matches nothing, since Today() leaves out deals without an
    // item.
    const Ref<ItemSO> sold =
        ItemNamesHelper::IsDummy(item.Id) ? GearSystemSO::GetDummyDropByRarity(item.Rarity) : nullptr;
    return std::ranges::any_of(
        Today(), [&](const DailyDeal& deal) { return deal.Item->Id == item.Id || deal.Item == sold; });
}

bool DailyDealsService::IsPurchased(const std::string& packId) const {
    const auto save = _nakamaManager->GetData<DailyDealsSaveData>();
    return save && save->PurchasedPacks.contains(packId);
}

void DailyDealsService::MarkPurchased(const std::string& packId) {
    const auto save = _nakamaManager->GetData<DailyDealsSaveData>();
    save->PurchasedPacks[packId] = true;
    save->Save();
}

void DailyDealsService::ClearPurchases() {
    const auto save = _nakamaManager->GetData<DailyDealsSaveData>();
    if (!save) return;
    save->Day = GetTodayAndRemaining().first;
    // CheckDay parses this text, so both must use the same format.
    save->Date = LocalTime().ToText("yyyy-MM-dd");
    save->PurchasedPacks.clear();
    save->Save();
}

// Whoever travels west gets yesterday's date again, but no second deals for it.
void DailyDealsService::CheckDay() {
    const auto save = _nakamaManager->GetData<DailyDealsSaveData>();
    if (!save || !Realtime::IsKnown()) return;
    const DateTime today = LocalTime().Date();
    const auto last = DateTime::TryParse(save->Date.value_or(""), "yyyy-MM-dd");
    // The saved date may be today or tomorrow. Purchases saved on the 10th stay on the 10th and,
    // after travel to the west, on the 9th. They are forgotten on the 11th, and also on the 8th. A
    // missing or unreadable date leads to a reset too.
    if (last && *last >= today && *last <= today + TimeSpan::FromDays(1)) return;
    Log::Information("Resetting daily deals data");
    ClearPurchases();
}

void DailyDealTransactionResult::OnTransactionCompleted(Vec2 position, TransactionLocation location) const {
    // Marked first, so whatever the claims or _onGiven set off already finds the pack bought.
    GetDailyDealsService()->MarkPurchased(_packId);
    std::vector<RewardData> given;
    for (const DailyDeal& deal : _deals)
        for (RewardData& reward : GetItemService()->Reward().Claim(deal.Item, deal.Amount, location))
            given.push_back(std::move(reward));
    // The rewards have been claimed by now. Without the flight service, just the animation is
    // missing.
    if (const auto flight = BaseGameContext::TryGet<FlyingCurrencyService>())
        flight->BurstRewards(given, position);
    if (_onGiven) _onGiven();
}

Ref<DailyDealsService> GetDailyDealsService() { return BaseGameContext::Get<DailyDealsService>(); }

}  // namespace ombrik
