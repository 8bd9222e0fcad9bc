/*
 * Looks up and controls the sounds of a gear, and describes the fields of the containers to the
 * content system. A sound is found by its GearAudio value; one that isn't listed, or whose entry
 * is null, is passed over in silence, so callers needn't ask first which sounds a gear has.
 */
#include "board/gear/GearReferenceContainers.h"

#include "board/modules/GearMergeSettings.h"
#include "common/components/AudioSourceVariable.h"
#include "common/components/FadeGroup.h"
#include "items/definitions/ScriptableGear.h"
#include "items/views/FactionBonusUIElement.h"
#include "platform/data/Describe.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/draw/WorldText.h"
#include "platform/motion/Animator.h"
#include "platform/scene/SceneObject.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(GearBaseReferenceContainer, GearSpriteRenderer, ScalerRoot, (AssociatedGroup, Optional),
         (EvolveGear, Optional), (EvolveVfxOverride, Optional), (Anim, Optional), OverrideDisplayValue,
         OverrideDisplay, AdditionalPegLocks, AllMotionBlockDirections, (DisplayIcon, Optional),
         (BackgroundDisplayIcon, Optional), (FactionBuffIcon, Optional), (FadeGroup, Optional),
         (ProductionValueText, Optional), (PowerLoadDebugText, Optional), (MergeTierLabel, Optional),
         (MaxBadge, Optional), (MergeHighlightVFX, Optional), (MergeActiveTargetVFX, Optional),
         (LowProductionGlowVFX, Optional), (SuperUnitAuraVfx, Optional), (SoloConnectedGlowVFX, Optional),
         (SpinnerFeedingGlowVFX, Optional), (ChainLinkGlowVFX, Optional), (MergeOutlineSprite, Optional),
         TierRims, (MergeSettings, Optional))
DESCRIBE(GearControllerView)
DESCRIBE(GearAudioReferenceContainer, AllSources)

Ref<AudioSourceVariable> GearAudioReferenceContainer::Find(Audio audio) const {
    // Gives null both for a missing key and for an empty entry, so one test is enough for the
    // callers.
    const auto found = AllSources.find(audio);
    return found == AllSources.end() ? nullptr : found->second;
}

void GearAudioReferenceContainer::TryPlay(Audio audio) const {
    if (const auto source = Find(audio)) source->Play();
}

// Works on the AudioSource of the object that the variable belongs to, so that object has to have
// one.
void GearAudioReferenceContainer::Mute(Audio audio, bool mute) const {
    if (const auto source = Find(audio)) source->Owner()->GetComponent<AudioSource>()->SetMuted(mute);
}

}  // namespace ombrik
