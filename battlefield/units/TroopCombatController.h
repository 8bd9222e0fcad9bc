#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/scene/Component.h"

namespace ombrik {

class TroopController;

// How a unit is hit and pushed.
class TroopCombatController : public Component {
    DESCRIBED_CLASS(TroopCombatController, Component)

public:
    static constexpr float KNOCKBACK_DURATION = 0.5f;
    static constexpr float KNOCKBACK_HEIGHT = 1;

    // A knockback. OnlyTowardsTheirSide: only those move who stand on their own side of `From`; others hop in place.
    struct Push {
        float Distance = 0;
        bool OnlyTowardsTheirSide = false;
        const Vec2* From = nullptr;
    };
    struct Attack {
        double Damage = 0;
        float CritMultiplier = 1;
        // Also hits others of the target's side within CleaveRange: at most MaxCleaveNumber, the target included.
        bool DoesCleave = false;
        int MaxCleaveNumber = 0;
        float CleaveRange = 0;
        Push Knockback = {};
    };

    // One hit. If the target reflects damage, the source takes a part of it.
    static void ApplyDamage(const Ref<TroopController>& target, double damage, float critMultiplier,
                            const Ref<TroopController>& source);
    // Adds everybody who was hit to the list.
    static void ApplyAttack(const Ref<TroopController>& target, const Attack& attack,
                            const Ref<TroopController>& attacker = nullptr,
                            std::vector<Ref<TroopController>>* hitList = nullptr);
    static void ApplyKnockback(const Ref<TroopController>& target, const Push& push);
};

}  // namespace ombrik
