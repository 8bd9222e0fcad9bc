/*
 * Gives two gears their share in the score of a chain: one multiplies by a factor found under its
 * gear name, the other adds an amount that grows with the gears tagged VoidStone in its chain.
 * That count is renewed lazily: a board change only marks it stale, and the next Update or an
 * earlier request for the score counts again.
 */
#include "board/pieces/ScoreGears.h"

#include <algorithm>

#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "items/balancing/DataProvider.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(MultiplierGearController)
DESCRIBE(VoidGearController, _incrementPerAttached, (_displayText, Optional), (_textAnimator, Optional))

void MultiplierGearController::OnCreated() {
    GearController::OnCreated();
    if (const auto* data = GetDataProvider()->Gears().TryGet<MultiplierComponent>(gearName))
        MultiplierData = *data;
}

std::unique_ptr<GearScoreModule> MultiplierGearController::CreateScoreModule() {
    return std::make_unique<MultiplierScoreModule>(*this);
}

std::unique_ptr<GearScoreModule> VoidGearController::CreateScoreModule() {
    return std::make_unique<VoidScoreModule>(*this);
}

void VoidGearController::OnFirstFrame() {
    GearController::OnFirstFrame();
    Refresh();
}

void VoidGearController::Update() {
    GearController::Update();
    if (_pendingRefresh) DoRefresh();
}

void VoidGearController::DoRefresh() {
    // Cleared first, so that a mark set while this runs survives until the next Update.
    _pendingRefresh = false;
    const int previous = _numTouching;
    _numTouching = 0;
    if (CurrentPeg()) {
        const auto pegs = GearGridController::Instance()->CollectAllChainPegs(*CurrentPeg());
        _numTouching = static_cast<int>(std::ranges::count_if(
            pegs, [](const auto& peg) { return peg->GearDisplay()->Owner()->Tag() == "VoidStone"; }));
    }
    // Only a changed count is announced; a refresh that follows from the announcement finds the
    // same count and ends there.
    if (previous != _numTouching) {
        if (_textAnimator) _textAnimator->SetTrigger(_numTouching > previous ? "Increment" : "Deincrement");
        GearGridController::BoardHasChanged();
    }
    // Shows four times the value: three stones at 0.25 give 0.75, shown as 3.
    if (_displayText) _displayText->SetText(std::to_string(RoundToInt(GetValue() * 4)));
}

float VoidGearController::GetValue() const {
    return std::max(_incrementPerAttached * static_cast<float>(_numTouching), 0.0f);
}

float VoidScoreModule::GetScoreValue(float current) {
    // The score may be asked for before Update has run, and would otherwise use the old count.
    if (_gear.IsRefreshPending()) _gear.DoRefresh();
    return current + _gear.GetValue();
}

}  // namespace ombrik
