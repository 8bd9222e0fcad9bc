#pragma once

#include <optional>

#include "framework/IService.h"
#include "items/ItemNames.h"

namespace ombrik {

// In percent of a chest.
struct ChestProgressResult {
    float PreviousProgress = 0, EarnedProgress = 0, NewProgress = 0;
    bool ChestAwarded = false;
};

// The chest that fills up with each day's fights.
class DailyChestService : public Service {
    DESCRIBED_CLASS(DailyChestService, Service)

public:
    bool IsFeatureEnabled() const { return false; }
    // With which chests become better ones.
    std::optional<ItemNames> UpgradeCurrency() const { return std::nullopt; }
    void Refresh() {}                              // what the player sees of it begins anew
    bool HasCheckpoints() const { return false; }  // some fights of a run fill a part of it
    const ChestProgressResult& LastProgressResult() const { return _lastProgressResult; }
    bool CanDropUpgradeGems() const { return false; }
    void OnLevelLost() {}

private:
    ChestProgressResult _lastProgressResult;  // of the last run
};

}  // namespace ombrik
