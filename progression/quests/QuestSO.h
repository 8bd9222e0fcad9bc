#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "persistence/local/QuestKeys.h"
#include "platform/content/Asset.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class IFailedToValidateHandler;
class IQuestCondition;
class IQuestNotificationValidator;
class QuestDescriptionProvider;

// A quest: something to do a number of times. Its progress is stored under its ID in the LocalValues, so
// every place that shows the quest shows the same. Only the ActivityService changes it.
class QuestSO : public Asset {
    DESCRIBED_CLASS(QuestSO, Asset)

public:
    static constexpr const char* PLAYER_PREF_KEY_IS_CLAIMED = questKeys::ClaimedKey;

    QuestSO();

    int GetProgression() const;
    void AddProgression(int amount);  // the result is kept between 0 and the goal
    bool IsCompleted() const;
    bool HasBeenClaimed() const;
    void ClaimReward();
    bool HasBeenNotified() const;  // whether the player was shown that it is complete
    void SetQuestNotified();
    void ResetProgression();
    void ResetProgressionOnly();  // does nothing if it is complete or claimed

    bool CheckConditions() const;  // whether it may be offered
    std::string GetQuestFormattedDescription() const;

    bool Counts(QuestGoalTypeTag goalType, int subType) const;
    // The sub-type of progress that it counts; -1 accepts all. An unknown target is 0.
    int GetQuestSubType() const;
    std::string GetQuestUniqueTag() const;
    bool IsEntityGoal() const;
    bool IsCollectableGoal() const;
    bool IsActionGoal() const;
    bool ShouldShowGoalTarget() const { return IsEntityGoal() || IsCollectableGoal() || IsActionGoal(); }
    bool HasSubType() const { return ShouldShowGoalTarget() || UseID; }

    bool ShouldBeValidated() const { return !Validators.empty(); }
    bool Validate(int amount) const;
    void OnFailedValidation();

    // The choices of authors, in alphabetical order.
    static const std::vector<std::string>& GetGoalTypeList();  // "-none-" comes first
    std::vector<std::string> GetGoalTargetList() const;        // empty for a goal without a target
    static std::vector<std::string> GetLocalizationKeysList();

    std::string ID;  // by default the asset's name
    int GoalTag = 0;
    std::string GoalType, GoalTarget;
    bool UseID = false;
    std::string GoalID;  // used instead of a target: a banner, or "bossLevel"
    int GoalAmount = 0;
    std::string Description;
    int XPReward = 0;
    ombrik::CTAType CTAType{};
    std::vector<std::shared_ptr<IQuestNotificationValidator>> Validators;
    std::vector<std::shared_ptr<IFailedToValidateHandler>> FailedValidationHandlers;

protected:
    void OnLoaded() override;  // refuses a quest that could never get any progress

private:
    const Enumeration* TargetTable() const;
    void CheckGoal() const;

    std::vector<std::shared_ptr<IQuestCondition>> _questConditions;
    std::shared_ptr<QuestDescriptionProvider> _descriptionProvider;
    mutable std::optional<int> _subType;  // computed at its first use
};

}  // namespace ombrik
