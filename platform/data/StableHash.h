#pragma once

#include <cstdint>
#include <string_view>

namespace ombrik {

// A number for a name that is the same in every build, so that it may be stored, or decide what a player meets.
constexpr int StableHash(std::string_view name) {
    std::uint32_t hash = 2166136261u;
    for (const char letter : name) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
    return static_cast<int>(hash);
}

}  // namespace ombrik
