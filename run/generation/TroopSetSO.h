#pragma once

#include <vector>

#include "items/balancing/Components.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class ScriptableTroop;

// Whether a unit can be an elite, which is stronger than the others.
DESCRIBED_ENUM(ElitePriories, Neutral, Never, High)

// The enemies of a level, from which its fights are drawn.
class TroopSetSO : public Asset {
    DESCRIBED_CLASS(TroopSetSO, Asset)

public:
    struct SpawnDetail {
        DESCRIBED_RECORD(SpawnDetail)
        Ref<ScriptableTroop> Enemy;
        ElitePriories ElitePriority{};
        Vec2 LevelPercentRange{0, 1};  // the part of the run in which it comes

        void OnRead() const;
        bool IsInPercent(float percent) const {
            return percent >= LevelPercentRange.X && percent <= LevelPercentRange.Y;
        }
    };

    std::vector<SpawnDetail> EnemySpawns;
    TroopCategory DefaultCategory{};
};

// The troop sets of several levels, in order.
class TroopSetsSO : public Asset {
    DESCRIBED_CLASS(TroopSetsSO, Asset)

public:
    std::vector<Ref<TroopSetSO>> TroopSets;
};

}  // namespace ombrik
