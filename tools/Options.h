#pragma once

#include <string>
#include <utility>
#include <vector>

#include "platform/core/Error.h"
#include "platform/data/Numbers.h"

namespace ombrik {

// Reads a tool's command line, "--lives 200 --seed 3", into numbers that hold their defaults. None is negative.
inline void ReadOptions(const std::string& tool, int count, char** values,
                        const std::vector<std::pair<std::string, int*>>& options) {
    for (int i = 1; i < count; i += 2) {
        const auto number = i + 1 < count ? ParseInt(values[i + 1]) : std::nullopt;
        int* target = nullptr;
        for (const auto& [name, value] : options) {
            if (name == values[i]) target = value;
        }
        if (!target || number.value_or(-1) < 0) {
            std::string usage = "Usage: " + tool;
            for (const auto& option : options) usage += " [" + option.first + " N]";
            throw Error(usage);
        }
        *target = *number;
    }
}

}  // namespace ombrik
