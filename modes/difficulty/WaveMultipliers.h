#pragma once

#include <optional>
#include <vector>

#include "common/config/Difficulty.h"

namespace ombrik {

// The row of a difficulty record for that level. After the last row they are repeated.
inline std::vector<float> WaveMultipliersOf(const ADifficultyByLevel& record, int level) {
    const auto& rows = record.GetWavePowerMultipliers();
    if (rows.empty()) return {};
    const int count = static_cast<int>(rows.size());
    return rows[(level % count + count) % count].Values;
}

inline std::optional<std::vector<float>> SpecificWaveMultipliersOf(const ADifficultyByLevel& record,
                                                                   int level) {
    const auto& specific = record.GetLevelSpecificWavePowerMultiplers();
    const auto found = specific.find(level);
    return found == specific.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace ombrik
