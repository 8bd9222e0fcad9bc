#pragma once

#include <array>
#include <limits>
#include <memory>
#include <optional>
#include <vector>

#include "items/definitions/StatModifier.h"
#include "platform/core/Event.h"

namespace ombrik {

// A number with modifiers: (base + flat ones) * (1 + sum of added percents) * (1 + each multiplying percent).
class Stat {
public:
    using Modifier = std::shared_ptr<const StatModifier>;

    explicit Stat(double baseValue = 0) : BaseValue(baseValue) {}

    double Value() const {
        if (_isDirty || _lastBaseValue != BaseValue) Refresh();
        return _value;
    }
    double ApplyTo(double value) const;  // the result if `value` were the base value

    void AddModifier(Modifier modifier);
    bool RemoveModifier(const Modifier& modifier);
    bool RemoveAllModifiersWithSource(const void* source);
    void Clear();
    const std::vector<Modifier>& StatModifiers() const { return _statModifiers; }

    double BaseValue;

private:
    void Refresh() const;

    std::vector<Modifier> _statModifiers;  // by order
    mutable double _value = 0;
    mutable double _lastBaseValue = std::numeric_limits<double>::lowest();
    mutable bool _isDirty = true;
};

// The stats of a unit, a gear or the player.
class StatsContainer {
public:
    Event<StatNames, double> onStatChanged;  // with the new value

    bool HasStat(StatNames name) const { return _stats[Index(name)].has_value(); }
    // Raises a NotFoundError when there is none.
    Stat& operator[](StatNames name);
    const Stat& operator[](StatNames name) const { return const_cast<StatsContainer&>(*this)[name]; }
    void Add(StatNames name, Stat stat) { _stats[Index(name)] = std::move(stat); }

    // These raise onStatChanged, even if there was nothing to remove.
    void AddModifier(StatNames name, Stat::Modifier modifier);
    void RemoveModifier(StatNames name, const Stat::Modifier& modifier);
    void RemoveModifiersWithId(StatNames name, const void* source);
    void RemoveModifiersWithId(const void* source);
    void SetBaseStat(StatNames name, double value);
    void Clear();

private:
    static std::size_t Index(StatNames name) { return static_cast<std::size_t>(name); }
    void Tell(StatNames name) { onStatChanged.Raise(name, (*this)[name].Value()); }
    template <class Action>
    void ForEach(Action action);

    std::array<std::optional<Stat>, static_cast<std::size_t>(StatNames::MELEE_CLEAVE_MAX_TARGETS) + 1> _stats;
};

class IStatHolder {
public:
    virtual ~IStatHolder() = default;
    virtual double Health() const = 0;
    virtual double MaxHealth() const = 0;
    virtual StatsContainer& Stats() = 0;
    Stat& GetStat(StatNames name) { return Stats()[name]; }
    double GetStatValue(StatNames name) { return Stats()[name].Value(); }
};

}  // namespace ombrik
