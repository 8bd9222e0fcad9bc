#pragma once

#include <optional>
#include <string>

#include "framework/IService.h"
#include "framework/Inject.h"
#include "persistence/records/ProgressSaves.h"
#include "platform/core/Event.h"

namespace ombrik {

class NakamaManager;

// Features around the battles that are unlocked once, and then stay open. They are stored in the player's MetaSave.
class WorldMetaLockService : public Service {
    DESCRIBED_CLASS(WorldMetaLockService, Service)

public:
    static constexpr const char* CUSTOM_GEARS_KEY = "CustomGears";
    static constexpr const char* RANK_OFFERS = "RankOffers";
    static constexpr const char* IAP_SHOP_KEY = "IAPShop";

    Event<const UnlockDetail&> OnItemUnlocked;

    std::optional<UnlockDetail> TryGetUnlockDetail(const std::string& key) const;
    bool IsUnlocked(const std::string& key) const;
    void Unlock(const std::string& key);

private:
    Inject<NakamaManager> _nakamaManager;
};

}  // namespace ombrik
