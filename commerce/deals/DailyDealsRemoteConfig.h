#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

struct DailyDealReward {
    DESCRIBED_RECORD(DailyDealReward)
    std::string Type;  // the name of an item, in any letters
    int Amount = 0;
    std::optional<int> Rarity;
};

struct DailyDealPack {
    DESCRIBED_RECORD(DailyDealPack)
    std::string Id;
    std::vector<DailyDealReward> Rewards;  // the first one that fits counts
};

class DailyDealsRemoteConfig : public IRemoteConfig {
    DESCRIBED_CLASS(DailyDealsRemoteConfig, IRemoteConfig)

public:
    void OnRead();

    bool Enabled = false;
    std::string JsonConfig;
    std::map<std::string, std::vector<DailyDealPack>> Deals;  // what JsonConfig says, by day: "sunday"
};

}  // namespace ombrik
