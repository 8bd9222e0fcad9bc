/*
 * Keeps one multiplier for each source and folds them into a single value. AddMultiplier settles a
 * clash with the source's earlier entry and may start a timer that calls RemoveMultiplier. Both
 * end in Evaluate when the list has changed, which stores the value and announces it. The timers
 * point back to this object, so the destructor has to kill them.
 */
#include "battlefield/units/ValueMultiplierHelper.h"

#include <algorithm>
#include <set>
#include <string>

namespace ombrik {

ValueMultiplierHelper::~ValueMultiplierHelper() {
    for (const Entry& entry : _multipliers) entry.Timer.Kill();
}

Tween ValueMultiplierHelper::AddMultiplier(Source source, float multiplier,
                                           OverwriteInstructions instructions, float duration) {
    if (const Entry* old = Find(source)) {
        const bool isEndless = !old->Timer.IsActive();
        const bool replaces = [&] {
            switch (instructions) {
                case OverwriteInstructions::DoNotOverwrite:
                    return false;
                case OverwriteInstructions::OverwriteIfHigherMultiplier:
                    return multiplier > old->Multiplier;
                case OverwriteInstructions::OverwriteIfLowerMultiplier:
                    return multiplier < old->Multiplier;
                case OverwriteInstructions::OverwriteIfLongerTimer:
                    // Nothing outlasts an endless entry. If a timer of 5 seconds has run for 3, a
                    // new duration of 2.5 replaces it and one of 2 doesn't.
                    return !isEndless && duration > old->Timer.Duration() - old->Timer.Elapsed();
                case OverwriteInstructions::AlwaysOverwrite:
                    return true;
            }
            return true;
        }();
        if (!replaces) return old->Timer;
        // This erases the entry that "old" points to, so "old" is invalid from here on. Listeners
        // hear the value without this source first, then the one with the new entry.
        RemoveMultiplier(source);
    }
    Tween timer;
    if (duration < Endless)
        timer = Tween::DelayedCall(duration, [this, source] { RemoveMultiplier(source); });
    _multipliers.push_back({source, multiplier, timer});
    Evaluate();
    return timer;
}

void ValueMultiplierHelper::RemoveMultiplier(Source source) {
    const auto entry = std::ranges::find(_multipliers, source, &Entry::Source);
    if (entry == _multipliers.end()) return;
    // A timer left running would later remove a newer entry of the same source.
    entry->Timer.Kill();
    _multipliers.erase(entry);
    Evaluate();
}

const ValueMultiplierHelper::Entry* ValueMultiplierHelper::Find(Source source) const {
    const auto entry = std::ranges::find(_multipliers, source, &Entry::Source);
    return entry == _multipliers.end() ? nullptr : &*entry;
}

void ValueMultiplierHelper::Evaluate() {
    // For Max and Min the first entry replaces this 1. Otherwise 0.5 and 0.7 would give a maximum
    // of 1 instead of 0.7.
    float value = 1;
    for (const Entry& entry : _multipliers) {
        if (_evaluationType == EvaluationType::Multiplicative)
            value *= entry.Multiplier;
        else if (&entry == &_multipliers.front())
            value = entry.Multiplier;
        else
            value = _evaluationType == EvaluationType::Max ? std::max(value, entry.Multiplier)
                                                           : std::min(value, entry.Multiplier);
    }
    _multiplier = value;
    OnMultiplierChanged.Raise(value);
}

// The address of the stored text is the source. Elements of a std::set don't move when others are
// added, and none is erased here, so a tag stays valid and is shared by all helpers.
ValueMultiplierHelper::Source ValueMultiplierHelper::GetOrCreateTag(std::string_view tag) {
    static std::set<std::string, std::less<>> tags;
    const auto found = tags.find(tag);
    return found == tags.end() ? &*tags.emplace(tag).first : &*found;
}

}  // namespace ombrik
