#include "commerce/ads/RvPlacementService.h"

#include "commerce/ads/AdConfigs.h"
#include "common/utility/DictionaryObjectExtensions.h"
#include "framework/BaseGameContext.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "framework/Realtime.h"
#include "framework/RemoteConfigService.h"
#include "persistence/records/AdSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "tutorial/TutorialSystem.h"

namespace ombrik {

DESCRIBE(RvPlacementService, _remoteConfigService, _notificationService, _nakamaManager)

namespace {

constexpr const char* failedLevel = "failed_level";
constexpr const char* nextClaimTime = "next_claim_time";
constexpr const char* claimCounter = "claim_counter";

int IntOf(const OrderedMap<std::string, Json>& values, const std::string& key) {
    const auto found = values.find(key);
    return found != values.end() && found->second.IsNumber() ? static_cast<int>(found->second.AsDouble()) : 0;
}

TimeSpan PeriodOf(const RvPlacement& placement) {
    return TimeSpan::FromMilliseconds(DictionaryObjectExtensions::GetInt(placement.Limits, "period_ms", 0));
}

}  // namespace

Task<> RvPlacementService::PostInitializeAsync() {
    _remoteConfig = _remoteConfigService->GetRemoteConfiguration<RvPlacementRemoteConfig>();
    _notificationService->Subscribe(NotificationGameplay::GameQuit, this, &RvPlacementService::OnGameQuit);
    return Task<>::Completed();
}

const RvPlacement* RvPlacementService::GetPlacement(const std::string& id) const {
    return _remoteConfig && _remoteConfig->Enabled ? _remoteConfig->GetPlacement(id) : nullptr;
}

RvPlacementParamsSaveData& RvPlacementService::Entry(const std::string& placementId) const {
    return _nakamaManager->GetData<RvPlacementsSaveData>()->Placements[placementId];
}

void RvPlacementService::Save() const { _nakamaManager->GetData<RvPlacementsSaveData>()->Save(); }

// Chests after a loss

bool RvPlacementService::IsConsecutiveRvAvailable() {
    if (!GetPlacement(PLACEMENT_CONSECUTIVE_LOSS_KEY)) return false;
    auto& values = Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params;
    if (values.empty()) {
        values[failedLevel] = -1;
        Save();
        return true;
    }
    const auto rest = values.find(nextClaimTime);
    if (rest == values.end()) return IntOf(values, failedLevel) != CurrentLevel && !IsConsecutiveRvCapped();
    if (IsResting(PLACEMENT_CONSECUTIVE_LOSS_KEY, rest->second)) return false;
    ResetPlacementData(PLACEMENT_CONSECUTIVE_LOSS_KEY);
    return true;
}

void RvPlacementService::SetConsecutiveRvLevelFailed() {
    Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params[failedLevel] = CurrentLevel;
    Save();
}

OrderedMap<ItemNames, RvPlacementService::Counter> RvPlacementService::GetConsecutiveRvCounters() const {
    OrderedMap<ItemNames, Counter> counters;
    const auto* placement = GetPlacement(PLACEMENT_CONSECUTIVE_LOSS_KEY);
    if (!placement) return counters;
    const Json none = Json::Members();
    const auto& watched = Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params;
    for (const auto& [chest, limits] :
         DictionaryObjectExtensions::GetDictionary(placement->Limits, "rewards", none).AsObject()) {
        if (const auto id = EnumFromName<ItemNames>(chest))
            counters[*id] = {IntOf(watched, chest),
                             DictionaryObjectExtensions::GetInt(limits, "required_rv", 0)};
    }
    return counters;
}

RvPlacementService::Counter RvPlacementService::IncreaseConsecutiveRvCounter(ItemNames chest) {
    Counter counter = GetConsecutiveRvCounters()[chest];
    Entry(PLACEMENT_CONSECUTIVE_LOSS_KEY).Params[NameOf(chest)] = ++counter.Watched;
    Save();
    return counter;
}

bool RvPlacementService::IsConsecutiveRvCapped() const {
    int left = 0;
    for (const auto& [chest, counter] : GetConsecutiveRvCounters())
        left += counter.Required - counter.Watched;
    return left <= 0;
}

// Any placement

bool RvPlacementService::IsChestUpgradeChipRvAvailable() {
    const auto* placement = GetPlacement(PLACEMENT_CHEST_UPGRADE_CHIP_KEY);
    if (!placement || !TutorialHelpers::IsTutorialCompleted(TutorialId::DailyChest)) return false;
    const auto& values = Entry(PLACEMENT_CHEST_UPGRADE_CHIP_KEY).Params;
    const auto rest = values.find(nextClaimTime);
    if (IntOf(values, claimCounter) <
            DictionaryObjectExtensions::GetInt(placement->Limits, "max_per_period", 0) ||
        rest == values.end())
        return true;
    if (IsResting(PLACEMENT_CHEST_UPGRADE_CHIP_KEY, rest->second)) return false;
    ResetPlacementData(PLACEMENT_CHEST_UPGRADE_CHIP_KEY);
    return true;
}

void RvPlacementService::IncreaseRvCounter(const std::string& placementId) {
    auto& values = Entry(placementId).Params;
    values[claimCounter] = IntOf(values, claimCounter) + 1;
    SetNextClaimTime(placementId);
}

// Never longer than a period, whatever the clock said when that began.
bool RvPlacementService::IsResting(const std::string& placementId, const Json& until) {
    const auto end = until.IsString() ? DateTime::TryParseIso(until.AsString()) : std::nullopt;
    const DateTime now = Realtime::UtcNow();
    if (!end || now >= *end) return false;
    if (Realtime::Source().IsInitialized() && *end - now > PeriodOf(*GetPlacement(placementId)))
        SetNextClaimTime(placementId);
    return true;
}

void RvPlacementService::SetNextClaimTime(const std::string& placementId) {
    const auto* placement = GetPlacement(placementId);
    if (!placement) return;
    const DateTime now = Realtime::UtcNow();
    auto& values = Entry(placementId).Params;
    values["claim_time"] = now.ToIso();
    values[nextClaimTime] = (now + PeriodOf(*placement)).ToIso();
    Save();
}

void RvPlacementService::ResetPlacementData(const std::string& placementId) {
    Log::Information("Resetting placement data for " + placementId);
    Entry(placementId) = {};
    Save();
}

Ref<RvPlacementService> GetRvPlacementService() { return BaseGameContext::Get<RvPlacementService>(); }

}  // namespace ombrik
