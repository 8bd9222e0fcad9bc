#include "battlefield/units/TroopAnimationController.h"

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(TroopAnimationController, _animator)

void TroopAnimationController::OnCreated() {
    ValueMultiplierHelper.OnMultiplierChanged.Add(std::function<void(float)>(
        [this, pace = _animator->Speed()](float speed) { _animator->SetSpeed(pace * speed); }));
}

void TroopAnimationController::Hit() {
    constexpr double pause = 0.45;
    // A frozen unit would stay white.
    if (Clock::Time() < _nextFlash || ValueMultiplierHelper.Multiplier() == 0) return;
    _nextFlash = Clock::Time() + pause;
    SetTrigger("Hit");
}

void TroopAnimationController::StopHand() {
    constexpr float seconds = 0.09f;
    ValueMultiplierHelper.AddMultiplier(this, 0, OverwriteInstructions::DoNotOverwrite, seconds);
}

}  // namespace ombrik
