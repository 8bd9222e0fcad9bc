#pragma once

#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class ChestSO;
class CurrencySO;
class QuestGroupSO;

DESCRIBED_ENUM(MilestoneRewardType, Currency, Chest)

struct MilestoneReward {
    DESCRIBED_RECORD(MilestoneReward)
    bool IsCurrencyReward() const { return Type == MilestoneRewardType::Currency; }
    bool IsChestReward() const { return Type == MilestoneRewardType::Chest; }
    void OnRead() const;  // refuses one that gives nothing

    MilestoneRewardType Type{};
    Ref<CurrencySO> Currency;
    int Amount = 0;
    Ref<ChestSO> Chest;
};

// Rewards for reaching an amount of XP.
struct ActivityMilestone {
    DESCRIBED_RECORD(ActivityMilestone)
    int XPThreshold = 0;
    std::vector<MilestoneReward> Rewards;
};

// A series of daily or weekly quests, or with any other period.
class ActivityTrackConfig : public Asset {
    DESCRIBED_CLASS(ActivityTrackConfig, Asset)

public:
    std::string TrackId = "daily";  // the first part of its keys in the save
    std::string DisplayName = "Daily";
    QuestGroupType LegacyGroupType{};
    int TimerDurationHours = 24;
    std::vector<Ref<QuestGroupSO>> QuestPools;  // one for each period, in turn
    int QuestAmountToShow = 3;
    int LoopBackIndex = -1;  // the pool after the last one; by default the last one is repeated
    std::vector<ActivityMilestone> Milestones;
};

// All tracks of the game.
class ActivitySettings : public Asset {
    DESCRIBED_CLASS(ActivitySettings, Asset)

public:
    std::vector<Ref<ActivityTrackConfig>> ActivityTrackConfigs;
    std::vector<Ref<ActivityTrackConfig>> ActivityTrackConfigsAbStaticQuests;  // used with ABStaticQuests

protected:
    void OnLoaded() override;  // refuses two quests with the same id
};

}  // namespace ombrik
