/*
 * Hangs on the peg of a locked gear and listens to that gear's modules. Initialize sets the place
 * and both connections; from then on each change of the selection rattles it, and TempLocksCleared
 * lets its bodies fly off once the gear can be moved. After that it destroys itself, so it serves
 * for one lock only.
 */
#include "board/input/GearLockDisplayController.h"

#include "board/gear/GearController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearLockModule.h"
#include "board/modules/GearVisualModule.h"
#include "board/pieces/BoardPiece.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/draw/Renderer.h"
#include "platform/motion/Animator.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(GearLockDisplayController, _associatedGroups, _allBodies, _anim, _scalerTransform)

void GearLockDisplayController::Initialize(GearController& gear) {
    const auto peg = gear.CurrentPeg();
    if (!peg) {
        Destroy(Owner());
        return;
    }
    Owner()->SetParent(peg->Owner());
    // Over its own row, but below the number of the gear above.
    constexpr float nearer = -1;
    Owner()->SetPosition(peg->Owner()->Position() + Vec3{0, 0, nearer});
    // A peg at Y 2 gives -2 and one at Y 3 gives -3, so higher rows are drawn behind lower ones.
    if (const auto group = Owner()->GetComponent<SortingGroup>()) group->SetSortingOrder(-peg->Cell.Y);
    _attachedGear = &gear;
    _locks = gear.LockModule().OnTempLocksCleared.Add(this, &GearLockDisplayController::TempLocksCleared);
    // The flag is ignored, since a refused drag reports false without a true before it.
    _selection =
        gear.PlacementModule().OnSelectionStatusChanged.Add(this, [this](GearController& gear, bool) {
            _anim->SetTrigger("Shake");
            gear.VisualModule().Shake();
        });
}

void GearLockDisplayController::TempLocksCleared(GearController& gear) {
    // Another lock may still hold the gear. The connections stay, so the next clearing asks again.
    if (!gear.LockModule().Moveable()) return;
    _locks.Disconnect();
    _selection.Disconnect();
    for (const auto& group : _associatedGroups) group->SetEnabled(true);
    for (const auto& body : _allBodies) {
        body->Kind = BodyKind::Dynamic;
        // Upwards with a slant: X is at most half of Y, which is about 27 degrees to either side.
        const Vec2 direction = Vec2{Random::Looks().Float(-0.5f, 0.5f), 1}.Normalized();
        body->AddImpulse(direction * 8);
        body->AddAngularImpulse(direction.X * 20);
        // Without this the pieces would go together with the owner, which is destroyed right after
        // the loop.
        body->Owner()->SetParent(nullptr);
        Destroy(body->Owner(), 5);
    }
    Destroy(Owner());
}

void GearLockDisplayController::LateUpdate() {
    if (_attachedGear) BoardPiece::FollowScale(_scalerTransform, *_attachedGear);
}

}  // namespace ombrik
