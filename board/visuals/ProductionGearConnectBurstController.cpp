/*
 * Collects board and drag events as they come and acts on them once per frame in LateUpdate. A
 * plain drop schedules its burst straight away, whereas a merge first waits for the scale effect
 * of the gear to end. Scheduling spreads waves over the chain and gives each peg a time to play,
 * and the last step plays those that are due. The events and the three steps communicate only
 * through the member lists.
 */
#include <algorithm>
#include <utility>
#include <vector>

#include "board/gear/IGearHolder.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/production/GearSpawnerFillAnimator.h"
#include "board/visuals/ChainWaves.h"
#include "common/config/BoardVariants.h"
#include "platform/core/Clock.h"
#include "platform/core/Event.h"
#include "platform/data/Describe.h"
#include "platform/scene/Component.h"

namespace ombrik {

namespace {

// Also false for a null gear, so callers need no check of their own.
bool IsProductionGear(const Ref<GearController>& gear) {
    return gear && gear->Owner()->GetComponent<ProductionGearsVisualsAB>();
}

}  // namespace

// Instead of lines between gears: a production gear that is put down or merged sends a burst through its chain.
class ProductionGearConnectBurstController : public Component {
    DESCRIBED_CLASS(ProductionGearConnectBurstController, Component)

public:
    void OnEnabled() override { StartRoutine(Begin()); }
    // Clears all that is pending, so that no old drop or burst plays when the component is enabled
    // again.
    void OnDisabled() override {
        _dragStartHolders.clear();
        _pendingDrops.clear();
        _scheduledBursts.clear();
        _changedPegsThisFrame.clear();
        _pendingMergeBursts.clear();
        _hasPendingMergeDrop = false;
        _boardChange = {};
        _drag = {};
    }
    // The order matters: drops read the pegs changed in this frame before they are cleared, and
    // bursts are scheduled before due ones play, so wave 0 of a plain drop shows in the same
    // frame.
    void LateUpdate() override {
        ProcessDrops();
        ProcessMergeBursts();
        PlayDueBursts();
        _changedPegsThisFrame.clear();
    }

private:
    struct ScheduledBurst {
        Ref<GearPeg> Peg;
        double PlayTime;
    };
    using Drop = std::pair<Ref<GearController>, Ref<IGearHolder>>;  // a gear, and where it was dragged from

    Routine Begin() {
        co_await wait::Until([] { return bool(GearGridController::Instance()); });
        const auto board = GearGridController::Instance();
        _boardChange =
            board->OnGearChangedOnBoard.Add(this, &ProductionGearConnectBurstController::BoardChanged);
        _drag =
            board->OnAnyGearDragStateChanged.Add(this, &ProductionGearConnectBurstController::DragChanged);
    }
    void BoardChanged(Ref<GearController> gear) {
        // Kept for this frame only, in case a merge is reported in it too; otherwise LateUpdate
        // throws them away.
        if (IsProductionGear(gear) && gear->CurrentPeg()) _changedPegsThisFrame.push_back(gear->CurrentPeg());
    }
    void DragChanged(GearController& gear, bool isDragged) {
        if (!IsProductionGear(&gear)) return;
        const auto start = std::ranges::find(_dragStartHolders, Ref<GearController>(&gear), &Drop::first);
        if (isDragged) {
            // A repeated start keeps the first holder, so the comparison in ProcessDrops is with
            // the place where the drag really began.
            if (start == _dragStartHolders.end())
                _dragStartHolders.emplace_back(&gear, gear.CurrentGearHolder());
            return;
        }
        if (start == _dragStartHolders.end()) return;
        // After a merge the dragged gear isn't used to find the place; the pegs changed in the
        // same frame tell where the burst starts. This relies on the placement result being set
        // before the drag end is reported.
        if (gear.PlacementModule().LastResult() == PlacementResult::Merge)
            _hasPendingMergeDrop = true;
        else
            _pendingDrops.push_back(*start);
        _dragStartHolders.erase(start);
    }
    void ProcessDrops() {
        // Both are emptied before the configuration is asked, so nothing piles up while bursts are
        // switched off.
        const auto drops = std::exchange(_pendingDrops, {});
        const bool hasMerge = std::exchange(_hasPendingMergeDrop, false);
        if ((drops.empty() && !hasMerge) || !ABTestingProductionGearsVisualsConfig::IsConnectBurstEnabled())
            return;
        for (const auto& [gear, start] : drops) {
            const auto peg = gear ? gear->CurrentPeg() : nullptr;
            // A gear put back on the peg it came from causes no burst, nor does one that ended up
            // off the pegs.
            if (peg && start != Ref<IGearHolder>(peg)) ScheduleBurstWaves(*peg);
        }
        if (hasMerge) std::ranges::copy(_changedPegsThisFrame, std::back_inserter(_pendingMergeBursts));
    }
    // Waits until the merged gear has stopped jumping.
    void ProcessMergeBursts() {
        // Returning false keeps the peg for the next frame. A peg that has lost its gear meanwhile
        // is dropped without a burst.
        std::erase_if(_pendingMergeBursts, [this](const auto& peg) {
            const auto gear = peg ? peg->GearDisplay() : nullptr;
            if (gear && gear->VisualModule().ScaleEffect().IsPlaying()) return false;
            if (gear) ScheduleBurstWaves(*peg);
            return true;
        });
    }
    void ScheduleBurstWaves(const GearPeg& origin) {
        std::set<Cell> chain;
        for (const auto& peg : GearGridController::Instance()->CollectAllChainPegs(origin))
            chain.insert(peg->Cell);
        // The dropped gear is wave 0. With a delay of 0.1 seconds, a gear two steps away plays 0.2
        // seconds from now.
        for (const auto& [cell, wave] : ChainWaves::Spread({origin.Cell}, chain)) {
            const auto peg = GearGridController::Instance()->TryGetPegFromIndex(cell);
            _scheduledBursts.push_back({peg, Clock::Time() + _waveDelaySeconds * static_cast<float>(wave)});
        }
    }
    void PlayDueBursts() {
        // Entries aren't sorted by time, so all are checked. If the gear has left its peg by then,
        // PlayBurst shows nothing and the entry goes all the same.
        std::erase_if(_scheduledBursts, [this](const ScheduledBurst& burst) {
            if (Clock::Time() < burst.PlayTime) return false;
            ChainWaves::PlayBurst(burst.Peg, _connectBurstVfxPrefab, _vfxContainer, _popScaleUpMultiplier,
                                  _popScaleUpDuration, _popScaleDownDuration);
            return true;
        });
    }

    Ref<SceneObject> _connectBurstVfxPrefab;
    Ref<SceneObject> _vfxContainer;
    float _waveDelaySeconds = 0.1f;
    float _popScaleUpMultiplier = 1.2f;
    float _popScaleUpDuration = 0.1f;
    float _popScaleDownDuration = 0.2f;

    // The first holds drags still going on, the second those that ended without a merge since the
    // last LateUpdate.
    std::vector<Drop> _dragStartHolders, _pendingDrops;
    std::vector<ScheduledBurst> _scheduledBursts;
    std::vector<Ref<GearPeg>> _changedPegsThisFrame, _pendingMergeBursts;
    bool _hasPendingMergeDrop = false;
    ScopedConnection _boardChange, _drag;  // while it is enabled
};
DESCRIBE(ProductionGearConnectBurstController, _connectBurstVfxPrefab, _vfxContainer, _waveDelaySeconds,
         _popScaleUpMultiplier, _popScaleUpDuration, _popScaleDownDuration)

}  // namespace ombrik
