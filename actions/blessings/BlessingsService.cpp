/*
 * Runs the timed boosts of the player's BlessingsData record: it starts them, counts each start
 * towards the next level and scales amounts while they run. InitializeAsync comes first, since it
 * loads the settings, links each blessing to its timer and subscribes to purchases. From then on a
 * completed timer leads through BlessingTimerEnded and CheckAllTimers to OnBlessingEnded, which
 * restarts the boost for an owner of the unlimited product and otherwise saves and notifies.
 * Methods fetch the record anew instead of keeping it in a field, because it can be replaced while
 * the service lives.
 */
#include "actions/blessings/BlessingsService.h"

#include <algorithm>
#include <cctype>

#include "common/config/ABTestingHeroBuildingConfig.h"
#include "common/localization/Localization.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/prices/IAPPurchaseHandler.h"
#include "persistence/PlayerLevel.h"
#include "persistence/records/ItemSaves.h"
#include "persistence/timers/TimerManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Engine.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/GrindleHelper.h"

namespace ombrik {

DESCRIBE(BlessingsSettings, LevelToUnlock, SubLevelsPerLevel, MaxBoostLevels, StartingBoostPercentage,
         BoostPercentagePerLevel, BoostDurationMinutes)
DESCRIBE(BlessingDefinition, Id, Icon, _nameLocKey, _heroBuildingNameLocKey)
DESCRIBE(BlessingsService, _notificationService)

namespace {

// Increase obeys this switch only while AccessProcess::IsGranted() is true.
bool forceDeactivate = false;
const ResetHook reset([] { forceDeactivate = false; });

}  // namespace

std::string BlessingDefinition::GetLocalizedName() const {
    const bool hasTower =
        !_heroBuildingNameLocKey.empty() && GetRemoteConfiguration<ABTestingHeroBuildingConfig>()->Enable;
    return Localization::GetTranslation(hasTower ? _heroBuildingNameLocKey : _nameLocKey);
}

std::string BlessingsService::GetAnalyticsName(BlessingType type) {
    std::string name = NameOf(type);
    // Only the first letter is lowered, so a name of several words would keep its inner capitals.
    name.front() = static_cast<char>(std::tolower(name.front()));
    return name;
}
std::string BlessingsService::GetInGamePlacement(BlessingType type) {
    return "ingame_blessing_" + GetAnalyticsName(type);
}
bool BlessingsService::ForceDeactivateBlessings() { return forceDeactivate; }
void BlessingsService::SetForceDeactivateBlessings(bool isOn) { forceDeactivate = isOn; }

Task<> BlessingsService::InitializeAsync() {
    _settings = Assets::Load<BlessingsSettings>("balancing/Blessings");
    const auto save = GetData<BlessingsData>();
    if (!save) return Service::InitializeAsync();  // in a battle without a player account
    // The timers are linked first because both later steps ask whether a blessing is active.
    // RefreshIAPAvailability precedes CheckAllTimers, so that a purchase known to GrindleHelper
    // has set the flag before idle blessings are treated as ended.
    FindTimers();
    RefreshIAPAvailability();
    auto& restored = IAPPurchaseHandler::RestorePurchasesFinished();
    // Removing before adding keeps a single subscription when this runs again; otherwise one
    // purchase would be handled twice.
    restored.Remove(this, &BlessingsService::RefreshIAPAvailability);
    restored.Add(this, &BlessingsService::RefreshIAPAvailability);
    auto& concluded = IAPPurchaseHandler::OnPurchaseConcluded();
    concluded.Remove(this, &BlessingsService::PurchaseConcluded);
    concluded.Add(this, &BlessingsService::PurchaseConcluded);
    CheckAllTimers();
    return Service::InitializeAsync();
}

void BlessingsService::FindTimers() {
    auto& blessings = GetData<BlessingsData>()->Blessings;
    // A shorter list gets null slots, which the loop fills. The slots are later addressed by the
    // numeric value of BlessingType, so those values have to stay below this size.
    blessings.resize(std::size(Types));
    for (std::size_t i = 0; i < blessings.size(); ++i) {
        if (!blessings[i]) blessings[i] = std::make_shared<BlessingData>();  // new, or the record is damaged
        // The first id is BlessingsData_0_. ActivateBlessing gives new timers the same id, which
        // is how a running one is found again here.
        blessings[i]->TimerId = Format("{0}_{1}_", "BlessingsData", static_cast<int>(i));
        blessings[i]->Timer = Timer::TryGet(blessings[i]->TimerId);
    }
}

Task<> BlessingsService::ShutdownAsync() {
    if (const auto save = GetData<BlessingsData>()) save->Save();
    IAPPurchaseHandler::RestorePurchasesFinished().Remove(this, &BlessingsService::RefreshIAPAvailability);
    IAPPurchaseHandler::OnPurchaseConcluded().Remove(this, &BlessingsService::PurchaseConcluded);
    return Task<>::Completed();
}

Ref<BlessingDefinition> BlessingsService::GetBlessingDefinition(BlessingType type) const {
    return Assets::Load<BlessingDefinition>("blessings/Blessings/" + NameOf(type));
}

BlessingData& BlessingsService::GetBlessingData(BlessingType type) const {
    return *GetData<BlessingsData>()->Blessings.at(static_cast<std::size_t>(type));
}

// The level counts one higher than PlayerLevel() returns: with LevelToUnlock at 5, a value of 4 is
// enough.
bool BlessingsService::BlessingsEnabled() const { return PlayerLevel() + 1 >= _settings->LevelToUnlock; }

// With the default settings this is 50 % at level 0 and 50 + 5 * 9 = 95 % at level 9, where
// IsMaxed stops the rise.
float BlessingsService::GetBlessingIncreasePercentage(const BlessingData& data) const {
    return _settings->StartingBoostPercentage +
           _settings->BoostPercentagePerLevel * static_cast<float>(data.Level);
}

double BlessingsService::Increase(BlessingType type, double amount) const {
    // While the game reloads, the record counts as missing and the caller gets the amount back
    // unchanged.
    const auto save = NakamaManager::ReloadingGame() ? nullptr : GetData<BlessingsData>();
    if (!save || (forceDeactivate && AccessProcess::IsGranted())) return amount;
    const BlessingData& data = *save->Blessings[static_cast<std::size_t>(type)];
    if (!data.IsActive() || !BlessingsEnabled()) return amount;
    // Dividing last keeps round results exact: 10 with 50 % is 10 * 150 / 100 = 15.
    return amount * (100 + GetBlessingIncreasePercentage(data)) / 100;
}

bool BlessingsService::IsMaxed(const BlessingData& data) const {
    return data.Level >= _settings->MaxBoostLevels - 1;
}

// With five sublevels, a start at level 0, sublevel 4 leads to level 1, sublevel 0. Listeners of
// SubLevelChanged hear 5 and then 0, and the level has already risen at the second call. A maxed
// blessing changes nothing and raises nothing.
void BlessingsService::IncreaseBlessingSubLevel(BlessingData& data) {
    if (IsMaxed(data)) return;
    data.SetSubLevel(data.SubLevel() + 1);
    if (data.SubLevel() < _settings->SubLevelsPerLevel) return;
    ++data.Level;
    data.SetSubLevel(0);
}

void BlessingsService::ActivateBlessing(BlessingData& data) {
    IncreaseBlessingSubLevel(data);
    // The old timer goes first because the new one takes over its id.
    BaseGameContext::Get<TimerManager>()->RemoveTimer(data.TimerId);
    data.Timer = Timer::New(TimeSpan::FromMinutes(_settings->BoostDurationMinutes), data.TimerId);
    data.Timer->OnComplete.Add(this, &BlessingsService::BlessingTimerEnded);
    GetData<BlessingsData>()->Save();
    _notificationService->Notify(NotificationMeta::ActivateBlessing);
}

void BlessingsService::ActivateAllBlessings() {
    for (const auto& data : GetData<BlessingsData>()->Blessings) {
        if (!data->IsActive()) ActivateBlessing(*data);
    }
}

void BlessingsService::ResetBlessings() {
    for (const auto& data : GetData<BlessingsData>()->Blessings) {
        data->Level = 0;
        data->SetSubLevel(0);
        if (data->Timer) data->Timer->Complete();
    }
    GetData<BlessingsData>()->Save();
}

// Unlimited blessings

bool BlessingsService::IsUnlimitedBlessingsEnabled() const {
    return GetData<BlessingsData>()->UnlimitedBlessings;
}

// The flag is set first, so that a timer ending from now on leads to a restart. The last save
// matters when all blessings run already, because then no ActivateBlessing has saved the flag.
void BlessingsService::OnBlessingsIAPBought() {
    const auto save = GetData<BlessingsData>();
    save->UnlimitedBlessings = true;
    ActivateAllBlessings();
    save->Save();
}

// Running timers go on; a blessing stops when its own timer ends, as OnBlessingEnded then no
// longer restarts it.
void BlessingsService::UnBuyIAP() {
    const auto save = GetData<BlessingsData>();
    save->UnlimitedBlessings = false;
    save->Save();
}

// A restored purchase grants the blessings as well, but isn't noted in CurrencySave as a new one.
void BlessingsService::PurchaseConcluded(ProductReceivedInfo product, bool succeeded) {
    if (!succeeded || product.ProductId != UnlimitedProduct || !GetData<BlessingsData>()) return;
    OnBlessingsIAPBought();
    if (!product.IsRestorationPurchase)
        GetData<CurrencySave>()->NotePurchase(product.TransactionID, product.ProductId);
}

// A purchase that isn't found leaves the flag as it is; only UnBuyIAP clears it.
void BlessingsService::RefreshIAPAvailability() {
    const auto save = GetData<BlessingsData>();
    if (!save) return;  // the player's account is being replaced
    if (GrindleHelper::HasPurchasedProduct(UnlimitedProduct)) save->UnlimitedBlessings = true;
    if (save->UnlimitedBlessings) ActivateAllBlessings();
}

// Active blessings

bool BlessingsService::IsBlessingClaimable(BlessingType type) const {
    return BlessingsEnabled() && !GetBlessingData(type).IsActive();
}

bool BlessingsService::HasActiveBlessings() const {
    return std::ranges::any_of(GetData<BlessingsData>()->Blessings, &BlessingData::IsActive);
}

// Null for owners of the unlimited blessings, whose timers are renewed when they end.
std::shared_ptr<Timer> BlessingsService::GetShortestActiveTimer() const {
    std::shared_ptr<Timer> shortest;
    if (IsUnlimitedBlessingsEnabled()) return shortest;
    for (const auto& data : GetData<BlessingsData>()->Blessings) {
        if (data->IsActive() && (!shortest || data->Timer->TimeLeft() < shortest->TimeLeft()))
            shortest = data->Timer;
    }
    return shortest;
}

std::string BlessingsService::GetActiveBlessingsAnalyticsString() const {
    std::string names;
    for (const BlessingType type : Types) {
        if (GetBlessingData(type).IsActive()) AddToList(names, GetAnalyticsName(type));
    }
    return names;
}

// Has keeps a timer from getting the handler twice, since ActivateBlessing may have added it
// already.
void BlessingsService::CheckAllTimers() {
    for (const auto& data : GetData<BlessingsData>()->Blessings) {
        if (!data->IsActive())
            OnBlessingEnded(*data);
        else if (!data->Timer->OnComplete.Has(this, &BlessingsService::BlessingTimerEnded))
            data->Timer->OnComplete.Add(this, &BlessingsService::BlessingTimerEnded);
    }
}

// The ended timer isn't looked at: its blessing is found by no longer being active, so IsActive
// must be false by the time OnComplete is raised.
void BlessingsService::BlessingTimerEnded(Timer&) { CheckAllTimers(); }

// For an owner the restart also counts towards the next level, and no deactivation is announced.
void BlessingsService::OnBlessingEnded(BlessingData& data) {
    const auto save = GetData<BlessingsData>();
    if (save->UnlimitedBlessings) return ActivateBlessing(data);
    save->Save();
    _notificationService->Notify(NotificationMeta::DeactivateBlessing);
}

Ref<BlessingsService> GetBlessingsService() { return BaseGameContext::Get<BlessingsService>(); }

}  // namespace ombrik
