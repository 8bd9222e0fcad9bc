#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "framework/popups/PopupBuilder.h"
#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class FeatureLocker;
class FeatureUnlockedPopup;
class NakamaManager;
class RemoteConfigService;
class RewardView;

// How an unlocked feature is shown among rewards.
class FeatureUnlockerServiceSO : public Asset {
    DESCRIBED_CLASS(FeatureUnlockerServiceSO, Asset)

public:
    static constexpr const char* SLOT_UNLOCK = "SlotUnlock";  // a slot of the deck

    OrderedMap<std::string, Ref<RewardView>> FeatureUnlockerViews;
};

// Knows which features of the lobby are unlocked, and which should be unlocked next. Unlocked features are
// saved by their ids in the player's UIUnlockSave.
class FeatureUnlockerService : public Service {
    DESCRIBED_CLASS(FeatureUnlockerService, Service)

public:
    FeatureUnlockerService();

    bool IsUnlocked(const std::string& lockId) const;
    // Unlocks a feature, visibly if its lock is in the scene. Returns the popup that presents it, if there is one.
    std::optional<PopupBuilder<FeatureUnlockedPopup>> Unlock(const std::string& lockId);
    void StoreUnlock(const std::string& lockId) const;  // saves it without showing anything

    // Called by the locks when they are enabled. If two have the same id, only the first counts.
    void Register(const Ref<FeatureLocker>& locker);
    void Unregister(const Ref<FeatureLocker>& locker);
    Ref<FeatureLocker> GetFeatureLockerByID(const std::string& lockId) const;  // null when there is none

    const std::vector<Ref<FeatureLocker>>& ToUnlock() const { return _toUnlock; }  // what should be unlocked
    void RefreshToUnlock();  // removes those that shouldn't any more
    Event<std::string> onFeatureUnlock;

    std::vector<Ref<RewardView>> GetUnlockedFeatureViewTemplatesAtLevel(int level) const;

private:
    Inject<RemoteConfigService> _remoteConfigService;
    Inject<NakamaManager> _nakamaManager;
    Ref<FeatureUnlockerServiceSO> _settings;
    std::map<std::string, Ref<FeatureLocker>> _lockers;
    std::vector<Ref<FeatureLocker>> _toUnlock;
};

Ref<FeatureUnlockerService> GetFeatureUnlockerService();  // null where there is none

}  // namespace ombrik
