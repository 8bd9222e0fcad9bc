#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// For OnRead of a record: a warning about a value with which nobody can do anything. The game goes on as if it weren't there.
void LogNonsense(const IRemoteConfig& record, std::string_view place, std::string_view what);

// Warns of whatever is no day of the week, such as "monday".
void CheckDays(const IRemoteConfig& record, std::string_view place, const std::vector<std::string>& days);

}  // namespace ombrik
