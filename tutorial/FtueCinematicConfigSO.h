#pragma once

#include <vector>

#include "board/grid/Cell.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;
class ScriptableTroop;

// How a destroyer robs a new player of his gears between two waves. Without one the attacks come from
// nowhere.
class FtueCinematicConfigSO : public Asset {
    DESCRIBED_CLASS(FtueCinematicConfigSO, Asset)

public:
    struct Beat {
        DESCRIBED_RECORD(Beat)

        ombrik::Cell Cell;
        float DelayBefore = 0.2f;
        bool Emphasis = false;
        Ref<SceneObject> ImpactVfxOverride;
    };

    bool ShrinksBoard() const { return !RemovedRows.empty() || !RemovedColumns.empty(); }
    bool IsRemovedCell(ombrik::Cell cell) const;

    Ref<ScriptableTroop> Destroyer;
    float WalkInSeconds = 1.2f;
    float SettleSeconds = 0.3f;
    float WalkOutSeconds = 1.1f;
    float OffScreenMargin = 4;  // beyond the right edge of the picture, and
    float StopXOffset = 1.5f;   // inside it

    bool SingleAttack = false;  // one blow for all beats
    float WindUpSeconds = 0.4f;
    float EmphasisExtraDelay = 0.4f;
    float BetweenBeatsSeconds = 0.4f;
    Ref<SceneObject> TargetVfx;  // marks what is going to be hit
    float TargetVfxDelay = 0;    // from the beginning of the wind-up
    Ref<SceneObject> ImpactVfx;
    float ImpactVfxLifetime = 1;

    bool UseLetterbox = true;
    float LetterboxBarFraction = 0.08f;
    float LetterboxSlideSeconds = 0.6f;

    std::vector<Beat> Beats;  // these first, then what the next lines add
    bool DestroyAllButSurvivors = false;
    std::vector<ombrik::Cell> SurvivingCells;
    std::vector<int> RemovedRows, RemovedColumns;  // their pegs go too

    Color ScreenFadeColor{0, 0, 0, 1};  // while the board moves together
    float ScreenFadeSeconds = 0.4f;
    float ScreenHoldSeconds = 0.2f;
};

}  // namespace ombrik
