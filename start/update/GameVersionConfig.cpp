/*
 * Picks the kind of update request for a version by looking it up in three lists.
 */
#include "start/update/GameVersionConfig.h"

#include <algorithm>

#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(GameVersionConfig, Android_ForceUpdateVersions, Android_FlexibleUpdateVersions,
         Android_SkipUpdateVersions)

UpdateRequestType GameVersionConfig::GetUpdateType(const std::string& version) const {
    const auto isIn = [&](const std::vector<std::string>& versions) {
        return std::ranges::find(versions, version) != versions.end();
    };
    // The order settles overlaps: a version in both the skip and the force list gets NONE. Strings
    // must match exactly, so "1.2" doesn't match "1.2.0".
    if (isIn(Android_SkipUpdateVersions)) return UpdateRequestType::NONE;
    if (isIn(Android_ForceUpdateVersions)) return UpdateRequestType::FORCE_UPDATE;
    if (isIn(Android_FlexibleUpdateVersions)) return UpdateRequestType::FLEXIBLE_UPDATE;
    return UpdateRequestType::NONE;
}

}  // namespace ombrik
