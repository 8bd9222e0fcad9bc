/*
 * Notes when offers are shown and judges from those times whether a condition holds. The decorator
 * reacts to the status Shown: it writes the offer's own times to its blackboard and one common
 * rotation start to the global blackboard. The countdown reads the last time from the blackboard
 * it is given, the rotation reads the common start. Writer and readers use the local clock, and
 * must go on using the same one.
 */
#include "liveops/sample/SampleOperators.h"

#include <fmt/format.h>

#include <algorithm>

#include "liveops/offers/IFeature.h"
#include "liveops/package/Blackboard.h"
#include "liveops/package/TeskerLive.h"
#include "platform/core/Clock.h"
#include "platform/data/TextCase.h"

namespace ombrik::Tesker {

namespace {
constexpr std::string_view FirstTimeShown = "FirstTimeShown", LastTimeShown = "LastTimeShown",
                           RotationFirstTimeShown = "RotationFirstTimeShown";
}

void ActivationDecorator::OnStatusChanged(const std::string& status,
                                          const std::shared_ptr<IFeature>& feature) {
    if (status != FeatureStatus::Shown) return;
    const DateTime now = Clock::LocalNow();
    const bool rotates = std::ranges::any_of(
        feature->Tags, [](const auto& tag) { return ToLower(tag).starts_with("rotation"); });
    IBlackboard& global = TeskerLive::GlobalBlackboard();
    // Written once and left alone by Reset, so that all rotating offers count their turns from the
    // same day.
    if (rotates && !global.HasKey(RotationFirstTimeShown)) global.Set(RotationFirstTimeShown, now);
    if (!_blackboard.HasKey(FirstTimeShown)) _blackboard.Set(FirstTimeShown, now);
    _blackboard.Set(LastTimeShown, now);
}

void ActivationDecorator::Reset() {
    _blackboard.Remove(FirstTimeShown);
    _blackboard.Remove(LastTimeShown);
}

bool CountdownCondition::CastFields(const std::vector<Json>& values) {
    const auto countdown = TimeSpan::TryParse(values.at(0).AsString());
    // A text that can't be parsed leaves a zero countdown and makes the method return false.
    _countdown = countdown.value_or(TimeSpan());
    _resetAtEndOfDay = EqualIgnoringCase(values.at(1).AsString(), "true");
    return countdown && (_resetAtEndOfDay || EqualIgnoringCase(values.at(1).AsString(), "false"));
}

bool CountdownCondition::Evaluate(const IBlackboard* blackboard) {
    if (!blackboard) return Refuse("blackboard is null.");
    _errorMessage.clear();
    const DateTime now = Clock::LocalNow();
    const auto last = blackboard->Get<DateTime>(LastTimeShown);
    // With 30 minutes and a show at 10:00, 10:29 passes and 10:30 is refused. With the reset on, a
    // show on an earlier date passes however long ago it was.
    if ((_resetAtEndOfDay && last.Date() < now.Date()) || now - last < _countdown) return true;
    return Refuse(fmt::format("Countdown of {} minutes has been reach since last show at {}.",
                              _countdown.TotalMinutes(), last.ToText()));
}

bool RotationCondition::CastFields(const std::vector<Json>& values) {
    _rotationIndex = values.at(0).AsInteger();
    _rotationCount = values.at(1).AsInteger();
    const auto recurrance = EnumFromName<RotationRecurrance>(values.at(2).AsString(), true);
    _recurrance = recurrance.value_or(RotationRecurrance::Daily);
    // A count of -1 would make Evaluate divide by zero, as it takes the remainder by the count
    // plus one.
    return recurrance && _rotationCount >= 0;
}

bool RotationCondition::Evaluate(const IBlackboard*) {
    _errorMessage.clear();
    const DateTime now = Clock::LocalNow();
    const auto noted = TeskerLive::GlobalBlackboard().Get<DateTime>(RotationFirstTimeShown);
    // Only dates are compared, so the turn changes at midnight. Before a start is noted, today
    // stands in for it and gives turn 0.
    const std::int64_t days = (now.Date() - (noted.IsSet() ? noted : now).Date()).Days();
    const std::int64_t turns = _recurrance == RotationRecurrance::Weekly ? days / 7 : days;
    // With a last turn of 2 there are three turns. After 16 days, Daily gives 16 % 3 = 1, and
    // Weekly gives 16 / 7 = 2, then 2 % 3 = 2.
    const std::int64_t current = turns % (_rotationCount + 1);
    if (current == _rotationIndex) return true;
    return Refuse(fmt::format("Not in rotation period \nTarget rotation {0} / {1}\nActual rotation {2} / {1}",
                              _rotationIndex, _rotationCount, current));
}

}  // namespace ombrik::Tesker
