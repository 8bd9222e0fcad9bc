#pragma once

#include <functional>
#include <vector>

#include "board/gear/AGearModule.h"
#include "board/modules/GearMergeSettings.h"
#include "common/names/SuperHyperTier.h"

namespace ombrik {

class ABTestingMergeBeyondConfig;
class ScriptableGear;
class Sprite;
class SpriteRenderer;
enum class PlacementResult;
struct MergeTierData;

// Two equal gears become a better one: the one that lies on the board rises by a tier, which multiplies what it releases, or
// evolves into another kind. This decides and does it, for the gear that the player drops, and shows all of it.
class GearMergeModule : public AGearModule, public IModuleInitialize {
public:
    explicit GearMergeModule(GearController& gear) : AGearModule(gear) {}

    int MergeTier() const { return _mergeTier; }  // 1 for a fresh gear
    int GetMaxMergeTier() const;
    bool IsAtMaxMergeTier() const;  // false for one without tiers
    std::vector<int> GetAvailableTiers() const;
    // A tier that the gear can't have becomes its highest one.
    void InitializeMergeTier(int tier);

    // What content says about the present tier; null for the first one, and beyond the authored ones.
    const MergeTierData* CurrentMergeTierData() const;
    int OutputMultiplier() const;
    int BaseOutputCount() const;
    int OutputCount() const;  // of one release
    // Beyond the usual tiers a variant gives one strong unit instead of many.
    SuperHyperTier Tier() const;
    bool IsSuperOrHyperTier() const { return Tier() != SuperHyperTier::None; }
    float PowerMultiplier() const;
    float SizeMultiplier() const;
    float IconSizeMultiplier() const;

    // Whether this gear, dropped on the target, would merge with it.
    bool EvaluateMerge(const Ref<GearController>& target) const {
        return WouldBecome(target) != Outcome::Nothing;
    }
    // Whether both gears are the same, but the target can't grow any further.
    bool IsAsLargeAs(const GearController& target) const;
    void RefuseMerge() const;  // shows that this gear grows no further
    // Merges this gear into the target: this one is destroyed.
    void Merge(GearController& target);
    void IncrementMergeTier();
    // Calls `look` with the gear that would lie there after this one's merge into the target. Nothing is shown or told, and
    // after the call all is as before.
    void TryOut(GearController& target, const std::function<void(GearController&)>& look) const;
    Ref<GearController> Evolve();  // the new gear in its place; null when it doesn't evolve
    bool IsEvolveTierUnlocked(const ScriptableGear& evolveGear) const;

    // While this gear is in the player's hand its possible partners light up and lean towards it.
    void BeginDragMergeFeedback();
    void SetActiveMergeTarget(const Ref<GearController>& gear);
    void ClearActiveMergeTargetIfNotMerging(PlacementResult lastResult);
    void UpdateMergeMagnet() const;
    void ClearMergeFeedback();

    void RefreshMergeTierVisuals();
    static void PlayMergePopAnimation(GearController& gear,
                                      const GearMergeSettings::MergePopAnimationSettings& settings);
    static void PlayMergeOutlineFlash(GearController& gear);
    static void PlayMergeWaveFeedback(GearController& gear,
                                      const GearMergeSettings::MergeWaveAnimationSettings& settings);
    static void PlayWavePulse(const Ref<GearController>& gear, float scaleTarget, float delay);
    static void PlayLegacyMergePopAnimation(GearController& gear);
    // Chooses among three looks by the number of objects in a release.
    template <class T>
    static const T& SelectByMergeOutputCount(int outputCount, const T& tier1Value, const T& tier2Value,
                                             const T& tier4Value) {
        return outputCount == 2 ? tier1Value : outputCount == 4 ? tier2Value : tier4Value;
    }

    void OnInitialize() override;

protected:
    // The icon is shown several times in higher tiers.
    virtual void OnMergeTierVisualsClearing() {}
    virtual void OnMergeTierIconCloneCreated(const Ref<SpriteRenderer>& iconClone);

private:
    enum class Outcome { Nothing, HigherTier, Evolution };
    Outcome WouldBecome(const Ref<GearController>& target) const;
    bool SuperUnitsActive() const;
    void ShowIcons(int count, const Ref<Sprite>& picture);
    void PlayMergeSuccessFeedback();
    void PlayMergeVfx(GearController& result, bool isEvolution) const;

    int _mergeTier = 1;
    Ref<ABTestingMergeBeyondConfig> _beyond;
    bool _mergeVfxEnabled = false;
    std::vector<Ref<GearController>> _mergeTargets;
    Ref<GearController> _mergeActiveTarget;
    std::vector<Ref<SpriteRenderer>> _iconInstances;
    float _displayIconBaseScale = 0;  // 0 until it is known
};

}  // namespace ombrik
