#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "items/definitions/StatModifier.h"
#include "platform/core/Ref.h"
#include "platform/data/Geometry.h"
#include "platform/data/Json.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class AProjectile;
class GearController;
class IActionData;
class ParametersEntity;
class ParticleSystem;
class SceneObject;
class ScriptableTroop;
class TroopController;
struct OrbData;
struct ProjectileContext;

// Lists are shared, and changed in place.
using TroopList = std::shared_ptr<std::vector<Ref<TroopController>>>;
using GearList = std::shared_ptr<std::vector<Ref<GearController>>>;
using TweenList = std::shared_ptr<std::vector<Tween>>;
using OrbList = std::shared_ptr<std::vector<OrbData>>;
using ActionDataList = std::vector<std::shared_ptr<const IActionData>>;

// What actions can exchange.
using ParameterValue =
    std::variant<std::monostate, bool, int, float, double, Vec3, std::vector<int>, std::vector<double>,
                 Ref<TroopController>, TroopList, Ref<ScriptableTroop>, std::shared_ptr<StatModifier>,
                 StatModType, std::shared_ptr<AProjectile>, std::shared_ptr<ProjectileContext>,
                 Ref<ParametersEntity>, Ref<SceneObject>, Ref<ParticleSystem>, Tween, TweenList,
                 std::shared_ptr<const IActionData>, std::shared_ptr<const ActionDataList>,
                 Ref<GearController>, GearList, OrbList>;

// The key of a value on the blackboard. In content it is a name: all data that use the name mean the same value. The
// first use with a type fixes it.
class AParameter {
public:
    AParameter() = default;
    // Raises a FormatError when the name holds values of another type.
    AParameter(std::string_view name, std::size_t type);
    // For code: a key that nobody else has, and that is never given out twice.
    static AParameter Private();

    // For designers: names that only one field uses, so that their value is either never written or never read.
    static std::vector<std::string> LikelySlips();

    explicit operator bool() const { return _id != 0; }
    bool operator==(const AParameter&) const = default;
    int Id() const { return _id; }
    std::string Name() const;
    // The index of its type in ParameterValue; 0 until a field of some type has used the name.
    std::size_t ParameterType() const;

private:
    int _id = 0;
};

template <class T>
class AGenericParameter : public AParameter {
public:
    AGenericParameter() = default;
    explicit AGenericParameter(std::string_view name) : AParameter(name, ParameterValue(T{}).index()) {}
    explicit AGenericParameter(const AParameter& key) : AParameter(key) {}
};

class ParametersContainer;
template <class T>
class OptionalParameterForm;

// A field of content that holds a constant, or the name of a key: 3 or "$duration".
template <class T>
class AGenericOptionalParameter {
public:
    using MemberType = OptionalParameterForm<T>;

    AGenericOptionalParameter() = default;
    AGenericOptionalParameter(T value) : _value(std::move(value)) {}
    explicit AGenericOptionalParameter(AGenericParameter<T> parameter) : _parameter(parameter) {}

    const AGenericParameter<T>& Parameter() const { return _parameter; }
    const T& Value() const { return _value; }
    bool UseParameter() const { return static_cast<bool>(_parameter); }
    T GetValue(const ParametersContainer& parameters) const;
    // False when the key has no value.
    bool TryGetValue(const ParametersContainer& parameters, T& value) const;

private:
    AGenericParameter<T> _parameter;
    T _value{};
};

using BoolParameter = AGenericParameter<bool>;
using IntParameter = AGenericParameter<int>;
using FloatParameter = AGenericParameter<float>;
using DoubleParameter = AGenericParameter<double>;
using Vector3Parameter = AGenericParameter<Vec3>;
using IntArrayParameter = AGenericParameter<std::vector<int>>;
using DoubleArrayParameter = AGenericParameter<std::vector<double>>;
using TroopParameter = AGenericParameter<Ref<TroopController>>;
using TroopListParameter = AGenericParameter<TroopList>;
using ScriptableTroopParameter = AGenericParameter<Ref<ScriptableTroop>>;
using StatModifierParameter = AGenericParameter<std::shared_ptr<StatModifier>>;
using StatModTypeParameter = AGenericParameter<StatModType>;
using ProjectileParameter = AGenericParameter<std::shared_ptr<AProjectile>>;
using ProjectileContextParameter = AGenericParameter<std::shared_ptr<ProjectileContext>>;
using EntityParameter = AGenericParameter<Ref<ParametersEntity>>;
using GameObjectParameter = AGenericParameter<Ref<SceneObject>>;
using ParticleSystemParameter = AGenericParameter<Ref<ParticleSystem>>;
using TweenParameter = AGenericParameter<Tween>;
using TweenListParameter = AGenericParameter<TweenList>;
using ActionDataParameter = AGenericParameter<std::shared_ptr<const IActionData>>;
using ActionListParameter = AGenericParameter<std::shared_ptr<const ActionDataList>>;
using GearControllerParameter = AGenericParameter<Ref<GearController>>;
using GearControllerListParameter = AGenericParameter<GearList>;
using OrbListParameter = AGenericParameter<OrbList>;

using OptionalBoolParameter = AGenericOptionalParameter<bool>;
using OptionalIntParameter = AGenericOptionalParameter<int>;
using OptionalFloatParameter = AGenericOptionalParameter<float>;
using OptionalDoubleParameter = AGenericOptionalParameter<double>;
using OptionalVector3Parameter = AGenericOptionalParameter<Vec3>;
using OptionalIntArrayParameter = AGenericOptionalParameter<std::vector<int>>;
using OptionalDoubleArrayParameter = AGenericOptionalParameter<std::vector<double>>;
using OptionalScriptableTroopParameter = AGenericOptionalParameter<Ref<ScriptableTroop>>;
using OptionalStatModTypeParameter = AGenericOptionalParameter<StatModType>;
using OptionalGameObjectParameter = AGenericOptionalParameter<Ref<SceneObject>>;
using OptionalEntityParameter = AGenericOptionalParameter<Ref<ParametersEntity>>;
using OptionalActionListParameter = AGenericOptionalParameter<std::shared_ptr<const ActionDataList>>;

}  // namespace ombrik
