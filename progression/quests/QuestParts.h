#pragma once

#include <string>

#include "platform/data/Described.h"

namespace ombrik {

class QuestSO;

// What a quest is made of besides its numbers. One that asks a feature further up stands beside that feature.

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

// Only while gears are upgraded with cards of experience.
class CheckIfNewUpgradeSystem : public IQuestCondition {
    DESCRIBED_CLASS(CheckIfNewUpgradeSystem, IQuestCondition)

public:
    bool CheckCondition(const QuestSO&) const override;
};

// Whether a report counts. One that does counts 1, whatever its amount.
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

// What a report does that doesn't count: a row of victories begins anew.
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

// A quest that is complete stays so.
class ResetProgressionOnly : public IFailedToValidateHandler {
    DESCRIBED_CLASS(ResetProgressionOnly, IFailedToValidateHandler)

public:
    void OnFailedToValidate(QuestSO& quest) const override;
};

// Fills the quest's text: {0} is the amount.
class QuestDescriptionProvider : public Described {
    DESCRIBED_CLASS(QuestDescriptionProvider, Described)

public:
    virtual std::string GetDescription(const QuestSO& quest) const;
    virtual void Check(const QuestSO&) const {}  // raises when that can't be done
};

// {0} is the least amount that counts.
class MinimumValidatorToDescriptionProvider : public QuestDescriptionProvider {
    DESCRIBED_CLASS(MinimumValidatorToDescriptionProvider, QuestDescriptionProvider)

public:
    std::string GetDescription(const QuestSO& quest) const override;
    void Check(const QuestSO& quest) const override { MinimumOf(quest); }

private:
    static int MinimumOf(const QuestSO& quest);
};

// {1} is the chest.
class ChestQuestDescriptionProvider : public QuestDescriptionProvider {
    DESCRIBED_CLASS(ChestQuestDescriptionProvider, QuestDescriptionProvider)

public:
    std::string GetDescription(const QuestSO& quest) const override;
    static std::string GetChestLocalizedName(const std::string& goalTarget);
};

}  // namespace ombrik
