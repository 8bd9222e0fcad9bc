#pragma once

#include "platform/scene/Component.h"

namespace ombrik {

class AudioSourceVariable;
class TroopController;

// Hurts everybody of one side who stands on a strip of the ground, once or again and again.
class GroundAOEEffect : public Component {
    DESCRIBED_CLASS(GroundAOEEffect, Component)

public:
    void SetDamageInformation(double damage, double structureDamage, float knockback, float critMultiplier);
    void SetKnockback(float knockback) { _knockbackAmount = knockback, _knockback = knockback > 0; }
    void SetDuration(float seconds) { _timer = 0, _aliveTimer = seconds; }
    void SetAOESize(float size) { _halfWidth = size * 0.5f; }
    void SetVisualScale(float multiplier);
    void SetTick(float seconds) { _tickTimer = 0, _timeBetweenTicks = seconds, _doesTick = seconds > 0; }
    void ApplyBaseDamage() { Hit(1); }  // once

    void OnCreated() override;
    void Update() override;

private:
    void Hit(double share);

    bool _doesTick = true;
    float _halfWidth = 2;
    bool _knockback = false;
    bool _hitEnemies = true;
    Ref<AudioSourceVariable> _impactSource;
    float _knockbackAmount = 0.5f;
    float _timeBetweenTicks = 0.5f;
    bool _doMultiplyDamageByTimeBetweenTicks = true;  // the damage is per second
    float _aliveTimer = 4;                            // in seconds; -1: until its owner destroys it
    float _tickTimer = 0, _timer = 0;
    float _critMultiplier = 1;
    double _damage = 0, _structureDamage = 0;
};

// Slows a unit for a while.
class SlowEffect : public Component {
    DESCRIBED_CLASS(SlowEffect, Component)

public:
    void SetSlowParameters(float factor, float duration) { _slowFactor = factor, _slowDuration = duration; }
    void ApplySlow(Ref<TroopController> troop);

private:
    float _slowFactor = 0.5f;
    float _slowDuration = 2;
};

}  // namespace ombrik
