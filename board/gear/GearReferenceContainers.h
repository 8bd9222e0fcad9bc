#pragma once

#include <string>
#include <vector>

#include "board/gear/MotionBlockDirection.h"
#include "board/grid/Cell.h"
#include "platform/data/OrderedMap.h"
#include "platform/scene/Component.h"

namespace ombrik {

class Animator;
class AudioSourceVariable;
class FactionBonusUIElement;
class FadeGroup;
class GearMergeSettings;
class ScriptableGear;
class SortingGroup;
class SpriteRenderer;
class WorldText;

// Names the parts of a gear's template that modules need. Only the sprite and the root have to be there.
class GearBaseReferenceContainer : public Component {
    DESCRIBED_CLASS(GearBaseReferenceContainer, Component)

public:
    Ref<SpriteRenderer> GearSpriteRenderer;  // turns
    Ref<SceneObject> ScalerRoot;
    Ref<SortingGroup> AssociatedGroup;  // holds its pictures together, so that one gear lies above another
    Ref<ScriptableGear> EvolveGear;     // what merging two of them gives
    Ref<SceneObject> EvolveVfxOverride;
    Ref<Animator> Anim;
    bool OverrideDisplayValue = false;
    std::string OverrideDisplay;
    std::vector<Cell> AdditionalPegLocks;  // around its peg
    MotionBlockDirection AllMotionBlockDirections{};
    Ref<SpriteRenderer> DisplayIcon;
    Ref<SpriteRenderer> BackgroundDisplayIcon;
    Ref<FactionBonusUIElement> FactionBuffIcon;
    Ref<ombrik::FadeGroup> FadeGroup;
    Ref<WorldText> ProductionValueText;
    Ref<WorldText> PowerLoadDebugText;
    Ref<WorldText> MergeTierLabel;
    // Shown and hidden whole.
    Ref<SceneObject> MaxBadge, MergeHighlightVFX, MergeActiveTargetVFX, LowProductionGlowVFX,
        SuperUnitAuraVfx, SoloConnectedGlowVFX, SpinnerFeedingGlowVFX, ChainLinkGlowVFX;
    Ref<SpriteRenderer> MergeOutlineSprite;
    std::vector<Ref<SceneObject>> TierRims;  // the first for the second tier
    Ref<GearMergeSettings> MergeSettings;
};

// Marks what is only the look of a gear.
class GearControllerView : public Component {
    DESCRIBED_CLASS(GearControllerView, Component)
};

DESCRIBED_ENUM(GearAudio, PickUp, PlaceDown, Merge, Sell, Purchase, FailPurchase, Rotation)

// The sounds of a gear. Those that are missing are not heard.
class GearAudioReferenceContainer : public Component {
    DESCRIBED_CLASS(GearAudioReferenceContainer, Component)

public:
    using Audio = GearAudio;

    void TryPlay(Audio audio) const;
    void Mute(Audio audio, bool mute) const;

private:
    Ref<AudioSourceVariable> Find(Audio audio) const;

    OrderedMap<GearAudio, Ref<AudioSourceVariable>> AllSources;
};

}  // namespace ombrik
