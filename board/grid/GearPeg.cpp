/*
 * Ties a gear to one place of the board and keeps what depends on it in step: where the gear
 * rests, its production, the glow and the objects that turn with it. AddGear sets these up and
 * RemoveGear undoes them, so the calls belong in pairs. Picking up a gear that lights the peg puts
 * the glow out until it is let go. Locks are a list of owners, and the peg stays locked while one
 * remains.
 */
#include "board/grid/GearPeg.h"

#include <algorithm>

#include "board/gear/GearController.h"
#include "board/grid/GearRotationModule.h"
#include "board/input/GearPlacementModule.h"
#include "board/pieces/CoinBlockerController.h"
#include "board/production/GearSpawnerController.h"
#include "common/components/FadeGroup.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearPeg, _scaleMultiplier, AdditionalProductionMultiplier, (_targetRestingPosition, Optional),
         (_anim, Optional), _rotateWithGear, (_hasActiveGearAnimator, Optional), _activatorType,
         (_fadeGroup, Optional), (_dropMark, Optional), (_swapMark, Optional))

void GearPeg::OnCreated() {
    if (_hasActiveGearAnimator) _hasActiveGearAnimator->Owner()->SetActive(false);
}

// However often an owner locks the peg, one RemovePegLock frees it of that owner.
void GearPeg::AddPegLock(const Ref<Object>& owner) {
    if (std::ranges::find(_allLockers, owner) == _allLockers.end()) _allLockers.push_back(owner);
}
void GearPeg::RemovePegLock(const Ref<Object>& owner) { std::erase(_allLockers, owner); }
bool GearPeg::IsLockedByOthersThan(const Ref<Object>& owner) const {
    return std::ranges::any_of(_allLockers, [&](const auto& locker) { return locker != owner; });
}

bool GearPeg::IsBehindGate() const {
    return std::ranges::any_of(
        _allLockers, [](const auto& locker) { return bool(locker.template As<CoinBlockerController>()); });
}

Vec3 GearPeg::RestingPosition() const {
    return (_targetRestingPosition ? _targetRestingPosition : Owner())->Position();
}

void GearPeg::AddGear(GearController& gear) {
    _gearDisplay = &gear;
    gear.PlacementModule().SetRestingPosition(Vec2::Of(RestingPosition()));
    gear.PlacementModule().SetTrackingTransform(_targetRestingPosition ? _targetRestingPosition : Owner());
    const auto spawner = gear.As<GearSpawnerController>();
    // A multiplier of 1 changes nothing and isn't registered. RemoveGear makes the same test, so
    // the value mustn't change to or from 1 while a gear is here, or the two calls no longer
    // match.
    if (spawner && AdditionalProductionMultiplier != 1)
        spawner->AddExternalProductionModifier(this, AdditionalProductionMultiplier);
    if (_hasActiveGearAnimator && ValidatePegGlow(&gear)) SetGlow(true);
    _gearActive = true;
    _selection = gear.PlacementModule().OnSelectionStatusChanged.Add(this, &GearPeg::SelectionChanged);
    // Raised last, so listeners find the peg already set up.
    OnGearChanged.Raise(&gear);
}

void GearPeg::RemoveGear(GearController& gear) {
    // A late call from a gear that has since been replaced must not clear its successor.
    if (_gearDisplay != &gear) return;
    _selection.Disconnect();
    gear.PlacementModule().SetTrackingTransform(nullptr);
    _gearDisplay = nullptr;
    const auto spawner = gear.As<GearSpawnerController>();
    if (spawner && AdditionalProductionMultiplier != 1) spawner->RemoveExternalProductionMultiplier(this);
    SetGlow(false);
    _gearActive = false;
    OnGearChanged.Raise(nullptr);
}

bool GearPeg::ValidatePegGlow(const Ref<GearController>& gear) const {
    if (!gear || _activatorType == PegActivatorType::None) return false;
    return _activatorType == PegActivatorType::All || gear->As<GearSpawnerController>();
}

// The glow moves with a gear that is picked up.
void GearPeg::SelectionChanged(GearController& gear, bool status) {
    // For a gear that lights nothing, _gearActive stays true, so LateUpdate goes on turning
    // _rotateWithGear even while the gear is in hand.
    if (!ValidatePegGlow(&gear)) return;
    SetGlow(!status);
    _gearActive = !status;
}

void GearPeg::RecheckGlow() {
    if (_gearActive && _hasActiveGearAnimator && ValidatePegGlow(_gearDisplay)) SetGlow(true);
}

void GearPeg::SetGlow(bool on) {
    if (!_hasActiveGearAnimator) return;
    // OnCreated switched the object off, so it is activated before its animator is told to glow.
    // Going dark only clears the bool and leaves the object active.
    if (on) _hasActiveGearAnimator->Owner()->SetActive(true);
    _hasActiveGearAnimator->SetBool("Active", on);
}

void GearPeg::SetHighlightStatus(bool status) {
    if (_anim) _anim->SetBool("Active", status);
}

void GearPeg::ShowDrop(bool takes, bool swaps) {
    if (_dropMark) _dropMark->SetActive(takes);
    if (_swapMark) _swapMark->SetActive(swaps);
}

void GearPeg::LateUpdate() {
    if (_rotateWithGear.empty() || !_gearDisplay || !_gearActive) return;
    const auto rotation = Quaternion::FromEuler({0, 0, _gearDisplay->RotationModule().CurrentRotation()});
    for (const auto& object : _rotateWithGear) object->SetRotation(rotation);
}

// At alpha 0 the animator stops at once. For any other alpha it is enabled after the duration of
// the fade.
void GearPeg::Fade(float alpha, float duration) {
    if (_anim && alpha == 0) {
        _anim->SetEnabled(false);
    } else if (_anim) {
        // The delayed call captures the animator and not this, so it doesn't rely on the peg.
        const auto anim = _anim;
        Tween::DelayedCall(duration, [anim] { anim->SetEnabled(true); }).SetRealTime().BindTo(anim);
    }
    if (_fadeGroup) _fadeGroup->Fade(alpha, duration);
}

}  // namespace ombrik
