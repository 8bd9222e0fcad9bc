/*
 * Plays the looks of merging: the pop, flash, wave and effect of a success, the icons and rims of
 * a tier, and the hints during a drag. Scale animations first complete the running one, then
 * animate ScalerRoot around TargetScale and register with the visual module, so that they don't
 * pile up. For a drag, BeginDragMergeFeedback collects the partners, UpdateMergeMagnet pulls them
 * towards the hand, and ClearMergeFeedback takes the highlights back and empties the list.
 */
#include "board/modules/GearMergeModule.h"

#include <algorithm>
#include <cmath>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearVisualModule.h"
#include "framework/widgets/ResourceManagedEffects.h"
#include "items/definitions/ScriptableTroop.h"
#include "items/gears/Gear.h"
#include "platform/core/Clock.h"
#include "platform/data/Numbers.h"
#include "platform/draw/Display.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr float WAVE_PULSE_SCALE_DURATION = 0.2f;

// The cells at that distance, as a square around the middle.
std::vector<Cell> Ring(int distance) {
    std::vector<Cell> cells;
    for (int x = -distance; x <= distance; ++x) {
        for (int y = -distance; y <= distance; ++y) {
            // The larger of both distances counts, so corners belong to the ring: distance 1 gives
            // 8 cells, distance 2 gives 16.
            if (std::max(std::abs(x), std::abs(y)) == distance) cells.push_back({x, y});
        }
    }
    return cells;
}

}  // namespace

// The look of a merge

void GearMergeModule::PlayMergeSuccessFeedback() {
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::Merge);
    if (!_mergeVfxEnabled) {
        PlayLegacyMergePopAnimation(Gear);
        return;
    }
    const GearMergeSettings& settings = GearMergeSettings::Of(Gear);
    // The number of gears that a merge yields picks both the pop and the wave, so the two always
    // match in size.
    const int count = OutputMultiplier();
    PlayMergePopAnimation(
        Gear, SelectByMergeOutputCount(count, settings.Merge1Pop, settings.Merge2Pop, settings.Merge4Pop));
    PlayMergeOutlineFlash(Gear);
    PlayMergeWaveFeedback(
        Gear, SelectByMergeOutputCount(count, settings.MergeWave1, settings.MergeWave2, settings.MergeWave4));
}

void GearMergeModule::PlayMergeVfx(GearController& result, bool isEvolution) const {
    if (!Display::IsOpen() || !ResourceManager::Instance()) return;
    Ref<SceneObject> kind;
    const GearMergeSettings& settings = GearMergeSettings::Of(result);
    // An evolution prefers the effect of the gear itself, then Merge1Vfx. Other merges go by the
    // output count, except for producers. Whatever leaves kind null gets the pooled effect named
    // "Merge".
    if (_mergeVfxEnabled && isEvolution) {
        const auto& own = result.baseReferenceContainer->EvolveVfxOverride;
        kind = own ? own : settings.Merge1Vfx;
    } else if (_mergeVfxEnabled && result.GearType() != GearType::Producer) {
        kind = SelectByMergeOutputCount(result.MergeModule().OutputMultiplier(), settings.Merge1Vfx,
                                        settings.Merge2Vfx,
                                        settings.Merge4Vfx ? settings.Merge4Vfx : settings.Merge1Vfx);
    }
    const auto effect = kind ? ResourceManager::SpawnFromPool(kind, result.Position())
                             : ResourceManager::SpawnFromPool("Merge", result.Position());
    if (!effect) return;
    // A pooled object may still have the follower from an earlier use, so one is added only if it
    // is missing.
    auto follower = effect->GetComponent<ResourceManagedFollowTarget>();
    if (!follower) follower = effect->AddComponent<ResourceManagedFollowTarget>();
    follower->Follow(result.Owner());
}

void GearMergeModule::PlayMergePopAnimation(GearController& gear,
                                            const GearMergeSettings::MergePopAnimationSettings& settings) {
    GearVisualModule& visuals = gear.VisualModule();
    // Completed before anything else, so that the new animation doesn't start from a half-finished
    // scale.
    visuals.CompleteScaleEffects();
    const auto& root = gear.baseReferenceContainer->ScalerRoot;
    const float rest = visuals.TargetScale();
    gear.Owner()->SetAsLastSibling();
    visuals.SetRaised(true);
    TweenSequence pop;
    // Up, shake, and back to rest. With a rest scale of 0.8 and a ScaleUpTarget of 1.5 the gear
    // grows to 1.2 and ends at 0.8 again.
    pop.Append(Tween::Scale(root, rest * settings.ScaleUpTarget, settings.ScaleUpDuration)
                   .SetEase(settings.ScaleUpEase))
        .Append(
            Tween::Scale(root, settings.ShakeStrength, settings.ShakeDuration).AsShake(settings.ShakeVibrato))
        .Append(Tween::Scale(root, rest, settings.ScaleDownDuration).SetEase(settings.ScaleDownEase));
    // Hooked to both the end and a kill: a pop that is cut short must not leave the gear raised
    // above the others.
    const auto lower = [&visuals] { visuals.SetRaised(false); };
    pop.OnComplete(lower).OnKill(lower).BindTo(&gear);
    visuals.SetScaleEffect(pop);
}

void GearMergeModule::PlayMergeOutlineFlash(GearController& gear) {
    const auto& outline = gear.baseReferenceContainer->MergeOutlineSprite;
    if (!outline) return;
    // Half of the time goes to fading in and half to fading out.
    const float seconds = GearMergeSettings::Of(gear).MergeOutlineFlashDuration / 2;
    // An earlier flash is finished first, or two tweens would fight over the same alpha.
    Tween::CompleteAll(outline);
    outline->SetAlpha(0);
    TweenSequence()
        .Append(Tween::Fade(outline, 1, seconds))
        .Append(Tween::Fade(outline, 0, seconds))
        .BindTo(&gear);
}

void GearMergeModule::PlayMergeWaveFeedback(GearController& gear,
                                            const GearMergeSettings::MergeWaveAnimationSettings& settings) {
    const auto board = GearGridController::Instance();
    // The wave spreads from the peg of the gear, so without one there is nothing to play.
    if (!gear.CurrentPeg() || !board) return;
    const auto pulse = [&](int distance, float scale, float delay) {
        for (const auto& peg : board->GetOffsetPegs(*gear.CurrentPeg(), Ring(distance))) {
            if (peg) PlayWavePulse(peg->GearDisplay(), scale, delay);
        }
    };
    pulse(1, settings.Ring1ScaleTarget, settings.WaveStartDelay);
    // The second delay counts from the start of the first ring: with 0.1 and 0.15 seconds, ring 1
    // starts at 0.1 and ring 2 at 0.25.
    pulse(2, settings.Ring2ScaleTarget, settings.WaveStartDelay + settings.SecondWaveStartDelay);
}

void GearMergeModule::PlayWavePulse(const Ref<GearController>& gear, float scaleTarget, float delay) {
    // A peg may show no gear, and one in the player's hand is left alone.
    if (!gear || gear->PlacementModule().Selected() || !gear->baseReferenceContainer) return;
    GearVisualModule& visuals = gear->VisualModule();
    visuals.CompleteScaleEffects();
    const auto& root = gear->baseReferenceContainer->ScalerRoot;
    const float rest = visuals.TargetScale();
    TweenSequence pulse;
    // The wait is part of the sequence, so completing the scale effects of this gear also ends a
    // pulse that has not begun to show.
    pulse.AppendInterval(delay)
        .Append(Tween::Scale(root, rest * scaleTarget, WAVE_PULSE_SCALE_DURATION).SetEase(Ease::InSine))
        .Append(Tween::Scale(root, rest, WAVE_PULSE_SCALE_DURATION).SetEase(Ease::OutSine));
    visuals.SetScaleEffect(pulse);
}

void GearMergeModule::PlayLegacyMergePopAnimation(GearController& gear) {
    GearVisualModule& visuals = gear.VisualModule();
    visuals.CompleteScaleEffects();
    const Tween pop = Tween::Scale(gear.baseReferenceContainer->ScalerRoot, 0.3f, 0.35f).AsPunch(1, 0);
    visuals.SetScaleEffect(pop);
}

// The icons of a tier

void GearMergeModule::RefreshMergeTierVisuals() {
    const GearBaseReferenceContainer& parts = *Gear.baseReferenceContainer;
    if (parts.MaxBadge) parts.MaxBadge->SetActive(IsAtMaxMergeTier());
    // Rims start at tier 2, so rim 0 belongs to tier 2. With three rims the highest is 4: tier 1
    // lights none, tier 3 lights rim 1, and tier 6 still lights the last.
    const int highest = static_cast<int>(parts.TierRims.size()) + 1;
    for (int tier = 2; tier <= highest; ++tier)
        parts.TierRims[static_cast<std::size_t>(tier - 2)]->SetActive(tier == std::min(_mergeTier, highest));
    // Called while the old copies still exist; they are destroyed right after.
    OnMergeTierVisualsClearing();
    for (const auto& copy : std::exchange(_iconInstances, {})) {
        if (copy) Destroy(copy->Owner());
    }
    const auto& icon = parts.DisplayIcon;
    if (!icon) return;
    // Zero means not read yet. The scale is kept from the first refresh, and all later icon sizes
    // derive from it.
    if (_displayIconBaseScale == 0) _displayIconBaseScale = icon->Owner()->LocalScale().X;

    const bool isSpecial = IsSuperOrHyperTier();
    Gear.VisualModule().SetSuperUnitAura(isSpecial);
    const auto* data = CurrentMergeTierData();
    const Ref<ScriptableTroop> otherTroop = data ? data->OverrideTroop : nullptr;
    // Another troop's picture or a special tier is shown as one copy, whatever the multiplier.
    // Otherwise a multiplier of 4 gives four copies, and 1 leaves the original icon visible.
    const bool isSingle = otherTroop || isSpecial;
    const int count = isSingle ? 1 : OutputMultiplier();
    const bool hasCopies = isSingle || count > 1;
    icon->Owner()->SetActive(!hasCopies);
    if (hasCopies) ShowIcons(count, otherTroop ? otherTroop->DisplaySpriteGear : icon->Sprite());
}

// In rows of equal length, the last one centred.
void GearMergeModule::ShowIcons(int count, const Ref<Sprite>& picture) {
    const auto& icon = Gear.baseReferenceContainer->DisplayIcon;
    const bool isSpecial = IsSuperOrHyperTier();
    const GearMergeSettings& settings = GearMergeSettings::Of(Gear);
    // The smallest square grid that holds all, with unused rows left out: 3 icons get 2 columns
    // and 2 rows, 5 get 3 columns and 2 rows. The count must be at least 1, since columns is a
    // divisor below.
    const int columns = static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count))));
    const int rows = (count + columns - 1) / columns;
    // Dividing by the columns keeps the grid about as wide as the single icon: at a base scale of
    // 1, two columns give 0.5 each.
    const float part = _displayIconBaseScale / static_cast<float>(columns);
    const float spacing = icon->Size().X * part * settings.IconGridSpacingPercentage;
    const float scale = part * (isSpecial ? IconSizeMultiplier() : settings.IconScaleMultiplier);
    const Vec3 middle = icon->Owner()->LocalPosition();
    for (int i = 0; i < count; ++i) {
        const int row = i / columns, column = i % columns;
        // Only the last row can be shorter: with 5 icons in 3 columns it holds 5 - 3 = 2.
        const int inRow = row == rows - 1 ? count - row * columns : columns;
        const auto copy = Instantiate(icon, icon->Owner()->Parent());
        copy->Owner()->SetActive(true);
        copy->Owner()->SetLocalScale({scale, scale, scale});
        // Centred on the parent's origin; only the depth comes from the icon. Three icons sit at x
        // -0.5, 0.5 and 0 times the spacing, the first two half a spacing up and the third half a
        // spacing down. Each copy is 0.01 further along in depth, which gives overlapping ones a
        // fixed order.
        copy->Owner()->SetLocalPosition(
            {spacing * (static_cast<float>(column) - static_cast<float>(inRow - 1) / 2),
             -spacing * (static_cast<float>(row) - static_cast<float>(rows - 1) / 2),
             middle.Z - 0.01f * static_cast<float>(i)});
        copy->SetSprite(picture);
        if (isSpecial && settings.SuperIconMaterial) copy->SetMaterial(settings.SuperIconMaterial);
        _iconInstances.push_back(copy);
        OnMergeTierIconCloneCreated(copy);
    }
}

void GearMergeModule::OnMergeTierIconCloneCreated(const Ref<SpriteRenderer>& iconClone) {
    iconClone->SetProperties(Gear.baseReferenceContainer->DisplayIcon->Properties());
}

// The look of a drag

void GearMergeModule::BeginDragMergeFeedback() {
    Gear.VisualModule().SetMergeHighlight(false);
    _mergeTargets.clear();
    const auto board = GearGridController::Instance();
    if (!board) return;
    // The partners found here are the ones that the magnet moves for the rest of the drag; the
    // list is not renewed while dragging.
    board->ForEachGear([this](GearController& other) {
        if (&other == &Gear || !EvaluateMerge(&other)) return;
        other.VisualModule().SetMergeHighlight(true);
        _mergeTargets.emplace_back(&other);
    });
    // The held gear lights up only if there is something to merge it with.
    if (!_mergeTargets.empty()) Gear.VisualModule().SetMergeHighlight(true);
}

void GearMergeModule::SetActiveMergeTarget(const Ref<GearController>& gear) {
    // Keeps the mark from being switched off and on again while the same gear stays the target.
    if (gear == _mergeActiveTarget) return;
    if (_mergeActiveTarget) _mergeActiveTarget->VisualModule().SetMergeActiveTarget(false);
    _mergeActiveTarget = gear;
    if (gear) gear->VisualModule().SetMergeActiveTarget(true);
}

void GearMergeModule::ClearActiveMergeTargetIfNotMerging(PlacementResult lastResult) {
    if (lastResult != PlacementResult::Merge) SetActiveMergeTarget(nullptr);
}

void GearMergeModule::UpdateMergeMagnet() const {
    const GearMergeSettings& settings = GearMergeSettings::Of(Gear);
    const Vec2 hand = Gear.PlacementModule().TargetPosition();
    // Capped at 1, so that a long frame brings the partner just to its goal and not beyond.
    const float follow = Clamp01(Clock::DeltaTime() * settings.MagnetLerpSpeed);
    for (const auto& partner : _mergeTargets) {
        if (!partner) continue;
        // Measured from the resting place, not the present one, or the pull would change its own
        // distance.
        const Vec2 rest = partner->PlacementModule().RestingPosition();
        const float distance = Distance(rest, hand);
        const float fade =
            Clamp01((settings.MagnetActivationRadius - distance) / settings.MagnetActivationFadeRange);
        // Strength grows with distance while fade shrinks near the edge of the radius. With radius
        // 3, fade range 1, full strength at 1 and offset 0.2, a hand 2.5 away gives fade 0.5,
        // strength 1 and a shift of 0.1. Beyond the radius the goal is the resting place, so the
        // partner glides home.
        const float strength = Clamp01(distance / settings.MagnetMaxStrengthDistance);
        const Vec2 goal = rest + (hand - rest).Normalized() * (strength * fade * settings.MagnetMaxOffset);
        const Vec3 place = partner->Position();
        partner->Owner()->SetPosition(place + (goal - place) * follow);
    }
}

void GearMergeModule::ClearMergeFeedback() {
    // The active target may not be in the list; added here, it loses its highlight in the loop as
    // well as its active mark.
    if (_mergeActiveTarget) _mergeTargets.push_back(_mergeActiveTarget);
    SetActiveMergeTarget(nullptr);
    Gear.VisualModule().SetMergeHighlight(false);
    for (const auto& partner : std::exchange(_mergeTargets, {})) {
        if (partner) partner->VisualModule().SetMergeHighlight(false);
    }
}

}  // namespace ombrik
