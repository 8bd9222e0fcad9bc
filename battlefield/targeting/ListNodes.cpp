// Targeting nodes that choose from a list of units, and groups of nodes.

#include <algorithm>

#include "battlefield/targeting/NodeSupport.h"
#include "battlefield/targeting/TargetingService.h"
#include "platform/data/Random.h"

namespace ombrik {

// Runs its nodes one after the other, as long as they return what the group expects.
class AGroupTargeting : public ITargeting {
    DESCRIBED_CLASS(AGroupTargeting, ITargeting)

protected:
    // Goes through the nodes in order and stops at the first that answers otherwise, so later
    // nodes neither run nor write. What the earlier ones wrote stays on the blackboard, also when
    // the group fails. An empty group gives true here.
    bool AllAnswer(bool expected, ITargetingSource& source, ParametersContainer& parameters) const {
        return std::ranges::all_of(_targetings, [&](const auto& targeting) {
            if (!targeting) throw InvalidOperationError("A group of targeting nodes has an empty place.");
            return targeting->TryFindTarget(source, parameters) == expected;
        });
    }

private:
    std::vector<std::shared_ptr<const ITargeting>> _targetings;
};
DESCRIBE(AGroupTargeting, _targetings)

class AndGroupTargeting : public AGroupTargeting {
    DESCRIBED_CLASS(AndGroupTargeting, AGroupTargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // Each node can build on what the one before it has written, so the order matters: a
        // search first, then the nodes that thin out its list. An empty group succeeds.
        return AllAnswer(true, source, parameters);
    }
};
DESCRIBE(AndGroupTargeting)

class OrGroupTargeting : public AGroupTargeting {
    DESCRIBED_CLASS(OrGroupTargeting, AGroupTargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // Tries the nodes until one finds something. If they would answer false, true, true, the
        // second ends the walk, AllAnswer gives false and the group succeeds without running the
        // third. An empty group fails.
        return !AllAnswer(false, source, parameters);
    }
};
DESCRIBE(OrGroupTargeting)

namespace {

// Raises an error if no earlier node has written the list.
TroopHelper::Troops& ListAt(const TroopListParameter& key, const ParametersContainer& parameters) {
    const TroopList troops = parameters.GetParameter(key);
    if (!troops) throw NullReferenceError("There is no list of units at \"" + key.Name() + "\".");
    // The list on the blackboard itself, not a copy: what a caller erases is gone for later nodes
    // too.
    return *troops;
}

// Thins out the list in place and drops null entries along the way, so the condition never sees
// one. False means that nobody is left; the empty list then stays at its key.
bool Keep(const TroopListParameter& key, const ParametersContainer& parameters, auto condition) {
    auto& troops = ListAt(key, parameters);
    std::erase_if(troops, [&](const auto& troop) { return !troop || !condition(*troop); });
    return !troops.empty();
}

}  // namespace

// Keeps the units that the source prefers, if the targeting service chooses targets for units.
class KeepBestTargetTier : public ITargeting {
    DESCRIBED_CLASS(KeepBestTargetTier, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const auto& troops = ListAt(_targets, parameters);
        const TroopController* self = UnitOf(source);
        // A gear has no preferred targets, and without the service's choice the tiers don't count.
        // The list then stays as it is, and the node answers just whether it has entries.
        if (!self || !GetTargetingService()->IsUnitIdeal()) return !troops.empty();
        const auto tierOf = [self](const TroopController& troop) {
            return TargetTiers::Of(troop.TargetCategory, self->IdealTargetMask);
        };
        // First finds the lowest tier in the list, then keeps the units of exactly that tier. If
        // all of them are NONE, best stays NONE and they are all kept.
        TargetTier best = TargetTier::NONE;
        for (const auto& troop : troops) {
            if (troop) best = std::min(best, tierOf(*troop));
        }
        return Keep(_targets, parameters, [&](const auto& troop) { return tierOf(troop) == best; });
    }

private:
    TroopListParameter _targets;
};
DESCRIBE(KeepBestTargetTier, _targets)

class KeepFreezable : public ITargeting {
    DESCRIBED_CLASS(KeepFreezable, ITargeting)

public:
    bool TryFindTarget(ITargetingSource&, ParametersContainer& parameters) const override {
        return Keep(_targets, parameters, [](const auto& troop) { return troop.Data.FreezeResistance < 1; });
    }

private:
    TroopListParameter _targets;
};
DESCRIBE(KeepFreezable, _targets)

class KeepNonFrozen : public ITargeting {
    DESCRIBED_CLASS(KeepNonFrozen, ITargeting)

public:
    bool TryFindTarget(ITargetingSource&, ParametersContainer& parameters) const override {
        return Keep(_targets, parameters, [](const auto& troop) { return !troop.Frozen(); });
    }

private:
    TroopListParameter _targets;
};
DESCRIBE(KeepNonFrozen, _targets)

class KeepPossessable : public ITargeting {
    DESCRIBED_CLASS(KeepPossessable, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const bool newSide = source.IsAlly() == _sameSideAsSource;
        return Keep(_targets, parameters, [&](const auto& troop) { return troop.CanChangeSide(newSide); });
    }

private:
    bool _sameSideAsSource = false;
    TroopListParameter _targets;
};
DESCRIBE(KeepPossessable, _sameSideAsSource, _targets)

// A negative range is no limit.
class OnlyInRange : public ITargeting {
    DESCRIBED_CLASS(OnlyInRange, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // Both limits are inclusive: with 2 and 5, units at distance 2 and at 5 stay. With -1 and
        // 5 there is no lower limit.
        const float minimum = _minRange.GetValue(parameters), maximum = _maxRange.GetValue(parameters);
        const Vec3 position = source.Position();
        const float width = source.Width();
        // A new list, so that the initial targets stay whole for other nodes, unlike with the Keep
        // nodes, which erase in place.
        const auto remaining = std::make_shared<TroopHelper::Troops>(_initialTargets.GetTargets(parameters));
        std::erase_if(*remaining, [&](const auto& troop) {
            const float distance = TroopHelper::GetDistance(position, width, *troop);
            return !troop->IsTargetable() || (minimum >= 0 && distance < minimum) ||
                   (maximum >= 0 && distance > maximum);
        });
        // Written even when empty, so that a list from an earlier search doesn't remain at the
        // key.
        parameters.SetParameter(_remainingTargets, remaining);
        return !remaining->empty();
    }

private:
    TargetParameter _initialTargets;
    OptionalFloatParameter _minRange;
    OptionalFloatParameter _maxRange;
    TroopListParameter _remainingTargets;
};
DESCRIBE(OnlyInRange, _initialTargets, _minRange, _maxRange, _remainingTargets)

DESCRIBED_ENUM(PickMethod, FIRST = 1, LAST, RANDOM, CLOSEST_TO_SOURCE)

namespace {

// Picks at most `count` units. Random and closest ones are returned in the order of picking.
TroopHelper::Troops Pick(PickMethod method, int count, TroopHelper::Troops troops,
                         const ITargetingSource& source) {
    // Null entries go first, so that they neither count towards the size nor get picked or
    // measured.
    std::erase(troops, nullptr);
    const auto size = static_cast<int>(troops.size());
    // With no more units than asked for there is nothing to choose, and they come back in list
    // order whatever the method.
    if (count >= size) return troops;
    count = std::max(count, 0);
    if (method == PickMethod::FIRST) return {troops.begin(), troops.begin() + count};
    // Keeps the list order: the last 2 of A, B, C, D are C, D and not D, C.
    if (method == PickMethod::LAST) return {troops.end() - count, troops.end()};
    TroopHelper::Troops picked;
    // A picked unit leaves the local copy, so it can't be picked twice, and as count is below the
    // size the copy never runs out. Of equally near units the earlier one in the list wins.
    while (static_cast<int>(picked.size()) < count) {
        const auto pick = method == PickMethod::RANDOM
                              ? troops.begin() + Random::Shared().Below(static_cast<int>(troops.size()))
                              : std::ranges::min_element(troops, {}, [&](const auto& troop) {
                                    return TroopHelper::GetDistance(source, *troop);
                                });
        picked.push_back(*pick);
        troops.erase(pick);
    }
    return picked;
}

}  // namespace

class PickOne : public ITargeting {
    DESCRIBED_CLASS(PickOne, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const auto picked = Pick(_pickMethod, 1, ListAt(_initialTargets, parameters), source);
        if (!picked.empty()) parameters.SetParameter(_pickedTarget, picked.front());
        return !picked.empty();
    }

private:
    PickMethod _pickMethod = PickMethod::FIRST;
    TroopListParameter _initialTargets;
    TroopParameter _pickedTarget;
};
DESCRIBE(PickOne, _pickMethod, _initialTargets, _pickedTarget)

class PickX : public ITargeting {
    DESCRIBED_CLASS(PickX, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const auto picked = std::make_shared<TroopHelper::Troops>(
            Pick(_pickMethod, _maxCount.GetValue(parameters), ListAt(_initialTargets, parameters), source));
        // Also written when empty. As this is a list of its own, Keep nodes can thin it out
        // without touching the initial one.
        parameters.SetParameter(_pickedTargets, picked);
        return !picked->empty();
    }

private:
    PickMethod _pickMethod = PickMethod::FIRST;
    TroopListParameter _initialTargets;
    OptionalIntParameter _maxCount{1};
    TroopListParameter _pickedTargets;
};
DESCRIBE(PickX, _pickMethod, _initialTargets, _maxCount, _pickedTargets)

}  // namespace ombrik
