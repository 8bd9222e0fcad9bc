#pragma once

#include <memory>
#include <string>
#include <vector>

#include "common/names/ItemId.h"
#include "platform/content/Asset.h"

namespace ombrik {

class FightDetail;
class ScriptableDifficultyProfile;
class ScriptableGridData;
class ScriptableTroop;
class TroopSetSO;

// One level of a chapter: its enemies, and the player's board and offers at the start.
class ScriptableLevel : public Asset {
    DESCRIBED_CLASS(ScriptableLevel, Asset)

public:
    struct ItemCollection {
        DESCRIBED_RECORD(ItemCollection)
        std::vector<ItemNames> AllItems;
    };

    // The set of a variant test, or the level's own.
    Ref<TroopSetSO> TroopSet() const;
    int FightCount() const;
    // The board that the remote configuration sets for a level of the campaign; null if it sets none.
    Ref<ScriptableGridData> GetGridDataOverride(int levelIndex) const;
    // Whether a new player's first fight shows no warning about low production.
    static bool HidesLowProductionOnFirstWave(int levelIndex);
    void OnLoaded() override;  // refuses fights without enemies

    std::string ID;  // levels with the same ID have the same fights
    int numLevels = 0;
    std::string hintKey;  // what there is to decide, told until its second fight; may be empty
    // The words of the board's drawing that this is about. Whoever has opened, moved or sold one of them has decided.
    std::vector<std::string> hintAbout;
    Ref<TroopSetSO> troopSet;
    std::vector<Ref<TroopSetSO>> abTroopSets;
    Ref<ScriptableDifficultyProfile> difficultyProfile;
    std::vector<Ref<ScriptableTroop>> allStructures;  // the last one stands in the last fight that has one
    bool SpawnTroopsWithStructures = true;
    bool DoUseCustomFights = false;
    std::vector<std::shared_ptr<FightDetail>> allFights;  // used instead of generated ones
    int StartingCoins = 10;
    int NumberOfSpinners = 1;  // on the board at the start, if the board's drawing has none
    std::vector<Ref<ScriptableGridData>> CustomLevelGrids;

    // Sets what the shop offers instead of the usual gears.
    bool DoUseCustomGears = false;
    std::vector<ItemCollection> allGearStoreCollections;
    bool addOnlyIfGearsAvailableInDeck = false;
    std::vector<ItemCollection> gearsToCheckInDeck;
};

}  // namespace ombrik
