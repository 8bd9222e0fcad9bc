/*
 * Resolves a target, which is a unit, a list of units, a position or a scene object, against a
 * blackboard. The target type decides which of the four keys is read. GetTargets yields units,
 * TryGetTargetPosition reduces each kind to one point, and GetValueFor builds on both to hand a
 * target over to another one.
 */
#include "battlefield/actions/blackboard/TargetParameter.h"

#include "battlefield/units/TroopController.h"
#include "platform/core/Error.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

AParameter TargetParameter::GetUsedParameter() const {
    switch (_targetType) {
        case TargetType::TROOP:
            return _troop;
        case TargetType::TROOP_LIST:
            return _troopList;
        case TargetType::POSITION:
            return _position;
        case TargetType::GAME_OBJECT:
            return _gameObject;
    }
    return {};
}

std::vector<Ref<TroopController>> TargetParameter::GetTargets(const ParametersContainer& parameters) const {
    std::vector<Ref<TroopController>> there;
    if (_targetType == TargetType::TROOP) {
        // A unit that is unset or gone gives an empty result, not a null entry.
        if (const auto troop = parameters.GetParameter(_troop)) there.push_back(troop);
    } else if (_targetType == TargetType::TROOP_LIST) {
        if (const auto troops = parameters.GetParameter(_troopList)) {
            there.reserve(troops->size());
            for (const auto& troop : *troops) {
                // Null entries are dropped, so the result can be shorter than the stored list and
                // callers may dereference what they get.
                if (troop) there.push_back(troop);
            }
        }
    } else {
        throw InvalidOperationError("Impossible to get a troop from a position parameter");
    }
    return there;
}

Vec3 TargetParameter::ComputeAveragePosition(const std::vector<Ref<TroopController>>& troops) {
    Vec3 sum{0, 0, 0};
    for (const auto& troop : troops) sum = sum + troop->Owner()->Position();
    return troops.empty() ? sum : sum * (1.0f / static_cast<float>(troops.size()));
}

bool TargetParameter::TryGetTargetPosition(const ParametersContainer& parameters, Vec3& position) const {
    position = {0, 0, 0};
    if (_targetType == TargetType::POSITION) return parameters.TryGetParameter(_position, position);
    if (_targetType == TargetType::GAME_OBJECT) {
        const auto object = parameters.GetParameter(_gameObject);
        if (object) position = object->Position();
        return object != nullptr;
    }
    const auto troops = GetTargets(parameters);
    position = ComputeAveragePosition(troops);
    return !troops.empty();
}

Vec3 TargetParameter::GetTargetPosition(const ParametersContainer& parameters) const {
    Vec3 position;
    // An empty list is tolerated and gives the zero vector. The other kinds raise an error when
    // nothing is there.
    if (!TryGetTargetPosition(parameters, position) && _targetType != TargetType::TROOP_LIST) {
        throw NullReferenceError("There is nothing at \"" + GetUsedParameter().Name() + "\".");
    }
    return position;
}

ParameterValue TargetParameter::GetValueFor(const TargetParameter& other,
                                            const ParametersContainer& parameters) const {
    if (other._targetType == TargetType::TROOP) {
        const auto troops = GetTargets(parameters);
        // A list is narrowed to its first remaining unit, or to a null reference if there is none.
        return troops.empty() ? Ref<TroopController>() : troops.front();
    }
    if (other._targetType == TargetType::TROOP_LIST) {
        if (const auto shared = parameters.GetParameter(_troopList)) return shared;
        // Reached when there is no stored list to share, for instance for a single unit, which is
        // wrapped in a new list.
        return std::make_shared<std::vector<Ref<TroopController>>>(GetTargets(parameters));
    }
    return GetTargetPosition(parameters);
}

}  // namespace ombrik
