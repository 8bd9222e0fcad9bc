/*
 * Computes stats from a base value and ordered modifiers, and tells listeners of a container about
 * changes. Changing modifiers only marks a Stat as dirty; the next Value call recomputes it, also
 * when BaseValue was written directly. The container's own methods change a stat and then call
 * Tell, whereas a change made on a Stat from operator[] raises no event.
 */
#include "battlefield/stats/Stat.h"

#include <algorithm>

#include "platform/core/Error.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(StatModifierData, StatName, Value, Type)
DESCRIBE(FactionStatModifierData, FactionName)

double Stat::ApplyTo(double value) const {
    double percents = 0;
    // The order matters: base 10 with flat 5 and then a multiplying 0.2 gives 18, the other way
    // round 17.
    for (std::size_t i = 0; i < _statModifiers.size(); ++i) {
        const StatModifier& modifier = *_statModifiers[i];
        switch (modifier.Type) {
            case StatModType::Flat:
                value += modifier.Value;
                break;
            case StatModType::PercentMult:
                value *= 1 + modifier.Value;
                break;
            case StatModType::PercentAdd:
                percents += modifier.Value;
                // Neighbouring added percents form one factor, applied at the end of their run:
                // 0.1 and 0.2 give 1.3, not 1.32. The sum is then emptied for a later run.
                if (i + 1 == _statModifiers.size() ||
                    _statModifiers[i + 1]->Type != StatModType::PercentAdd) {
                    value *= 1 + std::exchange(percents, 0);
                }
                break;
        }
    }
    return Round(value * 1e4) / 1e4;
}

void Stat::Refresh() const {
    _lastBaseValue = BaseValue;
    _value = ApplyTo(BaseValue);
    _isDirty = false;
}

void Stat::AddModifier(Modifier modifier) {
    // A new modifier goes behind those of equal order, so these keep the order in which they were
    // added.
    const auto place = std::ranges::upper_bound(_statModifiers, modifier->Order, {},
                                                [](const Modifier& each) { return each->Order; });
    _statModifiers.insert(place, std::move(modifier));
    _isDirty = true;
}

bool Stat::RemoveModifier(const Modifier& modifier) {
    // Compares pointers, so another modifier with equal contents isn't found.
    const auto found = std::ranges::find(_statModifiers, modifier);
    if (found == _statModifiers.end()) return false;
    _statModifiers.erase(found);
    return _isDirty = true;
}

bool Stat::RemoveAllModifiersWithSource(const void* source) {
    // Null matches nothing, which keeps modifiers without a source in place.
    if (!source ||
        !std::erase_if(_statModifiers, [&](const Modifier& each) { return each->Source == source; }))
        return false;
    return _isDirty = true;
}

void Stat::Clear() {
    _statModifiers.clear();
    _isDirty = true;
}

Stat& StatsContainer::operator[](StatNames name) {
    auto& stat = _stats.at(Index(name));
    if (!stat) {
        std::string others;
        for (std::size_t i = 0; i < _stats.size(); ++i) {
            if (_stats[i]) others += " " + NameOf(static_cast<StatNames>(i));
        }
        throw NotFoundError("There is no stat " + NameOf(name) + " here; there are" + others);
    }
    return *stat;
}

template <class Action>
void StatsContainer::ForEach(Action action) {
    for (std::size_t i = 0; i < _stats.size(); ++i) {
        if (!_stats[i]) continue;
        action(*_stats[i]);
        // Told right after its own change, so a listener may still find later stats unchanged.
        Tell(static_cast<StatNames>(i));
    }
}

void StatsContainer::AddModifier(StatNames name, Stat::Modifier modifier) {
    (*this)[name].AddModifier(std::move(modifier));
    Tell(name);
}

void StatsContainer::RemoveModifier(StatNames name, const Stat::Modifier& modifier) {
    (*this)[name].RemoveModifier(modifier);
    Tell(name);
}

void StatsContainer::RemoveModifiersWithId(StatNames name, const void* source) {
    (*this)[name].RemoveAllModifiersWithSource(source);
    Tell(name);
}

void StatsContainer::RemoveModifiersWithId(const void* source) {
    ForEach([&](Stat& stat) { stat.RemoveAllModifiersWithSource(source); });
}

void StatsContainer::SetBaseStat(StatNames name, double value) {
    (*this)[name].BaseValue = value;
    Tell(name);
}

void StatsContainer::Clear() {
    ForEach([](Stat& stat) { stat.Clear(); });
}

}  // namespace ombrik
