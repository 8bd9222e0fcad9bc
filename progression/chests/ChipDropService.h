#pragma once

#include <functional>

#include "framework/IService.h"
#include "platform/core/Announcement.h"

namespace ombrik {

class ChipDropConfig;
class ChipDropSave;
class TroopController;

// Lets some of the enemies that fall in a run drop a boss gem, up to a number for each level. The chance
// grows with each enemy that drops none. The player's very first gem is certain.
class ChipDropService : public Service {
    DESCRIBED_CLASS(ChipDropService, Service)

public:
    // `fightIndex` returns the number of the present fight. Not used by the tower.
    void OnGameplayStart(std::function<int()> fightIndex);
    void OnGameplayEnd();
    Announcement<> OnFirstChip;

private:
    static const ChipDropConfig& Config();
    static ChipDropSave& Save();
    bool IsActiveForCurrentWave() const;
    void HandleEnemyKilled(TroopController& enemy);
    static void GrantChip(const TroopController& enemy, bool isFirst);

    std::function<int()> _fightIndex;
    int _analyticsTracking = 0;  // the player's level at the start of the run
    Connection _kills;
};

}  // namespace ombrik
