#pragma once

#include "liveops/conditions/OperatorFactory.h"
#include "liveops/conditions/Operators.h"

namespace ombrik::Tesker {

// Stores when an offer was shown, for the two operators below.
class ActivationDecorator : public BaseDecorator {
public:
    explicit ActivationDecorator(IBlackboard& blackboard) : BaseDecorator(blackboard) {}
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;
    void Reset() override;
};

// Countdown(the time after it was last shown, whether midnight ends that time)
class CountdownCondition : public BaseOperator {
public:
    std::string_view Key() const override { return "Countdown"; }
    bool Evaluate(const IBlackboard* blackboard) override;

private:
    std::vector<FieldType> FieldTypes() const override { return {FieldType::Text, FieldType::Text}; }
    bool CastFields(const std::vector<Json>& values) override;

    TimeSpan _countdown;
    bool _resetAtEndOfDay = false;
};

DESCRIBED_ENUM(RotationRecurrance, Daily, Weekly)

// Rotation(its turn from 0 on, the last turn, Daily or Weekly). Turns count from the day on which such an offer first came.
class RotationCondition : public BaseOperator {
public:
    std::string_view Key() const override { return "Rotation"; }
    bool Evaluate(const IBlackboard* blackboard) override;

private:
    std::vector<FieldType> FieldTypes() const override {
        return {FieldType::Integer, FieldType::Integer, FieldType::Text};
    }
    bool CastFields(const std::vector<Json>& values) override;

    std::int64_t _rotationIndex = 0, _rotationCount = 0;
    RotationRecurrance _recurrance = RotationRecurrance::Daily;
};

}  // namespace ombrik::Tesker
