#include "board/visuals/ProductionGearConnectBurstController.h"

#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/production/GearSpawnerFillAnimator.h"
#include "board/visuals/ChainWaves.h"
#include "common/config/BoardVariants.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ProductionGearConnectBurstController, _connectBurstVfxPrefab, _vfxContainer, _waveDelaySeconds,
         _popScaleUpMultiplier, _popScaleUpDuration, _popScaleDownDuration)

namespace {

bool IsProductionGear(const Ref<GearController>& gear) {
    return gear && gear->Owner()->GetComponent<ProductionGearsVisualsAB>();
}

}  // namespace

void ProductionGearConnectBurstController::OnEnabled() { StartRoutine(Begin()); }

Routine ProductionGearConnectBurstController::Begin() {
    co_await wait::Until([] { return bool(GearGridController::Instance()); });
    const auto board = GearGridController::Instance();
    _boardChange = board->OnGearChangedOnBoard.Add(this, &ProductionGearConnectBurstController::BoardChanged);
    _drag = board->OnAnyGearDragStateChanged.Add(this, &ProductionGearConnectBurstController::DragChanged);
}

void ProductionGearConnectBurstController::OnDisabled() {
    _dragStartHolders.clear();
    _pendingDrops.clear();
    _scheduledBursts.clear();
    _changedPegsThisFrame.clear();
    _pendingMergeBursts.clear();
    _hasPendingMergeDrop = false;
    _boardChange = {};
    _drag = {};
}

void ProductionGearConnectBurstController::BoardChanged(Ref<GearController> gear) {
    if (IsProductionGear(gear) && gear->CurrentPeg()) _changedPegsThisFrame.push_back(gear->CurrentPeg());
}

void ProductionGearConnectBurstController::DragChanged(GearController& gear, bool isDragged) {
    if (!IsProductionGear(&gear)) return;
    const auto start = std::ranges::find(_dragStartHolders, Ref<GearController>(&gear), &Drop::first);
    if (isDragged) {
        if (start == _dragStartHolders.end()) _dragStartHolders.emplace_back(&gear, gear.CurrentGearHolder());
        return;
    }
    if (start == _dragStartHolders.end()) return;
    if (gear.PlacementModule().LastResult() == PlacementResult::Merge)
        _hasPendingMergeDrop = true;
    else
        _pendingDrops.push_back(*start);
    _dragStartHolders.erase(start);
}

void ProductionGearConnectBurstController::LateUpdate() {
    ProcessDrops();
    ProcessMergeBursts();
    PlayDueBursts();
    _changedPegsThisFrame.clear();
}

void ProductionGearConnectBurstController::ProcessDrops() {
    const auto drops = std::exchange(_pendingDrops, {});
    const bool hasMerge = std::exchange(_hasPendingMergeDrop, false);
    if ((drops.empty() && !hasMerge) || !ABTestingProductionGearsVisualsConfig::IsConnectBurstEnabled())
        return;
    for (const auto& [gear, start] : drops) {
        const auto peg = gear ? gear->CurrentPeg() : nullptr;
        if (peg && start != Ref<IGearHolder>(peg)) ScheduleBurstWaves(*peg);
    }
    if (hasMerge) std::ranges::copy(_changedPegsThisFrame, std::back_inserter(_pendingMergeBursts));
}

// Waits until the merged gear has stopped jumping.
void ProductionGearConnectBurstController::ProcessMergeBursts() {
    std::erase_if(_pendingMergeBursts, [this](const auto& peg) {
        const auto gear = peg ? peg->GearDisplay() : nullptr;
        if (gear && gear->VisualModule().ScaleEffect().IsPlaying()) return false;
        if (gear) ScheduleBurstWaves(*peg);
        return true;
    });
}

void ProductionGearConnectBurstController::ScheduleBurstWaves(const GearPeg& origin) {
    std::set<Cell> chain;
    for (const auto& peg : GearGridController::Instance()->CollectAllChainPegs(origin))
        chain.insert(peg->Cell);
    for (const auto& [cell, wave] : ChainWaves::Spread({origin.Cell}, chain)) {
        const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell);
        _scheduledBursts.push_back({peg, Clock::Time() + _waveDelaySeconds * static_cast<float>(wave)});
    }
}

void ProductionGearConnectBurstController::PlayDueBursts() {
    std::erase_if(_scheduledBursts, [this](const ScheduledBurst& burst) {
        if (Clock::Time() < burst.PlayTime) return false;
        ChainWaves::PlayBurst(burst.Peg, _connectBurstVfxPrefab, _vfxContainer, _popScaleUpMultiplier,
                              _popScaleUpDuration, _popScaleDownDuration);
        return true;
    });
}

}  // namespace ombrik
