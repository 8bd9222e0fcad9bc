// Effects that last at a place: beams, blizzards, a rain of arrows.

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/runtime/LastingSource.h"
#include "battlefield/spells/ArrowBarrageController.h"
#include "battlefield/spells/Blizzard.h"
#include "battlefield/stage/IsInCombat.h"
#include "battlefield/units/TroopController.h"
#include "framework/sequences/SequenceService.h"
#include "platform/core/Clock.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// A beam that repeatedly hits everybody in front of its origin, however far away.
class LaserActionData : public AActionData {
    // Data of a beam that stands for DurationInput and runs ActionsOnHit at each tick that finds
    // somebody.
    AUTHORED_CLASS(LaserActionData, AActionData)
    TroopSide TargetSide = TroopSide::ENEMY;
    Ref<SceneObject> LaserPrefab;
    ActionDataList ActionsOnHit;
    GameObjectParameter LaserPositionInput;  // the origin; the beam leads to the right of that object
    LengthParameter DurationInput{1};
    LengthParameter TickRateInput{0.1f};  // seconds between two hits
    TroopListParameter HitsOutput;        // one list, to which each hit writes
};
class LaserAction : public ACompositeAction<LaserActionData> {
    using Live::Live;
    // Serve as templates: Hit runs copies of them, so that a tick doesn't reuse actions that an
    // earlier one may still be running.
    const Children _originalActions = CreateChildren(_data->ActionsOnHit);

    Task<> Execute() override {
        // Both lengths are read once; a change on the blackboard during the beam has no effect.
        const double start = Clock::Time(), duration = Get(_data->DurationInput);
        // The lower bound lets the loop end even with a rate of 0 or less, which would otherwise
        // not advance it.
        const double interval = std::max(Get(_data->TickRateInput), 0.01f);
        const auto origin = Get(_data->LaserPositionInput);
        const Vec3 place = origin->Position();  // raises an error if it was destroyed
        const auto laser = Instantiate(_data->LaserPrefab, _references.SourceView->Transform());
        laser->SetPosition(place);
        // Covers an interruption while the loop waits, when the Destroy at the end isn't reached.
        OnCleanup([laser] { Destroy(laser); });
        const auto hits = std::make_shared<TroopList::element_type>();
        // Counted from the start, so that slow devices have as many hits.
        for (double next = 0; next <= duration + 0.001; next += interval) {
            // Checked before each hit, because the beam, its origin or the fight can end during
            // the wait.
            if (!laser || !origin || Cancellation.IsCancelled() || !IsInCombat()) break;
            Hit(*origin, hits);
            // The wait leads to the next planned time, not a full interval ahead: if the hit
            // planned for 0.1 is done at 0.13, 0.07 seconds remain until 0.2. When it's late
            // already, the pause is 0 and the missed hits follow at once. With a duration of 1 and
            // a rate of 0.1 there are eleven hits, from 0 to 1.0; the small margin in the loop
            // condition keeps rounding from dropping the last.
            const double pause = start + next + interval - Clock::Time();
            co_await Wait(Tween::DelayedCall(static_cast<float>(std::max(pause, 0.0)), [] {}));
        }
        Destroy(laser);
    }

    // Uses the present position and rotation of the origin, so the hit area follows it as it moves
    // or turns. An unrotated origin at x = 4 reaches a unit at 4 or 9, but not one at 3.
    void Hit(const SceneObject& origin, const TroopList& hits) {
        const Vec3 place = origin.Position(), ahead = origin.Rotation().Rotate({1, 0, 0});
        // Empties the shared list in place; actions of an earlier hit that still hold it see the
        // new contents.
        hits->clear();
        TroopHelper::ApplyOnTroops(
            _references.Source->IsAlly(), _data->TargetSide,
            [&](TroopController& troop) { hits->emplace_back(&troop); },
            [&](TroopController& troop) { return Dot(ahead, troop.Owner()->Position() - place) >= 0; });
        // Without a hit no actions run and the output isn't set anew.
        if (hits->empty()) return;
        Set(_data->HitsOutput, hits);
        Run(std::make_shared<ActionSequenceRunner>(
            ActionExtensions::Copy(ListOf(_originalActions), _parameters), "laserHit"));
    }
};
ACTION_CLASS(LaserAction, "Action - laser", LaserActionData, TargetSide, LaserPrefab, ActionsOnHit,
             LaserPositionInput, DurationInput, TickRateInput, HitsOutput)

class InstantiateBlizzardData : public AActionData {
    AUTHORED_CLASS(InstantiateBlizzardData, AActionData)
    Ref<Blizzard> BlizzardPrefab;
    bool AffectAllies = false;  // in addition to enemies
    OptionalVector3Parameter Position;
    LengthParameter Size, Duration;
    OptionalFloatParameter SlowFactor, DamageMultiplier;
};
class InstantiateBlizzard : public AAction<InstantiateBlizzardData> {
    using Live::Live;
    // Side and damage are taken when the action is made, not when it acts; later changes of the
    // DAMAGE stat don't reach the blizzard.
    const LastingSource _source{_references};
    const double _damage = Stat(StatNames::DAMAGE);
    void Act() override {
        // The side opposite to the source, used unless AffectAllies widens the effect to both.
        const TroopSide others = _source.IsAlly() ? TroopSide::ENEMY : TroopSide::ALLY;
        // Only X of the position counts; the blizzard is placed at 0 on the other axes. A DAMAGE
        // of 20 with a multiplier of 0.5 makes 10 damage per second.
        Instantiate(_data->BlizzardPrefab, Vec3{Get(_data->Position).X, 0, 0})
            ->Initialize({.SlowFactor = Get(_data->SlowFactor),
                          .Size = Get(_data->Size),
                          .Duration = Get(_data->Duration),
                          .AffectedSides = _data->AffectAllies ? TroopSide::BOTH : others,
                          .DamagePerSecond = _damage * Get(_data->DamageMultiplier)});
    }
};
ACTION_CLASS(InstantiateBlizzard, "Action - InstantiateBlizzard", InstantiateBlizzardData, BlizzardPrefab,
             AffectAllies, Position, Size, Duration, SlowFactor, DamageMultiplier)

class SendRadiusToArrowBarrageActionData : public AActionData {
    AUTHORED_CLASS(SendRadiusToArrowBarrageActionData, AActionData)
    GameObjectParameter GameObjectInput;
    LengthParameter RadiusInput;
};
class SendRadiusToArrowBarrageAction : public AAction<SendRadiusToArrowBarrageActionData> {
    using Live::Live;
    // Does nothing, and logs nothing, if the object is missing or carries no
    // ArrowBarrageController.
    void Act() override {
        const auto object = Get(_data->GameObjectInput);
        const auto barrage = object ? object->GetComponent<ArrowBarrageController>() : nullptr;
        if (barrage) barrage->Initialize(Get(_data->RadiusInput));
    }
};
ACTION_CLASS(SendRadiusToArrowBarrageAction, "Action - send radius to arrow barrage",
             SendRadiusToArrowBarrageActionData, GameObjectInput, RadiusInput)

}  // namespace ombrik
