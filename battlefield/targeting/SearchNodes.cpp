// Targeting nodes that search the units of a side.

#include <algorithm>
#include <cmath>
#include <limits>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/targeting/NodeSupport.h"
#include "battlefield/targeting/TargetingService.h"
#include "common/utility/MiscUtility.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

// Whether x lies in the direction in which the source's side walks.
bool IsAhead(const ITargetingSource& source, float from, float x) {
    // Allies walk to the right, enemies to the left. A unit at exactly the same X counts as ahead
    // for both.
    return source.IsAlly() ? x >= from : x <= from;
}

// The units of a side in the order in which they joined; without `allowsBehind` only those ahead of the source.
void ForEach(ITargetingSource& source, bool isAlly, bool allowsBehind, auto function) {
    const TroopController* self = UnitOf(source);
    const float x = source.Position().X;
    // Despite its name the function gives the side that isAlly names, so enemies come from it as
    // well.
    for (const auto& troop : TroopHelper::GetAllyTroops(isAlly)) {
        if (!troop || troop == self) continue;
        if (allowsBehind || IsAhead(source, x, troop->Owner()->Position().X)) function(troop);
    }
}

// The units of a side near x that fulfil the condition, in the order in which they joined. `condition` has to
// test the range itself: `reach` only saves the walk through a large army.
TroopHelper::Troops FindNear(bool isAlly, float x, float reach, auto condition) {
    const auto side = TroopHelper::GetCharacterManager(isAlly);
    TroopHelper::Troops found;
    constexpr float movedSince = 1;  // how far a unit can have moved since the index was made
    // The index holds older positions, so it is asked for a little more. With a reach of 5 it is
    // asked for 6: a unit that stood at 5.8 and has since come to 4.9 is among the entries, and
    // the condition, which sees where it is now, decides.
    const auto near = side->LastNearEdges(x, reach + movedSince);
    if (!near) {
        for (const auto& troop : side->AllCharacters()) {
            if (troop && condition(*troop)) found.push_back(troop);
        }
        return found;
    }
    std::vector<const CrowdEntry*> entries;
    for (const CrowdEntry& entry : *near) {
        if (entry.Unit && condition(*entry.Unit)) entries.push_back(&entry);
    }
    // Sorted by Index, which brings them into the order of joining, so that both ways through this
    // function give the same list order.
    std::ranges::sort(entries, {}, &CrowdEntry::Index);
    for (const CrowdEntry* entry : entries) found.push_back(entry->Unit);
    return found;
}

bool IsHurt(const TroopController& troop) {
    return troop.HealthController->Health() < troop.HealthController->MaxHealth();
}

}  // namespace

// Succeeds without writing anything: in an and-group it changes nothing, and in an or-group it
// ends the walk with success.
class NoTarget : public ITargeting {
    DESCRIBED_CLASS(NoTarget, ITargeting)

public:
    bool TryFindTarget(ITargetingSource&, ParametersContainer&) const override { return true; }
};
DESCRIBE(NoTarget)

class Self : public ITargeting {
    DESCRIBED_CLASS(Self, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // For a gear there is no unit, so Output removes the key and the node fails.
        return Output(parameters, _self, Ref<TroopController>(UnitOf(source)));
    }

private:
    TroopParameter _self;
};
DESCRIBE(Self, _self)

class AllFromSide : public ITargeting {
    DESCRIBED_CLASS(AllFromSide, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const auto found = std::make_shared<TroopHelper::Troops>();
        const TroopController* self = UnitOf(source);
        // Sides are relative to the source, its own first: for an enemy that looks for ENEMY the
        // comparison below is false == false, which gives true, the allies' list.
        for (const TroopSide side : {TroopSide::ALLY, TroopSide::ENEMY}) {
            if (!Has(_side, side)) continue;
            for (const auto& troop :
                 TroopHelper::GetAllyTroops(source.IsAlly() == (side == TroopSide::ALLY))) {
                const bool isLeftOut = !troop || (_excludeSelf && troop == self) ||
                                       (_ignoreStructure && TroopHelper::IsStructure(*troop));
                if (!isLeftOut) found->push_back(troop);
            }
        }
        // The result is a list of its own, so Keep nodes that erase from it don't take units out
        // of their side. It is written even when empty.
        parameters.SetParameter(_targetsOutput, found);
        return !found->empty();
    }

private:
    TroopSide _side{};
    bool _excludeSelf = false;
    bool _ignoreStructure = false;
    TroopListParameter _targetsOutput;
};
DESCRIBE(AllFromSide, _side, _excludeSelf, _ignoreStructure, _targetsOutput)

// With a range it finds only units within it that can be targeted. That is much faster in a large army.
class AllNotFullHealth : public ITargeting {
    DESCRIBED_CLASS(AllNotFullHealth, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        // The global switch overrides the node's own setting, but only towards allowing.
        const bool allowsBehind = _allowBehindTargeting || TroopHelper::AllowTargetingBehind;
        const float range = _maxRange.GetValue(parameters), width = source.Width();
        const Vec3 from = source.Position();
        const TroopController* self = UnitOf(source);
        const auto isMeant = [&](const TroopController& troop) {
            // A negative range skips both tests, of distance and of being targetable; the
            // conditions below apply either way.
            const bool isInReach =
                range < 0 || (TroopHelper::GetDistance(from, width, troop) <= range && troop.IsTargetable());
            return isInReach && &troop != self && IsHurt(troop) &&
                   !(_ignoreOwnKind && self && troop.ItemID() == self->ItemID()) &&
                   (allowsBehind || IsAhead(source, from.X, troop.Owner()->Position().X)) &&
                   !(_ignoreStructure && TroopHelper::IsStructure(troop)) &&
                   !(_ignoreBoss && TroopHelper::IsBoss(troop));
        };
        auto found = std::make_shared<TroopHelper::Troops>();
        const auto look = [&](bool isAlly) {
            constexpr float everywhere = std::numeric_limits<float>::infinity();
            // Distances are counted from the edge of the source, so its width is added to the
            // range: with a width of 1 and a range of 4 the search reaches 5 from the middle.
            const auto troops = FindNear(isAlly, from.X, range < 0 ? everywhere : width + range, isMeant);
            found->insert(found->end(), troops.begin(), troops.end());
        };
        // For BOTH the allies come first, whichever side the source is on. Otherwise ALLY means
        // the source's own side, and NONE looks nowhere.
        if (_targetsSide == TroopSide::BOTH) {
            look(true);
            look(false);
        } else if (_targetsSide != TroopSide::NONE) {
            look(source.IsAlly() == (_targetsSide == TroopSide::ALLY));
        }
        // Output goes by null and not by emptiness. Turning an empty list into null makes it
        // remove the key and answer false.
        if (found->empty()) found = nullptr;
        return Output(parameters, _targetsOutput, found);
    }

private:
    TroopSide _targetsSide{};
    bool _allowBehindTargeting = false;
    bool _ignoreStructure = false;
    bool _ignoreBoss = false;
    bool _ignoreOwnKind = false;
    OptionalFloatParameter _maxRange{-1};  // negative: the whole side
    TroopListParameter _targetsOutput;
};
DESCRIBE(AllNotFullHealth, _targetsSide, _allowBehindTargeting, _ignoreStructure, _ignoreBoss, _ignoreOwnKind,
         _maxRange, _targetsOutput)

// The units around a place. With an amount, only the nearest ones.
class AllTroopWithinRange : public ITargeting {
    DESCRIBED_CLASS(AllTroopWithinRange, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        Vec3 center;
        if (!_targetInput.TryGetTargetPosition(parameters, center)) return false;
        const float range = Reach(source, _rangeInput.GetValue(parameters), _useRangeMultiplierStat);
        const float width = _useWidth ? source.Width() : 0;
        const auto ignored = _toIgnore.GetTargets(parameters);
        const auto isValid = [&](TroopController& troop) {
            // Front and back are seen from the centre, not from the source, in the direction in
            // which the source's side walks. In _directions ENEMY stands for in front and ALLY for
            // behind; a unit right at the centre is in front.
            const bool isInFront = IsAhead(source, center.X, troop.Owner()->Position().X);
            return troop.IsAlive() && troop.IsTargetable() &&
                   TroopHelper::GetDistance(center, width, troop) <= range &&
                   std::ranges::none_of(ignored, [&](const auto& each) { return each == &troop; }) &&
                   Has(_directions, isInFront ? TroopSide::ENEMY : TroopSide::ALLY);
        };
        const auto found = std::make_shared<TroopHelper::Troops>();
        int amount;
        // The amount counts only if a key is set and has a value on the blackboard; otherwise all
        // valid units are taken.
        if (_targetAmountInput && parameters.TryGetParameter(_targetAmountInput, amount)) {
            // Ranks by the distance between the middles, while isValid measures the range with
            // widths. A wide unit whose edge is near can thus rank behind a narrow one.
            const auto distance = [&](const TroopController& troop) {
                return std::abs(troop.Owner()->Position().X - center.X);
            };
            *found = TroopHelper::GetXTroops(
                source.IsAlly(), _targetsSide, amount, isValid,
                [&](const auto& one, const auto& other) { return distance(one) < distance(other); });
        } else {
            for (const TroopSide side : {TroopSide::ALLY, TroopSide::ENEMY}) {
                if (!Has(_targetsSide, side)) continue;
                const auto troops =
                    FindNear(source.IsAlly() == (side == TroopSide::ALLY), center.X, width + range, isValid);
                // Reversed within each side, the last to join first: A, B, C becomes C, B, A. The
                // source's own side comes before the other.
                found->insert(found->end(), troops.rbegin(), troops.rend());
            }
        }
        parameters.SetParameter(_targetsOutput, found);
        return !found->empty();
    }
    void OnRead() const { Require(_targetInput.GetUsedParameter(), "targetInput"); }

private:
    bool _useRangeMultiplierStat = false;
    TroopSide _targetsSide{};
    TroopSide _directions = TroopSide::BOTH;
    bool _useWidth = true;
    TargetParameter _targetInput;
    TargetParameter _toIgnore;
    LengthParameter _rangeInput;
    IntParameter _targetAmountInput;
    TroopListParameter _targetsOutput;
};
DESCRIBE(AllTroopWithinRange, _useRangeMultiplierStat, _targetsSide, _directions, _useWidth, _targetInput,
         _toIgnore, _rangeInput, _targetAmountInput, _targetsOutput)

// Of equally near units it finds the one that joined first.
class ClosestTroop : public ITargeting {
    DESCRIBED_CLASS(ClosestTroop, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override;

protected:
    // A further test for derived nodes. It runs after the cheaper ones, just for units that would
    // become the closest so far.
    virtual bool Condition(const ParametersContainer& parameters, const TroopController& troop) const {
        return true;
    }

private:
    bool _useRangeMultiplierStat = false;
    // Relative to the source: when false, an ally searches the enemies and an enemy the allies;
    // when true, each searches its own side.
    bool _sourceAlly = false;
    bool _allowBehindTargeting = false;
    LengthParameter _maxRange;
    TroopParameter _targetOutput;
};
DESCRIBE(ClosestTroop, _useRangeMultiplierStat, _sourceAlly, _allowBehindTargeting, _maxRange, _targetOutput)

bool ClosestTroop::TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const {
    const float range = Reach(source, _maxRange.GetValue(parameters), _useRangeMultiplierStat);
    const Vec3 position = source.Position();
    const float width = source.Width();
    const bool allowsBehind = _allowBehindTargeting || TroopHelper::AllowTargetingBehind;
    const TroopController* self = UnitOf(source);
    // A unit may have walked past its present target. The exception below lets it keep that target
    // even where others behind it can't be chosen.
    const TroopController* goal = self ? self->TargetEnemy.Get() : nullptr;  // may stand behind it
    const auto side = TroopHelper::GetCharacterManager(source.IsAlly() == _sourceAlly);

    // A unit stops where its target comes into reach, so the same distance has to count here, to the last bit.
    constexpr float rounding = 0.001f;
    // Points at an entry and not at a copy, so the side's index has to stay unchanged until the
    // last line, also during Condition.
    const CrowdEntry* closest = nullptr;
    float best = std::numeric_limits<float>::max();
    // The search is a little wider so that rounding loses no unit at the very edge. The exact test
    // against range follows in the loop.
    for (const CrowdEntry& entry : side->NearEdges(position.X, width + range + rounding)) {
        // The gap between the two edges: a source at 0 with width 1 and a unit at 5 with width 0.5
        // are 3.5 apart. Overlapping units all get 0, so the tie rule decides among them.
        const float distance = std::max(0.0f, std::abs(entry.X - position.X) - width - entry.Width);
        // Ties go to the lower Index. Comparing the distance alone would make the choice between
        // equally near units depend on the order in which the entries are walked.
        const bool isBetter =
            distance < best || (closest && distance == best && entry.Index < closest->Index);
        if (!isBetter || distance > range) continue;
        const auto* troop = entry.Unit.Get();
        if (!troop || !troop->IsTargetable() || troop == self) continue;
        const bool isInReach = allowsBehind || troop == goal || IsAhead(source, position.X, entry.X);
        if (!isInReach || !Condition(parameters, *troop)) continue;
        closest = &entry;
        best = distance;
    }
    return Output(parameters, _targetOutput, closest ? closest->Unit : nullptr);
}

// Finds only units that are weak enough to be swallowed.
class ClosestExecutableTroop : public ClosestTroop {
    DESCRIBED_CLASS(ClosestExecutableTroop, ClosestTroop)

protected:
    bool Condition(const ParametersContainer& parameters, const TroopController& troop) const override {
        // A unit that is too strong is passed over and doesn't block a weaker one farther away,
        // since best changes only after this test.
        return troop.CanBeExecuted(_executionThreshold.GetValue(parameters));
    }

private:
    OptionalFloatParameter _executionThreshold;
};
DESCRIBE(ClosestExecutableTroop, _executionThreshold)

// The one that joined first, not the nearest. It may also be a unit that can't be targeted.
class FirstInRange : public ITargeting {
    DESCRIBED_CLASS(FirstInRange, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const float range = Reach(source, _maxRange.GetValue(parameters), _useRangeMultiplierStat);
        Ref<TroopController> first;
        ForEach(source, source.IsAlly() == _sourceAlly,
                _allowBehindTargeting || TroopHelper::AllowTargetingBehind,
                [&](const Ref<TroopController>& troop) {
                    // ForEach can't be stopped, so after the first hit this check makes the others
                    // fall through at once.
                    if (!first && TroopHelper::GetDistance(source, *troop) <= range &&
                        !(_ignoreStructure && TroopHelper::IsStructure(*troop)) &&
                        !(_ignoreBoss && TroopHelper::IsBoss(*troop)) && Condition(*troop))
                        first = troop;
                });
        return Output(parameters, _targetOutput, first);
    }

protected:
    virtual bool Condition(const TroopController& troop) const { return true; }

private:
    bool _useRangeMultiplierStat = false;
    bool _sourceAlly = false;
    bool _allowBehindTargeting = false;
    bool _ignoreStructure = false;
    bool _ignoreBoss = false;
    LengthParameter _maxRange;
    TroopParameter _targetOutput;
};
DESCRIBE(FirstInRange, _useRangeMultiplierStat, _sourceAlly, _allowBehindTargeting, _ignoreStructure,
         _ignoreBoss, _maxRange, _targetOutput)

class FirstNotFullHealth : public FirstInRange {
    DESCRIBED_CLASS(FirstNotFullHealth, FirstInRange)

protected:
    bool Condition(const TroopController& troop) const override { return IsHurt(troop); }
};
DESCRIBE(FirstNotFullHealth)

class FurthestTroop : public ITargeting {
    DESCRIBED_CLASS(FurthestTroop, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const float minimum = _minRange.GetValue(parameters), maximum = _maxRange.GetValue(parameters);
        Ref<TroopController> furthest;
        // Starts below any distance, so that a unit at distance 0 can be found too.
        float best = std::numeric_limits<float>::lowest();
        ForEach(source, source.IsAlly() == _sourceAlly,
                _allowBehindTargeting || TroopHelper::AllowTargetingBehind,
                [&](const Ref<TroopController>& troop) {
                    const float distance = TroopHelper::GetDistance(source, *troop);
                    // A unit equally far away doesn't replace the one found, so the first to join
                    // wins.
                    if (!troop->IsTargetable() || distance <= best || distance < minimum ||
                        distance > maximum || !Condition(source, *troop))
                        return;
                    furthest = troop;
                    best = distance;
                });
        // The distance is written and removed together with the target, so that the two keys
        // match.
        if (furthest)
            parameters.SetParameter(_targetDistanceOuptut, best);
        else
            parameters.RemoveParameter(_targetDistanceOuptut);
        return Output(parameters, _targetOutput, furthest);
    }

protected:
    virtual bool Condition(const ITargetingSource& source, const TroopController& troop) const {
        return true;
    }

private:
    bool _sourceAlly = false;
    bool _allowBehindTargeting = false;
    LengthParameter _maxRange;
    OptionalFloatParameter _minRange;
    TroopParameter _targetOutput;
    FloatParameter _targetDistanceOuptut;
};
DESCRIBE(FurthestTroop, _sourceAlly, _allowBehindTargeting, _maxRange, _minRange, _targetOutput,
         _targetDistanceOuptut)

// Finds only units so near that the source doesn't leave the field on its way there.
class FurthestTroopInScreenSpace : public FurthestTroop {
    DESCRIBED_CLASS(FurthestTroopInScreenSpace, FurthestTroop)

protected:
    bool Condition(const ITargetingSource& source, const TroopController& troop) const override {
        const float x = troop.Owner()->Position().X, end = source.GetKillPositionX();
        // With an end at 20 and an offset of 3, an ally can go for a unit at 16, as 19 is below
        // 20, but not for one at 17. For enemies it is mirrored: with an end at -20 one at -16 is
        // allowed.
        return source.IsAlly() ? x + _offset < end : end < x - _offset;
    }

private:
    float _offset = 0;
};
DESCRIBE(FurthestTroopInScreenSpace, _offset)

class RandomTarget : public ITargeting {
    DESCRIBED_CLASS(RandomTarget, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const auto& troops = TroopHelper::GetAllyTroops(source.IsAlly() == _sourceAlly);
        // Takes no account of range, direction or whether the unit can be targeted, and the source
        // itself may be drawn if it searches its own side. An empty side is caught first, as
        // nothing can be drawn from it.
        return Output(parameters, _targetOutput, troops.empty() ? nullptr : MiscUtility::GetRandom(troops));
    }

private:
    bool _sourceAlly = false;
    TroopParameter _targetOutput;
};
DESCRIBE(RandomTarget, _sourceAlly, _targetOutput)

// Uses the targeting service if that chooses targets for units, otherwise another node.
class IdealTargetTargeting : public ITargeting {
    DESCRIBED_CLASS(IdealTargetTargeting, ITargeting)

public:
    bool TryFindTarget(ITargetingSource& source, ParametersContainer& parameters) const override {
        const auto service = GetTargetingService();
        auto* module = dynamic_cast<TroopAIModule*>(&source);
        // The service's way needs the AI module, for its unit and its lock. A gear therefore goes
        // to the other node, which writes to the key that it has itself been given.
        if (!module || !service->IsUnitIdeal())
            return _controlTargeting && _controlTargeting->TryFindTarget(source, parameters);
        const TargetQuery query = service->CreateUnitAttackQuery(
            module->Troop(), Reach(source, _maxRange.GetValue(parameters), _useRangeMultiplierStat),
            _allowBehindTargeting || TroopHelper::AllowTargetingBehind);
        // The lock belongs to the AI module, because the node is shared and keeps no state between
        // searches. The query also tells which side's snapshot to use.
        return Output(parameters, _targetOutput,
                      module->AttackTargetLock.Resolve(service->GetSnapshot(query.TargetsAllies), query));
    }
    void OnRead() const { Require(_controlTargeting, "controlTargeting"); }

private:
    std::shared_ptr<const ITargeting> _controlTargeting;
    bool _useRangeMultiplierStat = false;
    bool _allowBehindTargeting = false;
    LengthParameter _maxRange;
    TroopParameter _targetOutput;
};
DESCRIBE(IdealTargetTargeting, _controlTargeting, _useRangeMultiplierStat, _allowBehindTargeting, _maxRange,
         _targetOutput)

}  // namespace ombrik
