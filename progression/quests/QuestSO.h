#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "progression/quests/QuestGoals.h"

namespace ombrik {

class IFailedToValidateHandler;
class IQuestCondition;
class IQuestNotificationValidator;
class QuestDescriptionProvider;

// A quest: something to do so many times. Its progress lies under its ID in the LocalValues, so it is the same wherever the
// quest is shown. Only the ActivityService changes it.
class QuestSO : public Asset {
    DESCRIBED_CLASS(QuestSO, Asset)

public:
    static constexpr const char* PLAYER_PREF_KEY_IS_CLAIMED = "_IS_CLAIMED";

    QuestSO();

    int GetProgression() const;
    void AddProgression(int amount);  // between 0 and the goal
    bool IsCompleted() const;
    bool HasBeenClaimed() const;
    void ClaimReward();
    bool HasBeenNotified() const;  // the player was shown that it is complete
    void SetQuestNotified();
    void ResetProgression();
    void ResetProgressionOnly();  // unless it is complete or claimed

    bool CheckConditions() const;  // whether it may be offered
    std::string GetQuestFormattedDescription() const;

    bool Counts(QuestGoalTypeTag goalType, int subType) const;
    // Which reports of its goal it counts: -1 takes all. A target that its table lacks is 0.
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

    // What authors can choose from, in alphabetical order.
    static const std::vector<std::string>& GetGoalTypeList();  // after "-none-"
    std::vector<std::string> GetGoalTargetList() const;        // empty for a goal without a target
    static std::vector<std::string> GetLocalizationKeysList();

    std::string ID;  // by default the asset's name
    int GoalTag = 0;
    std::string GoalType, GoalTarget;
    bool UseID = false;
    std::string GoalID;  // in place of a target: a banner, or "bossLevel"
    int GoalAmount = 0;
    std::string Description;
    int XPReward = 0;
    ombrik::CTAType CTAType{};
    std::vector<std::shared_ptr<IQuestNotificationValidator>> Validators;
    std::vector<std::shared_ptr<IFailedToValidateHandler>> FailedValidationHandlers;

protected:
    void OnLoaded() override;  // refuses what the game could never count

private:
    const Enumeration* TargetTable() const;
    void CheckGoal() const;

    std::vector<std::shared_ptr<IQuestCondition>> _questConditions;
    std::shared_ptr<QuestDescriptionProvider> _descriptionProvider;
    mutable std::optional<int> _subType;  // looked up once
};

}  // namespace ombrik
