#pragma once

namespace ombrik {

// The strength of gears, by rarity, for a player who comes from an older version. Lessons pass it from step to step.
struct MigrationValues {
    int CommonRank = 1, CommonLevel = 1;
    int UncommonRank = 1, UncommonLevel = 1;
    int RareRank = 1, RareLevel = 1;
    int EpicRank = 1, EpicLevel = 1;
    int LegendaryRank = 1, LegendaryLevel = 1;
    int CommonAmount = 0, UncommonAmount = 0, RareAmount = 0, EpicAmount = 0, LegendaryAmount = 0;
};

}  // namespace ombrik
