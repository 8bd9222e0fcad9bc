/*
 * Describes the fields that shape the look of a merge, and finds the settings that hold for a
 * given gear: its template's own part if there is one, otherwise one shared set of defaults.
 */
#include "board/modules/GearMergeSettings.h"

#include "board/gear/GearController.h"
#include "platform/data/Describe.h"
#include "platform/draw/Material.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearMergeSettings::MergePopAnimationSettings, ScaleUpTarget, ScaleUpDuration, ScaleUpEase,
         ShakeDuration, ShakeStrength, ShakeVibrato, ScaleDownDuration, ScaleDownEase)
DESCRIBE(GearMergeSettings::MergeWaveAnimationSettings, WaveStartDelay, Ring1ScaleTarget,
         SecondWaveStartDelay, Ring2ScaleTarget)
DESCRIBE(GearMergeSettings, IconGridSpacingPercentage, IconScaleMultiplier, HighlightScale,
         HighlightScaleInDuration, HighlightScaleOutDuration, MagnetActivationRadius,
         MagnetActivationFadeRange, MagnetMaxStrengthDistance, MagnetMaxOffset, MagnetLerpSpeed,
         (Merge1Vfx, Optional), (Merge2Vfx, Optional), (Merge4Vfx, Optional), (LargestHint, Optional),
         (SuperIconMaterial, Optional), MergeOutlineFlashDuration, Merge1Pop, Merge2Pop, Merge4Pop,
         MergeWave1, MergeWave2, MergeWave4)

const GearMergeSettings& GearMergeSettings::Of(const GearController& gear) {
    // Static, because the method returns a reference: the defaults have to outlive the call.
    static const GearMergeSettings usual;
    const auto& parts = gear.baseReferenceContainer;
    // The container may be missing as well as the part in it, so both are checked. Use the
    // reference while the gear exists rather than storing it.
    return parts && parts->MergeSettings ? *parts->MergeSettings : usual;
}

}  // namespace ombrik
