#include "actions/blessings/BlessingsService.h"

#include "framework/BaseGameContext.h"
#include "framework/NotificationService.h"
#include "framework/Notifications.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(BlessingsSettings, LevelToUnlock, SubLevelsPerLevel, MaxBoostLevels, StartingBoostPercentage,
         BoostPercentagePerLevel, BoostDurationMinutes)
DESCRIBE(BlessingsService, _notificationService)

Task<> BlessingsService::InitializeAsync() {
    _settings = Assets::Load<BlessingsSettings>("balancing/Blessings");
    const auto save = GetData<BlessingsData>();
    if (!save) return Service::InitializeAsync();  // a battle without a player
    const auto& blessings = save->Blessings;
    for (std::size_t i = 0; i < blessings.size(); ++i) {
        blessings[i]->TimerId = Format("{0}_{1}_", "BlessingsData", static_cast<int>(i));
        blessings[i]->Timer = Timer::TryGet(blessings[i]->TimerId);
    }
    RefreshIAPAvailability();
    auto& restored = IAPPurchaseHandler::RestorePurchasesFinished();
    restored.Remove(this, &BlessingsService::RefreshIAPAvailability);
    restored.Add(this, &BlessingsService::RefreshIAPAvailability);
    CheckAllTimers();
    return Service::InitializeAsync();
}

Task<> BlessingsService::ShutdownAsync() {
    if (const auto save = GetData<BlessingsData>()) save->Save();
    IAPPurchaseHandler::RestorePurchasesFinished().Remove(this, &BlessingsService::RefreshIAPAvailability);
    return Task<>::Completed();
}

bool BlessingsService::BlessingsEnabled() const { return PlayerLevel() + 1 >= _settings->LevelToUnlock; }

float BlessingsService::GetBlessingIncreasePercentage(const BlessingData& data) const {
    return _settings->StartingBoostPercentage +
           _settings->BoostPercentagePerLevel * static_cast<float>(data.Level);
}

float BlessingsService::GetBlessingIncreaseMultiplier(BlessingType type) const {
    const auto save = NakamaManager::ReloadingGame() ? nullptr : GetData<BlessingsData>();
    if (!save) return 1;
    const BlessingData& data = *save->Blessings[static_cast<std::size_t>(type)];
    return data.IsActive() && BlessingsEnabled() ? 1 + GetBlessingIncreasePercentage(data) * 0.01f : 1;
}

bool BlessingsService::IsMaxed(const BlessingData& data) const {
    return data.Level >= _settings->MaxBoostLevels - 1;
}

void BlessingsService::IncreaseBlessingSubLevel(BlessingData& data) {
    if (IsMaxed(data)) return;
    data.SetSubLevel(data.SubLevel() + 1);
    if (data.SubLevel() < _settings->SubLevelsPerLevel) return;
    ++data.Level;
    data.SetSubLevel(0);
}

void BlessingsService::ActivateBlessing(BlessingData& data) {
    IncreaseBlessingSubLevel(data);
    BaseGameContext::Get<TimerManager>()->RemoveTimer(data.TimerId);
    data.Timer = Timer::New(TimeSpan::FromMinutes(_settings->BoostDurationMinutes), data.TimerId);
    data.Timer->OnComplete.Add(this, &BlessingsService::BlessingTimerEnded);
    GetData<BlessingsData>()->Save();
    _notificationService->Notify(NotificationMeta::ActivateBlessing);
}

void BlessingsService::RefreshIAPAvailability() {
    const auto save = GetData<BlessingsData>();
    if (!save) return;  // the player is changing the account
    if (GrindleHelper::HasPurchasedProduct(UnlimitedProduct)) save->UnlimitedBlessings = true;
    if (!save->UnlimitedBlessings) return;
    for (const auto& data : save->Blessings) {
        if (!data->IsActive()) ActivateBlessing(*data);
    }
}

void BlessingsService::CheckAllTimers() {
    for (const auto& data : GetData<BlessingsData>()->Blessings) {
        if (!data->IsActive())
            OnBlessingEnded(*data);
        else if (!data->Timer->OnComplete.Has(this, &BlessingsService::BlessingTimerEnded))
            data->Timer->OnComplete.Add(this, &BlessingsService::BlessingTimerEnded);
    }
}

void BlessingsService::BlessingTimerEnded(Timer&) { CheckAllTimers(); }

void BlessingsService::OnBlessingEnded(BlessingData& data) {
    const auto save = GetData<BlessingsData>();
    if (save->UnlimitedBlessings) return ActivateBlessing(data);
    save->Save();
    _notificationService->Notify(NotificationMeta::DeactivateBlessing);
}

}  // namespace ombrik
