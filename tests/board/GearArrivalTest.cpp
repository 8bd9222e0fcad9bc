/*
 * Checks where a new gear goes when the board itself has to find a place for it. Each case draws a
 * row, lets Settle place one gear and compares the row that is written back. Settle's answer must
 * agree with what happened: true if the board has changed, false if it is as before.
 */
#include "board/production/GearArrival.h"

#include "board/gear/GearController.h"
#include "board/pieces/SpecialPegs.h"
#include "common/names/ItemNames.h"
#include "items/ItemService.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/scene/SceneObject.h"
#include "tests/Board.h"

namespace ombrik {

struct ArrivalCase {
    const char* Name;
    ItemNames Kind;
    const char* Before;
    const char* After;  // the same if it finds no good place
};
class GearArrivalTest : public BoardTest, public testing::WithParamInterface<ArrivalCase> {};

TEST_P(GearArrivalTest, HelpsTheBoardAsMuchAsItCan) {
    const ArrivalCase& arrival = GetParam();
    Place(arrival.Before);
    for (const auto& peg : Board().GetAllPegs())
        if (auto* special = peg.As<SpecialPegController>().Get()) special->SetWear(1);  // lit
    // Written from the live board and not taken from the case, so that both sides of the last
    // comparison have the same form and differ only by what Settle did.
    const std::string before = BoardText::Write(Board());
    const auto gear = GetItemService()->Get<ScriptableGear>(arrival.Kind)->InstantiateGear(nullptr);
    const bool isSettled = GearArrival::Settle(Board(), *gear);
    Wait(0.1);
    const std::string after = BoardText::Write(Board());
    // Write ends a row with a line break that the cases leave out, so only the text before it is
    // compared.
    EXPECT_EQ(after.substr(0, after.find('\n')), arrival.After);
    EXPECT_EQ(isSettled, after != before);
}

// The first Caveman merges to tier 2 although a free place lies beside it. ProductionThree passes
// over the three free places without a working neighbor and goes next to the driven Caveman. In
// the last case only Falling and Frosty are free, so the gear stays off the board and Settle
// returns false.
INSTANTIATE_TEST_SUITE_P(
    Arrivals, GearArrivalTest,
    testing::Values(ArrivalCase{"MergesFirst", ItemNames::GearCaveman,
                                "Spinner . Caveman ProductionThree . .",
                                "Spinner . Caveman*2 ProductionThree . ."},
                    ArrivalCase{"JoinsTheChainThatWorks", ItemNames::GearProductionThree,
                                ". - Spinner Caveman . .", ". - Spinner Caveman ProductionThree ."},
                    ArrivalCase{"AvoidsFrost", ItemNames::GearCaveman, "Spinner ProductionThree Frosty - . .",
                                "Spinner ProductionThree Frosty - Caveman ."},
                    ArrivalCase{"WaitsForAPlaceThatStays", ItemNames::GearCaveman,
                                "Spinner ProductionThree Falling Frosty - -",
                                "Spinner ProductionThree Falling Frosty - -"}),
    [](const auto& info) { return info.param.Name; });

}  // namespace ombrik
