#pragma once

// What only this device keeps: the parts of the local save file.

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "common/names/ItemId.h"
#include "persistence/records/AdSaves.h"
#include "persistence/records/PerkData.h"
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

// A gear on the board, or put aside.
struct SerializedGridGear {
    DESCRIBED_RECORD(SerializedGridGear)
    int PegX = 0;
    int PegY = 0;
    std::optional<std::string> GearName;
    int Power = 0;
    int LockType = 0;
    bool IsGemGear = false;
    std::optional<std::string> GemGearId;
    int MergeTier = 1;
    bool IsOwned = false;     // the player's own, with its abilities
    bool IsAuthored = false;  // came with the board
    std::string DrawnAs;      // a special one of this board; see GearController
    std::vector<int> Wear;    // of one that is put aside; for those on pegs see SerializedWear
    bool IsHelped = false;    // by a gear that is put aside, and has left its boost here
    int Energy = 0;           // gathered for the next release, in thousandths of what that needs
};

// What fights have done to the things on a peg: a number for each, see IWorn.
struct SerializedWear {
    DESCRIBED_RECORD(SerializedWear)
    int PegX = 0;
    int PegY = 0;
    std::vector<int> Wear;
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
    int MergeTier = 1;
    bool IsLucky = false;  // at half the price
    bool IsFree = false;   // paid already, but it found no place
    bool IsOwned = false;
};

// The fourth slot of some shops, whose offers cost a video or diamonds.
struct PaidSlotMemory {
    DESCRIBED_RECORD(PaidSlotMemory)
    std::optional<SerializedShopSlot> Offer;  // none: it is sold
    bool IsShowcase = false;                  // and not from the deck
    bool HasSold = false;                     // in this shop, like the next two
    int ShowcaseSold = 0;
    int DiamondPrice = 0;
};

// What a run remembers for its later shops.
struct ShopMemory {
    DESCRIBED_RECORD(ShopMemory)
    int FreeRerolls = 0;
    int PremiumFreeRerolls = 0;
    int RerollPrice = 0;
    bool OffersAll = false;      // all gears at once
    int LastOfferOfAll = 0;      // the fight before which that was offered last
    int LastOfferOfTheBest = 0;  // the same for a gear that costs a video
    float Pity = 0;
    std::vector<ItemNames> NotOffered;  // gears of the deck
    int Shuffles = 0;
    PaidSlotMemory PaidSlot;
};

// The tower that the player defends in some runs.
struct SiegeTowerMemory {
    DESCRIBED_RECORD(SiegeTowerMemory)
    double Health = 1;  // the part that is left
    int VideoHeals = 0;
    int DiamondHeals = 0;
};

// What analytics count in a run.
struct RunCounters {
    DESCRIBED_RECORD(RunCounters)
    int ShopRerolls = 0;  // since the last fight, like the next
    int GearsPurchased = 0;
    int BlessingVideos = 0;
    std::string Puzzle = "none";  // the level's own board
};

// An unfinished run. See RunRecorder, which writes it, and InterruptedRun, which takes it up.
struct ResumeRunSave {
    DESCRIBED_RECORD(ResumeRunSave)
    bool IsWon() const { return TotalWaves > 0 && FightIndex == TotalWaves; }

    bool HasPendingMatch = false;
    std::optional<std::string> GameVersion;
    int FightIndex = 0;  // the number of won fights
    int TotalWaves = 0;
    int CurrentHealth = 0;
    int MaxHealth = 0;
    int Coins = 0;
    int GameplayMode = 0;                           // 0 is the tower
    std::optional<std::string> BossMissionLevelID;  // in the tower its event
    int CustomGridIndex = -1;
    bool SkipShop = false;                                         // unused: a run goes on in its shop
    std::optional<std::vector<SerializedGridGear>> GridGears;      // none: paid, but not begun
    std::optional<std::vector<SerializedShopSlot>> ShopOfferings;  // none: the shop hasn't opened yet

    std::string Account;       // whose run it is
    int Tickets = 0;           // that it has cost
    std::string Receipt;       // what the wallet that has paid them says of it
    int ProgressionLevel = 0;  // of the player in this mode
    std::string Pegs;          // the board without its gears, as a drawing
    std::vector<SerializedWear> Wear;
    std::vector<SerializedGridGear> PutAside;
    // The assets of those that stand in the fights; empty texts for none.
    std::vector<std::string> Structures;
    std::vector<float> StructureHealth;  // what multiplies theirs
    bool IsFighting = false;             // all else is as it was when the present fight began
    int RepeatedFight = -1;              // the last one that was interrupted, and so begins anew
    int Seed = -1;                       // of the random draws in that fight
    int Defeats = 0;
    int HeartsLost = 0;              // in the latest fight
    int Chests = 0;                  // left behind by enemies, and not opened yet
    bool HasPaid = false;            // a chest was opened
    int ChestGems = 0;               // in each chest of this run; 0: they are drawn
    float ChestProgressBefore = -1;  // on the way to the next chest when the run began; below 0: unknown
    ShopMemory Shop;
    SiegeTowerMemory SiegeTower;
    RunCounters Counters;
    PerkServiceData Perks;
    bool ArePerksPaid = false;  // the first of their pool were dealt for gems: they are offered again
};

}  // namespace ombrik
