#pragma once

#include "common/names/StatNames.h"
#include "items/definitions/FactionSO.h"
#include "platform/core/Ref.h"
#include "platform/data/Described.h"

namespace ombrik {

// Their numbers are the order in which they apply.
DESCRIBED_ENUM(StatModType, Flat = 100, PercentAdd = 200, PercentMult = 300)

// A modifier as content writes it.
struct StatModifierData {
    DESCRIBED_RECORD(StatModifierData)
    StatNames StatName{};
    double Value = 0;
    StatModType Type = StatModType::Flat;
    bool operator==(const StatModifierData&) const = default;
};
struct FactionStatModifierData : StatModifierData {
    using DescribedSelf = FactionStatModifierData;
    using DescribedBase = StatModifierData;
    static const ombrik::Type& StaticType();
    ombrik::FactionName FactionName{};
    bool operator==(const FactionStatModifierData&) const = default;
};

// Changes a stat while it is on it. Hold it to take it away again, or name whoever put it there. 0.25 of a percent type
// means a quarter more.
class StatModifier {
public:
    explicit StatModifier(double value, StatModType type = StatModType::Flat, const void* source = nullptr)
        : StatModifier(value, type, static_cast<int>(type), source) {}
    StatModifier(double value, StatModType type, int order, const void* source = nullptr)
        : Value(value), Type(type), Order(order), Source(source) {}
    explicit StatModifier(const StatModifierData& data) : StatModifier(data.Value, data.Type) {}

    const double Value;
    const StatModType Type;
    const int Order;
    const void* const Source;  // only compared
};

}  // namespace ombrik
