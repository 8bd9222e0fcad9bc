#include "platform/motion/Animator.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/motion/AnimatedBinding.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(Animator, (_controller, Optional), _speed, (_keepsStateWhileInactive, "keepsState"),
         (_isRealTime, "realTime"), (_isOnlyLooks, "onlyLooks"))

namespace {

constexpr double Tolerance = 1e-5;  // see Tween.cpp
constexpr double Forever = std::numeric_limits<double>::infinity();

}  // namespace

// The state machine of one Animator.
struct Animator::Machine {
    struct Parameter {
        AnimatorId Id;
        bool IsTrigger;
        double Start;
        double Value;
    };

    explicit Machine(const Ref<AnimatorController>& controller) : Controller(controller) {
        if (!controller) return;
        for (const auto& [name, start] : controller->Parameters) {
            const double value = start.IsNumber() ? start.AsDouble() : start == Json(true);
            Parameters.push_back({name, start.IsString(), value, value});
        }
        Restart();
    }

    Parameter* Find(AnimatorId id) {
        for (Parameter& parameter : Parameters) {
            if (parameter.Id == id) return &parameter;
        }
        return nullptr;
    }

    void Restart() {
        Shown = nullptr;
        for (Parameter& parameter : Parameters) parameter.Value = parameter.Start;
        if (Controller && !Controller->States.empty()) Enter(Controller->States.begin()->first);
    }

    void Enter(const std::string& name) {
        const auto found = Controller->States.find(name);
        if (found == Controller->States.end()) return;
        State = &found->second;
        Id = name;
        Length = State->Length;
        if (Length <= 0) {
            for (const auto& [property, track] : State->Tracks) Length = std::max(Length, track.End());
            for (const AnimatorCall& event : State->Events) Length = std::max(Length, event.Time);
        }
        const Parameter* start = State->StartsAt.empty() ? nullptr : Find(State->StartsAt);
        GoTo(start ? start->Value - std::floor(start->Value) : 0);
    }

    void GoTo(double normalizedTime) {
        Time = std::max(normalizedTime, 0.0) * Length;
        NextEvent = 0;
        if (Time > 0) SkipEvents();
        Passes = 0;
        IsFresh = true;
        LastSearch = Search::None;
        ++Entries;
    }

    void SkipEvents() {
        while (NextEvent < State->Events.size() && State->Events[NextEvent].Time <= Time + Tolerance)
            ++NextEvent;
    }

    void Set(AnimatorId id, double value) {
        Parameter* parameter = Find(id);
        if (!parameter || parameter->Value == value) return;
        parameter->Value = value;
        LastSearch = Search::None;
    }

    // The time in which nothing can happen: no transition can be taken, and no event is due.
    double Idles(bool isSeen) const {
        if (LastSearch == Search::FailedAtEnd && !State->Loop) return Forever;
        if (isSeen || IsFresh || LastSearch == Search::None) return 0;
        double next = Length;
        if (NextEvent < State->Events.size()) next = std::min<double>(next, State->Events[NextEvent].Time);
        return std::max(next - Tolerance - Time, 0.0);
    }

    bool IsAtEnd() const { return !IsFresh && Time >= Length - Tolerance; }

    bool Holds(const AnimatorCondition::Term& term) {
        using Test = AnimatorCondition::Test;
        if (term.Kind == Test::AtEnd) return IsAtEnd();
        const Parameter* parameter = Find(term.Parameter);
        if (!parameter) return false;
        switch (term.Kind) {
            case Test::IsNotSet:
                return parameter->Value == 0;
            case Test::Greater:
                return parameter->Value > term.Value;
            case Test::Less:
                return parameter->Value < term.Value;
            case Test::Equal:
                return parameter->Value == term.Value;
            default:
                return parameter->Value != 0;
        }
    }

    // Conditions only depend on the parameters and on the end of the state. Until one of these changes, no
    // transition is searched.
    bool TakeTransition() {
        const Search search = IsAtEnd() ? Search::FailedAtEnd : Search::FailedBeforeEnd;
        if (LastSearch == search) return false;
        if (TakeTransition(Controller->AnyState) || TakeTransition(State->Transitions)) return true;
        LastSearch = search;
        return false;
    }

    bool TakeTransition(const OrderedMap<std::string, AnimatorCondition>& transitions) {
        for (const auto& [state, condition] : transitions) {
            for (const auto& terms : condition.Alternatives) {
                if (!std::ranges::all_of(terms, [&](const auto& term) { return Holds(term); })) continue;
                bool isTriggered = false;
                for (const auto& term : terms) {
                    Parameter* parameter = Find(term.Parameter);
                    if (!parameter || !parameter->IsTrigger) continue;
                    parameter->Value = 0;
                    isTriggered = true;
                }
                // A flag that stays set must not begin the same state over and over.
                if (&transitions == &Controller->AnyState && !isTriggered && Id == AnimatorId(state))
                    continue;
                Enter(state);
                return true;
            }
        }
        return false;
    }

    // Up to the end of the state at most; what is left of the time goes on with the next one.
    double Run(double seconds, Animator& animator) {
        const double last = std::max<double>(Length, Time);
        const bool isOver = Time + seconds > last;
        const double end = isOver ? last : Time + seconds;
        const double left = isOver ? seconds - (end - Time) : 0;  // no rounding rest, which would never end
        Time = end;
        IsFresh = false;

        // The clip may deactivate its own object, which resets the animator. Events that were due before are
        // still raised, but no others.
        const auto& events = State->Events;
        const std::size_t firstEvent = NextEvent;
        SkipEvents();
        const std::size_t eventsEnd = NextEvent;
        if (animator.IsSeen()) Show(*animator.Owner());

        const int entry = Entries;
        const bool wasRunning = animator.IsActiveAndEnabled();
        for (std::size_t i = firstEvent; i < eventsEnd; ++i) {
            Call(events[i], animator);
            if (Entries != entry) return 0;  // it has sent the animator elsewhere
            if (animator.IsActiveAndEnabled() != wasRunning) {
                Time = events[i].Time;  // it goes on from here, with the events that are left
                NextEvent = i + 1;
                return 0;
            }
        }
        return left;
    }

    void Call(const AnimatorCall& event, Animator& animator) const {
        const auto [object, operation] = LocateAnimated(animator.Owner(), event.Call);
        std::vector<Ref<Component>> receivers;
        if (object) {
            for (const auto& component : object->Components()) {
                if (component->GetType().FindOperation(operation)) receivers.push_back(component.get());
            }
        }
        if (receivers.empty()) Log::Error("No component has the operation " + event.Call + ".", &animator);
        for (const Ref<Component>& receiver : receivers) {
            if (!receiver) continue;
            Guarded("an animation event",
                    [&] { receiver->GetType().FindOperation(operation)->Call(*receiver, event.Argument); });
        }
    }

    // When a display is opened: applies the end values of states that have ended without one.
    void ShowPresent(SceneObject& root) {
        if (State && !IsFresh) Show(root);
    }

    void Show(SceneObject& root) {
        if (std::exchange(Shown, State) != State) Bind(root);
        // Writing a value may reset the animator.
        for (std::size_t i = 0; i < Moving.size(); ++i) {
            const auto [track, binding] = Moving[i];
            binding->Write(track->Evaluate(static_cast<float>(Time)));
        }
    }

    void Bind(SceneObject& root) {
        for (auto& [path, binding] : Bindings) {
            // Replaces targets that have been created anew.
            if (!binding.IsThere()) binding.FindAgain(root, path);
            if (binding.IsChanged() && !State->Tracks.contains(path)) binding.Restore();
        }
        Moving.clear();
        for (const auto& [path, track] : State->Tracks) {
            const auto found = Bindings.try_emplace(path, root, path).first;
            if (found->second.IsEmpty())
                Log::Error(Controller->Path() + ": there is no " + path + " to animate.", &root);
            Moving.emplace_back(&track, &found->second);
        }
    }

    void Rebind() {
        for (auto& [path, binding] : Bindings) binding.Restore();
        Moving.clear();
        Bindings.clear();
        Restart();
    }

    // First what each frame asks for.
    const AnimatorState* State = nullptr;
    AnimatorId Id;
    float Length = 0;
    double Time = 0;
    std::size_t NextEvent = 0;
    int Passes = 0;
    int Entries = 0;
    bool IsFresh = true;  // nothing of the state has run yet
    // How the last search for a transition has ended. Until something changes, another one would end alike.
    enum class Search { None, FailedBeforeEnd, FailedAtEnd } LastSearch = Search::None;

    Ref<AnimatorController> Controller;
    std::vector<Parameter> Parameters;
    std::map<std::string, AnimatedBinding, std::less<>> Bindings;
    const AnimatorState* Shown = nullptr;  // the state whose tracks these are
    std::vector<std::pair<const AnimatorTrack*, AnimatedBinding*>> Moving;
};

namespace {

// An animator that is running. Without a display most only wait, and the frame loop skips them.
struct Running {
    Ref<Animator> Target;
    double RestsUntil = 0;
    double RestsSince = 0;
};

std::vector<Running> running;
double lastStep = 0;                   // the game time up to which all have moved
std::size_t stepping = 0;              // those before this place have moved up to now already
std::vector<Ref<Animator>> beginners;  // those that were sent to the start of a state since the last frame
bool wereAllSeen = false;              // in the last frame

}  // namespace

Animator::Animator() = default;
Animator::~Animator() = default;

const std::shared_ptr<Animator::Machine>& Animator::Prepared() const {
    Wake();
    if (!_machine) _machine = std::make_shared<Machine>(_controller);
    return _machine;
}

void Animator::Wake() const {
    const auto place = static_cast<std::size_t>(_place);
    if (place >= running.size() || running[place].Target.TargetId() != InstanceId()) return;
    Running& own = running[place];
    const double until = std::exchange(own.RestsUntil, 0);
    if (until == 0 || until == Forever) return;
    _machine->Time += ((place < stepping ? Clock::Time() : lastStep) - own.RestsSince) * _speed;
}

void Animator::Rest() {
    if (!IsActiveAndEnabled() || !_machine) return;
    double seconds = _machine->Idles(IsSeen());
    if (seconds != Forever) seconds = _isRealTime || _speed <= 0 ? 0 : seconds / _speed;
    if (seconds <= 0) return;
    Running& own = running[static_cast<std::size_t>(_place)];
    own.RestsSince = Clock::Time();
    own.RestsUntil = own.RestsSince + seconds;
}

bool Animator::IsSeen() const { return !_isOnlyLooks || Display::IsOpen(); }

void Animator::Advance(double seconds) {
    const auto machine = Prepared();
    if (!machine->Controller || !machine->State) return;
    double left = std::max(0.0, seconds * _speed);
    if (const double idle = machine->Idles(IsSeen()); left < idle) {
        if (idle != Forever) machine->Time += left;
        return;
    }
    const bool wasRunning = IsActiveAndEnabled();
    bool hasRun = false;
    // States may follow each other within one step. The bound is for those that lead in circles without
    // taking any time.
    for (int steps = 0; steps < 1000; ++steps) {
        if (IsActiveAndEnabled() != wasRunning) break;
        if (machine->TakeTransition()) continue;
        if (hasRun && left <= 0 && !machine->IsFresh) break;
        if (machine->IsAtEnd()) {
            if (!machine->State->Loop || machine->Length <= 0 || left <= 0) break;
            machine->Time = 0;
            machine->NextEvent = 0;
            ++machine->Passes;
        }
        left = machine->Run(left, *this);
        hasRun = true;
        if (IsRetired()) return;
    }
    if (hasRun) Guarded("Animator.Moved", [&] { Moved.Raise(); });
}

void Animator::Play(AnimatorId state, float normalizedTime) {
    const auto machine = Prepared();
    if (!machine->Controller) return;
    beginners.emplace_back(this);
    for (const auto& [name, unused] : machine->Controller->States) {
        if (AnimatorId(name) != state) continue;
        machine->Enter(name);
        if (normalizedTime > 0) machine->GoTo(normalizedTime);
        return;
    }
}

void Animator::Rebind() {
    Prepared()->Rebind();
    beginners.emplace_back(this);
}

AnimatorId Animator::CurrentState() const { return Prepared()->Id; }
float Animator::CurrentLength() const { return Prepared()->Length; }
float Animator::NormalizedTime() const {
    const auto machine = Prepared();
    const double part = machine->Length > 0 ? machine->Time / machine->Length : !machine->IsFresh;
    return static_cast<float>(machine->Passes + part);
}

void Animator::SetNumber(AnimatorId parameter, double value) { Prepared()->Set(parameter, value); }
double Animator::GetNumber(AnimatorId parameter) const {
    const auto* found = Prepared()->Find(parameter);
    return found ? found->Value : 0;
}

void Animator::SetController(Ref<AnimatorController> controller) {
    if (_machine) Rebind();
    _controller = std::move(controller);
    _machine = nullptr;
    beginners.emplace_back(this);
}

void Animator::OnEnabled() {
    if (_place < 0) {
        _place = static_cast<int>(running.size());
        running.push_back({.Target = this});
    }
    beginners.emplace_back(this);
}

void Animator::OnDisabled() {
    Wake();
    // Now, so that what is set while it is inactive counts for the new start.
    if (!_keepsStateWhileInactive && _machine && !Owner()->IsActiveInHierarchy()) _machine->Restart();
}

void Animator::ShowBeginnings() {
    for (std::size_t i = 0; i < beginners.size(); ++i) {
        const Ref<Animator> animator = beginners[i];
        if (animator && animator->IsActiveAndEnabled() && animator->Prepared()->IsFresh)
            Guarded("an animator", [&] { animator->Advance(0); });
    }
    beginners.clear();
}

void Animator::StepAll() {
    const std::size_t count = running.size();
    const bool areAllSeen = Display::IsOpen();
    const bool hasDisplayOpened = !std::exchange(wereAllSeen, areAllSeen) && areAllSeen;
    const double now = Clock::Time();
    bool haveSomeStopped = false;
    for (stepping = 0; stepping < count; ++stepping) {
        const double restsUntil = running[stepping].RestsUntil;
        if (now < restsUntil && !hasDisplayOpened && (!areAllSeen || restsUntil == Forever)) continue;
        Animator* animator = running[stepping].Target.Get();  // its memory lasts until the end of the frame
        if (animator && animator->IsActiveAndEnabled()) {
            if (hasDisplayOpened && animator->_isOnlyLooks && animator->_machine)
                Guarded("an animator", [&] { animator->Prepared()->ShowPresent(*animator->Owner()); });
            const double own = animator->_isRealTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime();
            Guarded("an animator", [&] { animator->Advance(own); });
            animator->Rest();
        } else {
            haveSomeStopped = true;
        }
    }
    stepping = 0;
    lastStep = now;
    if (haveSomeStopped) DropStopped();
}

void Animator::DropStopped() {
    std::size_t kept = 0;
    for (std::size_t i = 0; i < running.size(); ++i) {
        const bool rests = running[i].RestsUntil > 0;
        if (rests && kept == i) {
            ++kept;
            continue;
        }
        Animator* animator = running[i].Target.Get();
        const bool stays = rests || (animator && animator->IsActiveAndEnabled());
        if (animator) animator->_place = stays ? static_cast<int>(kept) : -1;
        if (stays) running[kept++] = running[i];
    }
    running.resize(kept);
}

// What appears or changes its state after that is drawn with the beginning of its state already.
static const FrameHook beginnings(FramePhase::Layout, -1, [] { Animator::ShowBeginnings(); });
// Before the tweens, which thus have the last word.
static const FrameHook frame(FramePhase::Animation, -1, [] { Animator::StepAll(); });
static const ResetHook reset([] {
    wereAllSeen = false;
    running.clear();
    lastStep = 0;
    beginners.clear();
});

}  // namespace ombrik
