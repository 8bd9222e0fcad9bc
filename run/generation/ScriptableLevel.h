#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/names/ItemNames.h"
#include "platform/content/Asset.h"

namespace ombrik {

class FightDetail;
class ScriptableDifficultyProfile;
class ScriptableGridData;
class ScriptableTroop;
class TroopSetSO;

// One level of a chapter: who comes, and what the player begins with.
class ScriptableLevel : public Asset {
    DESCRIBED_CLASS(ScriptableLevel, Asset)

public:
    struct ItemCollection {
        DESCRIBED_RECORD(ItemCollection)
        std::vector<ItemNames> AllItems;
    };

    // That of a variant test, or the level's own.
    Ref<TroopSetSO> TroopSet() const;
    int FightCount() const;
    // The board that the remote configuration wants for a level of the campaign; null when it wants none.
    Ref<ScriptableGridData> GetGridDataOverride(int levelIndex) const;
    // Whether a new player's first fight there goes without the warning that the board produces little.
    static bool HidesLowProductionOnFirstWave(int levelIndex);
    void OnLoaded() override;  // refuses fights to which nobody comes

    std::string ID;  // the same one gives the same fights
    int numLevels = 0;
    Ref<TroopSetSO> troopSet;
    std::vector<Ref<TroopSetSO>> abTroopSets;
    Ref<ScriptableDifficultyProfile> difficultyProfile;
    std::vector<Ref<ScriptableTroop>> allStructures;  // the last one stands in the last fight that has one
    bool SpawnTroopsWithStructures = true;
    bool DoUseCustomFights = false;
    std::vector<std::shared_ptr<FightDetail>> allFights;  // these, in place of generated ones
    int StartingCoins = 10;
    int NumberOfSpinners = 1;  // that the board begins with, unless it is one of these
    std::vector<Ref<ScriptableGridData>> CustomLevelGrids;

    // What the shop offers in place of the usual gears.
    bool DoUseCustomGears = false;
    std::vector<ItemCollection> allGearStoreCollections;
    bool addOnlyIfGearsAvailableInDeck = false;
    std::vector<ItemCollection> gearsToCheckInDeck;
};

}  // namespace ombrik
