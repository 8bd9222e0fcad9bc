/*
 * Finds the unit that a troop or spell should aim at. TeamSnapshot gathers one side's units once
 * per frame, TargetSelector filters them by a TargetQuery and ranks the rest, and TargetLock holds
 * on to a result between calls, selecting again only when its checks ask for it. EnsureBuilt must
 * run before a snapshot is read, because the readers don't build it.
 */
#include "battlefield/targeting/TargetSelection.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr int Bits(TargetCategory category) { return static_cast<int>(category); }

// Measures the gap between edges, not centres: x 10 with half width 1 seen from 4 with half width
// 0.5 gives 4.5, and overlapping units give 0. Attackers of allies face towards smaller x, the
// others towards larger x, and a unit exactly at the origin counts as in front.
bool IsWithin(float x, float halfWidth, const TargetQuery& query, float& distance) {
    distance = std::numeric_limits<float>::max();
    if (query.FrontOnly && (query.TargetsAllies ? x > query.OriginX : x < query.OriginX)) return false;
    distance = std::max(0.0f, std::abs(x - query.OriginX) - query.OriginHalfWidth - halfWidth);
    return distance <= query.MaxDistance;
}

struct Best {
    const TargetEntry* Entry = nullptr;
    TargetTier Tier = TargetTier::NONE;
    float Distance = 0;
    void Offer(const TargetEntry& entry, TargetTier tier, float distance) {
        // A smaller tier value is better. The strict comparisons leave an equal later entry out,
        // so snapshot order decides ties.
        if (!Entry || tier < Tier || (tier == Tier && distance < Distance)) *this = {&entry, tier, distance};
    }
};

}  // namespace

TargetTier TargetTiers::Of(TargetCategory category, TargetCategory idealMask) {
    // This test comes first, so a tower named in the mask is IDEAL. An empty mask matches nothing.
    if ((Bits(category) & Bits(idealMask)) != 0) return TargetTier::IDEAL;
    return category == TargetCategory::TOWER ? TargetTier::TOWER : TargetTier::REGULAR;
}

// Gives the best result Of could give for the group, from the combined bits alone. An empty group
// yields NONE, which ranks below everything.
TargetTier TargetTiers::BestPresent(int categories, bool hasUncategorised, TargetCategory idealMask) {
    constexpr int tower = Bits(TargetCategory::TOWER);
    if ((categories & Bits(idealMask)) != 0) return TargetTier::IDEAL;
    if (hasUncategorised || (categories & ~tower) != 0) return TargetTier::REGULAR;
    return (categories & tower) != 0 ? TargetTier::TOWER : TargetTier::NONE;
}

void TeamSnapshot::Categories::Add(TargetCategory category) {
    Union |= Bits(category);
    // Noted apart from the union so that BestPresent can still rank such a unit as REGULAR.
    HasUncategorised |= category == TargetCategory::NONE;
    Any = true;
}

void TeamSnapshot::EnsureBuilt(const std::vector<Ref<TroopController>>& units,
                               bool isOverkillAvoidanceEnabled) {
    // Later calls in the same frame change nothing, even with other arguments, so a unit that dies
    // meanwhile keeps its entry until the next build.
    if (_builtFrame == Clock::FrameCount()) return;
    _builtFrame = Clock::FrameCount();
    _entries.clear();
    _live = _all = {};
    for (const auto& unit : units) {
        if (!unit || !unit->IsTargetable() || !unit->IsAlive()) continue;
        _entries.push_back({unit, unit->Owner()->Position().X, unit->Data.Width, unit->TargetCategory});
        _all.Add(unit->TargetCategory);
        if (!isOverkillAvoidanceEnabled || !unit->HealthController->IsDoomed())
            _live.Add(unit->TargetCategory);
    }
}

TargetTier TeamSnapshot::GetBestTierPresent(TargetCategory idealMask, bool skipDoomed) const {
    // Falls back to all units when each one is doomed, just as Select does.
    const Categories& present = skipDoomed && _live.Any ? _live : _all;
    return TargetTiers::BestPresent(present.Union, present.HasUncategorised, idealMask);
}

bool TargetSelector::IsCandidate(const TargetEntry& entry, const TargetQuery& query, float& distance) {
    distance = std::numeric_limits<float>::max();
    if (!entry.Troop || entry.Troop == query.Exclude || (query.SkipFrozen && entry.Troop->Frozen()))
        return false;
    return IsWithin(entry.X, entry.HalfWidth, query, distance);
}

// Reads the unit's current position, whereas IsCandidate uses the x stored in the snapshot.
bool TargetSelector::IsInRange(const TroopController& unit, const TargetQuery& query) {
    float distance;
    return IsWithin(unit.Owner()->Position().X, unit.Data.Width, query, distance);
}

Ref<TroopController> TargetSelector::Select(const TeamSnapshot& snapshot, const TargetQuery& query,
                                            TargetTier& tier) {
    // One pass keeps two winners. With SkipDoomed, a doomed IDEAL unit at 1 loses to an undoomed
    // REGULAR one at 5, but is still returned if no other candidate is undoomed.
    Best all, undoomed;
    for (const TargetEntry& entry : snapshot.Entries()) {
        float distance;
        if (!IsCandidate(entry, query, distance)) continue;
        const TargetTier entryTier = TargetTiers::Of(entry.Category, query.IdealMask);
        all.Offer(entry, entryTier, distance);
        if (!query.SkipDoomed || !entry.Troop->HealthController->IsDoomed())
            undoomed.Offer(entry, entryTier, distance);
    }
    const Best& best = undoomed.Entry ? undoomed : all;
    tier = best.Tier;
    return best.Entry ? best.Entry->Troop : nullptr;
}

bool TargetSelector::HasBetterTierInRange(const TeamSnapshot& snapshot, const TargetQuery& query,
                                          TargetTier tier) {
    return std::ranges::any_of(snapshot.Entries(), [&](const TargetEntry& entry) {
        float distance;
        // IsCandidate must precede the doomed check, as it rejects entries without a troop.
        return TargetTiers::Of(entry.Category, query.IdealMask) < tier &&
               IsCandidate(entry, query, distance) &&
               !(query.SkipDoomed && entry.Troop->HealthController->IsDoomed());
    });
}

bool TargetLock::ShouldRepick(const TeamSnapshot& snapshot, const TargetQuery& query) const {
    if (!_target || !_target->IsTargetable() || !_target->IsAlive() ||
        _target->IsAlly() != query.TargetsAllies)
        return true;
    // A doomed target is kept when the whole side is doomed, since switching would gain nothing.
    if (query.SkipDoomed && _target->HealthController->IsDoomed() && snapshot.HasLiveCandidates())
        return true;
    if (!TargetSelector::IsInRange(*_target, query)) return true;
    // Goes from cheap to costly: IDEAL can't be beaten, the snapshot's summary rules out most
    // scans without looking at range, and only then are the entries searched.
    return _tier != TargetTier::IDEAL &&
           snapshot.GetBestTierPresent(query.IdealMask, query.SkipDoomed) < _tier &&
           TargetSelector::HasBetterTierInRange(snapshot, query, _tier);
}

Ref<TroopController> TargetLock::Resolve(const TeamSnapshot& snapshot, const TargetQuery& query) {
    // Select also writes _tier, so target and tier change together. If it finds nothing, the null
    // target makes the next call select again.
    if (ShouldRepick(snapshot, query)) _target = TargetSelector::Select(snapshot, query, _tier);
    return _target;
}

}  // namespace ombrik
