#pragma once

#include <limits>
#include <string_view>
#include <vector>

#include "platform/core/Announcement.h"
#include "platform/motion/Tween.h"

namespace ombrik {

// How the multipliers of one value combine. Without any it is 1.
enum class EvaluationType { Multiplicative, Max, Min };

// What becomes of the multiplier that a source has already when it sets another one.
enum class OverwriteInstructions {
    DoNotOverwrite,
    OverwriteIfHigherMultiplier,
    OverwriteIfLowerMultiplier,
    OverwriteIfLongerTimer,
    AlwaysOverwrite
};

// Multipliers that several sources put on one value of a unit. Each source has at most one, which may run out.
class ValueMultiplierHelper {
public:
    using Source = const void*;  // only compared
    static constexpr float Endless = std::numeric_limits<float>::infinity();

    explicit ValueMultiplierHelper(EvaluationType type) : _evaluationType(type) {}
    ValueMultiplierHelper(const ValueMultiplierHelper&) = delete;
    ~ValueMultiplierHelper();

    float Multiplier() const { return _multiplier; }
    // After each change of an entry, also when the value stays the same.
    Announcement<float> OnMultiplierChanged;

    // Returns the timer of the source's multiplier; an empty tween if it doesn't run out.
    Tween AddMultiplier(Source source, float multiplier, OverwriteInstructions instructions,
                        float duration = Endless);
    void RemoveMultiplier(Source source);
    bool HasTag(Source source) const { return Find(source) != nullptr; }
    bool IsEmpty() const { return _multipliers.empty(); }
    // Sources made from the same text are the same.
    static Source GetOrCreateTag(std::string_view tag);

private:
    struct Entry {
        ValueMultiplierHelper::Source Source;
        float Multiplier;
        Tween Timer;
    };
    const Entry* Find(Source source) const;
    void Evaluate();

    const EvaluationType _evaluationType;
    float _multiplier = 1;
    std::vector<Entry> _multipliers;
};

}  // namespace ombrik
