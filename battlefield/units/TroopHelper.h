#pragma once

#include <functional>
#include <vector>

#include "platform/core/Ref.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class CharacterManager;
class ITargetingSource;
class TroopController;

// Sides as seen from a unit. Flags.
DESCRIBED_ENUM(TroopSide, NONE, ALLY, ENEMY, BOTH)
inline bool Has(TroopSide sides, TroopSide side) {
    return (static_cast<int>(sides) & static_cast<int>(side)) != 0;
}

// Questions about units that many ask. Distances are gaps along x, from edge to edge; 0 for those that overlap.
class TroopHelper {
public:
    using Troops = std::vector<Ref<TroopController>>;
    using Condition = std::function<bool(TroopController&)>;

    static bool AllowTargetingBehind;  // for all units, whatever their own data say

    static Ref<CharacterManager> GetCharacterManager(bool isAlly);  // null without a battle
    static const Troops& GetAllyTroops(const TroopController& source);
    static const Troops& GetAllyTroops(bool sourceIsAlly);
    static const Troops& GetEnemyTroops(bool sourceIsAlly) { return GetAllyTroops(!sourceIsAlly); }

    // Calls the action for each living unit of those sides, the last of each list first: it may remove units.
    static void ApplyOnTroops(bool sourceIsAlly, TroopSide targetSide,
                              const std::function<void(TroopController&)>& action,
                              const Condition& condition = nullptr);
    // The best `amount` units in the order of their list: of the own side if `targetSide` has it, else of the other.
    static Troops GetXTroops(bool sourceIsAlly, TroopSide targetSide, int amount, const Condition& condition,
                             const std::function<bool(TroopController&, TroopController&)>& isBetter);

    static bool IsInFront(const TroopController& source, const TroopController& target);
    static float GetDistance(const ITargetingSource& source, const TroopController& target);
    static float GetDistance(Vec3 position, float width, const TroopController& target);
    static float GetDistance(Vec3 position, const TroopController& target) {
        return GetDistance(position, 0, target);
    }
    static float GetDistance(const ITargetingSource& source, Vec3 point);
    static float GetDistance(Vec3 position, float width, Vec3 point);

    static bool IsBoss(const TroopController& troop);
    static bool IsStructure(const TroopController& troop);
    static bool IsBossOrStructure(const TroopController& troop) {
        return IsBoss(troop) || IsStructure(troop);
    }
    static bool CanBeHit(const TroopController& troop, float left, float right);
};

}  // namespace ombrik
