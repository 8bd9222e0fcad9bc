#pragma once

#include "platform/motion/Ease.h"
#include "platform/scene/Component.h"

namespace ombrik {

class GearController;
class Material;

// How a merge looks. A part of a gear's template; gears without it use the values here.
class GearMergeSettings : public Component {
    DESCRIBED_CLASS(GearMergeSettings, Component)

public:
    // The merged gear grows, trembles and shrinks back.
    struct MergePopAnimationSettings {
        DESCRIBED_RECORD(MergePopAnimationSettings)
        float ScaleUpTarget = 1.3f;
        float ScaleUpDuration = 0.2f;
        Easing ScaleUpEase = Ease::OutBack;
        float ShakeDuration = 0.2f;
        float ShakeStrength = 0.15f;
        int ShakeVibrato = 10;
        float ScaleDownDuration = 0.2f;
        Easing ScaleDownEase = Ease::InBack;
    };
    // The gears around it jump, those next to it first.
    struct MergeWaveAnimationSettings {
        DESCRIBED_RECORD(MergeWaveAnimationSettings)
        float WaveStartDelay = 0;
        float Ring1ScaleTarget = 1.15f;
        float SecondWaveStartDelay = 0.05f;
        float Ring2ScaleTarget = 1.08f;
    };

    static const GearMergeSettings& Of(const GearController& gear);

    float IconGridSpacingPercentage = 0.75f;  // of an icon's width
    float IconScaleMultiplier = 1;
    float HighlightScale = 1.2f;
    float HighlightScaleInDuration = 0.2f;
    float HighlightScaleOutDuration = 0.15f;
    // A partner leans towards the gear in the player's hand, most of all between these distances.
    float MagnetActivationRadius = 4;
    float MagnetActivationFadeRange = 1;
    float MagnetMaxStrengthDistance = 1;
    float MagnetMaxOffset = 0.25f;
    float MagnetLerpSpeed = 8;
    Ref<SceneObject> Merge1Vfx, Merge2Vfx, Merge4Vfx;
    Ref<SceneObject> LargestHint;  // over a gear that grows no further
    Ref<Material> SuperIconMaterial;
    float MergeOutlineFlashDuration = 1.5f;
    MergePopAnimationSettings Merge1Pop, Merge2Pop, Merge4Pop;
    MergeWaveAnimationSettings MergeWave1, MergeWave2, MergeWave4;
};

}  // namespace ombrik
