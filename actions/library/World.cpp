// Actions that create, move and remove scene objects.

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/LastingSource.h"
#include "battlefield/actions/runtime/ParametersEntity.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/CrowdView.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/core/Log.h"
#include "platform/draw/Display.h"
#include "platform/draw/Renderer.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

class InstantiateActionData : public AActionData {
    AUTHORED_CLASS(InstantiateActionData, AActionData)
    Ref<SceneObject> Prefab;
    float Lifetime = 0;  // seconds; 0: until the effect ends
    Vec3 PositionOffset;
    Vec3 RotationOffset;  // in degrees
    TargetParameter TargetInput;
    GameObjectParameter GameObjectOutput;
};
namespace {

// Whether an object has no function in the game, such as sparks and smoke.
bool IsOnlyLooks(const SceneObject& object) {
    const auto isSeen = [](const auto& component) { return component->template As<Renderer>() != nullptr; };
    // Looks through the whole tree: one component that isn't a Renderer, however deep, makes the
    // answer false. An object with no components and no children counts as looks, since all_of is
    // true for an empty range.
    return std::ranges::all_of(object.Components(), isSeen) &&
           std::ranges::all_of(object.Children(), [](const auto& child) { return IsOnlyLooks(*child); });
}

}  // namespace

class InstantiateAction : public AAction<InstantiateActionData> {
    using Live::Live;
    void Act() override {
        // Without a display such an object can be left out, unless it has an output: later actions
        // might then read it from the blackboard. The tree is searched last, after the two cheap
        // tests.
        if (!Display::IsOpen() && !_data->GameObjectOutput && IsOnlyLooks(*_data->Prefab)) return;
        // Nothing has been created or registered yet when this returns, so there is nothing to
        // undo, and the output keeps what it held.
        Vec3 position;
        // The target may not be there: a unit that was summoned in vain, or one that is gone already.
        if (!_data->TargetInput.TryGetTargetPosition(*_parameters, position)) return;
        const auto object = Instantiate(_data->Prefab, position + _data->PositionOffset,
                                        Quaternion::FromEuler(_data->RotationOffset));
        Set(_data->GameObjectOutput, object);
        // An effect on a single unit is shown where that is drawn, which may be a little beside its place.
        const auto picture = object->GetComponent<SortingGroup>();
        // Other kinds of target keep the plain position, as does an object without a SortingGroup.
        if (picture && _data->TargetInput.Type() == TargetParameter::TargetType::TROOP) {
            for (const auto& troop : TroopsAt(_data->TargetInput))
                picture->Aside = Vec2::Of(CrowdView::AsideOf(*troop->Owner()));
        }
        // A lifetime doesn't replace the cleanup below; both are set up. With a lifetime of 2 and
        // an effect that ends after 5 seconds, the object goes after 2 and Destroy is called for
        // it once more at the end.
        if (_data->Lifetime > 0) Destroy(object, _data->Lifetime);
        // The object is captured by value, so the cleanup doesn't depend on the blackboard, where
        // the output may have been overwritten or removed by then.
        OnCleanup([object] { Destroy(object); });
    }
};
ACTION_CLASS(InstantiateAction, "Action - InstantiateAction", InstantiateActionData, Prefab, Lifetime,
             PositionOffset, RotationOffset, TargetInput, GameObjectOutput)

class DestroyActionData : public AActionData {
    AUTHORED_CLASS(DestroyActionData, AActionData)
    float Delay = 0;
    GameObjectParameter GameObjectInput;
};
class DestroyAction : public AAction<DestroyActionData> {
    using Live::Live;
    void Act() override {
        const auto object = Get(_data->GameObjectInput);
        // The object has to be read before its entry is removed. The entry goes at once even if
        // Delay puts off the destruction, so later actions can't pick up an object that is about
        // to vanish.
        _parameters->RemoveParameter(_data->GameObjectInput);
        Destroy(object, _data->Delay);
    }
};
ACTION_CLASS(DestroyAction, "Action - DestroyAction", DestroyActionData, Delay, GameObjectInput)

// Creates a unit on the performer's side.
class SpawnData : public AActionData {
    AUTHORED_CLASS(SpawnData, AActionData)
    TargetParameter TargetPosition;
    OptionalVector3Parameter Offset;
    bool MirrorOffsetForEnemies = true;
    OptionalScriptableTroopParameter SpawnedTroop;
    OptionalFloatParameter PowerMultiplier = 1;  // relative to the performer's power
    TroopParameter SpawnedTroopOutput;
};
namespace {

// One flag for both sides: after a warning about one, the other is refused silently until the hook
// resets it.
bool isTold = false;
const ResetHook reset([] { isTold = false; });

// Whether the side has so many units that no more may be created: units that call their own kind would never stop.
bool IsCrowded(bool isAlly) {
    constexpr std::size_t mostUnits = 1000;
    const auto side = TroopHelper::GetCharacterManager(isAlly);
    // With 999 units one more may still come; with 1000 none. A side without a manager doesn't
    // count as crowded.
    if (!side || side->AllCharacters().size() < mostUnits) return false;
    // The exchange sets the flag and returns its old value, so the warning is logged on the first
    // refusal and not for each one after it.
    if (!std::exchange(isTold, true))
        Log::Warning(fmt::format("There are {} units on a side: no more are called.", mostUnits));
    return true;
}

}  // namespace

class Spawn : public AAction<SpawnData> {
    using Live::Live;
    // This and the tier are set up when the action is made, not when it acts, so Act doesn't ask
    // the performer's module for them.
    const LastingSource _source{_references};
    // A performer that isn't a unit has no such module, and what it calls gets no tier.
    const SuperHyperTier _tier = [this] {
        const auto module = _references.Source.As<TroopAIModule>();
        return module ? module->Troop().Tier : SuperHyperTier::None;
    }();
    void Act() override {
        const bool isAlly = _source.IsAlly();
        // The output is set to null, so that actions which follow don't take a unit from an
        // earlier run for the new one.
        if (IsCrowded(isAlly)) return Set(_data->SpawnedTroopOutput, Ref<TroopController>());
        Vec3 offset = Get(_data->Offset);
        // Offsets are written for the allied side: (2, 0, 0) becomes (-2, 0, 0) for an enemy,
        // while Y and Z stay.
        if (_data->MirrorOffsetForEnemies && !isAlly) offset.X = -offset.X;
        // The new unit's power is a share of the performer's: 100 with a multiplier of 0.5 gives
        // 50. Unlike InstantiateAction, this asks for the target's position without a test of
        // whether there is one.
        Set(_data->SpawnedTroopOutput,
            Get(_data->SpawnedTroop)
                ->InstantiateAndInitializeTroop(
                    isAlly, _source.Power() * Get(_data->PowerMultiplier), 1, 1, _tier,
                    _data->TargetPosition.GetTargetPosition(*_parameters) + offset));
    }
};
ACTION_CLASS(Spawn, "Action - Spawn", SpawnData, TargetPosition, Offset, MirrorOffsetForEnemies, SpawnedTroop,
             PowerMultiplier, SpawnedTroopOutput)

class CreateEntityData : public AActionData {
    AUTHORED_CLASS(CreateEntityData, AActionData)
    OptionalEntityParameter EntityPrefab;
    OptionalVector3Parameter Position;  // local
    bool AttachAsChild = false;         // of the performer
    bool UseParametersCopy = false;     // otherwise the entity shares the action's blackboard
    EntityParameter EntityOutput;
    GameObjectParameter EntityGameObjectOutput;
};
class CreateEntity : public AAction<CreateEntityData> {
    using Live::Live;
    void Act() override {
        const auto entity = Instantiate(Get(_data->EntityPrefab));
        // The parent has to be set before the local position, which then counts from the
        // performer. Without a parent the same numbers are a place in the scene.
        if (_data->AttachAsChild) entity->Owner()->SetParent(_references.SourceView->Transform(), true);
        entity->Owner()->SetLocalPosition(Get(_data->Position));
        Set(_data->EntityOutput, entity);
        Set(_data->EntityGameObjectOutput, entity->Owner());
        // This comes last so that the entity starts in its place and with both outputs written. A
        // copied blackboard is taken after them too, so it holds them as a shared one does. Later
        // changes pass between the entity and the action only if the blackboard is shared.
        entity->Initialize({_references, _data->UseParametersCopy
                                             ? std::make_shared<ParametersContainer>(*_parameters)
                                             : _parameters});
    }
};
ACTION_CLASS(CreateEntity, "Action - CreateEntity", CreateEntityData, EntityPrefab, Position, AttachAsChild,
             UseParametersCopy, EntityOutput, EntityGameObjectOutput)

class RefreshEntityData : public AActionData {
    AUTHORED_CLASS(RefreshEntityData, AActionData)
    EntityParameter Entity;
};
class RefreshEntity : public AAction<RefreshEntityData> {
    using Live::Live;
    void Act() override { Get(_data->Entity)->Refresh(); }
};
ACTION_CLASS(RefreshEntity, "Action - RefreshEntity", RefreshEntityData, Entity)

class EnableGameObjectActionData : public AActionData {
    AUTHORED_CLASS(EnableGameObjectActionData, AActionData)
    std::string GameObjectID;
    bool Enable = false;
};
class EnableGameObjectAction : public AAction<EnableGameObjectActionData> {
    using Live::Live;
    void Act() override {
        // A performer whose view is gone is no error, in contrast to an ID that isn't found below.
        if (_references.IsSourceViewNull()) return;
        bool isKnown = false;
        for (const GameObjectReference& object : _references.SourceView->ReferencedGameObjects()) {
            // The loop goes on after a match, so objects that share an ID are switched together.
            if (object.ID != _data->GameObjectID) continue;
            object.GameObject->SetActive(_data->Enable);
            isKnown = true;
        }
        if (isKnown) return;
        // The module serves just to name the unit in the message; for another kind of performer
        // the name is left out.
        const auto module = _references.Source.As<TroopAIModule>();
        Log::Error("Tried to enable or disable a game object that isn't referenced " +
                   (module ? module->Troop().Owner()->Name() : ""));
    }
};
ACTION_CLASS(EnableGameObjectAction, "Action - EnableGameObjectAction", EnableGameObjectActionData,
             GameObjectID, Enable)

class MoveGameObjectData : public AActionData {
    AUTHORED_CLASS(MoveGameObjectData, AActionData)
    GameObjectParameter GameObject;
    OptionalVector3Parameter Position;
};
class MoveGameObject : public AAction<MoveGameObjectData> {
    using Live::Live;
    // Sets the position itself, not the local one that CreateEntity uses, so a parent's place
    // isn't added.
    void Act() override { Get(_data->GameObject)->SetPosition(Get(_data->Position)); }
};
ACTION_CLASS(MoveGameObject, "Action - MoveGameObject", MoveGameObjectData, GameObject, Position)

class GameObjectToPositionActionData : public AActionData {
    AUTHORED_CLASS(GameObjectToPositionActionData, AActionData)
    GameObjectParameter GameObjectInput;
    Vector3Parameter PositionOutput;
};
class GameObjectToPositionAction : public AAction<GameObjectToPositionActionData> {
    using Live::Live;
    // Stores the place as it is now; the output doesn't follow the object when it moves on.
    void Act() override { Set(_data->PositionOutput, Get(_data->GameObjectInput)->Position()); }
};
ACTION_CLASS(GameObjectToPositionAction, "Action - gameobject to position", GameObjectToPositionActionData,
             GameObjectInput, PositionOutput)

}  // namespace ombrik
