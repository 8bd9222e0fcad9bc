/*
 * Runs three gears whose state changes in play: one breaks after a number of turns, one turns only
 * while its neighbours bring enough power, and one pays coins once it has thawed. Each plugs its
 * rules into the common gear through a module that it creates itself. The heavy gear has the
 * longest path: a pending update leads to Check, which settles all heavy gears of the board
 * together, shows its own progress and refreshes the board if any of them started or stopped.
 * GearProgressBar smooths the displayed progress of the first two.
 */
#include "board/pieces/ProgressGears.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/IsInCombat.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearScoreModule.h"
#include "board/pieces/CoinPayout.h"
#include "board/production/ProductionVariants.h"
#include "board/production/SpawnerProductionCalculator.h"
#include "common/components/AudioSourceVariable.h"
#include "common/localization/Localization.h"
#include "common/names/ItemNames.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearBreakableController, (_fillSlider, Optional), (_breakSource, Optional),
         (_fillPercentText, Optional), (_displayAnim, Optional), _numberRotationsRequired)
DESCRIBE(GearHeavyController, _requiredWeight, (_fillSlider, Optional), (_fillPercentText, Optional),
         (_activeObject, Optional))
DESCRIBE(GearSpecialIncomeControlller, (_descriptionPopup, Optional), OnPayout)

namespace {

class BreakableRotationModule : public GearRotationModule {
public:
    explicit BreakableRotationModule(GearBreakableController& gear) : GearRotationModule(gear), _gear(gear) {}
    void Rotate(float rotation, const Ref<GearPeg>& previousPeg, bool isAccepted) override {
        GearRotationModule::Rotate(rotation, previousPeg, isAccepted);
        const bool isInCombat = IsInCombat();
        // A turn wears the gear out if it happens in combat, the gear stands on a peg, and the
        // turn came from a peg that holds a gear.
        if (isInCombat && _gear.CurrentPeg() && previousPeg && previousPeg->GearDisplay())
            _gear.CountRotation();
    }

private:
    GearBreakableController& _gear;
};

class BreakableVisualModule : public GearVisualModule {
public:
    explicit BreakableVisualModule(GearBreakableController& gear) : GearVisualModule(gear), _gear(gear) {}
    void BreakThis() override {
        GearVisualModule::BreakThis();
        _gear.PlayBreakSound();
    }

private:
    GearBreakableController& _gear;
};

// The gear's own lock must not cut it off from the chain whose power could unlock it.
class HeavyVariableStateModule : public GearVariableStateModule {
public:
    using GearVariableStateModule::GearVariableStateModule;
    void CheckVariableStates() override {
        const bool isBlocked = !Gear.LockModule().CanRotate();
        // If the gear can turn once its own blocker is lifted, nothing else was holding it. The
        // base check runs in that state and sees it as part of the chain; afterwards the blocker
        // returns.
        Gear.LockModule().RemoveRotationBlocker(&Gear);
        const bool wasItself = isBlocked && Gear.LockModule().CanRotate();
        GearVariableStateModule::CheckVariableStates();
        if (wasItself) Gear.LockModule().AddRotationBlocker(&Gear);
    }
};

// This gear never turns grey.
class SpecialIncomeVariableStateModule : public GearVariableStateModule {
public:
    using GearVariableStateModule::GearVariableStateModule;
    // Leaves out the base check on purpose, since that could set another target.
    void CheckVariableStates() override { Gear.targetGrayscale = 0; }
};

}  // namespace

void GearProgressBar::Follow(float target01, const Ref<SceneObject>& bar, const Ref<WorldText>& text,
                             bool roundsDown) {
    // Bar and text are touched only while the value moves. The exact comparison works because the
    // value is set to the target itself at the end.
    if (_value == target01) return;
    // Covers a share of the remaining way: at 0.02 s per frame, 16 percent, so from 0 towards 1 it
    // goes to 0.16 and then to about 0.294. The clamp keeps frames longer than 0.125 s from
    // overshooting.
    const float step = (target01 - _value) * Clamp01(8 * Clock::DeltaTime());
    _value = std::abs(target01 - _value) < 0.001f ? target01 : _value + step;
    if (bar) bar->SetLocalScale({_value, 1, 1});
    // Rounding down shows 99.6 as 99%, so a bar that uses it doesn't claim to be full too early;
    // otherwise it would read 100%.
    const float percent = _value * 100;
    if (text) text->SetText(std::to_string(roundsDown ? FloorToInt(percent) : RoundToInt(percent)) + "%");
}

// Breakable

std::unique_ptr<GearRotationModule> GearBreakableController::CreateRotationModule() {
    return std::make_unique<BreakableRotationModule>(*this);
}
std::unique_ptr<GearVisualModule> GearBreakableController::CreateVisualModule() {
    return std::make_unique<BreakableVisualModule>(*this);
}

std::string GearBreakableController::Peculiarity() const {
    return Localization::GetTranslation("l_gear_wears");
}

void GearBreakableController::PlayBreakSound() const {
    if (_breakSource) _breakSource->Play();
}

void GearBreakableController::CountRotation() {
    // Tests for equality, so turns counted beyond the limit don't break the gear again.
    if (++_numberRotations == _numberRotationsRequired) VisualModule().BreakThis();
}

void GearBreakableController::OnFirstFrame() {
    GearController::OnFirstFrame();
    GearData.Cost = 0;  // nobody buys what wears out
    // Called by hand, so that the animator matches the phase in which the gear appears.
    StateChanged(GameStateManager::Instance()->CurrentGameState());
}

void GearBreakableController::StateChanged(GameState state) {
    GearController::StateChanged(state);
    if (_displayAnim) _displayAnim->SetBool("Negative Active", state != GameState::Combat);
}

void GearBreakableController::Update() {
    GearController::Update();
    // The casts avoid a division of integers: 3 of 4 turns give 0.75, not 0.
    const float progress =
        static_cast<float>(_numberRotations) / static_cast<float>(_numberRotationsRequired);
    _progress.Follow(progress, _fillSlider, _fillPercentText, true);
}

// Heavy

std::unique_ptr<GearVariableStateModule> GearHeavyController::CreateVariableStateModule() {
    return std::make_unique<HeavyVariableStateModule>(*this);
}

void GearHeavyController::OnFirstFrame() {
    GearController::OnFirstFrame();
    RotationModule().SetWiggleOnFailedRotation(true);
}

void GearHeavyController::Update() {
    GearController::Update();
    _progress.Follow(_targetProgress01, _fillSlider, _fillPercentText, false);
}

void GearHeavyController::LateUpdate() {
    GearController::LateUpdate();
    // Several requests within a frame lead to one check here. The flag is cleared first, so a
    // request raised during the check is kept for the next frame.
    if (!std::exchange(_pendingValueUpdate, false)) return;
    StartRoutine(DelayCheck());
    Check();
}

// Adds or removes just the blocker under this gear's name. Others stay, so CanRotate may still be
// false after LetTurn(true).
void GearHeavyController::LetTurn(bool turns) {
    if (turns)
        LockModule().RemoveRotationBlocker(this);
    else
        LockModule().AddRotationBlocker(this);
}

// Decides for all heavy gears of the layout which may turn, and leaves their blockers set
// accordingly. The result holds whether each could turn before, for Check to compare.
std::vector<GearHeavyController::Standing> GearHeavyController::Settle(const BoardLayout& layout) {
    std::vector<Standing> all;
    for (int x = 0; x < layout.Columns(); ++x) {
        for (int y = 0; y < layout.Rows(); ++y) {
            auto* const gear = layout.GearAt({x, y});
            if (auto* const heavy = gear ? gear->As<GearHeavyController>() : nullptr)
                all.push_back({heavy, {x, y}, heavy->LockModule().CanRotate()});
        }
    }
    // Starts with all of them released, since heavy gears may pass power on to each other. If they
    // started blocked, two that need each other would both stay still.
    for (const Standing& each : all) each.Gear->LetTurn(true);
    // One that stops may take from others the power that they need: repeated until nothing changes.
    bool hasChanged = true;
    // Suppose A needs 10 and gets 12 through B, while B needs 20 and gets 8. The first round may
    // accept A before B stops, and the second weighs A again without B. The limit, at most 4
    // rounds for 3 gears, ends the loop even if the results keep changing.
    for (std::size_t round = 0; hasChanged && round <= all.size(); ++round) {
        hasChanged = false;
        for (const auto& [gear, place, _] : all) {
            const bool turned = gear->LockModule().CanRotate();
            gear->LetTurn(true);
            // Built anew for each gear, because earlier decisions change which gears turn. The
            // gear itself is released beforehand, or its place would not belong to a turning
            // chain.
            const GearChains chains(layout, ChainKind::Turning);
            gear->LetTurn(gear->Weight(chains.At(place)) >= gear->_requiredWeight);
            hasChanged |= turned != gear->LockModule().CanRotate();
        }
    }
    return all;
}

// Checks once more when all other gears have been updated.
Routine GearHeavyController::DelayCheck() {
    co_await wait::NextFrame();
    Check();
}

void GearHeavyController::Check() {
    const auto board = GearGridController::Instance();
    const auto all = Settle(BoardLayout(board->AllPegs));
    // Settle may have blocked this gear again; it has to be released for the chain to include it
    // while it is weighed.
    LockModule().RemoveRotationBlocker(this);
    const auto peg = CurrentPeg();
    const float weight = peg ? Weight(board->ChainOf(*peg, ChainKind::Turning)) : 0;
    // Negative power counts as none. With 20 required, 15 gives 0.75, and 25 is clamped to exactly
    // 1, which the comparison below relies on.
    _targetProgress01 = Clamp01(std::max(weight, 0.0f) / _requiredWeight);
    const bool isMoving = _targetProgress01 == 1;
    if (baseReferenceContainer->Anim) baseReferenceContainer->Anim->SetBool("Active", isMoving);
    if (_activeObject) _activeObject->SetActive(isMoving);
    if (!isMoving) {
        LockModule().AddRotationBlocker(this);
        VariableStateModule().OnGearChanged();
    }
    // A heavy gear adds nothing to the score of its chain.
    if (ScoreModule().ScoreValue() != 0) ScoreModule().SetScoreValue(0);
    const auto hasChanged = [](const Standing& each) {
        return each.Turned != each.Gear->LockModule().CanRotate();
    };
    // Asked at the end, when this gear's own blocker is final too. Without a change the rest of
    // the board needs no refresh.
    if (std::ranges::none_of(all, hasChanged)) return;
    // Gears that have been updated already have to do it again: their chains are others now.
    board->UpdateAllSpawners();
    board->ForEachGear([](GearController& gear) { gear.VariableStateModule().OnGearChanged(); });
}

// The power that its neighbours would bring if it turned. Spinners right beside it don't count.
float GearHeavyController::Weight(const GearChain& chain) const {
    // A frozen gear gets no weight, so it shows no progress either.
    if (LockModule().IsFrozen()) return 0;
    std::vector<GearScoreModule*> scores;
    for (const auto& gear : chain.Gears) {
        // Its own score is left out, since the weight is what the others bring.
        if (gear.Get() != this) scores.push_back(&gear->ScoreModule());
    }
    const float score = SpawnerProductionCalculator::SumUp(std::move(scores));
    static const ABTestingProductionGearDisplay plain;
    float weight = 0;
    // Each spinner contact with another gear yields an output for the same summed score, and the
    // outputs add up: contacts worth 6 and 4 weigh 10.
    for (const SpinnerContact& contact : chain.Contacts) {
        if (contact.Gear.Get() != this)
            weight += SpawnerProductionCalculator::CalculateOutput(contact, score, plain);
    }
    return weight;
}

// Special income

std::unique_ptr<GearVariableStateModule> GearSpecialIncomeControlller::CreateVariableStateModule() {
    return std::make_unique<SpecialIncomeVariableStateModule>(*this);
}

void GearSpecialIncomeControlller::OnFirstFrame() {
    GearController::OnFirstFrame();
    _payout = CoinPayoutOf(gearName);
    LockModule().OnFrozenStatusChanged.Add(this, &GearSpecialIncomeControlller::FrozenStatusChanged);
}

void GearSpecialIncomeControlller::FrozenStatusChanged(bool isFrozen) {
    // Reacts to the first thaw alone; freezing and thawing the gear later neither opens the popup
    // nor pays again from here.
    if (isFrozen || _hasUnfrozen) return;
    // Set before PayIfDue, which does nothing without it.
    _hasUnfrozen = true;
    if (_descriptionPopup) _descriptionPopup->SetActive(true);
    PayIfDue();
}

// Its cage may have been bought since the run was written down.
void GearSpecialIncomeControlller::SetWear(int wear) { _hasUnfrozen = wear != 0 || !LockModule().IsFrozen(); }

void GearSpecialIncomeControlller::StateChanged(GameState state) {
    GearController::StateChanged(state);
    PayIfDue();
}

void GearSpecialIncomeControlller::PayIfDue() {
    // Due when the gear thaws in the store and at a change of phase into it. This just sets the
    // trigger; the coins are paid in OnPayout.
    if (_hasUnfrozen && GameStateManager::Instance()->CurrentGameState() == GameState::Store)
        baseReferenceContainer->Anim->SetTrigger("Payout");
}

void GearSpecialIncomeControlller::OnPayout() {
    PayCoins(*this, _payout, ItemNames::GearSpecialIncomeControlller, CoinSource::GENERIC);
}

}  // namespace ombrik
