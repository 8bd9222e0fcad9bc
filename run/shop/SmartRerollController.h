#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class IMode;
class RerollButton;
class SceneObject;

// Points at the reroll button when the player has not used it for long, and gives new offers to whoever has bought all.
class SmartRerollController {
public:
    SmartRerollController() = default;
    SmartRerollController(Ref<SceneObject> freeRerollToast, Ref<SceneObject> rerollTooltip)
        : _freeRerollToast(freeRerollToast), _rerollTooltip(rerollTooltip) {}

    void BeginVisit();
    void StartHighlightDelay();  // the shop is open
    bool TryCompleteHighlightDelay();
    // Coins and offers have changed.
    void Refresh(const Ref<RerollButton>& button, const IMode* mode, int coins, int cheapestGearCost);
    void Tick(const Ref<RerollButton>& button);
    void NoteManualReroll(const Ref<RerollButton>& button);
    void EndVisit(const Ref<RerollButton>& button);

    bool CanFreeAutoReroll(const IMode* mode) const;
    bool TryConsumeFreeAutoReroll(const IMode* mode);
    void ShowToast();

private:
    bool CanPrompt(const Ref<RerollButton>& button, const IMode* mode, int coins, int cheapestGearCost) const;
    void SetHighlight(const Ref<RerollButton>& button, bool isShown);
    void StopPrompts(const Ref<RerollButton>& button);

    Ref<SceneObject> _freeRerollToast, _rerollTooltip;
    int _freeAutoRerollCount = 0;  // in this visit
    bool _highlightArmed = false, _highlightShown = false, _highlightDelayPending = false;
    bool _punchArmed = false, _punchEligible = false;
    // In real time.
    double _highlightShowTime = 0, _highlightHideTime = 0, _nextPunchTime = 0;
};

}  // namespace ombrik
