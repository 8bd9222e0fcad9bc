#pragma once

#include <utility>
#include <vector>

#include "battlefield/actions/blackboard/Parameter.h"
#include "items/balancing/Components.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

// Named balancing values that skills read: {"$type": "ParametersComponent", "Values": {"Cooldown": 3}}.
class ParametersComponent : public IDataComponent {
    DESCRIBED_CLASS(ParametersComponent, IDataComponent)

public:
    OrderedMap<std::string, Json> Values;
};

// Which balancing value goes to which key: {"Cooldown": "cooldown"}.
using ConfigParameters = OrderedMap<std::string, AParameter>;

// The blackboard on which the actions of one unit, gear or perk exchange values. A copy shares lists and objects with its
// original. A value that nobody has set reads as the default of its type.
class ParametersContainer {
public:
    template <class T>
    void SetParameter(const AGenericParameter<T>& key, std::type_identity_t<T> value) {
        Set(key, ParameterValue(std::in_place_type<T>, std::move(value)));
    }
    template <class T>
    T GetParameter(const AGenericParameter<T>& key) const {
        const ParameterValue* value = Find(key);
        return value ? Typed<T>(key, *value) : T{};
    }
    template <class T>
    bool TryGetParameter(const AGenericParameter<T>& key, T& value) const {
        const ParameterValue* found = Find(key);
        value = found ? Typed<T>(key, *found) : T{};
        return found != nullptr;
    }

    // For a value whose type isn't known at compile time. A write without a key does nothing.
    void Set(const AParameter& key, ParameterValue value);
    const ParameterValue* Find(const AParameter& key) const {
        for (const auto& [id, value] : _parameters) {
            if (id == key.Id()) return &value;
        }
        return nullptr;
    }
    bool IsParameterSet(const AParameter& key) const { return Find(key) != nullptr; }
    bool RemoveParameter(const AParameter& key);

    // Takes balancing values, in the types of their keys. Raises a NotFoundError for a value that is missing.
    void SetParameters(const ConfigParameters& config, const ParametersComponent& component);

private:
    template <class T>
    static const T& Typed(const AParameter& key, const ParameterValue& value) {
        const T* typed = std::get_if<T>(&value);
        if (!typed) FailToCast(key);
        return *typed;
    }
    [[noreturn]] static void FailToCast(const AParameter& key);

    std::vector<std::pair<int, ParameterValue>> _parameters;  // few: a walk is faster than a hash
};

template <class T>
T AGenericOptionalParameter<T>::GetValue(const ParametersContainer& parameters) const {
    return _parameter ? parameters.GetParameter(_parameter) : _value;
}

template <class T>
bool AGenericOptionalParameter<T>::TryGetValue(const ParametersContainer& parameters, T& value) const {
    if (_parameter) return parameters.TryGetParameter(_parameter, value);
    value = _value;
    return true;
}

}  // namespace ombrik
