#pragma once

#include <vector>

#include "common/IRemoteConfig.h"
#include "items/rewards/AReward.h"

namespace ombrik {

// Remote records of what a level gives, in tables with an entry for each level.

class LevelRewardTable : public IRemoteConfig, public ALevelReward {
    DESCRIBED_CLASS(LevelRewardTable, IRemoteConfig)

public:
    static constexpr int LEVEL_HARD_CURRENCY_REWARDS_CYCLE = 545;

    ItemNames Item() const override { return _item; }
    int GetRewardAmount(int level) const override;

    std::vector<int> Values;

protected:
    // After the last level of the table, its last entries are repeated, or the very last one holds for all further levels.
    enum class End { Cycle, LastEntry };
    LevelRewardTable(ItemNames item, std::vector<int> values, End end = End::Cycle)
        : Values(std::move(values)), _item(item), _end(end) {}

private:
    ItemNames _item;
    End _end;
};

class BlueCoinsLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(BlueCoinsLevelWinningRewards, LevelRewardTable)
public:
    BlueCoinsLevelWinningRewards();
};
class GreenCoinsLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(GreenCoinsLevelWinningRewards, LevelRewardTable)
public:
    GreenCoinsLevelWinningRewards();
};
class MysteryTokenLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(MysteryTokenLevelWinningRewards, LevelRewardTable)
public:
    MysteryTokenLevelWinningRewards();
    // After this many losses a lost level gives one, too; 0: never. Runs that were given up count as lost.
    int PityRewardDropRate = 3;
};
class SpecialTokenLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(SpecialTokenLevelWinningRewards, LevelRewardTable)
public:
    SpecialTokenLevelWinningRewards();
};
class CommonDummyLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(CommonDummyLevelWinningRewards, LevelRewardTable)
public:
    CommonDummyLevelWinningRewards();
};
class UncommonDummyLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(UncommonDummyLevelWinningRewards, LevelRewardTable)
public:
    UncommonDummyLevelWinningRewards();
};
class CommonGxpLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(CommonGxpLevelWinningRewards, LevelRewardTable)
public:
    CommonGxpLevelWinningRewards();
};
class UncommonGxpLevelWinningRewards : public LevelRewardTable {
    DESCRIBED_CLASS(UncommonGxpLevelWinningRewards, LevelRewardTable)
public:
    UncommonGxpLevelWinningRewards();
};

// Which part of its rewards a level gives when it is lost.
class LosingPayoutRatioPerLevel : public IRemoteConfig {
    DESCRIBED_CLASS(LosingPayoutRatioPerLevel, IRemoteConfig)

public:
    LosingPayoutRatioPerLevel();
    double GetRatio(int level) const;

    std::vector<double> Values;
};

}  // namespace ombrik
