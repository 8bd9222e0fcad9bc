#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Json.h"
#include "platform/data/OrderedMap.h"
#include "platform/data/StableHash.h"
#include "platform/motion/Animated.h"

namespace ombrik {

// The name of a state or a parameter, or the number that stands for it. Both do wherever one is asked for;
// code that runs often keeps the number.
struct AnimatorId {
    int Hash = 0;

    constexpr AnimatorId() = default;
    constexpr AnimatorId(int hash) : Hash(hash) {}
    constexpr AnimatorId(std::string_view name) : Hash(StableHash(name)) {}
    constexpr AnimatorId(const char* name) : Hash(StableHash(name)) {}
    AnimatorId(const std::string& name) : Hash(StableHash(name)) {}
    constexpr operator int() const { return Hash; }
};

// The values of one property over the time of a state. In JSON a list of [time, value] with numbers, vectors,
// colours or flags; numbers pass smoothly from one to the next, flags switch.
struct AnimatorTrack {
    std::array<Curve, 4> Curves;
    int Components = 1;

    TweenValue Evaluate(float time) const;
    float End() const { return Curves[0].Keys.empty() ? 0 : Curves[0].Keys.back().Time; }
    bool operator==(const AnimatorTrack&) const = default;
};

// In JSON [time, "Operation"] or [time, "Operation", argument].
struct AnimatorCall {
    float Time = 0;
    std::string Call;
    Json Argument;
    bool operator==(const AnimatorCall&) const = default;
};

// When a transition is taken. In JSON a text: "Open", "!Open", "Speed > 0.5", "Level = 3"; "end" is the end
// of the state. "&" joins what must all hold, "|" separates alternatives.
struct AnimatorCondition {
    enum class Test { IsSet, IsNotSet, Greater, Less, Equal, AtEnd };
    struct Term {
        std::string Name;
        AnimatorId Parameter;
        AnimatorCondition::Test Kind;
        float Value = 0;
        bool operator==(const Term&) const = default;
    };
    std::string Text;
    std::vector<std::vector<Term>> Alternatives;  // as the text says
    bool operator==(const AnimatorCondition&) const = default;
};

struct AnimatorState {
    DESCRIBED_RECORD(AnimatorState)

    float Length = 0;  // in seconds; 0: up to the last key or event
    bool Loop = false;
    std::string StartsAt;  // a parameter that says where it begins, from 0 to 1
    OrderedMap<std::string, AnimatorTrack> Tracks;
    std::vector<AnimatorCall> Events;
    OrderedMap<std::string, AnimatorCondition> Transitions;  // by the state that they lead to
};

// What an Animator plays: named states and the ways between them. The first state is where it starts.
//
//     {
//         "type": "AnimatorController",
//         "parameters": {"Open": false, "Shake": "trigger", "Speed": 1.0, "Level": 0},
//         "states": {
//             "Closed":  {"tracks": {"scale": [[0, 0]]}, "transitions": {"Opening": "Open"}},
//             "Opening": {"tracks": {"scale": [[0, 0], [0.2, 1.1], [0.3, 1]],
//                                    "Icon/alpha": [[0, 0], [0.3, 1]]},
//                         "events": [[0.3, "OnAnimationCompleted"]],
//                         "transitions": {"Closed": "!Open"}}
//         },
//         "anyState": {"Shaking": "Shake"}
//     }
//
// A track is named by its property, one of another object by "Child/property", with the child's name or
// path. Scene objects have "position", "scale", "rotation" (in the plane, or all three angles), each also
// with ".x", ".y" or ".z" alone, and "active"; components add "color", "alpha" and more (see IAnimated). An
// event calls that operation of all components that have it, of the Animator's object or of
// "Child/Operation".
class AnimatorController : public Asset {
    DESCRIBED_CLASS(AnimatorController, Asset)

public:
    // Raises a JsonError when it names states or parameters that it doesn't have.
    void Check() const;

    // "trigger", or the start value of a flag, an integer or a floating-point number.
    OrderedMap<std::string, Json> Parameters;
    OrderedMap<std::string, AnimatorState> States;
    OrderedMap<std::string, AnimatorCondition> AnyState;  // transitions that hold in every state

protected:
    void OnLoaded() override { Check(); }
};

template <>
struct JsonForm<AnimatorTrack> {
    static AnimatorTrack Read(const Json& json);
    static Json Write(const AnimatorTrack& value);
};
template <>
struct JsonForm<AnimatorCall> {
    static AnimatorCall Read(const Json& json);
    static Json Write(const AnimatorCall& value);
};
template <>
struct JsonForm<AnimatorCondition> {
    static AnimatorCondition Read(const Json& json);
    static Json Write(const AnimatorCondition& value);
};

}  // namespace ombrik
