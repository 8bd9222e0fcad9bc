#pragma once

#include <optional>
#include <string>
#include <vector>

#include "liveops/conditions/ICondition.h"
#include "platform/data/DateTime.h"
#include "platform/data/Json.h"

namespace ombrik::Tesker {

// An operator with arguments. Until they are there, and make sense, it isn't valid.
class BaseOperator : public IOperator {
public:
    bool IsValid() const override { return _isValid; }
    const std::string& ErrorMessage() const override { return _errorMessage; }
    void Mount(const std::vector<std::string>& arguments, const IBlackboard* blackboard);

protected:
    enum class FieldType { Text, Integer };
    virtual std::vector<FieldType> FieldTypes() const = 0;
    // Takes the values, in that order, and tells whether they make sense. Raises a JsonError for one of a wrong type.
    virtual bool CastFields(const std::vector<Json>& values) = 0;
    // For `Evaluate`: keeps the reason of a refusal.
    bool Refuse(std::string reason);

    bool _isValid = false;
    std::string _errorMessage;

private:
    static Json Convert(const std::string& text, FieldType type);  // null for one that doesn't fit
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

// Time(start, end, how it comes again, every so often, days of a weekly one, end of all), by the device's clock. What isn't
// needed stays empty: Time(2025-01-01,2025-02-01,None,1,,)
class TimeOperator : public BaseOperator {
public:
    std::string_view Key() const override { return "Time"; }
    bool Evaluate(const IBlackboard* blackboard) override;

private:
    std::vector<FieldType> FieldTypes() const override;
    bool CastFields(const std::vector<Json>& values) override;

    DateTime _startTime, _endTime;
    TimeSpan _recurrenceSpan;  // 0: it doesn't come again
    DateTime _recurrenceEndTime = DateTime::Maximum();
};

}  // namespace ombrik::Tesker
