/*
 * Lets an orb grow and hover after a point, then sends it to a unit and runs a sequence on
 * arrival. Initialize sets the waiting point, and LateUpdate follows it until Launch sets a target
 * and hands the movement to the routine Fly.
 */
#include "battlefield/effects/OrbController.h"

#include <algorithm>

#include "battlefield/units/TroopController.h"
#include "framework/sequences/SequenceService.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/motion/Particles.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Routine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(OrbController, _gfxRoot, _trailSystem, _motionCurve, _motionTime)

void OrbController::OnCreated() {
    _startingScale = _gfxRoot->LocalScale();
    // Starts invisible; LateUpdate lets it grow back to the stored scale.
    _gfxRoot->SetLocalScale({});
}

void OrbController::Initialize(Ref<SceneObject> positionTarget) {
    _positionTarget = positionTarget;
    _trailSystem->Clear();
    Owner()->SetPosition(positionTarget->Position());
}

void OrbController::LateUpdate() {
    if (_targetTroop) return;
    if (!_positionTarget) return Destroy(Owner());
    const auto seconds = static_cast<float>(Clock::DeltaTime());
    const auto approach = [](Vec3 from, Vec3 to, float share) {
        // The cap keeps a long frame from overshooting: at 0.2 seconds the share of 1.6 becomes 1,
        // while 0.05 seconds cover 40% of the way.
        return from + (to - from) * std::min(share, 1.0f);
    };
    _gfxRoot->SetLocalScale(approach(_gfxRoot->LocalScale(), _startingScale, seconds));
    Owner()->SetPosition(approach(Owner()->Position(), _positionTarget->Position(), 8 * seconds));
}

void OrbController::Launch(Ref<TroopController> target, std::shared_ptr<SequenceRunner> onArrival,
                           float delay) {
    _targetTroop = target;
    StartRoutine(Fly(std::move(onArrival), delay));
}

Routine OrbController::Fly(std::shared_ptr<SequenceRunner> onArrival, float delay) {
    if (delay > 0) co_await wait::Seconds(delay);
    // The target may have vanished during the wait; then onArrival doesn't run.
    if (!_targetTroop) {
        Destroy(Owner());
        co_return;
    }
    const Ref<SceneObject> target = _targetTroop->Owner();
    // Orbs wait their delay a second time on purpose: so those thrown one after the other arrive further apart.
    // The orb itself flies to the target's place at the launch; its picture follows the target.
    Vec3 place = target->Position();
    // With a delay of 0.2 and a motion time of 0.5 it arrives 0.9 seconds after the launch.
    co_await Tween::Move(Owner(), place, _motionTime)
        .SetEase(_motionCurve)
        .SetDelay(delay)
        .OnUpdate([this, target, place]() mutable {
            if (!target) return;
            // Adds just what the target has moved since the last update, on top of the orb's own
            // flight. If the target vanishes on the way, the picture keeps its offset and the orb
            // still arrives.
            _gfxRoot->SetPosition(_gfxRoot->Position() + target->Position() - place);
            place = target->Position();
        })
        .Done();
    Run(onArrival);
    // Must come before Destroy, or the trail would vanish together with the orb.
    LeaveTrail();
    Destroy(Owner());
}

void OrbController::LeaveTrail() {
    _trailSystem->Owner()->SetParent(nullptr, true);
    _trailSystem->Loop = false;
    _trailSystem->DestroysItself = true;
    _trailSystem->Stop();
}

}  // namespace ombrik
