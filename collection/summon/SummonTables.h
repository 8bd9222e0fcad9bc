#pragma once

#include <array>
#include <string>
#include <vector>

#include "common/IRemoteConfig.h"

namespace ombrik {

// What the remote configuration changes of a banner. Prices and
// targets below 1 and hours below or equal to 0 change nothing.
struct GachaBannerModifier {
    std::string BannerID;
    int SummonX1Cost = 0;
    int SummonX10Cost = 0;
    std::array<float, 5> RarityProbabilityModifiers{};  // from common to legendary: 0.62 is 62 %
    int PitySystemNbSummons = 0;
    std::array<float, 5> GxpCardProbabilityModifiers{};
    int FreeSummonIntervalHours = -1;
    int RVSummonIntervalHours = -1;

    bool operator==(const GachaBannerModifier&) const = default;
};

// The gem prices, rates and pity of the banners.
class ABGachaBanner : public IRemoteConfig {
    DESCRIBED_CLASS(ABGachaBanner, IRemoteConfig)

public:
    std::string CSV =
        "BannerID,Price1Summon,Price10Summon,CommonDropRate,UncommonDropRate,RareDropRate,EpicDropRate,"
        "LegendaryDropRate,PityThreshold,CommonGxpCardRate,UnCommonGxpCardRate,RareGxpCardRate,"
        "EpicGxpCardRate,"
        "LegendaryGxpCardRate\"\n"
        "\"basic_summon,120,1100,0.62,0.29,0.03,0,0,50,0,0,0,0,0\"\n"
        "\"epic_summon,250,2400,0,0.565,0.31,0.1,0.025,100,0,0,0,0,0";

    void OnRead();
};

// When summons are free, or cost a video.
class ABGachaTimers : public IRemoteConfig {
    DESCRIBED_CLASS(ABGachaTimers, IRemoteConfig)

public:
    int RVApparitionLevel = 6;  // the player's level from which videos are offered
    int RVPerPeriod = 1;
    bool HideRVIfNotClicked = true;
    std::string CSV =
        "BannerID,FreeSummonHourTimeInterval,RVSummonHourTimeInterval\"\n"
        "\"basic_summon,12,6\"\n"
        "\"epic_summon,,48";
};

class IGachaDataProvider {
public:
    virtual ~IGachaDataProvider() = default;
    virtual const std::vector<GachaBannerModifier>& GetGachaBannerModifiers() const = 0;
};

// Joins both tables. Raises a FormatError when one of them can't be read.
class CSVGachaDataProvider : public IGachaDataProvider {
public:
    CSVGachaDataProvider(const std::string& banners, const std::string& timers);
    const std::vector<GachaBannerModifier>& GetGachaBannerModifiers() const override {
        return _gachaBannerModifiers;
    }

private:
    std::vector<GachaBannerModifier> _gachaBannerModifiers;
};

}  // namespace ombrik
