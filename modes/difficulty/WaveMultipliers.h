#pragma once

#include <optional>
#include <vector>

#include "common/config/Difficulty.h"

namespace ombrik {

// The rows of a difficulty record follow each other from level to level, and begin anew after the last one.
inline std::vector<float> WaveMultipliersOf(const ADifficultyByLevel& record, int level) {
    const auto& rows = record.GetWavePowerMultipliers();
    if (rows.empty()) return {};
    const int count = static_cast<int>(rows.size());
    return rows[(level % count + count) % count].Values;
}

inline std::optional<std::vector<float>> SpecificWaveMultipliersOf(const ADifficultyByLevel& record,
                                                                   int level) {
    const auto specific = record.GetLevelSpecificWavePowerMultiplers();
    const auto found = specific.find(level);
    return found == specific.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace ombrik
