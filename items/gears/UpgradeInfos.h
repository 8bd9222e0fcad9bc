#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "platform/data/Described.h"

namespace ombrik {

struct RankUpgradeInfos {
    DESCRIBED_RECORD(RankUpgradeInfos)
    std::int16_t MaxLevel = 0;
    double LevelupPrice = 0;   // blue coins for one point of experience
    int RankupCharmPrice = 0;  // rank tokens to get into this rank
    int RankupBlueCoinsPrice = 0;
};

// How the gears of one rarity grow.
struct UpgradeInfos {
    DESCRIBED_RECORD(UpgradeInfos)
    int TotalLevels() const;

    std::vector<RankUpgradeInfos> RankInfos;
    float StartUpgradeXPCost = 0;
    float FinalUpgradeXPCost = 0;
    float StartSellingXPValue = 0;
    float StartPower = 0;
    float FinalPower = 0;
};

struct DeckbuildingInfos {
    DESCRIBED_RECORD(DeckbuildingInfos)
    // Names a value with which no power or price can be computed; empty when all are sound.
    std::string Problem() const;

    std::vector<UpgradeInfos> RarityUpgradeInfos;  // from common to legendary
    float SameFactionXPBonus = 0;
};

}  // namespace ombrik
