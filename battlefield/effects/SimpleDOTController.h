#pragma once

#include <string_view>

#include "items/balancing/Components.h"
#include "platform/core/Event.h"
#include "platform/scene/Component.h"

namespace ombrik {

class TroopController;

// Hurts the unit that it is attached to, again and again. A second one of the same kind only renews the first.
class SimpleDOTController : public Component {
    DESCRIBED_CLASS(SimpleDOTController, Component)

public:
    // Damage is per second. Effects with the same id are of one kind; one that stacks adds its damage to that of the first.
    void Initialize(const DOTComponent& values, double damage, std::string_view id, bool doStackPower);
    void Initialize(const SimpleDOTController& original);
    // If the unit has an effect of this kind already, renews that, destroys this one and returns false.
    bool Attach(TroopController& troop);

    const ombrik::DOTComponent& DotComponent() const { return _dotComponent; }
    double DamagePerSecond() const { return _damagePerSecond; }

    int Id = 0;
    static int IdOf(std::string_view id);

    void OnCreated() override;
    void OnFirstFrame() override { Refresh(); }
    void Update() override;
    void OnDestroyed() override;

private:
    void Refresh();

    float _timeBetweenTicks = 0.5f;
    float _aliveTimer = 4;  // in seconds; -1: as long as the unit lives
    double _damagePerSecond = 0;
    bool _stackPower = false;
    ombrik::DOTComponent _dotComponent;
    float _tickTimer = 0;
    float _timer = 0;
    Ref<TroopController> _attachedCharacter;
    ScopedConnection _death;
};

// Supplies the values of such an effect to the projectiles that leave it behind.
class IDOTController {
public:
    virtual ~IDOTController() = default;
    virtual const DOTComponent& DotComponent() const = 0;
    virtual std::string ID() const = 0;
};

// Bees around a unit, each with a rhythm of its own.
class BeeSwarmController : public SimpleDOTController {
    DESCRIBED_CLASS(BeeSwarmController, SimpleDOTController)

public:
    void OnCreated() override;
};

}  // namespace ombrik
