#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/names/BlessingType.h"

namespace ombrik {

// What variant tests change for new players.

class ABFirstTimeUserExperience : public IRemoteConfig {
    DESCRIBED_CLASS(ABFirstTimeUserExperience, IRemoteConfig)

public:
    bool IsEnabled = false;  // the first levels have balancing tables of their own
};

class ABTestingFTUE : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingFTUE, IRemoteConfig)

public:
    bool Activate = false;
    bool BlessingsActive = false;
    std::vector<BlessingType> FreeBlessings;

    // The tutorial targets of the blessings' buttons.
    static constexpr const char* SPEED_TARGET_ID = "UIMenu_Blessings_SpeedButton";
    static constexpr const char* CURRENCY_TARGET_ID = "UIMenu_Blessings_CurrencyButton";
    static constexpr const char* HEALTH_TARGET_ID = "UIMenu_Blessings_HealthButton";
    static const std::map<BlessingType, std::string> BlessingsTargetId;
    std::set<std::string> ComputeFreeBlessingsId() const;
};

class ABTestingFTUELevel1Redesign : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingFTUELevel1Redesign, IRemoteConfig)

public:
    bool Enable = false;
    std::string Variant;
};

}  // namespace ombrik
