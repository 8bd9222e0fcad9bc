#pragma once

#include "platform/core/Ref.h"

namespace ombrik {

class IMode;
class RerollButton;
class SceneObject;

// Highlights the reroll button if the player hasn't used it for a while, and rerolls for free when he has bought everything.
class SmartRerollController {
public:
    SmartRerollController() = default;
    SmartRerollController(Ref<SceneObject> freeRerollToast, Ref<SceneObject> rerollTooltip)
        : _freeRerollToast(freeRerollToast), _rerollTooltip(rerollTooltip) {}

    void BeginVisit();
    void StartHighlightDelay();  // call it when the shop has opened
    bool TryCompleteHighlightDelay();
    // Call this when coins or offers have changed.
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
    // In real time since the start of the program.
    double _highlightShowTime = 0, _highlightHideTime = 0, _nextPunchTime = 0;
};

}  // namespace ombrik
