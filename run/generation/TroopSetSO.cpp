/*
 * Checks an entry of a troop set: it needs an enemy and an ordered range within 0 to 1.
 */
#include "run/generation/TroopSetSO.h"

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopSetSO::SpawnDetail, Enemy, ElitePriority, LevelPercentRange)
DESCRIBE(TroopSetSO, EnemySpawns, DefaultCategory)
DESCRIBE(TroopSetsSO, TroopSets)

void TroopSetSO::SpawnDetail::OnRead() const {
    if (!Enemy) throw FormatError("\"enemy\" is missing");
    // Equal ends are allowed. Since IsInPercent includes both, such an enemy comes at exactly that
    // point of the run.
    if (LevelPercentRange.X < 0 || LevelPercentRange.X > LevelPercentRange.Y || LevelPercentRange.Y > 1)
        throw FormatError("\"levelPercentRange\" lies between 0, the beginning of a run, and 1, its end");
}

}  // namespace ombrik
