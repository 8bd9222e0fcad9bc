#pragma once

#include <functional>

#include "framework/IService.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class ChipDropConfig;
class ChipDropSave;
class TroopController;

// Lets some of the enemies that fall in a run drop a boss gem: a few for each level, and after each one without it rather the
// next. The first one is certain.
class ChipDropService : public Service {
    DESCRIBED_CLASS(ChipDropService, Service)

public:
    // `fightIndex` says which fight is played. The tower has none of this.
    void OnGameplayStart(std::function<int()> fightIndex);
    void OnGameplayEnd();
    Announcement<> OnFirstChip;

private:
    static const ChipDropConfig& Config();
    static ChipDropSave& Save();
    bool IsActiveForCurrentWave() const;
    void HandleEnemyKilled(TroopController& enemy);
    static void GrantChip(const TroopController& enemy);

    std::function<int()> _fightIndex;
    int _analyticsTracking = 0;  // the player's level at the start of the run
    Connection _kills;
};

}  // namespace ombrik
