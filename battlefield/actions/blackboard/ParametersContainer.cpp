/*
 * Keeps the entries of a blackboard and fills them from balancing JSON. SetParameters looks up
 * each configured name, Convert turns its JSON into the variant alternative that the key declares,
 * and Set stores the result. Entries are matched by the id of the key, and the templated readers
 * in the header expect the exact stored type.
 */
#include "battlefield/actions/blackboard/ParametersContainer.h"

#include "platform/core/Error.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Suggestion.h"

namespace ombrik {

DESCRIBE(ParametersComponent, Values)

namespace {

// A Bool counts as 1 or 0, so true can also fill a numeric key.
double ToNumber(const Json& json) {
    return json.GetKind() == Json::Kind::Bool ? json.AsBool() : json.AsDouble();
}

template <class Number>
std::vector<Number> ToList(const Json& json) {
    // JSON null gives an empty list instead of an error.
    std::vector<Number> list;
    if (json.IsNull()) return list;
    for (const Json& each : json.AsArray()) {
        if constexpr (std::is_same_v<Number, int>)
            list.push_back(RoundToInt(ToNumber(each)));
        else
            list.push_back(ToNumber(each));
    }
    return list;
}

template <class T>
bool Is(std::size_t type) {
    // The type of a key is an index into ParameterValue, so it is compared with the index that a
    // variant holding T would have.
    return type == ParameterValue(std::in_place_type<T>).index();
}

ParameterValue Convert(const Json& json, const AParameter& key) {
    const std::size_t type = key.ParameterType();
    // Everything but zero is true: 0.5 gives true, 0 gives false.
    if (Is<bool>(type)) return ToNumber(json) != 0;
    if (Is<int>(type)) return RoundToInt(ToNumber(json));
    if (Is<float>(type)) return static_cast<float>(ToNumber(json));
    if (Is<double>(type)) return ToNumber(json);
    if (Is<std::vector<int>>(type)) return ToList<int>(json);
    if (Is<std::vector<double>>(type)) return ToList<double>(json);
    throw FormatError("The key \"" + key.Name() + "\" takes no balancing value.");
}

}  // namespace

void ParametersContainer::Set(const AParameter& key, ParameterValue value) {
    if (!key) return;
    // Overwriting in place keeps one entry per id. Find relies on that, since it stops at the
    // first match.
    if (const ParameterValue* old = Find(key))
        *const_cast<ParameterValue*>(old) = std::move(value);
    else
        _parameters.emplace_back(key.Id(), std::move(value));
}

bool ParametersContainer::RemoveParameter(const AParameter& key) {
    return std::erase_if(_parameters, [&](const auto& entry) { return entry.first == key.Id(); }) > 0;
}

// Typed ends here when the stored alternative isn't exactly T. Even an int read through a float
// key fails, because std::get_if doesn't convert.
void ParametersContainer::FailToCast(const AParameter& key) {
    throw InvalidCastError("The value of \"" + key.Name() + "\" is of another type.");
}

void ParametersContainer::SetParameters(const ConfigParameters& config,
                                        const ParametersComponent& component) {
    for (const auto& [name, key] : config) {
        const auto value = component.Values.find(name);
        if (value == component.Values.end()) {
            std::vector<std::string> names;
            for (const auto& known : component.Values) names.push_back(known.first);
            throw NotFoundError("its ParametersComponent has no value \"" + name + "\"" +
                                DidYouMean(name, names));
        }
        Set(key, Convert(value->second, key));
    }
}

}  // namespace ombrik
