#include "run/generation/TroopSetSO.h"

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopSetSO::SpawnDetail, Enemy, ElitePriority, LevelPercentRange)
DESCRIBE(TroopSetSO, EnemySpawns, DefaultCategory)
DESCRIBE(TroopSetsSO, TroopSets)

void TroopSetSO::SpawnDetail::OnRead() const {
    if (!Enemy) throw FormatError("\"enemy\" is missing");
}

}  // namespace ombrik
