#include "board/production/BoardForecast.h"

#include <functional>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/production/GearSpawnerController.h"

namespace ombrik {

namespace {

void ForEachSpawner(const GearGridController& board, GearController& gear, const GearPeg& peg,
                    const std::function<void(GearSpawnerController&, float)>& tell) {
    BoardLayout layout(board.AllPegs);
    layout.Put(peg.Cell, &gear);
    if (const auto from = gear.CurrentPeg(); from && from->Cell != peg.Cell)
        layout.Put(from->Cell, peg.GearDisplay().Get());
    const GearChains chains(layout, GearSpawnerController::ChainsThatCount());
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            auto* found = layout.GearAt({x, y});
            auto* const spawner = found ? found->As<GearSpawnerController>() : nullptr;
            if (spawner && !spawner->LockModule().IsFrozen())
                tell(*spawner, spawner->Calculate(chains.At({x, y}), *board.AllPegs[{x, y}]).SpawnsPerSecond);
        }
    }
}

}  // namespace

float ForecastProduction(const GearGridController& board, GearController& gear, const GearPeg& peg) {
    float sum = 0;
    ForEachSpawner(board, gear, peg, [&](auto&, float production) { sum += production; });
    return sum;
}

void ShowForecast(const GearGridController& board, GearController& held, const Ref<GearPeg>& peg) {
    const auto end = [](GearController& gear) {
        if (const auto spawner = gear.As<GearSpawnerController>()) spawner->ShowForecast({});
    };
    board.ForEachGear(end);
    end(held);
    if (!peg) return;
    ForEachSpawner(board, held, *peg,
                   [](auto& spawner, float production) { spawner.ShowForecast(production); });
}

}  // namespace ombrik
