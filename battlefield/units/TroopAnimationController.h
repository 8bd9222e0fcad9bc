#pragma once

#include "battlefield/units/ValueMultiplierHelper.h"
#include "platform/motion/Animator.h"
#include "platform/scene/Component.h"

namespace ombrik {

// Plays what a unit does.
class TroopAnimationController : public Component {
    DESCRIBED_CLASS(TroopAnimationController, Component)

public:
    // Of its speed: a single 0 freezes it.
    ombrik::ValueMultiplierHelper ValueMultiplierHelper{EvaluationType::Min};

    void SetInteger(AnimatorId id, int value) { _animator->SetInteger(id, value); }
    void SetBool(AnimatorId id, bool value) { _animator->SetBool(id, value); }
    void SetTrigger(AnimatorId id) { _animator->SetTrigger(id); }
    void ResetTrigger(AnimatorId id) { _animator->ResetTrigger(id); }
    void Hit();  // it flashes, but a shower of blows leaves it to be seen
    void Heal() { SetTrigger("Heal"); }
    Ref<ombrik::Animator> Animator() const { return _animator; }

    void OnCreated() override;

private:
    double _nextFlash = 0;
    Ref<ombrik::Animator> _animator;
};

}  // namespace ombrik
