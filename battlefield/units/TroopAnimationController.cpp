/*
 * Slows or freezes a unit's animation through speed multipliers and limits how often hits flash.
 */
#include "battlefield/units/TroopAnimationController.h"

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"

namespace ombrik {

DESCRIBE(TroopAnimationController, _animator, (_blows, Optional))

void TroopAnimationController::OnCreated() {
    // The multiplier is applied to the animator's own speed at creation: 1.2 with a multiplier of
    // 0.5 plays at 0.6, and a multiplier of 1 restores 1.2.
    ValueMultiplierHelper.OnMultiplierChanged.Add(
        std::function<void(float)>([this, pace = _animator->Speed()](float speed) {
            if (_animator) _animator->SetSpeed(pace * speed);  // a short effect may end just after its unit
        }));
}

void TroopAnimationController::Hit() {
    constexpr double pause = 0.45;
    // After a flash at 10.0 the next can come at 10.45.
    if (!_blows || !Display::IsOpen() || Clock::Time() < _nextFlash) return;
    _nextFlash = Clock::Time() + pause;
    _blows->SetTrigger("Hit");
}

void TroopAnimationController::StopHand() {
    constexpr float seconds = 0.09f;
    ValueMultiplierHelper.AddMultiplier(this, 0, OverwriteInstructions::DoNotOverwrite, seconds);
}

}  // namespace ombrik
