// Targets, places and lists on the blackboard.

#include <algorithm>
#include <cmath>

#include "battlefield/actions/blackboard/ParameterForms.h"
#include "battlefield/actions/runtime/Action.h"
#include "battlefield/effects/OrbController.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

// Lists of any type

namespace {

// Raises a NullReferenceError when there is no list.
void WithList(const ParametersContainer& parameters, const AParameter& key, auto function) {
    // A missing key, a value that isn't a list and a null list all end in the same error, so
    // callers need no checks of their own.
    const ParameterValue* value = parameters.Find(key);
    // std::visit calls this with the type that the value really holds. Whether that type is a list
    // is decided at compile time by asking for size() behind a pointer, so the function is
    // instantiated for lists alone and may use their members freely.
    const auto isList = [&]<class T>(const T& held) {
        if constexpr (requires { held->size(); }) {
            if (!held) return false;
            const T list = held;  // the function may write to the blackboard, which moves its values
            function(*list);
            return true;
        }
        return false;
    };
    // The null test has to come first, because std::visit needs a value to look at.
    if (!value || !std::visit(isList, *value))
        throw NullReferenceError("There is no list under " + key.Name() + ".");
}

}  // namespace

// Writes the size of a list of any element type. An empty list gives 0, while a missing one raises
// the error of WithList and leaves CountOutput untouched.
class GetListCountActionData : public AActionData {
    AUTHORED_CLASS(GetListCountActionData, AActionData)
    AParameter TargetList;
    IntParameter CountOutput;
};
class GetListCountAction : public AAction<GetListCountActionData> {
    using Live::Live;
    void Act() override {
        // The lambda is generic because the element type is known only once WithList has visited
        // the value.
        WithList(*_parameters, _data->TargetList,
                 [&](const auto& list) { Set(_data->CountOutput, static_cast<int>(list.size())); });
    }
};
ACTION_CLASS(GetListCountAction, "Action - ClearList", GetListCountActionData, TargetList, CountOutput)

class ClearListData : public AActionData {
    AUTHORED_CLASS(ClearListData, AActionData)
    AParameter TargetList;
};
// Empties the list in place instead of storing a new one, so the key stays occupied and everyone
// who shares the list sees it empty too.
class ClearList : public AAction<ClearListData> {
    using Live::Live;
    void Act() override {
        // List is deduced as const when the blackboard holds a pointer to a const list. The choice
        // has to be made at compile time, since clear() wouldn't compile for such a list; the
        // error appears only when the action runs.
        WithList(*_parameters, _data->TargetList, []<class List>(List& list) {
            if constexpr (std::is_const_v<List>)
                throw InvalidOperationError("Lists of actions belong to content.");
            else
                list.clear();
        });
    }
};
ACTION_CLASS(ClearList, "Action - ClearList", ClearListData, TargetList)

class AddTargetToListData : public AActionData {
    AUTHORED_CLASS(AddTargetToListData, AActionData)
    TroopListParameter List;
    TroopParameter Target;
    OptionalBoolParameter Add;  // false: removes the value once
};
// Changes the shared list itself, so others that hold the same list see the unit come or go.
class AddTargetToList : public AAction<AddTargetToListData> {
    using Live::Live;
    void Act() override {
        auto list = Get(_data->List);
        // The first use stores a new list even if Add is false, so later actions find an empty
        // list under the key instead of none.
        if (!list) Set(_data->List, list = std::make_shared<TroopList::element_type>());
        const auto target = Get(_data->Target);
        // Adding doesn't look for duplicates, and removing takes out the first match alone: [A, B,
        // A] without A becomes [B, A], and a second removal leaves [B]. Removing a unit that isn't
        // in the list changes nothing.
        if (Get(_data->Add))
            list->push_back(target);
        else if (const auto found = std::ranges::find(*list, target); found != list->end())
            list->erase(found);
    }
};
ACTION_CLASS(AddTargetToList, "Action - AddTargetToList", AddTargetToListData, List, Target, Add)

class CopyTargetsData : public AActionData {
    AUTHORED_CLASS(CopyTargetsData, AActionData)
    TargetParameter TargetInput, TargetOutput;
};
class CopyTargets : public AAction<CopyTargetsData> {
    using Live::Live;
    void Act() override {
        // The input is asked for a value that suits this output, and the result goes under the key
        // that the output uses. The value is complete before anything is written.
        _parameters->Set(_data->TargetOutput.GetUsedParameter(),
                         _data->TargetInput.GetValueFor(_data->TargetOutput, *_parameters));
    }
};
ACTION_CLASS(CopyTargets, "Action - CopyTargets", CopyTargetsData, TargetInput, TargetOutput)

// Units and objects

class ExtractGameObjectReferenceData : public AActionData {
    AUTHORED_CLASS(ExtractGameObjectReferenceData, AActionData)
    std::string ObjectId;
    GameObjectParameter GameObjectOutput;
};
// Looks up an object by its ID among those that the view of the source refers to. The first match
// wins. Without a match the output isn't written, so an older value under that key remains.
class ExtractGameObjectReference : public AAction<ExtractGameObjectReferenceData> {
    using Live::Live;
    void Act() override {
        // Kept in a local variable because the iterator below points into it.
        const auto objects = _references.SourceView->ReferencedGameObjects();
        const auto found = std::ranges::find(objects, _data->ObjectId, &GameObjectReference::ID);
        if (found != objects.end()) Set(_data->GameObjectOutput, found->GameObject);
    }
};
ACTION_CLASS(ExtractGameObjectReference, "Action - extract gameobject", ExtractGameObjectReferenceData,
             ObjectId, GameObjectOutput)

class ExtractIsAllyData : public AActionData {
    AUTHORED_CLASS(ExtractIsAllyData, AActionData)
    TroopParameter Target;
    BoolParameter IsAllyOutput;
};
class ExtractIsAlly : public AAction<ExtractIsAllyData> {
    using Live::Live;
    // Expects a unit under Target. The answer is a snapshot and doesn't follow later changes.
    void Act() override { Set(_data->IsAllyOutput, Get(_data->Target)->IsAlly()); }
};
ACTION_CLASS(ExtractIsAlly, "Action - ExtractIsAlly", ExtractIsAllyData, Target, IsAllyOutput)

// Places

class ExtractVector3Data : public AActionData {
    AUTHORED_CLASS(ExtractVector3Data, AActionData)
    OptionalFloatParameter X, Y, Z;
    Vector3Parameter Output;
};
class ExtractVector3 : public AAction<ExtractVector3Data> {
    using Live::Live;
    // The three numbers are read when the action runs, so results of earlier actions can serve as
    // components.
    void Act() override { Set(_data->Output, {Get(_data->X), Get(_data->Y), Get(_data->Z)}); }
};
ACTION_CLASS(ExtractVector3, "Action - ExtractVector3", ExtractVector3Data, X, Y, Z, Output)

class ScaleVector3Data : public AActionData {
    AUTHORED_CLASS(ScaleVector3Data, AActionData)
    OptionalVector3Parameter Position;
    OptionalFloatParameter Scale;
    Vector3Parameter ScaledPositionOutput;
};
class ScaleVector3 : public AAction<ScaleVector3Data> {
    using Live::Live;
    // Scales from the origin of the coordinates, not from a unit: {2, -1, 0} with a scale of 3
    // becomes {6, -3, 0}.
    void Act() override { Set(_data->ScaledPositionOutput, Get(_data->Position) * Get(_data->Scale)); }
};
ACTION_CLASS(ScaleVector3, "Action - ScaleVector3", ScaleVector3Data, Position, Scale, ScaledPositionOutput)

class OffsetPositionData : public AActionData {
    AUTHORED_CLASS(OffsetPositionData, AActionData)
    OptionalVector3Parameter Position, Offset;
    // If set, offsets are written from the view of an ally and turned around in X for an enemy. Y
    // and Z stay as they are.
    bool MirrorOffsetForEnemies = true;
    Vector3Parameter PositionOutput;
};
class OffsetPosition : public AAction<OffsetPositionData> {
    using Live::Live;
    void Act() override {
        Vec3 offset = Get(_data->Offset);
        // The side is that of the source of the action, whoever stands at Position. With position
        // {5, 1, 0} and offset {2, 1, 0} an ally gets {7, 2, 0} and an enemy {3, 2, 0}.
        if (_data->MirrorOffsetForEnemies && !_references.Source->IsAlly()) offset.X = -offset.X;
        Set(_data->PositionOutput, Get(_data->Position) + offset);
    }
};
ACTION_CLASS(OffsetPosition, "Action - OffsetPosition", OffsetPositionData, Position, Offset,
             MirrorOffsetForEnemies, PositionOutput)

class SetTargetPositionParameterData : public AActionData {
    AUTHORED_CLASS(SetTargetPositionParameterData, AActionData)
    Vec3 LocalOffset;
    TargetParameter TargetInput;
    Vector3Parameter PositionOutput;
};
// Turns an offset in the local space of a unit into a place in the world. If the input holds
// several units, the first one decides and the others are ignored.
class SetTargetPositionParameter : public AAction<SetTargetPositionParameterData> {
    using Live::Live;
    void Act() override {
        const auto targets = TroopsAt(_data->TargetInput);
        // front() needs at least one element, so an empty result is reported with the name of the
        // key that was read.
        if (targets.empty())
            throw NullReferenceError("Nobody is at " + _data->TargetInput.GetUsedParameter().Name() + ".");
        Set(_data->PositionOutput, targets.front()->Owner()->ToWorld(_data->LocalOffset));
    }
};
ACTION_CLASS(SetTargetPositionParameter, "Action - SetTargetPositionParameter",
             SetTargetPositionParameterData, LocalOffset, TargetInput, PositionOutput)

class GetSpawnPositionData : public AActionData {
    AUTHORED_CLASS(GetSpawnPositionData, AActionData)
    OptionalBoolParameter Ally;
    Vector3Parameter PositionOutput;
};
class GetSpawnPosition : public AAction<GetSpawnPositionData> {
    using Live::Live;
    void Act() override {
        // Ally picks the manager: true for the side of the allies, false for the enemies. Its
        // place has two dimensions, so Z becomes 0 below.
        const Vec2 place = TroopHelper::GetCharacterManager(Get(_data->Ally))->GetSpawnPosition();
        Set(_data->PositionOutput, {place.X, place.Y, 0});
    }
};
ACTION_CLASS(GetSpawnPosition, "Action - GetSpawnPosition", GetSpawnPositionData, Ally, PositionOutput)

// The distance that a unit still has to the line behind which it has won.
class GetKillDistanceData : public AActionData {
    AUTHORED_CLASS(GetKillDistanceData, AActionData)
    TroopParameter Target;
    // Added to the distance and not to the position, so a positive value lengthens the way for
    // both sides.
    OptionalFloatParameter XOffset;
    FloatParameter DistanceOutput;
};
class GetKillDistance : public AAction<GetKillDistanceData> {
    using Live::Live;
    void Act() override {
        const auto troop = Get(_data->Target);
        // Only X counts, and the absolute value makes the same formula work for units that walk
        // left and right. A unit at X = 3 with its line at 10 has a distance of 7. An XOffset of
        // -2 makes that 5, and one of -9 would give -2, which the limit below raises to 0.
        const float distance = std::abs(troop->Owner()->Position().X - troop->KillPositionX());
        Set(_data->DistanceOutput, std::max(distance + Get(_data->XOffset), 0.0f));
    }
};
ACTION_CLASS(GetKillDistance, "Action - GetKillDistance", GetKillDistanceData, Target, XOffset,
             DistanceOutput)

}  // namespace ombrik
