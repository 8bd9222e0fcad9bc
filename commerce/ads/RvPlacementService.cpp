/*
 * Answers whether a video may be offered at a placement, by comparing the limits in the remote
 * config with the claims in the player's save. GetPlacement gives the limits and Entry the saved
 * record, which holds counters, the end of a pause and the current gift. IsConsecutiveRvAvailable
 * and IsWithinLimits aren't plain reads: they wipe a record whose pause is over, and so start the
 * next round. The last lost level is kept in memory and compared with the one in the save.
 */
#include "commerce/ads/RvPlacementService.h"

#include <algorithm>

#include "commerce/CurrencyFreebieController.h"
#include "commerce/ads/AdConfigs.h"
#include "common/names/ItemNames.h"
#include "common/utility/DictionaryObjectExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/currencies/CurrencyService.h"
#include "persistence/records/AdSaves.h"
#include "persistence/session/NakamaManager.h"
#include "persistence/timers/Timer.h"
#include "persistence/timers/TimerManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "sdk_bridge/age/MinorRestrictionService.h"
#include "tutorial/TutorialHelpers.h"

namespace ombrik {

DESCRIBE(RvPlacementService, _remoteConfigService, _notificationService, _nakamaManager)

namespace {

// These keys share one map with the chest counters, which are stored under the chests' names, so a
// new key mustn't equal an item name.
constexpr const char* FailedLevel = "failed_level";
constexpr const char* NextClaimTime = "next_claim_time";
constexpr const char* ClaimCounter = "claim_counter";
constexpr const char* PeriodStart = "period_start";

int IntOf(const OrderedMap<std::string, Json>& values, const std::string& key) {
    const auto found = values.find(key);
    // A missing value or one that isn't a number counts as 0, so a fresh entry reads as nothing
    // claimed.
    return found != values.end() && found->second.IsNumber() ? static_cast<int>(found->second.AsDouble()) : 0;
}

TimeSpan PeriodOf(const RvPlacement& placement) {
    // A period_ms of 3600000 is an hour. Without it the period is zero, and a pause is over as
    // soon as it begins.
    return TimeSpan::FromMilliseconds(DictionaryObjectExtensions::GetInt(placement.Limits, "period_ms", 0));
}

// Minors aren't offered summons and boss gems, and nobody what he can't use any more.
bool IsForPlayer(ItemNames item) {
    return GetWallet()->HasUse(item) &&
           !BaseGameContext::Get<MinorRestrictionService>()->IsItemRestricted(item);
}

}  // namespace

Task<> RvPlacementService::PostInitializeAsync() {
    _remoteConfig = _remoteConfigService->GetRemoteConfiguration<RvPlacementRemoteConfig>();
    _notificationService->Subscribe(NotificationGameplay::GameQuit, this, &RvPlacementService::OnGameQuit);
    // CurrentLevel isn't part of the save, so without this the next player would take over the
    // loss of the one before.
    NakamaManager::OnPlayerChanged().Add(this, &RvPlacementService::ForgetLoss);
    return Task<>::Completed();
}

const RvPlacement* RvPlacementService::GetPlacement(const std::string& id) const {
    // A config that hasn't been fetched, one that is switched off and an unknown id all end in
    // null, and callers treat them alike.
    return _remoteConfig && _remoteConfig->Enabled ? _remoteConfig->GetPlacement(id) : nullptr;
}

RvPlacementParamsSaveData& RvPlacementService::Entry(const std::string& placementId) const {
    // The subscript makes an empty entry for a placement that has none yet, so even a mere
    // question can add one. The reference leads into the save data itself; a change lasts only
    // once Save is called.
    return _nakamaManager->GetData<RvPlacementsSaveData>()->Placements[placementId];
}

void RvPlacementService::Save() const { _nakamaManager->GetData<RvPlacementsSaveData>()->Save(); }

// Chests after a loss

bool RvPlacementService::IsConsecutiveRvAvailable() {
    if (!GetPlacement(PLACEMENT_CONSECUTIVE_LOSS_KEY)) return false;
    auto& values = Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params;
    // The entry is empty at first use and after a reset. Writing -1 makes it non-empty, so that
    // later calls go on to the comparison of levels below.
    if (values.empty()) {
        values[FailedLevel] = -1;
        Save();
        return true;
    }
    const auto rest = values.find(NextClaimTime);
    if (rest == values.end()) {
        // With 7 saved and 7 lost last, nothing is offered; after level 8 is lost, 8 differs from
        // 7 and the chests are offered again. After a victory CurrentLevel is -1, which equals the
        // mark of a fresh entry.
        if (!IsConsecutiveRvCapped()) return IntOf(values, FailedLevel) != CurrentLevel;
        SetNextClaimTime(PLACEMENT_CONSECUTIVE_LOSS_KEY);  // fewer videos are asked for than were watched
        return false;
    }
    if (IsResting(PLACEMENT_CONSECUTIVE_LOSS_KEY, rest->second)) return false;
    // This drops the chest counters along with the pause, so all chests begin at 0 again.
    ResetPlacementData(PLACEMENT_CONSECUTIVE_LOSS_KEY);
    return true;
}

void RvPlacementService::SetConsecutiveRvLevelFailed() {
    // This marks the level lost last as used up, so it must run while CurrentLevel still holds
    // that level.
    Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params[FailedLevel] = CurrentLevel;
    Save();
}

OrderedMap<ItemNames, RvPlacementService::Counter> RvPlacementService::GetConsecutiveRvCounters() const {
    OrderedMap<ItemNames, Counter> counters;
    const auto* placement = GetPlacement(PLACEMENT_CONSECUTIVE_LOSS_KEY);
    if (!placement) return counters;
    // As a named local the default lives through the whole loop, even if GetDictionary hands back
    // a reference to it.
    const Json none = Json::Members();
    const auto& watched = Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params;
    for (const auto& [chest, limits] :
         DictionaryObjectExtensions::GetDictionary(placement->Limits, "rewards", none).AsObject()) {
        // A chest whose name isn't in ItemNames is left out, and so doesn't count towards the cap
        // either.
        if (const auto id = EnumFromName<ItemNames>(chest))
            counters[*id] = {IntOf(watched, chest),
                             DictionaryObjectExtensions::GetInt(limits, "required_rv", 0)};
    }
    return counters;
}

RvPlacementService::Counter RvPlacementService::IncreaseConsecutiveRvCounter(ItemNames chest) {
    // The counter is a copy, so the new number must be written back: 1 of 3 becomes 2 of 3 and is
    // stored under the chest's name.
    Counter counter = GetConsecutiveRvCounters()[chest];
    Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params[NameOf(chest)] = ++counter.Watched;
    Save();
    return counter;
}

bool RvPlacementService::IsConsecutiveRvCapped() const {
    int left = 0;
    for (const auto& [chest, counter] : GetConsecutiveRvCounters())
        left += counter.Required - counter.Watched;
    // With 3 of 3 and 1 of 2 watched, one video is left and there is no cap yet. Without any
    // chests the sum is 0, which counts as capped.
    return left <= 0;
}

// Any placement

bool RvPlacementService::IsChestUpgradeChipRvAvailable() {
    return TutorialHelpers::IsTutorialCompleted(TutorialId::DailyChest) &&
           IsWithinLimits(PLACEMENT_CHEST_UPGRADE_CHIP_KEY);
}

bool RvPlacementService::IsWithinLimits(const std::string& placementId) {
    const auto* placement = GetPlacement(placementId);
    if (!placement) return false;
    const auto& values = Entry(placementId).Params;
    const auto rest = values.find(NextClaimTime);
    // A pause only matters once the maximum is reached. With two videos per hour, claims at 10:00
    // and 10:20 set the end to 11:20; a third is refused until then, and after that the counter
    // starts from 0. Without a claim time the answer is yes, whatever the maximum.
    if (IntOf(values, ClaimCounter) <
            DictionaryObjectExtensions::GetInt(placement->Limits, "max_per_period", 0) ||
        rest == values.end())
        return true;
    if (IsResting(placementId, rest->second)) return false;
    ResetPlacementData(placementId);
    return true;
}

bool RvPlacementService::IsQuestRvAvailable(float completedPercent, bool isCompleted,
                                            const std::string& placementId) const {
    const auto* placement = GetPlacement(placementId);
    if (!placement || isCompleted ||
        completedPercent < DictionaryObjectExtensions::GetFloat(placement->Limits, "completed_pct", 0))
        return false;
    // No pause is looked at here: the counter goes back when BeginPeriod sees a new start. A
    // missing max_per_period reads as 0, so no video is offered.
    return IntOf(Entry(placementId).Params, ClaimCounter) <
           DictionaryObjectExtensions::GetInt(placement->Limits, "max_per_period", 0);
}

void RvPlacementService::BeginPeriod(const std::string& placementId, DateTime start) {
    const Json began = start.ToIso();
    // Callers may repeat the same start, and the counter stays. Only a different start wipes it.
    if (Entry(placementId).Params[PeriodStart] == began) return;
    ResetPlacementData(placementId);
    // The reset has removed the start as well, so it must be written after it, or the next call
    // would wipe the counter again.
    Entry(placementId).Params[PeriodStart] = began;
    Save();
}

// The gift that changes

std::optional<RvPlacementService::Gift> RvPlacementService::PickRandomReward(
    const RvPlacement& placement) const {
    OrderedMap<ItemNames, int> gifts;
    if (placement.Rewards.IsObject())
        for (const auto& [name, value] : placement.Rewards.AsObject()) {
            const auto item = EnumFromName<ItemNames>(name);
            const int amount = DictionaryObjectExtensions::GetInt(placement.Rewards, name, 0);
            // Unknown names and amounts of 0 or less never enter the draw.
            if (item && amount > 0) gifts[*item] = amount;
        }
    std::set<ItemNames> excluded;
    if (!TutorialHelpers::IsTutorialCompleted(TutorialId::DailyChest)) excluded.insert(ItemNames::BossGem);
    for (const auto& [item, amount] : gifts)
        if (!IsForPlayer(item)) excluded.insert(item);
    const auto picked = DictionaryObjectExtensions::GetRandomKey(gifts, excluded);
    // Nothing is picked when no gift is left for this player, and callers must cope with the empty
    // result.
    return picked ? std::optional(Gift{*picked, gifts[*picked]}) : std::nullopt;
}

std::optional<RvPlacementService::Gift> RvPlacementService::RotatingDaily() {
    const auto* placement = GetPlacement(PLACEMENT_ROTATING_DAILY_KEY);
    if (!placement) return std::nullopt;
    auto& entry = Entry(PLACEMENT_ROTATING_DAILY_KEY);
    // A saved gift is kept as long as the player can use it, so asking repeatedly doesn't draw
    // again. The first usable one wins.
    for (const auto& [name, amount] : entry.Rewards) {
        const auto item = EnumFromName<ItemNames>(name);
        if (!item || !IsForPlayer(*item)) continue;  // of another version, or no use any more
        if (const DateTime next = GetNextClaimTime(PLACEMENT_ROTATING_DAILY_KEY);
            next.IsSet() && Realtime::HasPassed(next))
            ResetRandomFreebieTimer();
        return Gift{*item, amount};
    }
    const auto gift = PickRandomReward(*placement);
    if (!gift) return std::nullopt;
    // This replaces the whole entry, so the claim counter and the pause of the old gift go too.
    entry = {.Rewards = {{NameOf(gift->Item), gift->Amount}}};
    Save();
    return gift;
}

void RvPlacementService::SetNextRandomRotatingReward() {
    const auto* placement = GetPlacement(PLACEMENT_ROTATING_DAILY_KEY);
    const auto gift = placement ? PickRandomReward(*placement) : std::nullopt;
    if (!gift) return;
    // Unlike in RotatingDaily, only the gift is exchanged here; the counter and a running pause
    // stay.
    Entry(PLACEMENT_ROTATING_DAILY_KEY).Rewards = {{NameOf(gift->Item), gift->Amount}};
    Save();
}

void RvPlacementService::ResetRandomFreebieTimer() {
    if (!Timer::TryGet(RandomFreebieController::TIMER_TAG)) return;
    BaseGameContext::Get<TimerManager>()->RemoveTimer(RandomFreebieController::TIMER_TAG);
    Log::Information("Removed RandomFreebie timer");
}

// Counters

bool RvPlacementService::IsEnabled() const { return _remoteConfig && _remoteConfig->Enabled; }

int RvPlacementService::GetPlacementCounter(const std::string& placementId) const {
    const auto* placement = GetPlacement(placementId);
    if (!placement) return 0;
    // At least one video is assumed, which fits IsWithinLimits: it allows a first claim even
    // without a maximum. With a maximum of 3 and one claim, 2 are left.
    const int most = std::max(DictionaryObjectExtensions::GetInt(placement->Limits, "max_per_period", 0), 1);
    return std::max(most - IntOf(Entry(placementId).Params, ClaimCounter), 0);
}

int RvPlacementService::GetCooldown(const std::string& placementId) const {
    const auto* placement = GetPlacement(placementId);
    return placement ? ToInt(PeriodOf(*placement).TotalSeconds()) : -1;
}

DateTime RvPlacementService::GetNextClaimTime(const std::string& placementId) const {
    const auto& values = Entry(placementId).Params;
    const auto next = values.find(NextClaimTime);
    const auto time = next != values.end() && next->second.IsString()
                          ? DateTime::TryParseIso(next->second.AsString())
                          : std::nullopt;
    // A missing or unreadable time gives an unset DateTime, so callers check IsSet before they
    // count with it.
    return time.value_or(DateTime());
}

void RvPlacementService::IncreaseRvCounter(const std::string& placementId) {
    auto& values = Entry(placementId).Params;
    values[ClaimCounter] = IntOf(values, ClaimCounter) + 1;
    // This also saves the new counter. Each claim moves the end of the pause, so it runs from the
    // last claim and not from the first.
    SetNextClaimTime(placementId);
}

// A pause never lasts longer than a period, even if the clock was wrong at its start.
bool RvPlacementService::IsResting(const std::string& placementId, const Json& until) {
    const auto end = until.IsString() ? DateTime::TryParseIso(until.AsString()) : std::nullopt;
    // An end that can't be read counts as over, so a damaged entry can't block the placement for
    // good.
    if (!end || Realtime::HasPassed(*end)) return false;
    // If the period is an hour and the saved end is five hours away, the pause starts anew and
    // lasts one hour from now. While the real time isn't known, the saved end stays as it is. The
    // placement is dereferenced unchecked, so callers must have found it first.
    if (Realtime::IsKnown() && *end - Realtime::UtcNow() > PeriodOf(*GetPlacement(placementId)))
        SetNextClaimTime(placementId);
    return true;
}

void RvPlacementService::SetNextClaimTime(const std::string& placementId) {
    const auto* placement = GetPlacement(placementId);
    if (!placement) return;
    const DateTime now = Realtime::UtcNow();
    auto& values = Entry(placementId).Params;
    values["claim_time"] = now.ToIso();
    values[NextClaimTime] = (now + PeriodOf(*placement)).ToIso();
    Save();
}

void RvPlacementService::ResetPlacementData(const std::string& placementId) {
    Log::Information("Resetting placement data for " + placementId);
    // Params and Rewards are both emptied, so iterators into them mustn't be used after this call.
    Entry(placementId) = {};
    Save();
}

void RvPlacementService::ResetAllData() {
    Log::Information("Resetting all RV placement data");
    _nakamaManager->GetData<RvPlacementsSaveData>()->Placements.clear();
    Save();
}

Ref<RvPlacementService> GetRvPlacementService() { return BaseGameContext::Get<RvPlacementService>(); }

}  // namespace ombrik
