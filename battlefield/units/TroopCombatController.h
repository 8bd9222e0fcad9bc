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

    // A knockback that only pushes those back who stand on their own side of a point; others hop in place.
    struct Push {
        float Distance = 0;
        bool OnlyTowardsTheirSide = false;
        const Vec2* From = nullptr;
    };
    struct Attack {
        double Damage = 0;
        float CritMultiplier = 1;
        // Others of the target's side within that range, the target among them, the first so many of their list.
        bool DoesCleave = false;
        int MaxCleaveNumber = 0;
        float CleaveRange = 0;
        Push Knockback = {};
    };

    // One hit. The source gets a part of it back if the target reflects.
    static void ApplyDamage(const Ref<TroopController>& target, double damage, float critMultiplier,
                            const Ref<TroopController>& source);
    // Fills the list with those it hit.
    static void ApplyAttack(const Ref<TroopController>& target, const Attack& attack,
                            const Ref<TroopController>& meleeAttacker = nullptr,
                            std::vector<Ref<TroopController>>* hitList = nullptr);
    static void ApplyKnockback(const Ref<TroopController>& target, const Push& push);
};

}  // namespace ombrik
