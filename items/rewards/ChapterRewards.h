#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "items/rewards/AReward.h"

namespace ombrik {

// Remote records of the rewards for finished chapters, in tables with an entry for each chapter. After the
// last entry, the last ones are repeated.

class ChapterRewardTable : public IRemoteConfig, public AChapterReward {
    DESCRIBED_CLASS(ChapterRewardTable, IRemoteConfig)

public:
    static constexpr int CHAPTER_REWARDS_CYCLE = 35;

    ItemNames Item() const override { return _item; }
    int GetRewardAmount(int chapter) const override;

    std::vector<int> Values;

protected:
    ChapterRewardTable(ItemNames item, std::vector<int> values) : Values(std::move(values)), _item(item) {}

private:
    ItemNames _item;
};

class GemsChapterRewards : public ChapterRewardTable {
    DESCRIBED_CLASS(GemsChapterRewards, ChapterRewardTable)
public:
    GemsChapterRewards();
};
class MysteryTokenChapterRewards : public ChapterRewardTable {
    DESCRIBED_CLASS(MysteryTokenChapterRewards, ChapterRewardTable)
public:
    MysteryTokenChapterRewards();
};
class SpecialTokenChapterRewards : public ChapterRewardTable {
    DESCRIBED_CLASS(SpecialTokenChapterRewards, ChapterRewardTable)
public:
    SpecialTokenChapterRewards();
};
class RankUpCharmChapterRewards : public ChapterRewardTable {
    DESCRIBED_CLASS(RankUpCharmChapterRewards, ChapterRewardTable)
public:
    RankUpCharmChapterRewards();
};

// Gives a gear for some chapters: each entry of one list belongs to the entry of the other at the same index.
class GearLevelWinningRewards : public IRemoteConfig, public AChapterReward {
    DESCRIBED_CLASS(GearLevelWinningRewards, IRemoteConfig)

public:
    // Undefined, since the gear depends on the chapter: see GetGearForLevel.
    ItemNames Item() const override { return NoItem; }
    int GetRewardAmount(int chapter) const override;
    // UNDEFINED when the chapter gives none.
    ItemNames GetGearForLevel(int chapter) const;

    std::vector<int> Levels;
    std::vector<std::string> GearNames;
};

}  // namespace ombrik
