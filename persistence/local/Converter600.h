#pragma once

#include <string>

#include "platform/data/Described.h"

namespace ombrik {

// The values with which players of an older progression begin in the present one, by the mission that they had reached.
struct Converter600 {
    DESCRIBED_RECORD(Converter600)
    // Uses the first row for that mission or a later one, or else the last row. Without rows everything is 0.
    Converter600(int currentChapter, int currentMission);
    Converter600(int currentChapter, int currentMission, const std::string& table);

    int Chapter = 0;
    int Mission = 0;
    int TreeUpgrades = 0;
    int CommonAmount = 0;
    int UncommonAmount = 0;
    int RareAmount = 0;
    int EpicAmount = 0;
    int LegendaryAmount = 0;
    int CommonRank = 0;
    int CommonLevel = 0;
    int UncommonRank = 0;
    int UncommonLevel = 0;
    int RareRank = 0;
    int RareLevel = 0;
    int EpicRank = 0;
    int EpicLevel = 0;
    int LegendaryRank = 0;
    int LegendaryLevel = 0;
    int BlueCoinsMultiplier = 0;
    int GreenCoinsMultiplier = 0;
    int GemsMultiplier = 0;
};

}  // namespace ombrik
