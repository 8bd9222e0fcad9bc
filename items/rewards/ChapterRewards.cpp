/*
 * Holds the default rewards for finished chapters and looks them up by an index that begins with
 * 0. Amounts come from tables whose last part repeats for chapters beyond the end, while gears
 * come from two parallel lists and are given only for the chapters named there.
 */
#include "items/rewards/ChapterRewards.h"

#include <algorithm>

#include "common/config/Tables.h"
#include "common/names/ItemNames.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"

namespace ombrik {

DESCRIBE(ChapterRewardTable, Values)
DESCRIBE(GemsChapterRewards)
DESCRIBE(MysteryTokenChapterRewards)
DESCRIBE(SpecialTokenChapterRewards)
DESCRIBE(RankUpCharmChapterRewards)
DESCRIBE(GearLevelWinningRewards, Levels, GearNames)

namespace {

// Repeated appends whole blocks until this size is reached: 10 first values and 4 blocks of 8 make
// exactly 42. Its second list must not be empty, or the loop would never end.
constexpr int Chapters = 42;

// The values of the first chapters, followed by four times `then`.
std::vector<int> Repeated(std::vector<int> first, const std::vector<int>& then) {
    while (first.size() < Chapters) first.insert(first.end(), then.begin(), then.end());
    return first;
}

std::vector<int> OnesAt(const std::vector<int>& chaptersWithOne) {
    // Starts with zeros. The indexes aren't checked and have to lie between 0 and 41.
    std::vector<int> table(Chapters);
    for (const int chapter : chaptersWithOne) table[chapter] = 1;
    return table;
}

}  // namespace

int ChapterRewardTable::GetRewardAmount(int chapter) const {
    const int length = static_cast<int>(Values.size());
    // With 42 values and a cycle from 35, chapter 42 maps to 35 + 42 % 7 = 35, chapter 48 to 41
    // and chapter 49 to 35 again. A table of 35 values or fewer repeats as a whole.
    if (chapter >= length && length > 0)
        chapter = GetFinalValueFromCycle(chapter, length, CHAPTER_REWARDS_CYCLE);
    return EntryAt(Values, chapter);
}

GemsChapterRewards::GemsChapterRewards()
    : ChapterRewardTable(ItemNames::Diamonds, Repeated({50, 50, 50, 75, 100, 100, 100, 100, 100, 150},
                                                       {50, 75, 100, 100, 100, 100, 100, 150})) {}
// These indexes and those of the special token complete each other: by default, each chapter from
// 0 to 41 gives exactly one of the two. A change to one list usually needs the opposite change in
// the other.
MysteryTokenChapterRewards::MysteryTokenChapterRewards()
    : ChapterRewardTable(ItemNames::MysterySummonToken, OnesAt({0,  2,  5,  8,  10, 11, 13, 16, 18, 19,
                                                                21, 24, 26, 27, 29, 32, 34, 35, 37, 40})) {}
SpecialTokenChapterRewards::SpecialTokenChapterRewards()
    : ChapterRewardTable(
          ItemNames::SpecialSummonToken,
          OnesAt({1, 3, 4, 6, 7, 9, 12, 14, 15, 17, 20, 22, 23, 25, 28, 30, 31, 33, 36, 38, 39, 41})) {}
RankUpCharmChapterRewards::RankUpCharmChapterRewards()
    : ChapterRewardTable(ItemNames::RankToken, Repeated({15, 15, 25, 40, 60, 60, 80, 80, 80, 115},
                                                        {25, 40, 60, 60, 80, 80, 80, 115})) {}

int GearLevelWinningRewards::GetRewardAmount(int chapter) const {
    return GetGearForLevel(chapter) == ItemNames::UNDEFINED ? 0 : 1;
}

ItemNames GearLevelWinningRewards::GetGearForLevel(int chapter) const {
    const auto found = std::ranges::find(Levels, chapter);
    const std::size_t index = found - Levels.begin();
    // A chapter that isn't found gets the index Levels.size(), so this test covers it as well as a
    // level without a name at its index.
    if (index >= std::min(Levels.size(), GearNames.size())) return ItemNames::UNDEFINED;
    const std::string& name = GearNames[index];
    // A blank name deliberately means no gear and causes no warning, unlike an unknown one.
    if (name.find_first_not_of(" \t\r\n") == std::string::npos) return ItemNames::UNDEFINED;
    // Only gears are accepted: another item might not be claimable, and then the chapter's other rewards
    // couldn't be granted either.
    if (const auto gear = EnumFromName<ItemNames>(name); gear && name.starts_with("Gear")) return *gear;
    Log::Warning(
        Format("GearLevelWinningRewards: Failed to parse gear name '{0}' for level {1}", name, chapter));
    return ItemNames::UNDEFINED;
}

}  // namespace ombrik
