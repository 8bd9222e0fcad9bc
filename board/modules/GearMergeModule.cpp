/*
 * Decides whether the module's gear may merge into another one, and carries the merge out.
 * WouldBecome is the one judge that both Merge and TryOut ask, so a preview and the real merge
 * agree. A merge either raises the target's tier in place or has the target replace itself through
 * Evolve, and in both cases the module's own gear is destroyed. The tier limits and multipliers
 * rest on _mergeTier and on the remote configuration, which OnInitialize has to fetch before
 * anything asks about tiers.
 */
#include "board/modules/GearMergeModule.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/input/GearDeadzone.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearPurchaseModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/production/GearSpawnerController.h"
#include "common/IRemoteConfig.h"
#include "common/config/BoardVariants.h"
#include "common/haptics/HapticService.h"
#include "common/names/ItemNames.h"
#include "framework/RemoteConfigService.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "items/gears/Gear.h"
#include "platform/core/AtEnd.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/scene/SceneObject.h"
#include "run/shop/GearStoreSlot.h"

namespace ombrik {

// Read once for each gear at initialization. With the default of false, Evolve plays the legacy
// pop instead of the pop, outline flash and wave.
class ABTestingMergeVisualsConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingMergeVisualsConfig, IRemoteConfig)

public:
    bool MergeVfxEnabled = false;
};
DESCRIBE(ABTestingMergeVisualsConfig, MergeVfxEnabled)

void GearMergeModule::OnInitialize() {
    _beyond = GetRemoteConfiguration<ABTestingMergeBeyondConfig>();
    _mergeVfxEnabled = GetRemoteConfiguration<ABTestingMergeVisualsConfig>()->MergeVfxEnabled;
}

// Tiers

bool GearMergeModule::SuperUnitsActive() const {
    // Producers and other kinds keep to the tiers authored in their ScriptableGear even while the
    // variant is on.
    return _beyond->EnableSuperUnits &&
           (Gear.GearType() == GearType::Troop || Gear.GearType() == GearType::Spell);
}

int GearMergeModule::GetMaxMergeTier() const {
    // Here the authored list doesn't count. The cap leaves room for the hyper tier, one above the
    // threshold, and nothing beyond: a MaxMergeTier of 6 with a threshold of 4 gives 5. The outer
    // max keeps the result at 1 or more, which the clamp in InitializeMergeTier relies on.
    if (SuperUnitsActive())
        return std::max(std::min(_beyond->MaxMergeTier, _beyond->SuperTierThreshold + 1), 1);
    // Tier 1 has no entry in the list, hence the one added: three entries mean tiers 1 to 4.
    return static_cast<int>(Gear.ScriptableGear->MergeTiers.size()) + 1;
}

bool GearMergeModule::IsAtMaxMergeTier() const {
    // The test for an empty list also counts under the super variant, so a gear without authored
    // tiers reports false there even when it has reached the limit.
    return !Gear.ScriptableGear->MergeTiers.empty() && _mergeTier >= GetMaxMergeTier();
}

std::vector<int> GearMergeModule::GetAvailableTiers() const {
    std::vector<int> tiers{1};
    // A gear that isn't mergeable offers tier 1 alone, whatever its limit is.
    for (int tier = 2; Gear.GearData.IsMergeable && tier <= GetMaxMergeTier(); ++tier) tiers.push_back(tier);
    return tiers;
}

void GearMergeModule::InitializeMergeTier(int tier) {
    // Works at both ends: 0 becomes 1, and 9 becomes 4 when 4 is the limit. Unlike
    // IncrementMergeTier this plays no feedback and sends no GearChanged.
    _mergeTier = Clamp(tier, 1, GetMaxMergeTier());
    RefreshMergeTierVisuals();
    GearGridController::BoardHasChanged();
}

SuperHyperTier GearMergeModule::Tier() const {
    if (!SuperUnitsActive()) return SuperHyperTier::None;
    // With a threshold of 4, tier 4 is super, tier 5 is hyper, and tiers 1 to 3 are neither.
    if (_mergeTier == _beyond->SuperTierThreshold) return SuperHyperTier::Super;
    return _mergeTier == _beyond->SuperTierThreshold + 1 ? SuperHyperTier::Hyper : SuperHyperTier::None;
}

float GearMergeModule::PowerMultiplier() const { return _beyond->GetPowerMultiplier(Tier()); }
float GearMergeModule::SizeMultiplier() const { return _beyond->GetSizeMultiplier(Tier()); }
float GearMergeModule::IconSizeMultiplier() const {
    switch (Tier()) {
        case SuperHyperTier::Super:
            return _beyond->SuperIconSizeMultiplier;
        case SuperHyperTier::Hyper:
            return _beyond->HyperIconSizeMultiplier;
        default:
            return 1;
    }
}

const MergeTierData* GearMergeModule::CurrentMergeTierData() const {
    const auto& tiers = Gear.ScriptableGear->MergeTiers;
    // The list starts with tier 2, so tier 2 reads entry 0, while tier 1 gives -1 and therefore
    // null. The upper check matters because the super variant may allow more tiers than the list
    // has entries.
    const int index = _mergeTier - 2;
    return index >= 0 && index < static_cast<int>(tiers.size()) ? &tiers[static_cast<std::size_t>(index)]
                                                                : nullptr;
}

int GearMergeModule::OutputMultiplier() const {
    const auto* data = CurrentMergeTierData();
    return data ? data->OutputMultiplier : 1;
}

int GearMergeModule::BaseOutputCount() const {
    const auto* spawner = Gear.As<GearSpawnerController>();
    // A gear that is no spawner counts as releasing one.
    return spawner ? spawner->BaseOutputCount() : 1;
}

int GearMergeModule::OutputCount() const {
    // Super and hyper tiers leave the multiplier out, since they give strength instead of number.
    // With a base of 2 and a multiplier of 4, a usual tier releases 8 and a super tier 2.
    return IsSuperOrHyperTier() ? BaseOutputCount() : BaseOutputCount() * OutputMultiplier();
}

// Merging

GearMergeModule::Outcome GearMergeModule::WouldBecome(const Ref<GearController>& target) const {
    // Only gears of the same kind merge. The target's container is checked as well because the
    // evolution test below reads through it.
    if (!target || target->ScriptableGear != Gear.ScriptableGear || !target->baseReferenceContainer)
        return Outcome::Nothing;
    // The target has to be paid for and out of the store before it can take in another gear.
    if (target->PurchaseModule().CurrentCost() > 0 || target->CurrentGearHolder().As<GearStoreSlot>())
        return Outcome::Nothing;
    if (target->CurrentPeg() && target->CurrentPeg()->IsBehindGate()) return Outcome::Nothing;
    // One lock on either side is enough to refuse, so the same test runs for both gears.
    const auto refuses = [](const GearLockModule& locks) { return !locks.Mergeable() || locks.IsFrozen(); };
    if (refuses(Gear.LockModule()) || refuses(target->LockModule())) return Outcome::Nothing;

    // A flywheel that wears out never evolves: a merge would make it new.
    const auto& evolved = target->baseReferenceContainer->EvolveGear;
    // Evolution is tested before tiers and doesn't compare them, so a pair whose evolution is open
    // evolves rather than rises. If the evolution is still closed, the tier rule below gets its
    // turn.
    if (evolved && evolved == Gear.baseReferenceContainer->EvolveGear && IsEvolveTierUnlocked(*evolved))
        return Outcome::Evolution;
    // Both tiers have to be equal: two gears of tier 2 make one of tier 3, but a 2 and a 3 make
    // nothing.
    const bool canRise = Gear.GearData.IsMergeable && target->MergeModule().MergeTier() == _mergeTier &&
                         _mergeTier < GetMaxMergeTier();
    return canRise ? Outcome::HigherTier : Outcome::Nothing;
}

bool GearMergeModule::IsAsLargeAs(const GearController& target) const {
    const auto& evolved = Gear.baseReferenceContainer->EvolveGear;
    // Keeps a gear that has neither tiers nor an evolution from passing as fully grown. Without
    // it, such a gear would match at tier 1.
    const bool hasSizes = Gear.GearData.IsMergeable || evolved;
    return hasSizes && target.ScriptableGear == Gear.ScriptableGear &&
           target.MergeModule().MergeTier() == _mergeTier && _mergeTier >= GetMaxMergeTier() &&
           !(evolved && IsEvolveTierUnlocked(*evolved));
}

void GearMergeModule::RefuseMerge() const {
    Gear.VisualModule().Shake();
    if (Gear.audioContainer) Gear.audioContainer->TryPlay(GearAudio::FailPurchase);
    const auto& hint = GearMergeSettings::Of(Gear).LargestHint;
    // The hint is given to Destroy with a delay as soon as it is made, so nobody has to keep hold
    // of it. A gear that isn't on a peg only shakes and sounds.
    if (hint && Gear.CurrentPeg()) Destroy(Instantiate(hint, Gear.CurrentPeg()->Owner()), 1.2f);
}

bool GearMergeModule::IsEvolveTierUnlocked(const ScriptableGear& evolveGear) const {
    const auto isOpen = [this](int tier) {
        // The comparison is strict, so isOpen(4) needs a MaxProducerTier of at least 5. With the
        // extension off, the three kinds below stay closed whatever the number is.
        return _beyond->EnableProducerExtension && _beyond->MaxProducerTier > tier;
    };
    switch (evolveGear.Id) {
        case ItemNames::GearProductionFive:
            return isOpen(4);
        case ItemNames::GearProductionSix:
            return isOpen(5);
        case ItemNames::GearProductionSeven:
            return isOpen(6);
        default:
            // Other kinds have no gate and can evolve at once.
            return true;
    }
}

void GearMergeModule::Merge(GearController& target) {
    // Decided once, before anything changes: raising the target's tier would make the two gears
    // unequal and alter the answer.
    const Outcome outcome = WouldBecome(&target);
    if (outcome == Outcome::Nothing) return;
    HapticService::Play(HapticIntensity::Success);
    Ref<GearController> result = &target;
    if (outcome == Outcome::HigherTier) {
        target.MergeModule().IncrementMergeTier();
        // One release is now worth one of each gear: so what both have gathered fills only half as much of it. The
        // target's own release goes on if it waits for somebody.
        if (auto* spawner = target.As<GearSpawnerController>()) {
            // Dereferenced without a check, because WouldBecome has made sure that both gears
            // share one ScriptableGear, and so this one is taken for a spawner too.
            const auto& held = *Gear.As<GearSpawnerController>();
            // A release that waits only on the gear about to vanish would be lost, so it counts as
            // one full load. With 0.5 gathered in the target, 0.3 here and such a release, the
            // target gets (0.5 + 0.3 + 1) / 2 = 0.9.
            const float lost = held.PendingLaunch() && !spawner->PendingLaunch() ? 1 : 0;
            spawner->SetGathered01((spawner->Gathered01() + held.Gathered01() + lost) / 2);
        }
    } else {
        // Evolve destroys the target's object and returns its successor, so from here on only
        // result may be used. It isn't null, since this outcome requires an EvolveGear.
        result = target.MergeModule().Evolve();
    }
    PlayMergeVfx(*result, outcome == Outcome::Evolution);
    Gear.SetCurrentGearHolder(nullptr);
    Gear.Owner()->SetActive(false);  // hides it in this frame already
    Destroy(Gear.Owner());
    // Told last, when the result stands and this gear has left its holder.
    GetNotificationService()->Notify(NotificationGameplay::GearMerged, {});
}

void GearMergeModule::IncrementMergeTier() {
    // At the limit nothing is shown or reported either.
    if (_mergeTier >= GetMaxMergeTier()) return;
    ++_mergeTier;
    RefreshMergeTierVisuals();
    PlayMergeSuccessFeedback();
    GearGridController::BoardHasChanged();
    if (const auto board = GearGridController::Instance()) board->GearChanged(&Gear);
}

void GearMergeModule::TryOut(GearController& target, const std::function<void(GearController&)>& look) const {
    const Outcome outcome = WouldBecome(&target);
    if (outcome == Outcome::HigherTier) {
        // Changes the bare field, because IncrementMergeTier would redraw the gear, play feedback
        // and report to the board. AtEnd lowers the tier again once look is done.
        int& tier = target.MergeModule()._mergeTier;
        ++tier;
        const AtEnd lower([&tier] { --tier; });
        look(target);
    } else if (outcome == Outcome::Evolution) {
        const auto& kind = target.baseReferenceContainer->EvolveGear;
        const auto gear =
            kind->InstantiateGear(kind->AsGear(target.Data->Level(), target.Data->Rank()), nullptr);
        // The evolved gear is a real object, so it is hidden and given up for destruction before
        // look sees it. For that reason look may use it only during the call and must not keep it.
        gear->Owner()->SetActive(false);
        Destroy(gear->Owner());
        look(*gear);
    }
}

Ref<GearController> GearMergeModule::Evolve() {
    const auto& kind = Gear.baseReferenceContainer->EvolveGear;
    if (!kind) return nullptr;
    // Level and rank carry over from the old gear. The merge tier isn't handed on anywhere in this
    // method.
    const auto gear = kind->InstantiateGear(kind->AsGear(Gear.Data->Level(), Gear.Data->Rank()), nullptr);
    gear->Owner()->MoveToScene(Gear.Owner()->GetScene());
    gear->Owner()->SetPosition(Gear.Position());
    gear->Owner()->SetRotation(Gear.Owner()->Rotation());
    Gear.RotationModule().CopyRotationTo(gear->RotationModule());
    Gear.PlacementModule().CopyPlacementTo(gear->PlacementModule());
    if (const auto table = Gear.CurrentGearHolder().As<GearDeadzone>())
        table->RemoveGear(Gear);  // makes room
    // The old gear's holder is read here, so this has to come before that gear is destroyed at the
    // end.
    gear->SetCurrentGearHolder(Gear.CurrentGearHolder());
    // The effects may hold a lock, which nobody would lift from the new gear.
    Gear.VisualModule().StopScaleEffects();
    Gear.LockModule().HandOverTo(gear->LockModule());

    if (gear->audioContainer) gear->audioContainer->TryPlay(GearAudio::Merge);
    if (_mergeVfxEnabled) {
        // Taken from the new gear's template, so the evolved kind decides how its own arrival
        // looks.
        const GearMergeSettings& settings = GearMergeSettings::Of(*gear);
        PlayMergePopAnimation(*gear, settings.Merge1Pop);
        PlayMergeOutlineFlash(*gear);
        PlayMergeWaveFeedback(*gear, settings.MergeWave1);
    } else {
        PlayLegacyMergePopAnimation(*gear);
    }
    // Hidden first, so that the old gear and its successor aren't both seen in the same place.
    Gear.Owner()->SetActive(false);
    Destroy(Gear.Owner());
    return gear;
}

}  // namespace ombrik
