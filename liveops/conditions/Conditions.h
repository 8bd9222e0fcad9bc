#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "liveops/conditions/CooldownTracker.h"
#include "liveops/conditions/ICondition.h"
#include "liveops/offers/Reward.h"
#include "platform/core/Event.h"
#include "platform/data/DateTime.h"
#include "platform/data/Described.h"

namespace ombrik::Tesker {

class IConditionnal;

DESCRIBED_ENUM(ActiveTimeType, Absolute, Relative)

// The hours in which something can be used.
struct ActiveTimeConfig {
    DESCRIBED_RECORD(ActiveTimeConfig)
    ActiveTimeType Type = ActiveTimeType::Absolute;
    TimeSpan From;
    int Duration = 0;  // minutes from its first display; only for Relative
    TimeSpan To;
};

// The conditions as a service describes them.
struct Conditions {
    DESCRIBED_RECORD(Conditions)
    int Capping = 999;  // 999: no limit
    int Frequency = 0;
    int CooldownAfterPurchaseInHours = 0;
    DateTime StartDate;
    DateTime EndDate;
    std::optional<ActiveTimeConfig> ActiveTime;  // empty: all day
    std::vector<DayOfWeek> Day;                  // empty: all week
    std::vector<std::string> Tags;
    int PurchaseLimit = 0;

    // Adds these conditions to an entity, in place of its present ones. It must have its id by then.
    void ToConditions(IConditionnal& entity, EntityType type) const;
};

// Keeps in preferences what a condition has to remember of its entity.
class BaseCondition : public ICondition {
public:
    explicit BaseCondition(Tesker::EntityType type) : _type(type) {}
    Tesker::EntityType EntityType() const override { return _type; }
    const std::string& ErrorMessage() const override { return _errorMessage; }
    void LinkToId(const std::string& id) override;
    void OnStatusChanged(const std::string&, const std::shared_ptr<IFeature>&) override {}
    void Reset() override {}

protected:
    bool IsOfFeature() const { return _type == Tesker::EntityType::Feature; }
    // The key of a preference: "Feature.triedCountKey" and the id.
    std::string Key(std::string_view name) const;
    // `what` names the date in the log. A date that can't be read counts as not set.
    DateTime LoadDate(std::string_view name, std::string_view what) const;
    // A date that isn't set is deleted.
    void SaveDate(std::string_view name, DateTime date) const;

    std::string _errorMessage;

private:
    const Tesker::EntityType _type;
    std::string _prefix, _id;
};

// Limits the use to certain hours of certain days between two dates.
class TimeConditions : public BaseCondition {
public:
    TimeConditions(Tesker::EntityType type, DateTime start, DateTime end,
                   const std::optional<ActiveTimeConfig>& activeTime, std::vector<DayOfWeek> activeDays);
    ConditionFlags GetFlag() const override { return ConditionFlags::Time; }

    // `at` is now by default.
    bool CanUse() override { return IsActive(); }
    bool IsActive(std::optional<DateTime> at = {});
    bool IsActiveDay(DateTime date) const;
    TimeSpan GetRemainingTime(std::optional<DateTime> at = {});  // 0 while it isn't active
    bool HasEnd() const;                                         // also if it begins again afterwards
    // The time until 23:59:59 of the last of the successive active days from tomorrow on; if tomorrow isn't
    // one, of today. If all seven days are active, the time until the end.
    TimeSpan GetRemainingTimeOfConsecutiveDays(DateTime at) const;

    void SetActivationTime(DateTime date);
    void LinkToId(const std::string& id) override;
    void Reset() override { SetActivationTime({}); }
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;

private:
    friend class OffersDebugUI;  // lets developers change it while the game runs

    bool IsAllDayLong() const;
    TimeSpan RelativeRemainingTime(DateTime at) const;

    DateTime _start, _end;
    TimeSpan _from, _to;
    std::vector<DayOfWeek> _activeDays;
    ActiveTimeType _type = ActiveTimeType::Absolute;
    TimeSpan _duration;
    DateTime _activationDate;  // not set before it is first displayed
};

// Limits how often something is shown in a day, with a number of tries between two displays.
class FrequencyConditions : public BaseCondition {
public:
    FrequencyConditions(Tesker::EntityType type, int capping, int frequency)
        : BaseCondition(type), _capping(capping), _frequency(frequency) {}
    ConditionFlags GetFlag() const override { return ConditionFlags::Frequency; }

    int Capping() const { return _capping; }
    int Frequency() const { return _frequency; }
    int TriedCount() const { return _triedCount; }
    int TriggerCount() const { return _triggerCount; }
    void IncrementTries() { SetTries(_triedCount + 1); }
    void ResetTries() { SetTries(0); }
    void IncrementTrigger();
    bool CanUse() override;
    void LinkToId(const std::string& id) override;
    void Reset() override;
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;

private:
    void SetTries(int count);
    void SetTriggers(int count);
    void SetShownOnce(bool shownOnce);
    void BeginDay(const std::string& day);

    const int _capping, _frequency;
    bool _shownOnce = false;
    int _triedCount = 0, _triggerCount = 0;
    std::string _lastResetDay;
};

// Limits the number of purchases, with a pause after each.
class PurchaseConditions : public BaseCondition {
public:
    PurchaseConditions(Tesker::EntityType type, int cooldownAfterPurchaseInHours, int purchaseLimit);
    ConditionFlags GetFlag() const override { return ConditionFlags::Purchase; }

    int CooldownAfterPurchaseInHours() const { return _cooldownAfterPurchaseInHours; }
    int PurchaseLimit() const { return _purchaseLimit; }
    bool IsPurchaseLimitReached() const { return _purchaseLimit > 0 && _purchaseCount >= _purchaseLimit; }
    bool CanUse() override;
    bool CanUse(DateTime at);
    void SetLastPurchaseDate(DateTime date);
    void IncrementPurchase() { SetPurchaseCount(_purchaseCount + 1); }
    void LinkToId(const std::string& id) override;
    void Reset() override;
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;

    Event<int, DateTime> CooldownStarted;  // with the hours, and the start of the pause

private:
    void SetPurchaseCount(int count);

    const int _cooldownAfterPurchaseInHours, _purchaseLimit;
    CooldownTracker _cooldownTracker;
    int _purchaseCount = 0;
};

// For chains, which have their pause after the last step.
class NPOPurchaseConditions : public PurchaseConditions {
public:
    using PurchaseConditions::PurchaseConditions;
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;
};

// A wheel that was turned as often as allowed can be used again after midnight.
class SpinConditions : public BaseCondition {
public:
    using BaseCondition::BaseCondition;
    ConditionFlags GetFlag() const override { return ConditionFlags::Spin; }

    void SetLimitReached(DateTime date);
    bool CanUse() override;
    void LinkToId(const std::string& id) override;
    void Reset() override;
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;

    Event<> CooldownOver;

private:
    DateTime _rerollLimitReachedDate;
};

// Prevents a second purchase of items that stay for good.
class NonConsumableCondition : public BaseCondition {
public:
    using BaseCondition::BaseCondition;
    ConditionFlags GetFlag() const override { return ConditionFlags::NonConsumable; }

    bool CanUse() override;
    void LinkToId(const std::string& id) override { _featureId = id; }

private:
    std::string _featureId;
    std::optional<std::vector<ItemToQuantity>> _rewardItems;  // filled once the feature is known
};

// Always true: a place for the tags of a game.
class CustomConditions : public BaseCondition {
public:
    using BaseCondition::BaseCondition;
    ConditionFlags GetFlag() const override { return ConditionFlags::Custom; }
    bool CanUse() override { return true; }

    std::vector<std::string> Tags;
};

}  // namespace ombrik::Tesker
