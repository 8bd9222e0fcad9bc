/*
 * Holds the remotely configured switches, hours and calendars of offers, with the defaults that
 * stand until a configuration replaces them. The starter and pyramid offers default to enabled,
 * while the customizable offer and the variant flags default to off.
 */
#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "platform/core/Ref.h"

namespace ombrik {

// When offers come by themselves, and what variants change in them.

class ABOfferPacks : public IRemoteConfig {
    DESCRIBED_CLASS(ABOfferPacks, IRemoteConfig)

public:
    static Ref<ABOfferPacks> GetConfig();
    void OnRead();

    bool RevampStarterPackEnabled = true;
    // In hours, like the other durations and cooldowns here: 96 is four days, 48 is two.
    int StarterRevampHourDuration = 96;
    bool PyramidRankEnabled = true;
    int PyramidRankHourDuration = 96;
    int PyramidRankHourCooldown = 48;
    bool PyramidSummonEnabled = true;
    int PyramidSummonHourDuration = 96;
    int PyramidSummonHourCooldown = 48;
    std::vector<std::string> PyramidRankCalendar, PyramidSummonCalendar;
    std::string OfferOverridesJson;
};

class CustomizableOfferConfig : public IRemoteConfig {
    DESCRIBED_CLASS(CustomizableOfferConfig, IRemoteConfig)

public:
    void OnRead();

    bool OfferEnabled = false;
    std::vector<std::string> OfferCalendar;
};

class ABTestingStarterPackPricing : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingStarterPackPricing, IRemoteConfig)

public:
    // Nothing here keeps these exclusive, and by default none is set, so code that picks a price
    // must handle that case.
    bool DefaultPricing = false, MediumPricing = false, HighPricing = false;
};

class ABTestingOfferRewards : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingOfferRewards, IRemoteConfig)

public:
    bool Value = false;
};

}  // namespace ombrik
