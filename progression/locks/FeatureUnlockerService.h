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

// How a feature that opens is shown among rewards.
class FeatureUnlockerServiceSO : public Asset {
    DESCRIBED_CLASS(FeatureUnlockerServiceSO, Asset)

public:
    static constexpr const char* SLOT_UNLOCK = "SlotUnlock";  // a slot of the deck

    OrderedMap<std::string, Ref<RewardView>> FeatureUnlockerViews;
};

// Knows which features of the lobby are open, and which are due to be opened. What is open stays so: its id is kept in the
// player's UIUnlockSave.
class FeatureUnlockerService : public Service {
    DESCRIBED_CLASS(FeatureUnlockerService, Service)

public:
    FeatureUnlockerService();

    bool IsUnlocked(const std::string& lockId) const;
    // If the scene has its lock, the player sees it open. Returns the popup that tells of it, if there is one.
    std::optional<PopupBuilder<FeatureUnlockedPopup>> Unlock(const std::string& lockId);
    void StoreUnlock(const std::string& lockId) const;  // nothing is seen of that

    // By the locks, while they are enabled. Of two with one id only the first counts.
    void Register(const Ref<FeatureLocker>& locker);
    void Unregister(const Ref<FeatureLocker>& locker);
    Ref<FeatureLocker> GetFeatureLockerByID(const std::string& lockId) const;  // null when there is none

    const std::vector<Ref<FeatureLocker>>& ToUnlock() const { return _toUnlock; }  // those that are due
    void RefreshToUnlock();  // forgets those that aren't any more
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
