#pragma once

#include <string>

#include "platform/data/Json.h"

namespace ombrik {

// The steps of a new player's first level for analytics. In its redesigned form lessons send them.
struct OnboardFunnel {
    static constexpr const char *NAME = "onboard", *DIALOG_1 = "dialog_1", *DIALOG_2 = "dialog_2",
                                *PLACE_GEAR = "place_gear", *DIALOG_3 = "dialog_3", *MERGE = "merge",
                                *PLACE_GEAR_2 = "place_gear_2", *PLACE_GEAR_FREELY_1 = "place_gear_freely_1",
                                *PLACE_GEAR_FREELY_2 = "place_gear_freely_2",
                                *MISSION_FINISH = "mission_finish";
    // The indexes of the waves at whose start the two PLACE_GEAR_FREELY steps are sent.
    static constexpr int PLACE_GEAR_FREELY_1_WAVE = 3, PLACE_GEAR_FREELY_2_WAVE = 4;
    static constexpr const char *GOLD_BALANCE = "gold_balance", *REROLL_COUNT = "reroll_count",
                                *GEARS_PURCHASED = "gears_purchased";  // names of their parameters
};

// Measures how far new players get. Each step is sent once for each player, even if several funnels contain it.
class FunnelWrapper {
public:
    static void TrackFunnel(const std::string& funnel, const std::string& step, const Json& properties = {});
};

}  // namespace ombrik
