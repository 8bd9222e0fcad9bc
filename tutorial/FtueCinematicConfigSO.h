#pragma once

#include <vector>

#include "board/grid/Cell.h"
#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class SceneObject;
class ScriptableTroop;

// Settings of the scene in which a destroyer takes a new player's gears between two waves. If there is no
// destroyer, the attacks have no visible origin.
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
    float OffScreenMargin = 4;  // distance beyond the right edge of the screen
    float StopXOffset = 1.5f;   // distance inside that edge

    bool SingleAttack = false;  // all beats together are one attack
    float WindUpSeconds = 0.4f;
    float EmphasisExtraDelay = 0.4f;
    float BetweenBeatsSeconds = 0.4f;
    Ref<SceneObject> TargetVfx;  // marks the next target
    float TargetVfxDelay = 0;    // from the beginning of the wind-up
    Ref<SceneObject> ImpactVfx;
    float ImpactVfxLifetime = 1;

    bool UseLetterbox = true;
    float LetterboxBarFraction = 0.08f;
    float LetterboxSlideSeconds = 0.6f;

    std::vector<Beat> Beats;  // played first; the members below add more attacks
    bool DestroyAllButSurvivors = false;
    std::vector<ombrik::Cell> SurvivingCells;
    std::vector<int> RemovedRows, RemovedColumns;  // with their pegs

    Color ScreenFadeColor{0, 0, 0, 1};  // covers the screen while the board is rebuilt
    float ScreenFadeSeconds = 0.4f;
    float ScreenHoldSeconds = 0.2f;
};

}  // namespace ombrik
