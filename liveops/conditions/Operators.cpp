/*
 * Implements the checks that tags ask for: how often something is shown, how often it is bought,
 * and in which time window it is active. `Mount` runs first and turns the tag's arguments into
 * typed fields through `CastFields`, whose result says whether the operator is valid. `Evaluate`
 * then compares these fields with counters and dates from the blackboard, or with the clock, and
 * keeps the reason for a refusal as the error message.
 */
#include "liveops/conditions/Operators.h"

#include <algorithm>

#include "liveops/package/Blackboard.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Split.h"

namespace ombrik::Tesker {

// The operator stays invalid unless every step succeeds. The count check lets `CastFields` index
// the values without testing their number. Arguments with $ are resolved here, once: "$level"
// takes the value of "level" at mounting, and later changes don't reach the operator.
void BaseOperator::Mount(const std::vector<std::string>& arguments, const IBlackboard* blackboard) {
    _isValid = false;
    const std::vector<FieldType> types = FieldTypes();
    if (!blackboard) {
        Log::Error(Format("Operator {0} received a null blackboard.", Key()));
        return;
    }
    if (arguments.size() != types.size()) {
        Log::Error(Format("Operator {0} requires {1} parameters, but got {2}.", Key(), types.size(),
                          arguments.size()));
        return;
    }
    std::vector<Json> values;
    for (std::size_t i = 0; i < types.size(); ++i) {
        values.push_back(arguments[i].starts_with('$') ? blackboard->Get(arguments[i].substr(1))
                                                       : Convert(arguments[i], types[i]));
    }
    try {
        _isValid = CastFields(values);
    } catch (const JsonError&) {
        Log::Error(Format("Operator {0} failed to cast parameters to required types.", Key()));
    }
}

// Empty text becomes null without a log entry, so an argument can be left out where `CastFields`
// accepts null.
Json BaseOperator::Convert(const std::string& text, FieldType type) {
    if (text.empty()) return {};
    if (type == FieldType::Text) return text;
    if (const auto number = ParseInt(text)) return *number;
    Log::Error(Format("Failed to convert value '{0}' to type integer: it is none", text));
    return {};
}

// Returns false so that a check can store its reason and end in one statement.
bool BaseOperator::Refuse(std::string reason) {
    _errorMessage = std::move(reason);
    return false;
}

// The order is frequency, then capping: the arguments 3 and 5 mean a frequency of 3 and a cap of
// 5.
bool FrequencyOperator::CastFields(const std::vector<Json>& values) {
    _frequency = values[0].AsInteger();
    _capping = values[1].AsInteger();
    return _frequency > 0 && _capping > 0;
}

bool FrequencyOperator::Evaluate(const IBlackboard* blackboard) {
    if (!blackboard) return Refuse("blackboard is null.");
    const int tries = blackboard->Get<int>("triedCount");
    const int triggers = blackboard->Get<int>("triggerCount");
    if (triggers >= _capping) return Refuse(Format("Capping reached: {0}/{1}", triggers, _capping));
    if (blackboard->Get<int>("shownOnce") < 1 || tries < _frequency) return true;
    return Refuse(Format("Frequency limit reached: {0}/{1}", tries, _frequency));
}

// Hours come first, then the limit. One of them may be 0 to switch that part off, but not both.
bool PurchaseLimitOperator::CastFields(const std::vector<Json>& values) {
    _cooldownAfterPurchaseInHours = values[0].AsInteger();
    _purchaseLimit = values[1].AsInteger();
    return _cooldownAfterPurchaseInHours > 0 || _purchaseLimit > 0;
}

bool PurchaseLimitOperator::Evaluate(const IBlackboard* blackboard) {
    if (!blackboard) return Refuse("blackboard is null.");
    const int count = blackboard->Get<int>("purchaseCount");
    if (_purchaseLimit > 0 && count >= _purchaseLimit)
        return Refuse(Format("Purchase limit reached: {0}/{1}", count, _purchaseLimit));
    const auto last = blackboard->Get<std::string>("lastPurchaseDate");
    if (last.empty()) return true;
    // A date that can't be read refuses the use, whereas no date at all means no purchase yet.
    const auto date = DateTime::TryParseIso(last);
    if (!date) return Refuse("Failed to parse last purchase date: " + last);
    const DateTime now = Clock::LocalNow();
    const DateTime end = *date + TimeSpan::FromHours(static_cast<double>(_cooldownAfterPurchaseInHours));
    if (now < end) return Refuse(Format("In cooldown period until {0}, current time is {1}", end, now));
    _errorMessage.clear();
    return true;
}

// The order must match the indexes in `CastFields`: start, end, recurrence type, interval, days,
// recurrence end.
std::vector<BaseOperator::FieldType> TimeOperator::FieldTypes() const {
    return {FieldType::Text,    FieldType::Text, FieldType::Text,
            FieldType::Integer, FieldType::Text, FieldType::Text};
}

bool TimeOperator::CastFields(const std::vector<Json>& values) {
    const auto text = [&](int index) {
        return values[index].IsNull() ? std::string() : values[index].AsString();
    };
    const auto start = DateTime::TryParseIso(text(0)), end = DateTime::TryParseIso(text(1));
    if (!start || !end || *start >= *end) return false;
    _startTime = *start;
    _endTime = *end;
    _recurrenceSpan = {};

    const auto type = EnumFromName<RecurrenceType>(text(2));
    // Without a known recurrence type there is a single window from start to end.
    if (!type) return true;
    const double interval = values[3].IsNull() ? 1 : static_cast<double>(values[3].AsInteger());
    if (type != RecurrenceType::None && interval >= 1) {
        // Indexed by the value of the enumerator, so both must keep the same order. The spans of
        // 30 and 365 days are fixed and don't follow the calendar.
        constexpr double hours[] = {0, 1, 24, 7 * 24, 30 * 24, 365 * 24};
        _recurrenceSpan = TimeSpan::FromHours(hours[static_cast<int>(*type)] * interval);
        // A window as long as its period would never close: 24 hours with an interval of 2 allow
        // less than 48.
        if (_endTime - _startTime >= _recurrenceSpan) return false;
    }
    const std::string days = text(4);
    const bool hasDays = std::ranges::any_of(
        Split(days, ':'), [](auto day) { return EnumFromName<DayOfWeek>(day).has_value(); });
    if (hasDays && type != RecurrenceType::Weekly) return false;
    _recurrenceEndTime = DateTime::TryParseIso(text(5)).value_or(DateTime::Maximum());
    return _endTime <= _recurrenceEndTime;
}

// Folds the time since the start into one period. For a window from 10:00 to 12:00 that recurs
// every 24 hours, 11:00 two days later is 49 hours after the start; the remainder of 1 hour is
// less than the window's 2, so it is active.
bool TimeOperator::Evaluate(const IBlackboard*) {
    if (!_isValid) return Refuse("Operator is not valid.");
    const DateTime now = Clock::LocalNow();
    if (now < _startTime) return Refuse("Current time is before the start time.");
    TimeSpan sinceStart = now - _startTime;
    // A span of 0 means no recurrence and must not reach the division.
    if (_recurrenceSpan > TimeSpan()) {
        if (now > _recurrenceEndTime) return Refuse("Current time is after the recurrence end time.");
        sinceStart = TimeSpan::FromTicks(sinceStart.Ticks() % _recurrenceSpan.Ticks());
    }
    if (sinceStart >= _endTime - _startTime) return Refuse("Current time is outside the active time window.");
    _errorMessage.clear();
    return true;
}

}  // namespace ombrik::Tesker
