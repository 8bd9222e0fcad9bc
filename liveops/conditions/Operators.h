#pragma once

#include <string>
#include <vector>

#include "liveops/conditions/ICondition.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"

namespace ombrik::Tesker {

// An operator with arguments. It is invalid until it has all of them, with sensible values.
class BaseOperator : public IOperator {
public:
    bool IsValid() const override { return _isValid; }
    const std::string& ErrorMessage() const override { return _errorMessage; }
    void Mount(const std::vector<std::string>& arguments, const IBlackboard* blackboard);

protected:
    enum class FieldType { Text, Integer };
    virtual std::vector<FieldType> FieldTypes() const = 0;
    // Stores the values, in the order of the arguments. False if
    // they make no sense; a JsonError for a value of a wrong type.
    virtual bool CastFields(const std::vector<Json>& values) = 0;
    // For `Evaluate`: stores the reason, and returns false.
    bool Refuse(std::string reason);

    bool _isValid = false;
    std::string _errorMessage;

private:
    static Json Convert(const std::string& text, FieldType type);  // null if the text doesn't fit the type
};

// Frequency(tries between two shows, shows)
class FrequencyOperator : public BaseOperator {
public:
    std::string_view Key() const override { return "Frequency"; }
    bool Evaluate(const IBlackboard* blackboard) override;

private:
    std::vector<FieldType> FieldTypes() const override { return {FieldType::Integer, FieldType::Integer}; }
    bool CastFields(const std::vector<Json>& values) override;

    std::int64_t _frequency = 0, _capping = 0;
};

// PurchaseLimit(hours between two purchases, purchases)
class PurchaseLimitOperator : public BaseOperator {
public:
    std::string_view Key() const override { return "PurchaseLimit"; }
    bool Evaluate(const IBlackboard* blackboard) override;

private:
    std::vector<FieldType> FieldTypes() const override { return {FieldType::Integer, FieldType::Integer}; }
    bool CastFields(const std::vector<Json>& values) override;

    std::int64_t _cooldownAfterPurchaseInHours = 0, _purchaseLimit = 0;
};

DESCRIBED_ENUM(RecurrenceType, None, Hourly, Daily, Weekly, Monthly, Yearly)

// Time(start, end, kind of repetition, its interval, weekdays of a weekly one, end of the repetitions), by
// the device's clock. Arguments that aren't needed stay empty: Time(2025-01-01,2025-02-01,None,1,,)
class TimeOperator : public BaseOperator {
public:
    std::string_view Key() const override { return "Time"; }
    bool Evaluate(const IBlackboard* blackboard) override;

private:
    std::vector<FieldType> FieldTypes() const override;
    bool CastFields(const std::vector<Json>& values) override;

    DateTime _startTime, _endTime;
    TimeSpan _recurrenceSpan;  // 0: no repetition
    DateTime _recurrenceEndTime = DateTime::Maximum();
};

}  // namespace ombrik::Tesker
