#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

struct DailyDealReward {
    DESCRIBED_RECORD(DailyDealReward)
    std::string Type;  // the name of an item; upper and lower case are the same
    int Amount = 0;
    std::optional<int> Rarity;
};

struct DailyDealPack {
    DESCRIBED_RECORD(DailyDealPack)
    std::string Id;
    std::vector<DailyDealReward> Rewards;  // the player gets the first one that he can use
};

class DailyDealsRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(DailyDealsRemoteConfig, IRemoteConfig)

public:
    void OnRead();

    bool Enabled = false;
    std::string JsonConfig;
    std::map<std::string, std::vector<DailyDealPack>> Deals;  // read from JsonConfig, by day: "sunday"
};

}  // namespace ombrik
