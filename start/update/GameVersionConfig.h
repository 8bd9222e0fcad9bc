#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(UpdateRequestType, NONE, FORCE_UPDATE, FLEXIBLE_UPDATE)

// Versions of the game for which an update is required or recommended.
class GameVersionConfig : public IRemoteConfig {
    DESCRIBED_CLASS(GameVersionConfig, IRemoteConfig)

public:
    std::vector<std::string> Android_ForceUpdateVersions;
    std::vector<std::string> Android_FlexibleUpdateVersions;
    std::vector<std::string> Android_SkipUpdateVersions;  // takes precedence over the other lists

    UpdateRequestType GetUpdateType(const std::string& version) const;
};

}  // namespace ombrik
