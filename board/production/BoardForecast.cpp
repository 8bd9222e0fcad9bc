#include "board/production/BoardForecast.h"

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

float ForecastProduction(const GearGridController& board, const GearController& gear, const GearPeg& peg) {
    BoardLayout layout(board.AllPegs);
    layout.Put(peg.Cell, const_cast<GearController*>(&gear));
    if (const auto from = gear.CurrentPeg(); from && from->Cell != peg.Cell)
        layout.Put(from->Cell, peg.GearDisplay().Get());
    const GearChains chains(layout, GearSpawnerController::ChainsThatCount());
    float sum = 0;
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            auto* found = layout.GearAt({x, y});
            const auto* spawner = found ? found->As<GearSpawnerController>() : nullptr;
            if (spawner && !spawner->LockModule().IsFrozen())
                sum += spawner->Calculate(chains.At({x, y}), *board.AllPegs[{x, y}]).SpawnsPerSecond;
        }
    }
    return sum;
}

}  // namespace ombrik
