/*
 * Keeps a gear frozen until enough turns in combat have worn the ice away. FreezeGear ties the ice
 * to the gear's lock and rotation modules, GearRotated counts turns and moves the cracks on, and
 * Break ends it. Every way out, be it breaking or the end of a wave, destroys the ice's object,
 * and OnDestroyed then unties the gear. To thaw a gear, destroy its ice.
 */
#include "board/pieces/IceGearController.h"

#include "battlefield/stage/IsInCombat.h"
#include "board/grid/GearPeg.h"
#include "board/grid/GearRotationModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearVariableStateModule.h"
#include "board/pieces/BoardPiece.h"
#include "common/components/AudioSourceVariable.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Scene.h"

namespace ombrik {

DESCRIBE(IceGearController, _allCrackImages, (_breakSystem, Optional), (_crackSystem, Optional),
         (_crackSource, Optional), (_rotateSource, Optional), (_anim, Optional), _scalerTransform,
         _rotationsNeeded)

Ref<IceGearController> IceGearController::Freeze(const Ref<IceGearController>& iceTemplate,
                                                 GearController& gear) {
    const auto ice = Instantiate(iceTemplate, gear.Owner());
    // The ice hangs below the gear's object, so a local scale of 1 gives it the gear's own scale.
    ice->Owner()->SetPosition(gear.Position());
    ice->Owner()->SetLocalScale({1, 1, 1});
    ice->FreezeGear(gear);
    return ice;
}

void IceGearController::InformationReceived(const std::vector<std::string>& information, GearPeg& targetPeg,
                                            bool) {
    if (information.size() != 1) {
        BoardPiece::Refuse(*this, information, BoardPiece::ExpectedOneValue);
    } else if (const auto gear = BoardPiece::SpawnHeldGear(*this, information[0], targetPeg, information)) {
        FreezeGear(*gear);
    }
}

// Whatever is registered here must be taken back in OnDestroyed, which finds the gear through
// _attachedGear.
void IceGearController::FreezeGear(GearController& controller) {
    controller.LockModule().AddFreezeEnforcer(this);
    controller.RotationModule().OnGearRotated.Add(this, &IceGearController::GearRotated);
    _attachedGear = &controller;
    GearGridController::Instance()->GearChanged(&controller);
}

void IceGearController::FreezeGearFromCombat(GearController& controller) {
    FreezeGear(controller);
    GetNotificationService()->Subscribe(NotificationGameplay::WaveFinished, this,
                                        &IceGearController::OnWaveFinished);
}

void IceGearController::OnWaveFinished(NotificationEventData) { Destroy(Owner()); }

void IceGearController::OnFirstFrame() { ShowCracks(); }

std::size_t IceGearController::Stage() const {
    const int cracks = static_cast<int>(_allCrackImages.size()) - 1;
    // Untouched ice shows the first picture. With one picture or none there are no cracks to
    // spread, and the division below would be by zero.
    if (_rotations == 0 || cracks <= 0) return 0;
    // Rounded up, so that the last turns don't run past the last picture. With 60 turns and 4
    // pictures, 3 show cracks for 20 turns each: turns 1 to 20 give 1, 21 to 40 give 2, and 41 to
    // 59 give 3.
    const int between = (_rotationsNeeded + cracks - 1) / cracks;
    return static_cast<std::size_t>(1 + (_rotations - 1) / between);
}

void IceGearController::ShowCracks() {
    for (std::size_t i = 0; i < _allCrackImages.size(); ++i) _allCrackImages[i]->SetActive(i == Stage());
}

void IceGearController::SetWear(int wear) {
    // Sets the count without sound or animation; whether the ice breaks is decided at the next
    // turn in combat.
    _rotations = wear;
    ShowCracks();
}

void IceGearController::GearRotated(GearController&) {
    if (!IsInCombat()) return;
    // Taken before the count goes up, to tell a turn that opens a new crack from one that just
    // shakes the ice.
    const auto before = Stage();
    if (++_rotations >= _rotationsNeeded) {
        Break();
    } else if (Stage() == before) {
        if (_anim) _anim->SetTrigger("Rotate");
    } else {
        if (_crackSource) _crackSource->Play();
        if (_crackSystem) _crackSystem->Play();
        if (_anim) _anim->SetTrigger("Crack");
        ShowCracks();
    }
}

void IceGearController::Break() {
    if (_breakSystem) {
        const auto burst = _breakSystem->Owner();
        burst->SetActive(true);
        // Detached, or the burst would vanish together with the ice that is destroyed below. It
        // gets its own delayed removal instead.
        burst->SetParent(nullptr);
        Destroy(burst, 3);
    }
    Destroy(Owner());
}

void IceGearController::LateUpdate() {
    if (_attachedGear) BoardPiece::FollowScale(_scalerTransform, *_attachedGear);
}

void IceGearController::OnDestroyed() {
    if (const auto notifications = GetNotificationService())
        notifications->UnSubscribe(NotificationGameplay::WaveFinished, this,
                                   &IceGearController::OnWaveFinished);
    const auto gear = std::exchange(_attachedGear, nullptr);
    if (!gear) return;
    // The enforcer goes first, so that the board and the variable states are updated with the gear
    // already free of this ice.
    gear->LockModule().RemoveFreezeEnforcer(this);
    gear->RotationModule().OnGearRotated.Remove(this, &IceGearController::GearRotated);
    if (!Owner()->GetScene()->IsLoaded()) return;  // the whole board is being unloaded
    if (const auto board = GearGridController::Instance()) board->GearChanged(gear);
    gear->VariableStateModule().CheckVariableStates();
}

}  // namespace ombrik
