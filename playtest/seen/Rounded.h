#pragma once

#include <fmt/format.h>

#include <cmath>
#include <string>

#include "platform/data/Numbers.h"

namespace ombrik {

// To two digits: less is hardly noticed.
inline std::string Rounded(double number) {
    return std::abs(number) < 99.5 ? fmt::format("{:.2g}", number)
                                   : fmt::format("{}", RoundToInt(number / 10) * 10);
}

}  // namespace ombrik
