#pragma once

#include <string>

#include "common/names/ItemNames.h"
#include "platform/data/Described.h"

namespace ombrik {

class QuestSO;

// The parts of a quest that need code. Those that ask a feature on a later step of the staircase stand in its folder.

// Whether the quest may be offered.
class IQuestCondition : public Described {
    DESCRIBED_CLASS(IQuestCondition, Described)

public:
    virtual bool CheckCondition(const QuestSO& quest) const = 0;
};

class CheckForFeatureUnlock : public IQuestCondition {
    DESCRIBED_CLASS(CheckForFeatureUnlock, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override;

private:
    std::string _featureId;
};

// Whether the player still has a use for an item: food, if the quest asks him to upgrade gears.
class CheckForUse : public IQuestCondition {
    DESCRIBED_CLASS(CheckForUse, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override;

private:
    ItemNames _item = ItemNames::UNDEFINED;
};

// True while gears are upgraded with experience cards.
class CheckIfNewUpgradeSystem : public IQuestCondition {
    DESCRIBED_CLASS(CheckIfNewUpgradeSystem, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override;
};

// Decides whether reported progress counts. If so, it counts as 1, whatever its amount.
class IQuestNotificationValidator : public Described {
    DESCRIBED_CLASS(IQuestNotificationValidator, Described)

public:
    virtual bool Validate(int amount) const = 0;
};

class EqualNumberValidator : public IQuestNotificationValidator {
    DESCRIBED_CLASS(EqualNumberValidator, IQuestNotificationValidator)

public:
    bool Validate(int amount) const override { return amount == Number; }

    int Number = 0;
};

class MinimumValidator : public IQuestNotificationValidator {
    DESCRIBED_CLASS(MinimumValidator, IQuestNotificationValidator)

public:
    bool Validate(int amount) const override { return amount >= Minimum; }

    int Minimum = 0;
};

// What happens if reported progress doesn't count: a quest for successive victories, for example, starts again.
class IFailedToValidateHandler : public Described {
    DESCRIBED_CLASS(IFailedToValidateHandler, Described)

public:
    virtual void OnFailedToValidate(QuestSO& quest) const = 0;
};

class ResetProgression : public IFailedToValidateHandler {
    DESCRIBED_CLASS(ResetProgression, IFailedToValidateHandler)

public:
    void OnFailedToValidate(QuestSO& quest) const override;
};

// Starts the quest again, unless it is complete.
class ResetProgressionOnly : public IFailedToValidateHandler {
    DESCRIBED_CLASS(ResetProgressionOnly, IFailedToValidateHandler)

public:
    void OnFailedToValidate(QuestSO& quest) const override;
};

// Fills in the quest's text: {0} is the amount.
class QuestDescriptionProvider : public Described {
    DESCRIBED_CLASS(QuestDescriptionProvider, Described)

public:
    virtual std::string GetDescription(const QuestSO& quest) const;
    virtual void Check(const QuestSO&) const {}  // raises an error if the text can't be filled in
};

// {0} is the smallest amount that counts.
class MinimumValidatorToDescriptionProvider : public QuestDescriptionProvider {
    DESCRIBED_CLASS(MinimumValidatorToDescriptionProvider, QuestDescriptionProvider)

public:
    std::string GetDescription(const QuestSO& quest) const override;
    void Check(const QuestSO& quest) const override { MinimumOf(quest); }

private:
    static int MinimumOf(const QuestSO& quest);
};

// {1} is the name of the chest.
class ChestQuestDescriptionProvider : public QuestDescriptionProvider {
    DESCRIBED_CLASS(ChestQuestDescriptionProvider, QuestDescriptionProvider)

public:
    std::string GetDescription(const QuestSO& quest) const override;
    static std::string GetChestLocalizedName(const std::string& goalTarget);
};

}  // namespace ombrik
