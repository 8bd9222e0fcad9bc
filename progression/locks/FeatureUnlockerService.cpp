/*
 * Links the saved unlocks with the lockers in the scene. Register files a locker by its id and
 * queues it in _toUnlock if it is ready. Unlock lets the filed locker do the unlocking, or only
 * stores the id if there is none. A queued locker stays until Unregister, or until RefreshToUnlock
 * finds it no longer ready, so refresh before relying on ToUnlock.
 */
#include "progression/locks/FeatureUnlockerService.h"

#include <algorithm>

#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "items/config/RunSettings.h"
#include "items/views/RewardView.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "progression/locks/FeatureLocker.h"
#include "progression/locks/FeatureUnlockedPopup.h"

namespace ombrik {

DESCRIBE(FeatureUnlockerServiceSO, FeatureUnlockerViews)
DESCRIBE(FeatureUnlockerService, _remoteConfigService, _nakamaManager)

FeatureUnlockerService::FeatureUnlockerService()
    : _settings(Assets::Load<FeatureUnlockerServiceSO>("rewards/Unlocks")) {}

bool FeatureUnlockerService::IsUnlocked(const std::string& lockId) const {
    const auto save = _nakamaManager->GetData<UIUnlockSave>();
    return save && save->IsUnlocked(lockId);
}

void FeatureUnlockerService::StoreUnlock(const std::string& lockId) const {
    _nakamaManager->GetData<UIUnlockSave>()->Unlock(lockId);
}

std::optional<PopupBuilder<FeatureUnlockedPopup>> FeatureUnlockerService::Unlock(const std::string& lockId) {
    const auto locker = GetFeatureLockerByID(lockId);
    if (!locker) {
        StoreUnlock(lockId);
        return std::nullopt;
    }
    auto popup = locker->TryUnlock();
    // Raised after TryUnlock, which stores the id, so listeners that read the save find the
    // feature unlocked.
    onFeatureUnlock.Raise(lockId);
    return popup;
}

void FeatureUnlockerService::Register(const Ref<FeatureLocker>& locker) {
    // A second locker with the same id stops here and isn't queued. One that isn't ready yet is
    // filed, but enters the queue only by registering again.
    if (!_lockers.try_emplace(locker->LockId, locker).second || !locker->CheckUnlock()) return;
    _toUnlock.push_back(locker);
    onFeatureUnlock.Raise(locker->LockId);
}

void FeatureUnlockerService::Unregister(const Ref<FeatureLocker>& locker) {
    // The comparison keeps a duplicate, which was not filed, from removing the first locker.
    if (GetFeatureLockerByID(locker->LockId) == locker) _lockers.erase(locker->LockId);
    std::erase(_toUnlock, locker);
}

Ref<FeatureLocker> FeatureUnlockerService::GetFeatureLockerByID(const std::string& lockId) const {
    const auto found = _lockers.find(lockId);
    return found == _lockers.end() ? nullptr : found->second;
}

void FeatureUnlockerService::RefreshToUnlock() {
    std::erase_if(_toUnlock,
                  [](const Ref<FeatureLocker>& locker) { return !locker || !locker->CheckUnlock(); });
}

std::vector<Ref<RewardView>> FeatureUnlockerService::GetUnlockedFeatureViewTemplatesAtLevel(int level) const {
    // Only the slot unlock is looked up, so the result holds one template or none.
    if (!_remoteConfigService->GetRemoteConfiguration<SlotsUnlockConfig>()->UnlocksSlotAtLevel(level))
        return {};
    return {_settings->FeatureUnlockerViews.at(FeatureUnlockerServiceSO::SLOT_UNLOCK)};
}

Ref<FeatureUnlockerService> GetFeatureUnlockerService() {
    return BaseGameContext::TryGet<FeatureUnlockerService>();
}

}  // namespace ombrik
