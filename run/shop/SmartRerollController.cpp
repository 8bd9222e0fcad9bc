/*
 * Decides when the reroll button draws attention to itself and whether a visit still has free
 * rerolls left. BeginVisit arms either the highlight or the punch if enough fights have passed
 * since the last manual reroll. Refresh then works out whether a prompt fits the current coins and
 * button, and Tick, which reads the clock, plays the punches and ends the highlight. A manual
 * reroll or the end of the visit disarms both until the next BeginVisit.
 */
#include "run/shop/SmartRerollController.h"

#include <utility>

#include "framework/RemoteConfigService.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/rules/IMode.h"
#include "run/shop/RerollButton.h"
#include "run/shop/RerollVariants.h"

namespace ombrik {

namespace {

int lastManualRerollWave = 0;  // the same for all shops of a run
const ResetHook forgetReroll([] { lastManualRerollWave = 0; });

Ref<ABTestingSmartReroll> Config() { return GetRemoteConfiguration<ABTestingSmartReroll>(); }

// Without a mode, the level alone decides.
bool IsExcluded(const IMode* mode) {
    return !Config()->IsUnlocked(PlayerLevel()) || (mode && mode->Kind() == GameplayMode::Tower);
}

void Restart(const Ref<SceneObject>& object) {
    if (!object) return;
    object->SetActive(false);
    object->SetActive(true);
}

}  // namespace

void SmartRerollController::BeginVisit() {
    _freeAutoRerollCount = 0;
    const int fight = GameProgressManager::Instance()->FightIndex();
    // Without this, a last reroll at fight 12 and a new run at fight 1 would give a difference of
    // -11, and the shop would count as fresh for a long time.
    if (fight < lastManualRerollWave) lastManualRerollWave = 0;  // a new run has begun
    const auto config = Config();
    // With a threshold of 3, a reroll at fight 4 makes the shop stale from fight 7 on. A run
    // without a manual reroll counts from 0.
    const bool isStale = fight - lastManualRerollWave >= config->StaleShopWaveThreshold;
    _punchEligible = false;
    _punchArmed = config->EnableRerollPunch && isStale;
    // The punch takes precedence, so the two are never armed together.
    _highlightArmed = config->EnableRerollHighlight && !config->EnableRerollPunch && isStale;
}

void SmartRerollController::StartHighlightDelay() {
    _highlightDelayPending = true;
    _highlightShowTime = Clock::UnscaledTime() + Config()->HighlightDelay;
}

// Gives true once per StartHighlightDelay. Until then CanPrompt refuses, so a Refresh is needed
// afterwards to bring up the prompt.
bool SmartRerollController::TryCompleteHighlightDelay() {
    if (!_highlightDelayPending || Clock::UnscaledTime() < _highlightShowTime) return false;
    _highlightDelayPending = false;
    return true;
}

bool SmartRerollController::CanPrompt(const Ref<RerollButton>& button, const IMode* mode, int coins,
                                      int cheapestGearCost) const {
    if (_highlightDelayPending || !button || !button->IsInteractable()) return false;
    const int cost = button->CurrentCost();
    // A reroll that costs nothing isn't advertised. Otherwise the player must still afford a gear
    // afterwards: with a reroll at 10 and the cheapest gear at 25, he needs 35 coins.
    return cost > 0 && coins >= cheapestGearCost + cost && !IsExcluded(mode);
}

void SmartRerollController::Refresh(const Ref<RerollButton>& button, const IMode* mode, int coins,
                                    int cheapestGearCost) {
    if (!_highlightArmed && !_punchArmed) return;
    const bool canPrompt = CanPrompt(button, mode, coins, cheapestGearCost);
    SetHighlight(button, _highlightArmed && canPrompt);
    // The first punch is due as soon as prompting becomes possible. Further calls in that state
    // leave the time alone, or frequent coin changes would upset the interval.
    if (canPrompt && !_punchEligible) _nextPunchTime = Clock::UnscaledTime();
    _punchEligible = canPrompt;
}

void SmartRerollController::SetHighlight(const Ref<RerollButton>& button, bool isShown) {
    if (button) button->SetHighlighted(isShown);
    // The button is set each time, but the timer and the tooltip react just to a change. So
    // repeated calls don't prolong the highlight.
    if (std::exchange(_highlightShown, isShown) == isShown) return;
    if (isShown) {
        _highlightHideTime = Clock::UnscaledTime() + Config()->HighlightDurationSeconds;
        Restart(_rerollTooltip);
    } else if (_rerollTooltip && _rerollTooltip->IsActive()) {
        _rerollTooltip->GetComponent<Animator>()->SetTrigger("Out");
    }
}

void SmartRerollController::Tick(const Ref<RerollButton>& button) {
    const double now = Clock::UnscaledTime();
    if (_highlightShown && now >= _highlightHideTime) {
        // Disarmed first, so that the next Refresh doesn't show it again in this visit.
        _highlightArmed = false;
        SetHighlight(button, false);
    }
    if (_punchArmed && _punchEligible && now >= _nextPunchTime && button && button->IsInteractable()) {
        button->PlayPunch();
        _nextPunchTime = now + Config()->RerollPunchInterval;
    }
}

void SmartRerollController::StopPrompts(const Ref<RerollButton>& button) {
    _highlightArmed = _punchArmed = _punchEligible = false;
    SetHighlight(button, false);
    if (button) button->StopPunch();
}

void SmartRerollController::NoteManualReroll(const Ref<RerollButton>& button) {
    lastManualRerollWave = GameProgressManager::Instance()->FightIndex();
    StopPrompts(button);
}

void SmartRerollController::EndVisit(const Ref<RerollButton>& button) {
    _highlightDelayPending = false;
    StopPrompts(button);
    for (const auto& hint : {_rerollTooltip, _freeRerollToast}) {
        if (hint) hint->SetActive(false);
    }
}

bool SmartRerollController::CanFreeAutoReroll(const IMode* mode) const {
    const auto config = Config();
    return config->EnableAutoRerollOnAllBought && _freeAutoRerollCount < config->AutoRerollMaxPerShopOpen &&
           !IsExcluded(mode);
}

// Call this when the free reroll really takes place, as it uses up one of the visit's allowance;
// CanFreeAutoReroll merely asks.
bool SmartRerollController::TryConsumeFreeAutoReroll(const IMode* mode) {
    if (!CanFreeAutoReroll(mode)) return false;
    ++_freeAutoRerollCount;
    return true;
}

void SmartRerollController::ShowToast() { Restart(_freeRerollToast); }

}  // namespace ombrik
