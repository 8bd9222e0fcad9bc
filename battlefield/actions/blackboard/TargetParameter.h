#pragma once

#include "battlefield/actions/blackboard/ParametersContainer.h"

namespace ombrik {

// What an action aims at. In content: "target" (a unit), ["targets"] (a list), {"position": "there"} or
// {"object": "hand"}.
class TargetParameter {
public:
    enum class TargetType { TROOP, TROOP_LIST, POSITION, GAME_OBJECT };

    TargetParameter() = default;
    explicit TargetParameter(TroopParameter troop) : _troop(troop) {}
    explicit TargetParameter(TroopListParameter troops)
        : _targetType(TargetType::TROOP_LIST), _troopList(troops) {}
    explicit TargetParameter(Vector3Parameter position)
        : _targetType(TargetType::POSITION), _position(position) {}
    explicit TargetParameter(GameObjectParameter object)
        : _targetType(TargetType::GAME_OBJECT), _gameObject(object) {}

    TargetType Type() const { return _targetType; }
    AParameter GetUsedParameter() const;
    bool IsNotNull() const { return static_cast<bool>(GetUsedParameter()); }
    // The units that are still there. Raises an InvalidOperationError for a position or an object.
    std::vector<Ref<TroopController>> GetTargets(const ParametersContainer& parameters) const;
    // The mean of a list. False when nothing is there.
    bool TryGetTargetPosition(const ParametersContainer& parameters, Vec3& position) const;
    Vec3 GetTargetPosition(const ParametersContainer& parameters) const;
    // The value of this target, converted to the type that `other` stores. A list is shared, not copied.
    ParameterValue GetValueFor(const TargetParameter& other, const ParametersContainer& parameters) const;

    static Vec3 ComputeAveragePosition(const std::vector<Ref<TroopController>>& troops);

private:
    TargetType _targetType{};
    TroopParameter _troop;
    TroopListParameter _troopList;
    Vector3Parameter _position;
    GameObjectParameter _gameObject;
};

}  // namespace ombrik
