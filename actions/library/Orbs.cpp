// Orbs that gather around a unit and are thrown at others.

#include <algorithm>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/effects/OrbController.h"
#include "battlefield/units/TroopController.h"
#include "common/utility/UsefulExtensions.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// What to create and where. The list of orbs is the link to OrbsAction, which throws what was
// gathered in it.
class SpawnOrbsActionData : public AActionData {
    AUTHORED_CLASS(SpawnOrbsActionData, AActionData)
    Ref<OrbController> OrbPrefab;
    std::vector<std::string> OrbsSpawnPositions;  // objects of the unit's view, by their names
    LengthParameter DelaySpawnBetweenOrbs;
    OrbListParameter OrbOutput;
};
// Creates one orb at each listed object that the view has. They come in the order of the view's
// objects, not in that of the names.
class SpawnOrbsAction : public AAction<SpawnOrbsActionData> {
    using Live::Live;
    // If it is cancelled, the remaining orbs come at once.
    Task<> Execute() override {
        // Keeps the action alive during the waits between the orbs.
        const auto self = shared_from_this();
        auto orbs = Get(_data->OrbOutput);
        // An existing list is extended, so repeated runs add up. A new one is published before the
        // first orb, so others can see it grow.
        if (!orbs) Set(_data->OrbOutput, orbs = std::make_shared<OrbList::element_type>());
        const float delay = Get(_data->DelaySpawnBetweenOrbs);
        const auto objects = _references.SourceView->ReferencedGameObjects();
        // A copy, because the view and its list may change or vanish during the waits.
        for (const GameObjectReference& point : std::vector(objects.begin(), objects.end())) {
            const auto& names = _data->OrbsSpawnPositions;
            if (!point.GameObject || std::ranges::find(names, point.ID) == names.end()) continue;
            const auto orb = Instantiate(_data->OrbPrefab);
            orb->Initialize(point.GameObject);
            orbs->push_back({point.ID, orb});
            if (delay > 0) co_await Tween::DelayedCall(delay, [] {}).Done();
        }
    }
};
ACTION_CLASS(SpawnOrbsAction, "Action - Spawn Orbs", SpawnOrbsActionData, OrbPrefab, OrbsSpawnPositions,
             DelaySpawnBetweenOrbs, OrbOutput)

class OrbsActionData : public AActionData {
    AUTHORED_CLASS(OrbsActionData, AActionData)
    ActionDataList ActionsOnHit;
    OrbListParameter OrbInput;
    TroopListParameter TargetInput;
    LengthParameter DelayBetweenOrbThrow;
    TroopParameter TargetHitOutput;
};
// Deals out the targets to the orbs in turn and empties the list of orbs.
class OrbsAction : public AAction<OrbsActionData> {
    using Live::Live;
    void Act() override {
        const auto orbs = Get(_data->OrbInput);
        const auto targets = Get(_data->TargetInput);
        if (!orbs || orbs->empty()) return;
        if (!targets || targets->empty())
            throw InvalidOperationError("There is nobody to throw the orbs at.");
        // Shuffled once and then used in a circle: with five orbs and two targets, the orbs get
        // targets 0, 1, 0, 1, 0.
        UsefulExtensions::Shuffle(*targets);
        for (std::size_t i = 0; i < orbs->size(); ++i) {
            if ((*orbs)[i].OrbController)
                LaunchOrb(*(*orbs)[i].OrbController, (*targets)[i % targets->size()], i);
        }
        // Thrown orbs are on their own, and must not be thrown again by the next run.
        orbs->clear();
    }
    void LaunchOrb(OrbController& orb, const Ref<TroopController>& target, std::size_t index) {
        // Each orb hits at its own time, so it needs its own parameters; in shared ones all hits
        // would see the target of the last orb.
        const auto parameters = std::make_shared<ParametersContainer>(*_parameters);
        Set(_data->TargetHitOutput, target);
        parameters->SetParameter(_data->TargetHitOutput, target);
        const LiveContext context{_references, parameters};
        // With a delay of 0.2 the first three orbs leave after 0, 0.2 and 0.4 seconds.
        orb.Launch(target, std::make_shared<ActionSequenceRunner>(_data->ActionsOnHit, context, "OrbHit"),
                   Get(_data->DelayBetweenOrbThrow) * static_cast<float>(index));
    }
};
ACTION_CLASS(OrbsAction, "Action - orbs action", OrbsActionData, ActionsOnHit, OrbInput, TargetInput,
             DelayBetweenOrbThrow, TargetHitOutput)

}  // namespace ombrik
