#pragma once

#include <memory>

namespace ombrik {

class SpellCaster;

// What a gear releases is told, before its first frame, how strong it is, how large, and from where it aims.

class IGear {
public:
    virtual ~IGear() = default;
    virtual double Power() const = 0;  // -1 before it is told
    virtual void SetPower(double power) = 0;
};

class IAreaOfEffectGear {
public:
    virtual ~IAreaOfEffectGear() = default;
    virtual float AreaOfEffectMultiplier() const = 0;  // of the width of areas
    virtual void SetAreaOfEffectMultiplier(float multiplier) = 0;
};

class ITargetedSpell {
public:
    virtual ~ITargetedSpell() = default;
    virtual void SetCaster(std::shared_ptr<SpellCaster> caster) = 0;
};

}  // namespace ombrik
