#pragma once

#include <limits>
#include <vector>

#include "battlefield/units/TroopController.h"

namespace ombrik {

// How much an attacker likes a target; the first is the best.
enum class TargetTier { IDEAL, REGULAR, TOWER, NONE };
struct TargetTiers {
    static TargetTier Of(TargetCategory category, TargetCategory idealMask);
    // Of units with these categories; some may have none.
    static TargetTier BestPresent(int categories, bool hasUncategorised, TargetCategory idealMask);
};

struct TargetEntry {
    Ref<TroopController> Troop;
    float X = 0;
    float HalfWidth = 0;
    TargetCategory Category{};
};

struct TargetQuery {
    bool TargetsAllies = false;
    float OriginX = 0, OriginHalfWidth = 0;
    float MaxDistance = std::numeric_limits<float>::infinity();
    bool FrontOnly = false;
    bool SkipFrozen = false;
    bool SkipDoomed = false;  // passes over units that booked damage will kill, as long as there are others
    TargetCategory IdealMask{};
    Ref<TroopController> Exclude;
};

// The living, targetable units of a side, as they were when first asked for in this frame.
class TeamSnapshot {
public:
    void EnsureBuilt(const std::vector<Ref<TroopController>>& units, bool isOverkillAvoidanceEnabled);
    const std::vector<TargetEntry>& Entries() const { return _entries; }
    bool HasLiveCandidates() const { return _live.Any; }  // whether one is left that booked damage won't kill
    TargetTier GetBestTierPresent(TargetCategory idealMask, bool skipDoomed) const;

private:
    struct Categories {
        int Union = 0;
        bool HasUncategorised = false;
        bool Any = false;
        void Add(TargetCategory category);
    };
    std::vector<TargetEntry> _entries;
    Categories _live, _all;
    std::int64_t _builtFrame = -1;
};

// Chooses by tier, then by the distance from edge to edge; of equal units the one that joined first.
class TargetSelector {
public:
    static Ref<TroopController> Select(const TeamSnapshot& snapshot, const TargetQuery& query,
                                       TargetTier& tier);
    static bool IsCandidate(const TargetEntry& entry, const TargetQuery& query, float& distance);
    static bool IsInRange(const TroopController& unit, const TargetQuery& query);
    static bool HasBetterTierInRange(const TeamSnapshot& snapshot, const TargetQuery& query, TargetTier tier);
};

// Keeps a target until it is no longer valid, or a unit of a better tier comes within reach.
class TargetLock {
public:
    Ref<TroopController> Resolve(const TeamSnapshot& snapshot, const TargetQuery& query);
    void Clear() { *this = {}; }
    const Ref<TroopController>& Target() const { return _target; }

private:
    bool ShouldRepick(const TeamSnapshot& snapshot, const TargetQuery& query) const;

    Ref<TroopController> _target;
    TargetTier _tier = TargetTier::NONE;
};

}  // namespace ombrik
