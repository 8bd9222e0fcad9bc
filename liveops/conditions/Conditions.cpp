/*
 * Turns the conditions a service describes into condition objects and decides with them whether a
 * feature, campaign or shop entry can be used now. `ToConditions` builds the objects on an entity.
 * `LinkToId` ties a condition to the entity's id, and those with stored state load it there.
 * `OnStatusChanged` then moves counters and dates on, writing changes to the preferences at once,
 * while `CanUse` compares them with the limits and leaves the reason for a refusal in
 * `_errorMessage`. Linking has to come first, since the preference keys are built from the id.
 */
#include "liveops/conditions/Conditions.h"

#include <algorithm>
#include <cmath>

#include "liveops/conditions/Conditionnal.h"
#include "liveops/offers/FeatureClient.h"
#include "liveops/package/TeskerLive.h"
#include "liveops/package/TimeProvider.h"
#include "liveops/payments/NonConsumablesHelper.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/data/Split.h"
#include "platform/system/Preferences.h"

namespace ombrik::Tesker {

DESCRIBE(ActiveTimeConfig, (Type, "type"), (From, "from"), (Duration, "duration"), (To, "to"))
DESCRIBE(Conditions, (Capping, "capping"), (Frequency, "frequency"),
         (CooldownAfterPurchaseInHours, "cooldownAfterPurchaseInHours"), (StartDate, "startDate"),
         (EndDate, "endDate"), (ActiveTime, "activeTime"), (Day, "day"), (Tags, "tags"),
         (PurchaseLimit, "purchaseLimit"))

namespace {

const TimeSpan EndOfDay = TimeSpan::FromTicks(86400 * TimeSpan::TicksPerSecond - 1);

std::string Joined(const auto& list, const auto& nameOf) {
    std::string text;
    for (const auto& element : list) AddToList(text, nameOf(element), ", ");
    return text;
}

}  // namespace

void Conditions::ToConditions(IConditionnal& entity, EntityType type) const {
    while (!entity.Conditions.empty()) entity.RemoveCondition(entity.Conditions.back());
    // 999 and 0 are the defaults of the two fields, so an entity with neither limit gets no
    // frequency condition. A Frequency of 2 alone still brings the 999 along as a daily cap.
    if (Capping != 999 || Frequency != 0)
        entity.AddCondition(std::make_shared<FrequencyConditions>(type, Capping, Frequency));
    if (CooldownAfterPurchaseInHours > 0 || PurchaseLimit > 0)
        entity.AddCondition(
            std::make_shared<PurchaseConditions>(type, CooldownAfterPurchaseInHours, PurchaseLimit));
    // ActiveTime and Day take effect only along with a start or end date.
    if (StartDate.IsSet() || EndDate.IsSet())
        entity.AddCondition(std::make_shared<TimeConditions>(type, StartDate, EndDate, ActiveTime, Day));
    // Tags are added to those the entity already has, while its conditions are replaced.
    entity.Tags.insert(entity.Tags.end(), Tags.begin(), Tags.end());
    if (type == EntityType::Feature) entity.AddCondition(std::make_shared<NonConsumableCondition>(type));
}

// The distance counts in both directions. With a pause of 24 hours, a start 5 hours in the future
// still blocks, but one 30 hours ahead doesn't. When there is no pause the message is emptied, so
// an older reason doesn't linger.
bool CooldownTracker::IsInCooldown(DateTime at, std::string& message) const {
    const double hours = (at - _startDate).TotalHours();
    // The clock may have been far ahead at the start.
    const bool isInCooldown = _startDate.IsSet() && std::abs(hours) < _durationInHours;
    message = isInCooldown ? Format("Still in cooldown: {0:0.000}/{1} hours", hours, _durationInHours) : "";
    return isInCooldown;
}

// The prefix keeps a feature and a campaign with the same id from sharing stored values. Other
// types have none.
void BaseCondition::LinkToId(const std::string& id) {
    _prefix = _type == Tesker::EntityType::Feature    ? "Feature."
              : _type == Tesker::EntityType::Campaign ? "Campaign."
                                                      : "";
    _id = id;
}

// State is already stored on players' devices under these keys: after a change of prefix or name,
// the old values are no longer found.
std::string BaseCondition::Key(std::string_view name) const { return _prefix + std::string(name) + _id; }

DateTime BaseCondition::LoadDate(std::string_view name, std::string_view what) const {
    const std::string text = Preferences::GetText(Key(name));
    if (text.empty()) return {};
    if (const auto date = DateTime::TryParseIso(text)) return *date;
    Log::Error(Format("Failed to parse the stored {0}: {1} with the following exception: {2}", what, text,
                      "no date like 2024-05-01T12:30:00Z"));
    return {};
}

void BaseCondition::SaveDate(std::string_view name, DateTime date) const {
    if (date.IsSet())
        Preferences::SetText(Key(name), date.ToIso());
    else
        Preferences::Delete(Key(name));
}

// Fills the gaps so that the checks need no special cases: no end date becomes the latest possible
// date, no hours become the whole day, and no days become all seven.
TimeConditions::TimeConditions(Tesker::EntityType type, DateTime start, DateTime end,
                               const std::optional<ActiveTimeConfig>& activeTime,
                               std::vector<DayOfWeek> activeDays)
    : BaseCondition(type),
      _start(start),
      _end(end.IsSet() ? end : DateTime::Maximum()),
      _to(EndOfDay),
      _activeDays(std::move(activeDays)) {
    if (activeTime) {
        _from = activeTime->From;
        // `_to` is exclusive, so a configured 23:59 would shut out the last minute of the day.
        // Replacing it also lets `IsAllDayLong` recognize a range from 00:00 to 23:59.
        _to = activeTime->To == TimeSpan::FromMinutes(23 * 60 + 59) ? EndOfDay : activeTime->To;
        // This `_type` is the class's own, the kind of active time. The entity's type is in the
        // base class's private field of the same name, which `IsOfFeature` reads.
        _type = activeTime->Type;
        _duration = TimeSpan::FromMinutes(activeTime->Duration);
    }
    if (_activeDays.empty()) {
        for (int day = 0; day < 7; ++day) _activeDays.push_back(DayOfWeek(day));
    }
}

bool TimeConditions::IsAllDayLong() const { return _from == TimeSpan() && _to == EndOfDay; }

bool TimeConditions::IsActiveDay(DateTime date) const {
    return std::ranges::find(_activeDays, date.DayOfWeek()) != _activeDays.end();
}

// Tests dates, day, hours and activation in that order; the first that fails gives the message.
// The start and `_from` are inclusive, the end and `_to` exclusive. A relative time without an
// activation date isn't limited by its duration yet.
bool TimeConditions::IsActive(std::optional<DateTime> at) {
    const DateTime time = at.value_or(TimeProvider::Now());
    _errorMessage.clear();
    if (time < _start || time >= _end) {
        _errorMessage = Format("Given date ({0}) is out of bound: {1} - {2}", time, _start, _end);
    } else if (!IsActiveDay(time)) {
        _errorMessage = Format("Today ({0}) is not an active day: {1}", NameOf(time.DayOfWeek()),
                               Joined(_activeDays, [](DayOfWeek day) { return NameOf(day); }));
    } else if (time.TimeOfDay() < _from || time.TimeOfDay() >= _to) {
        _errorMessage = Format("Current time ({0}) is out of bound: {1} - {2}", time.TimeOfDay(), _from, _to);
    } else if (_type == ActiveTimeType::Relative && _activationDate.IsSet() &&
               time - _activationDate > _duration) {
        _errorMessage =
            Format("Activation time is over: {0} - {1}", _activationDate, _activationDate + _duration);
    }
    return _errorMessage.empty();
}

// Uses one instant for both the check and the subtraction, since a limit could pass between two
// readings of the clock. Absolute hours until 18:00 leave 2.5 hours at 15:30, or less if the end
// date comes first.
TimeSpan TimeConditions::GetRemainingTime(std::optional<DateTime> at) {
    const DateTime time = at.value_or(TimeProvider::Now());
    if (!IsActive(time)) return {};
    if (_type == ActiveTimeType::Relative) return RelativeRemainingTime(time);
    return IsAllDayLong() ? GetRemainingTimeOfConsecutiveDays(time)
                          : std::min(time.Date() + _to, _end) - time;
}

// False only without an end date, a relative duration, or a day or hour left out.
// `GetRemainingTime` may then count up to `DateTime::Maximum()`.
bool TimeConditions::HasEnd() const {
    const bool isThereEachDay = IsAllDayLong() && _activeDays.size() >= 7;
    return _end < DateTime::Maximum() || _type == ActiveTimeType::Relative || !isThereEachDay;
}

// Before the first display the duration counts from `at`. It may run past midnight only if the
// hours cover the whole day and the day it ends on is active. With 120 minutes from 23:00, 90 are
// left at 23:30 if tomorrow is active; otherwise the end of the day cuts them to just under 30.
TimeSpan TimeConditions::RelativeRemainingTime(DateTime at) const {
    const DateTime activationEnd = (_activationDate.IsSet() ? _activationDate : at) + _duration;
    if (IsAllDayLong() && activationEnd.Date() > at.Date() && IsActiveDay(activationEnd) &&
        activationEnd < _end)
        return activationEnd - at;
    return std::min({activationEnd, at.Date() + _to, _end}) - at;
}

// Walks forward while the next day is active. With Monday to Wednesday active, noon on Monday
// gives 2 days 11:59:59, or less if the end date is earlier. Seven steps meet each weekday once,
// so without a gap only the end date is left as a limit.
TimeSpan TimeConditions::GetRemainingTimeOfConsecutiveDays(DateTime at) const {
    DateTime last = at.Date();
    for (int day = 0; day < 7; ++day) {
        const DateTime next = last + TimeSpan::FromDays(1);
        if (!IsActiveDay(next)) return std::min(last + TimeSpan::FromSeconds(86399), _end) - at;
        last = next;
    }
    return _end - at;
}

void TimeConditions::SetActivationTime(DateTime date) {
    _activationDate = date;
    SaveDate("ActivationTimeKey", date);
}

// The base must set prefix and id first, or the date would be looked up under the wrong key.
void TimeConditions::LinkToId(const std::string& id) {
    BaseCondition::LinkToId(id);
    _activationDate = LoadDate("ActivationTimeKey", "activation time");
}

// Only the first display starts the duration; if later ones did too, each view would prolong a
// relative offer.
void TimeConditions::OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>&) {
    if (IsOfFeature() && status == FeatureStatus::Shown && !_activationDate.IsSet())
        SetActivationTime(TimeProvider::Now());
}

void FrequencyConditions::SetTries(int count) {
    _triedCount = count;
    Preferences::SetInt(Key("triedCountKey"), count);
}

void FrequencyConditions::SetTriggers(int count) {
    _triggerCount = count;
    Preferences::SetInt(Key("TriggerCountKey"), count);
}

void FrequencyConditions::SetShownOnce(bool shownOnce) {
    _shownOnce = shownOnce;
    Preferences::SetInt(Key("showOnceKey"), shownOnce);
}

// Clears only the day's triggers. The tries and the shown-once mark stay, so the gap between two
// displays carries over midnight.
void FrequencyConditions::BeginDay(const std::string& day) {
    _lastResetDay = day;
    Preferences::SetText(Key("lastResetDayKey"), day);
    SetTriggers(0);
}

void FrequencyConditions::IncrementTrigger() {
    SetShownOnce(true);
    SetTriggers(_triggerCount + 1);
}

// A new day begins at the first check made in it, not at midnight itself. The days are compared
// for inequality, so a clock set back to another day begins one too.
bool FrequencyConditions::CanUse() {
    if (const std::string today = TimeProvider::Now().ToText("yyyy-MM-dd"); today != _lastResetDay)
        BeginDay(today);
    _errorMessage.clear();
    // A cap of 0 means none; a cap of 3 refuses after the third display until the day changes. A
    // frequency of 3 refuses after a display while fewer than 3 tries are counted, and has no
    // effect before the first display.
    if (_capping > 0 && _triggerCount >= _capping)
        _errorMessage = Format("Capping reached - triggers/max : {0} / {1}", _triggerCount, _capping);
    else if (_shownOnce && _frequency > 0 && _triedCount < _frequency)
        _errorMessage =
            Format("Frequency reached - Attempt / frequency : {0} / {1}", _triedCount, _frequency - 1);
    return _errorMessage.empty();
}

// The stored day may be an old one; the next `CanUse` then clears the triggers loaded here.
void FrequencyConditions::LinkToId(const std::string& id) {
    BaseCondition::LinkToId(id);
    _triedCount = Preferences::GetInt(Key("triedCountKey"));
    _triggerCount = Preferences::GetInt(Key("TriggerCountKey"));
    _shownOnce = Preferences::GetInt(Key("showOnceKey")) == 1;
    _lastResetDay = Preferences::GetText(Key("lastResetDayKey"));
}

void FrequencyConditions::Reset() {
    SetShownOnce(false);
    ResetTries();
    BeginDay(TimeProvider::Now().ToText("yyyy-MM-dd"));
}

// A display clears the tries so that the count towards the next one starts at 0.
void FrequencyConditions::OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>&) {
    if (!IsOfFeature()) return;
    if (status == FeatureStatus::TryTrigger) IncrementTries();
    if (status == FeatureStatus::Shown) {
        ResetTries();
        IncrementTrigger();
    }
}

PurchaseConditions::PurchaseConditions(Tesker::EntityType type, int cooldownAfterPurchaseInHours,
                                       int purchaseLimit)
    : BaseCondition(type),
      _cooldownAfterPurchaseInHours(cooldownAfterPurchaseInHours),
      _purchaseLimit(purchaseLimit),
      _cooldownTracker(cooldownAfterPurchaseInHours) {}

bool PurchaseConditions::CanUse() { return CanUse(TimeProvider::Now()); }

// The limit goes first because waiting doesn't lift it, and `IsInCooldown` would overwrite its
// message.
bool PurchaseConditions::CanUse(DateTime at) {
    if (!IsPurchaseLimitReached()) return !_cooldownTracker.IsInCooldown(at, _errorMessage);
    _errorMessage = Format("Purchase limit reached, Purchase Count / Purchase Limit : {0} / {1}",
                           _purchaseCount, _purchaseLimit);
    return false;
}

void PurchaseConditions::SetPurchaseCount(int count) {
    _purchaseCount = count;
    Preferences::SetInt(Key("purchaseCountKey"), count);
}

// The event comes last, so listeners find the new date already tracked and stored.
void PurchaseConditions::SetLastPurchaseDate(DateTime date) {
    _cooldownTracker.SetCooldownStartDate(date);
    SaveDate("LastPurchasedDateKey", date);
    CooldownStarted.Raise(_cooldownAfterPurchaseInHours, date);
}

void PurchaseConditions::LinkToId(const std::string& id) {
    BaseCondition::LinkToId(id);
    _purchaseCount = Preferences::GetInt(Key("purchaseCountKey"));
    _cooldownTracker.SetCooldownStartDate(LoadDate("LastPurchasedDateKey", "last time purchased"));
}

// Sets the tracker directly, because `SetLastPurchaseDate` would announce a pause with an unset
// start.
void PurchaseConditions::Reset() {
    SetPurchaseCount(0);
    _cooldownTracker.SetCooldownStartDate({});
    SaveDate("LastPurchasedDateKey", {});
}

// Features start the pause without counting, campaigns count without a pause, and shop entries do
// both.
void PurchaseConditions::OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>&) {
    if (status != FeatureStatus::PurchaseRewarded && status != NPOStatus::NPOCompleted) return;
    const auto type = EntityType();
    if (type == Tesker::EntityType::Feature || type == Tesker::EntityType::ShopEntry)
        SetLastPurchaseDate(TimeProvider::Now());
    if (type == Tesker::EntityType::Campaign || type == Tesker::EntityType::ShopEntry) IncrementPurchase();
}

// Ignores `PurchaseRewarded`, which the base class accepts, so that only the completed chain
// starts the pause. The purchase count stays as it is.
void NPOPurchaseConditions::OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>&) {
    if (IsOfFeature() && status == NPOStatus::NPOCompleted) SetLastPurchaseDate(TimeProvider::Now());
}

void SpinConditions::SetLimitReached(DateTime date) {
    _rerollLimitReachedDate = date;
    SaveDate("RerollLimitReachedDate", date);
}

// Also ends the pause: the first check on a later day deletes the date and raises `CooldownOver`.
// A limit reached on 1 May at 18:00 is over on 2 May at 00:00, when the remaining time is 0.
bool SpinConditions::CanUse() {
    _errorMessage.clear();
    if (!_rerollLimitReachedDate.IsSet()) return true;
    const TimeSpan remaining = _rerollLimitReachedDate.Date() + TimeSpan::FromDays(1) - TimeProvider::Now();
    if (remaining <= TimeSpan()) {
        Reset();
        return true;
    }
    _errorMessage = Format("ReRoll limit reached. Still in cooldown for {0} hours", remaining);
    return false;
}

void SpinConditions::LinkToId(const std::string& id) {
    BaseCondition::LinkToId(id);
    _rerollLimitReachedDate = LoadDate("RerollLimitReachedDate", "reroll limit reached date");
}

void SpinConditions::Reset() {
    SetLimitReached({});
    CooldownOver.Raise();
}

void SpinConditions::OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>&) {
    if (!IsOfFeature()) return;
    if (status == SpinStatus::SpinLimitedReached && !_rerollLimitReachedDate.IsSet())
        SetLimitReached(TimeProvider::Now());
    // Called for its side effect: a limit from an earlier day is cleared even if nobody asks for
    // the result.
    if (status == FeatureStatus::Triggered) CanUse();
}

// The list is built once and kept for later checks. While the feature is unknown nothing is
// blocked, and the next check looks it up again.
bool NonConsumableCondition::CanUse() {
    _errorMessage.clear();
    if (!_rewardItems) {
        const auto client = TeskerLive::FeatureClient();
        const auto feature = client->GetFeatureById(_featureId);
        if (!feature) return true;
        _rewardItems = feature->GetAllFeatureItems();
        // Only non-consumable items can block; if none remain, the empty list lets each later
        // check pass.
        std::erase_if(*_rewardItems, [&](const ItemToQuantity& entry) {
            return !client->IsItemNonConsumable(entry.Item.get());
        });
    }
    if (_rewardItems->empty() || !NonConsumablesHelper::HasItemPurchased(*_rewardItems)) return true;
    _errorMessage = "Non consumable item(s) is(are) already purchased item list:\n" +
                    Joined(*_rewardItems, [](const ItemToQuantity& entry) { return entry.Item->Name; }) + ".";
    return false;
}

}  // namespace ombrik::Tesker
