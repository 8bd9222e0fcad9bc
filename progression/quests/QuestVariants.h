#pragma once

#include <string>
#include <vector>

#include "common/IRemoteConfig.h"
#include "common/config/IABTest.h"

namespace ombrik {

// What the tracks of quests pay, and what variants change in them.

// The rewards of a track of missions: an amount and a currency for each step.
class MissionRewardsRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(MissionRewardsRemoteConfig, IRemoteConfig)

public:
    std::vector<int> Amounts;
    std::vector<std::string> CurrencyIds;

protected:
    MissionRewardsRemoteConfig(std::vector<int> amounts, std::vector<std::string> currencyIds)
        : Amounts(std::move(amounts)), CurrencyIds(std::move(currencyIds)) {}
};

class DailyMissionRewardsRemoteConfig : public MissionRewardsRemoteConfig {
    DESCRIBED_CLASS(DailyMissionRewardsRemoteConfig, MissionRewardsRemoteConfig)

public:
    DailyMissionRewardsRemoteConfig();
};

class WeeklyMissionRewardsRemoteConfig : public MissionRewardsRemoteConfig {
    DESCRIBED_CLASS(WeeklyMissionRewardsRemoteConfig, MissionRewardsRemoteConfig)

public:
    WeeklyMissionRewardsRemoteConfig();
};

class ABQuestConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABQuestConfig, IRemoteConfig)

public:
    std::vector<std::string> DisabledQuestIds;
};

class ABStaticQuests : public IABTest {
    DESCRIBED_CLASS(ABStaticQuests, IABTest)

public:
    bool IsEnabled() const override { return Activate; }

    bool Activate = false;
};

}  // namespace ombrik
