/*
 * Turns the JSON of an AnimatorController into tracks, events and conditions, and back into JSON.
 * Each JsonForm reads one kind of value and refuses a bad shape with a JsonError. Conditions go
 * through two helpers, one that splits the text and one that reads a single comparison. Check
 * needs the whole controller, since a transition may name a state that comes later in the content,
 * so it runs from OnLoaded.
 */
#include "platform/motion/AnimatorController.h"

#include <algorithm>

#include "platform/data/Describe.h"
#include "platform/data/Split.h"

namespace ombrik {

DESCRIBE(AnimatorState, (Length, "length"), (Loop, "loop"), (StartsAt, "startsAt"), (Tracks, "tracks"),
         (Events, "events"), (Transitions, "transitions"))
DESCRIBE(AnimatorController, (Parameters, "parameters"), (States, "states"), (AnyState, "anyState"))

namespace {

// The kind of JSON decides the number of components: a number gives one, a string is read as a
// colour, and the rest must be a Vec3.
TweenValue ReadValue(const Json& json) {
    if (json.IsNumber()) return static_cast<float>(json.AsDouble());
    if (json.IsString()) return JsonForm<Color>::Read(json);
    return JsonForm<Vec3>::Read(json);
}

// The parts are views into the given text, which has to outlive them. An empty part raises an
// error, so "Open &" fails here and ReadTerm may look at the first character unasked.
std::vector<std::string_view> PartsOf(std::string_view text, char separator) {
    std::vector<std::string_view> parts;
    while (true) {
        const auto end = text.find(separator);
        parts.push_back(TrimView(text.substr(0, end)));
        if (parts.back().empty()) throw JsonError("a condition names a parameter, or \"end\"");
        if (end == text.npos) return parts;
        text.remove_prefix(end + 1);
    }
}

// "end" is tested first and carries no parameter. In the other terms the name is given twice, once
// as text for Check and once to become the hash in the AnimatorId.
AnimatorCondition::Term ReadTerm(std::string_view text) {
    using Test = AnimatorCondition::Test;
    if (text == "end") return {"", 0, Test::AtEnd};
    if (text.front() == '!') {
        const std::string name(TrimView(text.substr(1)));
        return {name, name, Test::IsNotSet};
    }
    const auto sign = text.find_first_of("<=>");
    const std::string name(TrimView(text.substr(0, sign)));
    if (sign == text.npos) return {name, name, Test::IsSet};
    const Test test = text[sign] == '<' ? Test::Less : text[sign] == '>' ? Test::Greater : Test::Equal;
    // For "Speed > 0.5" the sign is at 6, the name is trimmed to "Speed" and " 0.5" is parsed as
    // JSON.
    return {name, name, test, static_cast<float>(Json::Parse(text.substr(sign + 1)).AsDouble())};
}

}  // namespace

// Curves past Components hold no keys and are not asked.
TweenValue AnimatorTrack::Evaluate(float time) const {
    TweenValue value(Curves[0].Evaluate(time));
    value.Components = Components;
    if (Components > 1) value.Y = Curves[1].Evaluate(time);
    if (Components > 2) value.Z = Curves[2].Evaluate(time);
    if (Components > 3) value.W = Curves[3].Evaluate(time);
    return value;
}

// Each key adds its time to the curve of every component, so those curves stay parallel. Equal
// times are allowed, which is how a value can jump.
AnimatorTrack JsonForm<AnimatorTrack>::Read(const Json& json) {
    AnimatorTrack track;
    for (const Json& key : json.AsArray()) {
        if (!key.IsArray() || key.AsArray().size() != 2) throw JsonError("a key is [time, value]");
        const float time = static_cast<float>(key.AsArray()[0].AsDouble());
        const Json& given = key.AsArray()[1];
        const bool isFlag = given.GetKind() == Json::Kind::Bool;
        const TweenValue value = isFlag ? TweenValue(given.AsBool()) : ReadValue(given);
        const float components[] = {value.X, value.Y, value.Z, value.W};
        track.Components = value.Components;
        for (int i = 0; i < value.Components; ++i) {
            auto& keys = track.Curves[i].Keys;
            if (!keys.empty() && time < keys.back().Time)
                throw JsonError("the keys are not in order of time");
            // Repeating the old value at the new time makes a flag switch instead of fade: [0,
            // false], [1, true] becomes the keys (0, 0), (1, 0), (1, 1).
            if (isFlag && !keys.empty()) keys.push_back({time, keys.back().Value});
            keys.push_back({time, components[i]});
        }
    }
    if (track.Curves[0].Keys.empty()) throw JsonError("a track needs a key");
    return track;
}

// The times come from the first curve and stand for all components, as Read fills the curves
// together.
Json JsonForm<AnimatorTrack>::Write(const AnimatorTrack& value) {
    Json::Array keys;
    for (std::size_t i = 0; i < value.Curves[0].Keys.size(); ++i) {
        const float time = value.Curves[0].Keys[i].Time;
        const TweenValue at = value.Evaluate(time);
        const Json written = value.Components == 1   ? Json(at.X)
                             : value.Components == 4 ? JsonForm<Color>::Write(at.As<Color>())
                                                     : JsonForm<Vec3>::Write(at.As<Vec3>());
        keys.push_back(Json::Array{time, written});
    }
    return keys;
}

AnimatorCall JsonForm<AnimatorCall>::Read(const Json& json) {
    const auto& parts = json.AsArray();
    if (parts.size() < 2 || parts.size() > 3) throw JsonError("an event is [time, \"Operation\", argument]");
    return {static_cast<float>(parts[0].AsDouble()), parts[1].AsString(),
            parts.size() == 3 ? parts[2] : Json()};
}

// A null argument is left out, which Read turns into null again.
Json JsonForm<AnimatorCall>::Write(const AnimatorCall& value) {
    Json::Array parts{value.Time, value.Call};
    if (!value.Argument.IsNull()) parts.push_back(value.Argument);
    return parts;
}

// Splitting at "|" before "&" makes "&" bind tighter: "Open & Speed > 0.5 | end" gives two
// alternatives, the first with two terms. The text is stored first because the views point into
// it, and Write returns it unchanged.
AnimatorCondition JsonForm<AnimatorCondition>::Read(const Json& json) {
    AnimatorCondition condition{json.AsString(), {}};
    for (const std::string_view alternative : PartsOf(condition.Text, '|')) {
        auto& terms = condition.Alternatives.emplace_back();
        for (const std::string_view term : PartsOf(alternative, '&')) terms.push_back(ReadTerm(term));
    }
    return condition;
}

Json JsonForm<AnimatorCondition>::Write(const AnimatorCondition& value) { return value.Text; }

// Stops at the first error and puts the place in the content before the message.
void AnimatorController::Check() const {
    const auto check = [&](const std::string& place, const OrderedMap<std::string, AnimatorCondition>& ways) {
        for (const auto& [state, condition] : ways) {
            if (!States.contains(state)) throw JsonError(place + ": there is no state \"" + state + "\"");
            for (const auto& terms : condition.Alternatives) {
                for (const auto& term : terms) {
                    // An "end" term has an empty name, so it must be passed over here.
                    if (term.Kind != AnimatorCondition::Test::AtEnd && !Parameters.contains(term.Name))
                        throw JsonError(place + ": there is no parameter \"" + term.Name + "\"");
                }
            }
        }
    };
    check("anyState", AnyState);
    for (const auto& [name, state] : States) {
        check("states." + name + ".transitions", state.Transitions);
        // Events at the same time pass and keep their order in the list.
        if (!std::ranges::is_sorted(state.Events, {}, &AnimatorCall::Time))
            throw JsonError("states." + name + ".events: they are not in order of time");
        if (!state.StartsAt.empty() && !Parameters.contains(state.StartsAt))
            throw JsonError("states." + name + ".startsAt: there is no parameter \"" + state.StartsAt + "\"");
    }
}

}  // namespace ombrik
