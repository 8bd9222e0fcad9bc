#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
#include <utility>
#include <vector>

#include "platform/core/Error.h"
#include "platform/data/Numbers.h"

namespace ombrik {

// Reads the command line of a tool, such as "--lives 200 --seed 3", into variables that contain their
// defaults. Numbers can't be negative. File names become absolute paths.
inline void ReadOptions(const std::string& tool, int count, char** values,
                        const std::vector<std::pair<std::string, int*>>& options,
                        const std::vector<std::pair<std::string, std::string*>>& files = {}) {
    for (int i = 1; i < count; i += 2) {
        const auto file =
            std::ranges::find(files, std::string(values[i]), &std::pair<std::string, std::string*>::first);
        if (file != files.end() && i + 1 < count) {
            *file->second = std::filesystem::absolute(values[i + 1]);
            continue;
        }
        const auto number = i + 1 < count ? ParseInt(values[i + 1]) : std::nullopt;
        int* target = nullptr;
        for (const auto& [name, value] : options) {
            if (name == values[i]) target = value;
        }
        if (!target || number.value_or(-1) < 0) {
            std::string usage = "Usage: " + tool;
            for (const auto& option : options) usage += " [" + option.first + " N]";
            for (const auto& option : files) usage += " [" + option.first + " FILE]";
            throw Error(usage);
        }
        *target = *number;
    }
}

}  // namespace ombrik
