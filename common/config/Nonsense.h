#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// For OnRead of a record: warns of a value that makes no sense. The game goes on as if the value weren't there.
void LogNonsense(const IRemoteConfig& record, std::string_view place, std::string_view what);

// Warns of each text that isn't a day of the week, such as "monday".
void CheckDays(const IRemoteConfig& record, std::string_view place, const std::vector<std::string>& days);

}  // namespace ombrik
