/*
 * Keeps a gear frozen until the player taps near the cage or its price and pays gems, then lets it
 * go and plays the opening effects. InformationReceived spawns the held gear and FreezeGear ties
 * it to the cage through a freeze enforcer. Update turns a press followed by a tap into TryBuy,
 * while LateUpdate keeps the pictures in step with the gear. A purchase and Detach both end in
 * SetGearFree, which forgets the gear, so a second call finds nothing to do.
 */
#include "board/pieces/PurchaseableGemGearController.h"

#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/pieces/BoardPiece.h"
#include "board/pieces/PassingHint.h"
#include "board/pieces/PieceText.h"
#include "commerce/prices/GemTransactionHelper.h"
#include "common/components/AudioSourceVariable.h"
#include "framework/screens/GameplayScreen.h"
#include "platform/data/Describe.h"
#include "platform/draw/Camera.h"
#include "platform/input/Input.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/ui/EventSystem.h"

namespace ombrik {

DESCRIBE(PurchaseableGemGearController, _transactionHelper, _gearGFX, (_anim, Optional), (_system, Optional),
         (_source, Optional), _scalerTransform, (_price, Optional), _tapRange)

void PurchaseableGemGearController::InformationReceived(const std::vector<std::string>& information,
                                                        GearPeg& targetPeg, bool) {
    if (information.size() != 1) {
        BoardPiece::Refuse(*this, information, BoardPiece::ExpectedOneValue);
    } else if (const auto gear = BoardPiece::SpawnHeldGear(*this, information[0], targetPeg, information)) {
        FreezeGear(*gear);
    }
}

void PurchaseableGemGearController::FreezeGear(GearController& controller) {
    controller.LockModule().AddFreezeEnforcer(this);
    _attachedGear = &controller;
}

void PurchaseableGemGearController::OnFirstFrame() {
    if (const auto screen = GameplayScreen::Current()) screen->AddDiamondDisplayEnforcer(this);
}

// Measures in the plane, and the edge counts: with a range of 1.5, a tap at an offset of (0.9,
// 1.2) is exactly 1.5 away and still hits. A pointer over the UI hits nothing here.
bool PurchaseableGemGearController::IsPointerNear() const {
    const auto camera = Camera::Main();
    if (!camera || EventSystem::IsPointerOverUI()) return false;
    const Vec3 point = camera->ScreenToWorld(Input::PointerPosition());
    const SceneObject& goal = _price ? *_price : *Owner();
    return Vec2::Of(point - goal.Position()).Length() <= _tapRange;
}

void PurchaseableGemGearController::Update() {
    if (_hasPurchased) return;
    // Each new press overwrites the flag, so both the press and the tap must be near; a finger
    // that went down elsewhere cannot buy.
    if (Input::IsPointerPressed()) _hasBegun = IsPointerNear();
    if (_hasBegun && Input::IsPointerTapped(TapDetector::Longest) && IsPointerNear()) TryBuy();
}

void PurchaseableGemGearController::TryBuy() {
    // The flag is tested before the payment, so further calls while the cage waits for its removal
    // cost nothing.
    if (_hasPurchased || !_transactionHelper->TryBuy(gemCost)) return;
    _hasPurchased = true;
    // This line and the next need _attachedGear, which SetGearFree empties, so they must come
    // before it.
    if (_attachedGear && _attachedGear->CurrentPeg()) _attachedGear->CurrentPeg()->Drawn.Piece = nullptr;
    if (_attachedGear) PassingHint::Withdraw(PieceText::WhyHeld(*_attachedGear));
    SetGearFree();
    if (_anim) _anim->SetTrigger("Play");
    if (_system) _system->Play();
    if (_source) _source->Play();
    // The delay leaves the effects time to play; OnDestroyed then calls Detach, which withdraws
    // the diamond display.
    Destroy(Owner(), 5);
}

void PurchaseableGemGearController::LateUpdate() {
    if (!_attachedGear) return;
    BoardPiece::FollowScale(_scalerTransform, *_attachedGear);
    const auto rotation = Quaternion::FromEuler({0, 0, _attachedGear->RotationModule().CurrentRotation()});
    for (const auto& picture : _gearGFX) picture->SetRotation(rotation);
}

void PurchaseableGemGearController::Detach() {
    // Runs once, even if OnDestroyed follows an earlier call.
    if (!std::exchange(_isAttached, false)) return;
    if (const auto screen = GameplayScreen::Current()) screen->RemoveDiamondDisplayEnforcer(this);
    SetGearFree();
}

void PurchaseableGemGearController::SetGearFree() {
    const auto gear = std::exchange(_attachedGear, nullptr);
    if (!gear) return;
    // The enforcer goes first, so that the two checks below no longer count this cage's freeze.
    gear->LockModule().RemoveFreezeEnforcer(this);
    gear->OnBoardChanged();
    gear->VariableStateModule().CheckVariableStates();
}

}  // namespace ombrik
