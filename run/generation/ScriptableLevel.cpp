#include "run/generation/ScriptableLevel.h"

#include "common/RemoteConfigService.h"
#include "common/config/RunContentVariants.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ScriptableDifficultyProfile.h"
#include "run/generation/TroopSetSO.h"

namespace ombrik {

DESCRIBE(ScriptableLevel::ItemCollection, AllItems)
DESCRIBE(ScriptableLevel, ID, numLevels, troopSet, abTroopSets, difficultyProfile, allStructures,
         SpawnTroopsWithStructures, DoUseCustomFights, allFights, StartingCoins, NumberOfSpinners,
         DoUseCustomGears, allGearStoreCollections, addOnlyIfGearsAvailableInDeck, gearsToCheckInDeck)

Ref<TroopSetSO> ScriptableLevel::TroopSet() const {
    const auto test = GetRemoteConfiguration<ABLevelTroopSet>();
    if (test->Enabled && test->Index >= 0 && test->Index < std::ssize(abTroopSets)) {
        if (const auto& set = abTroopSets[test->Index]; set && !set->EnemySpawns.empty()) return set;
    }
    return troopSet;
}

int ScriptableLevel::FightCount() const {
    return DoUseCustomFights ? static_cast<int>(allFights.size()) : numLevels;
}

}  // namespace ombrik
