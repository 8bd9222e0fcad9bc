/*
 * Describes the parts of the local save file and holds the methods of those that do more than
 * store values. These parts are plain records without a save of their own. The setters for the
 * multiplied reward therefore ask the SaveGameService to write the local data, while the other
 * changes stay in memory until something else saves. Flags and skipped versions are kept as lists
 * of names, where being listed means yes.
 */
#include "persistence/records/LocalSaves.h"

#include <algorithm>

#include "common/names/ItemNames.h"
#include "persistence/local/SaveGameService.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(RVValues, RVEngagements, RVInfos, ABTestingMultiplyRewardRVDailyCount,
         LastMultiplyRewardTimeDateTime)
DESCRIBE(PendingTransactionData, Location, Amount)
DESCRIBE(PendingIAPs, PendingReward)
DESCRIBE(CharacterData, CharacterBools)
DESCRIBE(LevelData, Completed)
DESCRIBE(ScriptableLevelData, LevelsData)
DESCRIBE(MigrationHelperSave, InMigrationTutorial, PortalUnlockIndex)
DESCRIBE(GameVersionSave, FlexibleVersionsSkipped)
DESCRIBE(LocalTransientSave, SlotToUnlock, SummonBlacklistedGears)
DESCRIBE(SerializedGridGear, PegX, PegY, GearName, Power, LockType, IsGemGear, GemGearId, MergeTier, IsOwned,
         IsAuthored, DrawnAs, Wear, IsHelped, Energy)
DESCRIBE(SerializedWear, PegX, PegY, Wear)
DESCRIBE(SerializedShopSlot, SlotIndex, GearName, Power, IsPremium, SlotKind, MergeTier, IsLucky, IsFree,
         IsOwned)
DESCRIBE(PaidSlotMemory, Offer, IsShowcase, HasSold, ShowcaseSold, DiamondPrice)
DESCRIBE(ShopMemory, FreeRerolls, PremiumFreeRerolls, RerollPrice, OffersAll, LastOfferOfAll,
         LastOfferOfTheBest, Pity, NotOffered, Shuffles, PaidSlot)
DESCRIBE(SiegeTowerMemory, Health, VideoHeals, DiamondHeals)
DESCRIBE(RunCounters, ShopRerolls, GearsPurchased, BlessingVideos, Puzzle)
DESCRIBE(ResumeRunSave, HasPendingMatch, GameVersion, FightIndex, TotalWaves, CurrentHealth, MaxHealth, Coins,
         GameplayMode, BossMissionLevelID, CustomGridIndex, SkipShop, GridGears, ShopOfferings, Account,
         Tickets, ProgressionLevel, Pegs, Wear, PutAside, Structures, StructureHealth, IsFighting,
         RepeatedFight, Seed, Defeats, HeartsLost, Chests, HasPaid, ChestGems, ChestProgressBefore, Shop,
         SiegeTower, Counters, Perks, ArePerksPaid, Receipt)

int RVValues::GetRVEngagement(const std::string& id) const {
    // Looks the id up without adding it, so asking about an unknown one leaves the saved map
    // unchanged.
    const auto found = RVEngagements.find(id);
    return found == RVEngagements.end() ? 0 : found->second;
}

std::optional<DateTime> RVValues::LastMultiplyRewardTime() const {
    // The mark for no time must be caught before the conversion, as it isn't a moment. 0 ticks
    // still counts as a time.
    if (LastMultiplyRewardTimeDateTime == -1) return std::nullopt;
    return DateTime::FromTicks(LastMultiplyRewardTimeDateTime);
}

void RVValues::IncrementMultiplyRewardRVDailyCount() {
    // Goes through the setter, which also saves.
    SetMultiplyRewardRVDailyCount(ABTestingMultiplyRewardRVDailyCount + 1);
}

void RVValues::SetMultiplyRewardRVDailyCount(int count) {
    ABTestingMultiplyRewardRVDailyCount = count;
    // The count is stored first, so that the written data contains it.
    GetSaveGameService()->SaveLocalData();
}

void RVValues::SetLastMultiplyRewardTime(DateTime time) {
    LastMultiplyRewardTimeDateTime = time.Ticks();
    GetSaveGameService()->SaveLocalData();
}

void CharacterData::SetCharacterBoolToTrue(const std::string& id) {
    // Adds a name once only, however often it is set.
    if (!GetCharacterBool(id)) CharacterBools.push_back(id);
}

bool CharacterData::GetCharacterBool(const std::string& id) const {
    return std::ranges::find(CharacterBools, id) != CharacterBools.end();
}

bool GameVersionSave::HasBeenAlreadySkipped(const std::string& version) {
    // The question itself records the version: for a new one the first call adds it and returns
    // false, and the next finds it and returns true. So ask once per decision and keep the answer.
    // The addition isn't saved here.
    if (std::ranges::find(FlexibleVersionsSkipped, version) != FlexibleVersionsSkipped.end()) return true;
    AddSkippedVersion(version);
    return false;
}

}  // namespace ombrik
