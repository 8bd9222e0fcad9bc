/*
 * Answers questions about the units of both sides: who they are, how far apart they stand and
 * whether a stretch of ground touches them. The lists come from the character manager of a side,
 * and the searches run the caller's functions on them. Distances and directions use only the X
 * axis, along which the sides face each other.
 */
#include "battlefield/units/TroopHelper.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/CharacterManagerContainer.h"
#include "battlefield/targeting/ITargeting.h"
#include "battlefield/units/TroopController.h"
#include "platform/scene/Engine.h"

namespace ombrik {

bool TroopHelper::AllowTargetingBehind = false;

namespace {

const ResetHook reset([] { TroopHelper::AllowTargetingBehind = false; });

// Widths reach to both sides of the centre, and overlapping units have a gap of 0. Centres at 0
// and 5 with widths 1 and 0.5 are 3.5 apart.
float Gap(float x, float width, float otherX, float otherWidth) {
    return std::max(0.0f, std::abs(otherX - x) - width - otherWidth);
}

}  // namespace

// Null while there is no container, so callers must check it.
Ref<CharacterManager> TroopHelper::GetCharacterManager(bool isAlly) {
    const auto container = CharacterManagerContainer::Instance();
    if (!container) return nullptr;
    return isAlly ? Ref<CharacterManager>(container->AllyManager) : container->EnemyManager;
}

const TroopHelper::Troops& TroopHelper::GetAllyTroops(bool sourceIsAlly) {
    // Static because a reference to it is returned.
    static const Troops none;
    const auto side = GetCharacterManager(sourceIsAlly);
    return side ? side->AllCharacters() : none;
}

const TroopHelper::Troops& TroopHelper::GetAllyTroops(const TroopController& source) {
    return GetAllyTroops(source.IsAlly());
}

// Sides are relative to the source: for an enemy source, ENEMY means the allies' list. An empty
// condition accepts every living unit.
void TroopHelper::ApplyOnTroops(bool sourceIsAlly, TroopSide targetSide,
                                const std::function<void(TroopController&)>& action,
                                const Condition& condition) {
    for (const TroopSide side : {TroopSide::ALLY, TroopSide::ENEMY}) {
        if (!Has(targetSide, side)) continue;
        const Troops& troops = GetAllyTroops(sourceIsAlly == (side == TroopSide::ALLY));
        // Runs backwards so that an action may remove its own unit without another being skipped.
        for (std::size_t i = troops.size(); i-- > 0;) {
            if (i >= troops.size()) continue;  // the action has removed several units
            const auto troop = troops[i];
            if (troop && troop->IsAlive() && (!condition || condition(*troop))) action(*troop);
        }
    }
}

// Keeps at most the given amount, in list order and not sorted by quality. The condition must not
// be empty, and it alone decides whether dead units count.
TroopHelper::Troops TroopHelper::GetXTroops(
    bool sourceIsAlly, TroopSide targetSide, int amount, const Condition& condition,
    const std::function<bool(TroopController&, TroopController&)>& isBetter) {
    Troops found;
    for (const auto& troop : GetAllyTroops(sourceIsAlly == Has(targetSide, TroopSide::ALLY))) {
        if (!troop || !condition(*troop)) continue;
        found.push_back(troop);
        if (static_cast<int>(found.size()) <= amount) continue;
        auto worst = found.begin();
        for (auto each = found.begin(); each != found.end(); ++each) {
            // Among equals the later one counts as worse, so the earlier stays. Keeping 2 of 10,
            // 30 and 20, where higher is better, drops 10.
            if (!isBetter(**each, **worst)) worst = each;
        }
        found.erase(worst);
    }
    return found;
}

// Allies look towards greater X, enemies towards smaller; a target at the same X is in front for
// both.
bool TroopHelper::IsInFront(const TroopController& source, const TroopController& target) {
    const float from = source.Owner()->Position().X, to = target.Owner()->Position().X;
    return source.IsAlly() ? from <= to : from >= to;
}

float TroopHelper::GetDistance(const ITargetingSource& source, const TroopController& target) {
    return GetDistance(source.Position(), source.Width(), target);
}
float TroopHelper::GetDistance(Vec3 position, float width, const TroopController& target) {
    return Gap(position.X, width, target.Owner()->Position().X, target.Data.Width);
}
float TroopHelper::GetDistance(const ITargetingSource& source, Vec3 point) {
    return GetDistance(source.Position(), source.Width(), point);
}
float TroopHelper::GetDistance(Vec3 position, float width, Vec3 point) {
    return Gap(position.X, width, point.X, 0);
}

bool TroopHelper::IsBoss(const TroopController& troop) { return troop.Category() == TroopCategory::Boss; }
bool TroopHelper::IsStructure(const TroopController& troop) {
    return troop.Category() == TroopCategory::Structure;
}

// Expects left <= right, and touching counts: a unit at 5 with width 1 is hit by 6 to 8.
bool TroopHelper::CanBeHit(const TroopController& troop, float left, float right) {
    const float x = troop.Owner()->Position().X, width = troop.Data.Width;
    return right >= x - width && left <= x + width;
}

}  // namespace ombrik
