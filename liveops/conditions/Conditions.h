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
    int Duration = 0;  // minutes after it was shown first; only for Relative
    TimeSpan To;
};

// What a service says about when something can be used.
struct Conditions {
    DESCRIBED_RECORD(Conditions)
    int Capping = 999;  // no limit
    int Frequency = 0;
    int CooldownAfterPurchaseInHours = 0;
    DateTime StartDate;
    DateTime EndDate;
    std::optional<ActiveTimeConfig> ActiveTime;  // none: all day
    std::vector<DayOfWeek> Day;                  // none: all week
    std::vector<std::string> Tags;
    int PurchaseLimit = 0;

    // Gives them to an entity, which has its id already, in place of those that it had.
    void ToConditions(IConditionnal& entity, EntityType type) const;
};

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
    // Of a preference: "Feature.triedCountKey" and the id.
    std::string Key(std::string_view name) const;
    // `what` names it in the log. One that can't be read is not set.
    DateTime LoadDate(std::string_view name, std::string_view what) const;
    // One that isn't set is deleted.
    void SaveDate(std::string_view name, DateTime date) const;

    std::string _errorMessage;

private:
    const Tesker::EntityType _type;
    std::string _prefix, _id;
};

// Some hours of some days between two dates.
class TimeConditions : public BaseCondition {
public:
    TimeConditions(Tesker::EntityType type, DateTime start, DateTime end,
                   const std::optional<ActiveTimeConfig>& activeTime, std::vector<DayOfWeek> activeDays);
    ConditionFlags Flag() const override { return ConditionFlags::Time; }

    // By default now.
    bool CanUse() override { return IsActive(); }
    bool IsActive(std::optional<DateTime> at = {});
    bool IsActiveDay(DateTime date) const;
    TimeSpan GetRemainingTime(std::optional<DateTime> at = {});  // 0 while it isn't active
    bool HasEnd() const;                                         // also one that comes again
    // Until the last of the active days that follow each other from tomorrow on, or else of today: at 23:59:59. With all
    // seven days until the end.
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
    DateTime _activationDate;  // not set before it is shown
};

// So many shows a day, and so many tries between two shows.
class FrequencyConditions : public BaseCondition {
public:
    FrequencyConditions(Tesker::EntityType type, int capping, int frequency)
        : BaseCondition(type), _capping(capping), _frequency(frequency) {}
    ConditionFlags Flag() const override { return ConditionFlags::Frequency; }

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

// So many purchases, with a pause after each.
class PurchaseConditions : public BaseCondition {
public:
    PurchaseConditions(Tesker::EntityType type, int cooldownAfterPurchaseInHours, int purchaseLimit);
    ConditionFlags Flag() const override { return ConditionFlags::Purchase; }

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

    Event<int, DateTime> CooldownStarted;  // hours, from when on

private:
    void SetPurchaseCount(int count);

    const int _cooldownAfterPurchaseInHours, _purchaseLimit;
    CooldownTracker _cooldownTracker;
    int _purchaseCount = 0;
};

// Of a chain, which pauses once all of it is bought.
class NPOPurchaseConditions : public PurchaseConditions {
public:
    using PurchaseConditions::PurchaseConditions;
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;
};

// A wheel that was turned as often as allowed waits until midnight.
class SpinConditions : public BaseCondition {
public:
    using BaseCondition::BaseCondition;
    ConditionFlags Flag() const override { return ConditionFlags::Spin; }

    void SetLimitReached(DateTime date);
    bool CanUse() override;
    void LinkToId(const std::string& id) override;
    void Reset() override;
    void OnStatusChanged(const std::string& status, const std::shared_ptr<IFeature>& feature) override;

    Event<> CooldownOver;

private:
    DateTime _rerollLimitReachedDate;
};

// Nobody buys twice what stays for good.
class NonConsumableCondition : public BaseCondition {
public:
    using BaseCondition::BaseCondition;
    ConditionFlags Flag() const override { return ConditionFlags::NonConsumable; }

    bool CanUse() override;
    void LinkToId(const std::string& id) override { _featureId = id; }

private:
    std::string _featureId;
    std::optional<std::vector<ItemToQuantity>> _rewardItems;  // once the feature is there
};

// Never refuses: a place for the tags of a game.
class CustomConditions : public BaseCondition {
public:
    using BaseCondition::BaseCondition;
    ConditionFlags Flag() const override { return ConditionFlags::Custom; }
    bool CanUse() override { return true; }

    std::vector<std::string> Tags;
};

}  // namespace ombrik::Tesker
