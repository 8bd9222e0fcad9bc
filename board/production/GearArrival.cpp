/*
 * Finds a place for a gear by itself: first a partner to merge with, then the free peg with the
 * best forecast, and in SettleAnywhere a random one as the last resort. Both searches only compare
 * forecasts, and the gear moves or merges once the choice is made.
 */
#include "board/production/GearArrival.h"

#include <utility>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearMergeModule.h"
#include "board/production/BoardForecast.h"
#include "platform/data/Numbers.h"

namespace ombrik {

namespace {

Ref<GearController> FindPartner(const GearGridController& board, GearController& gear) {
    Ref<GearController> best;
    float most = 0;
    board.ForEachGear([&](GearController& other) {
        if (&other == &gear || other.CurrentPeg()->HarmsItsGear() ||
            !gear.MergeModule().EvaluateMerge(&other))
            return;
        const float production = ForecastMerge(board, gear, other);
        // The first candidate is taken even if its forecast is 0, and a tie keeps the earlier one.
        if (best && production <= most) return;
        best = &other;
        most = production;
    });
    return best;
}

Ref<GearPeg> FindPlace(const GearGridController& board, GearController& gear) {
    Ref<GearPeg> best;
    std::pair<int, std::size_t> most;
    for (const auto& peg : board.GetFreePegs()) {
        if (peg->HarmsItsGear()) continue;
        // Where it changes nothing yet it had better touch others than lie in a corner.
        const std::pair worth(RoundToInt(1000 * ForecastProduction(board, gear, *peg)),
                              GearGridControllerHelpers::GetAdjacentGears(board.AllPegs, *peg).size());
        // Pairs compare production first: 1.2341 and 1.2344 both become 1234, so a peg with 3
        // neighbours beats one with 2. A full tie keeps the earlier peg.
        if (best && worth <= most) continue;
        best = peg;
        most = worth;
    }
    return best;
}

}  // namespace

bool GearArrival::Settle(GearGridController& board, GearController& gear) {
    // A possible merge wins even if a free peg would produce more.
    if (const auto partner = FindPartner(board, gear)) {
        gear.MergeModule().Merge(*partner);
        return true;
    }
    const auto peg = FindPlace(board, gear);
    if (peg) gear.SetCurrentGearHolder(peg);
    return bool(peg);
}

bool GearArrival::SettleAnywhere(GearGridController& board, GearController& gear) {
    return Settle(board, gear) || board.TryPlaceGearRandomly(&gear, true);
}

}  // namespace ombrik
