#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

DESCRIBED_ENUM(UpdateRequestType, NONE, FORCE_UPDATE, FLEXIBLE_UPDATE)

// Which versions of the game have to be updated, and which should be.
class GameVersionConfig : public IRemoteConfig {
    DESCRIBED_CLASS(GameVersionConfig, IRemoteConfig)

public:
    std::vector<std::string> Android_ForceUpdateVersions;
    std::vector<std::string> Android_FlexibleUpdateVersions;
    std::vector<std::string> Android_SkipUpdateVersions;  // goes before the others

    UpdateRequestType GetUpdateType(const std::string& version) const;
};

}  // namespace ombrik
