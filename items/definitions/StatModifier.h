#pragma once

#include "common/names/StatNames.h"
#include "items/definitions/FactionSO.h"
#include "platform/core/Ref.h"
#include "platform/data/Described.h"

namespace ombrik {

// They are applied in the order of their numbers.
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

// Changes the stat that it is added to. To remove it, pass the same object or its source. For the percent
// types 0.25 means a quarter more.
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
