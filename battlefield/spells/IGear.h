#pragma once

#include <memory>

namespace ombrik {

class SpellCaster;

// Implemented by what a gear releases. Before its first frame it is told how strong and large it is, and where it aims from.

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
