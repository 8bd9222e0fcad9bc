/*
 * Lists the fields of the scene's settings for their description, and tells which cells disappear
 * with the removed rows and columns.
 */
#include "tutorial/FtueCinematicConfigSO.h"

#include <algorithm>

#include "items/definitions/ScriptableTroop.h"
#include "platform/data/Describe.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(FtueCinematicConfigSO::Beat, Cell, DelayBefore, Emphasis, ImpactVfxOverride)
DESCRIBE(FtueCinematicConfigSO, Destroyer, WalkInSeconds, SettleSeconds, WalkOutSeconds, OffScreenMargin,
         StopXOffset, SingleAttack, WindUpSeconds, EmphasisExtraDelay, BetweenBeatsSeconds, TargetVfx,
         TargetVfxDelay, ImpactVfx, ImpactVfxLifetime, UseLetterbox, LetterboxBarFraction,
         LetterboxSlideSeconds, Beats, DestroyAllButSurvivors, SurvivingCells, RemovedRows, RemovedColumns,
         ScreenFadeColor, ScreenFadeSeconds, ScreenHoldSeconds)

bool FtueCinematicConfigSO::IsRemovedCell(ombrik::Cell cell) const {
    // Either match is enough. With row 2 and column 5 removed, the cells (0, 2) and (5, 7) go, but
    // (2, 5) stays. Empty lists remove nothing.
    return std::ranges::find(RemovedRows, cell.Y) != RemovedRows.end() ||
           std::ranges::find(RemovedColumns, cell.X) != RemovedColumns.end();
}

}  // namespace ombrik
