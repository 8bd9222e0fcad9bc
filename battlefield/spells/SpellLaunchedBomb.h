#pragma once

#include <vector>

#include "battlefield/spells/ASpell.h"
#include "platform/motion/Ease.h"

namespace ombrik {

// Jumps to where an enemy stands and goes off there, even if he has left by then.
class SpellLaunchedBomb : public ASpell, public SpellTargeting {
    DESCRIBED_CLASS(SpellLaunchedBomb, ASpell)

public:
    // The place among several that a gear releases one after another: each aims at an enemy of its own.
    int TargetIndex = 0;
    int TotalSpawnCount = 1;

    void OnFirstFrame() override;

protected:
    using ASpell::ASpell;

    Ref<TroopController> SelectControlTarget(const Ref<TroopController>& ignored) const override;
    virtual void Explode() = 0;
    virtual void Prepare(SceneObject&) const {}  // called for each object of the explosion

private:
    void Land();

    Easing _motionCurve{Ease::Linear};
    float _jumpHeight = 2;  // at least
    float _jumpTimer = 0.5f;
    std::vector<Ref<SceneObject>> _explosionObjects;  // templates
};

}  // namespace ombrik
