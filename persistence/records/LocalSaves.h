#pragma once

// What only this device keeps: the parts of the local save file.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/names/ItemNames.h"
#include "persistence/records/AdSaves.h"
#include "platform/data/DateTime.h"
#include "platform/data/Described.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

struct RVValues {
    DESCRIBED_RECORD(RVValues)
    void IncrementRVEngagement(const std::string& id) { ++RVEngagements[id]; }
    int GetRVEngagement(const std::string& id) const;
    std::optional<DateTime> LastMultiplyRewardTime() const;
    // These three functions save the change.
    void IncrementMultiplyRewardRVDailyCount();
    void SetMultiplyRewardRVDailyCount(int count);
    void SetLastMultiplyRewardTime(DateTime time);
    void ResetLastMultiplyRewardTime() { LastMultiplyRewardTimeDateTime = -1; }

    OrderedMap<std::string, int> RVEngagements;
    OrderedMap<std::string, RVInfo> RVInfos;
    int ABTestingMultiplyRewardRVDailyCount = 0;
    std::int64_t LastMultiplyRewardTimeDateTime = -1;  // ticks; -1: none
};

struct PendingTransactionData {
    DESCRIBED_RECORD(PendingTransactionData)
    int Location = 0;
    int Amount = 0;
};

struct PendingIAPs {
    DESCRIBED_RECORD(PendingIAPs)
    OrderedMap<std::string, PendingTransactionData> PendingReward;
};

struct CharacterData {
    DESCRIBED_RECORD(CharacterData)
    void SetCharacterBoolToTrue(const std::string& id);
    bool GetCharacterBool(const std::string& id) const;

    std::vector<std::string> CharacterBools;  // the names of those that are set
};

struct LevelData {
    DESCRIBED_RECORD(LevelData)
    bool Completed = false;
};

struct ScriptableLevelData {
    DESCRIBED_RECORD(ScriptableLevelData)
    LevelData& GetOrCreateLevelData(const std::string& id) { return LevelsData[id]; }

    OrderedMap<std::string, LevelData> LevelsData;
};

struct MigrationHelperSave {
    DESCRIBED_RECORD(MigrationHelperSave)
    bool InMigrationTutorial = false;
    int PortalUnlockIndex = 0;
};

struct GameVersionSave {
    DESCRIBED_RECORD(GameVersionSave)
    // Returns false on the first call for a version, and true afterwards.
    bool HasBeenAlreadySkipped(const std::string& version);
    void AddSkippedVersion(const std::string& version) { FlexibleVersionsSkipped.push_back(version); }

    std::vector<std::string> FlexibleVersionsSkipped;
};

struct LocalTransientSave {
    DESCRIBED_RECORD(LocalTransientSave)
    int SlotToUnlock = -1;
    std::vector<ItemNames> SummonBlacklistedGears;
};

// A gear on the board.
struct SerializedGridGear {
    DESCRIBED_RECORD(SerializedGridGear)
    int PegX = 0;
    int PegY = 0;
    std::optional<std::string> GearName;
    int Power = 0;
    int LockType = 0;
    bool IsGemGear = false;
    std::optional<std::string> GemGearId;
};

// A slot of the shop between two fights.
struct SerializedShopSlot {
    DESCRIBED_RECORD(SerializedShopSlot)
    static constexpr int SLOT_KIND_UNRECORDED = 0;

    int SlotIndex = 0;
    std::optional<std::string> GearName;
    int Power = 0;
    bool IsPremium = false;
    int SlotKind = SLOT_KIND_UNRECORDED;
};

// An unfinished run.
struct ResumeRunSave {
    DESCRIBED_RECORD(ResumeRunSave)
    bool HasPendingMatch = false;
    std::optional<std::string> GameVersion;
    int FightIndex = 0;
    int TotalWaves = 0;
    int CurrentHealth = 0;
    int MaxHealth = 0;
    int Coins = 0;
    int GameplayMode = 0;
    std::optional<std::string> BossMissionLevelID;
    int CustomGridIndex = -1;
    bool SkipShop = false;
    std::optional<std::vector<SerializedGridGear>> GridGears;
    std::optional<std::vector<SerializedShopSlot>> ShopOfferings;
};

}  // namespace ombrik
