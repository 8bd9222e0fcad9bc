#pragma once

#include "battlefield/units/ValueMultiplierHelper.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Plays what a unit does.
class TroopAnimationController : public Component {
    DESCRIBED_CLASS(TroopAnimationController, Component)

public:
    // Multipliers of the animation's speed. The smallest counts, so a single 0 freezes it.
    ombrik::ValueMultiplierHelper ValueMultiplierHelper{EvaluationType::Min};

    void SetInteger(AnimatorId id, int value) { _animator->SetInteger(id, value); }
    void SetBool(AnimatorId id, bool value) { _animator->SetBool(id, value); }
    void SetTrigger(AnimatorId id) { _animator->SetTrigger(id); }
    void Hit();       // flashes; hits in quick succession flash only now and then
    void StopHand();  // for a moment, as a heavy blow does when it lands
    void Heal() { SetTrigger("Heal"); }
    Ref<ombrik::Animator> Animator() const { return _animator; }

    void OnCreated() override;

private:
    double _nextFlash = 0;
    Ref<ombrik::Animator> _animator;
    Ref<ombrik::Animator> _blows;  // shows them also while the unit strikes or runs
};

}  // namespace ombrik
