/*
 * Plays short scenes on the battlefield and tells in words what became of the units and what was
 * heard, seen and logged. OpenBattlefield comes first, because an Act works with the managers of
 * the loaded scene. Units then enter, Play steps the engine and lets each Fate watch its unit, and
 * Facts or ToText sums up. A mirrored act swaps the sides and the X direction, and a Fate turns
 * directions and bar colours back in its text. Game state, random numbers and sound output are
 * shared, so one Act has to end before the next begins.
 */
#include "playtest/seen/Act.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <cmath>
#include <set>
#include <unordered_set>

#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/stage/HealthBarController.h"
#include "battlefield/units/TroopAIModule.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "battlefield/units/TroopView.h"
#include "debug/scenes/BattleTrial.h"
#include "debug/simulator/FightSetup.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/Renderer.h"
#include "platform/draw/SpriteRenderer.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Particles.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/sound/AudioOutput.h"
#include "playtest/players/Hand.h"
#include "playtest/seen/Rounded.h"
#include "playtest/walks/Photographer.h"

namespace ombrik {

namespace {

constexpr int FramesBetween = 4;  // until it looks around again

// Outlives the acts: each one adds to it as it ends, and nothing here empties it.
std::set<std::string> leftovers;

}  // namespace

// The first pace, strength and softness are what later values are compared with, so effects that
// are already active now count as normal. They are read through _unit, which must therefore be
// initialized before them.
Fate::Fate(std::string name, const Ref<TroopController>& unit, bool isDummy, float ahead)
    : _name(std::move(name)),
      _unit(unit),
      _isDummy(isDummy),
      _ahead(ahead),
      _pace(Pace()),
      _strength(Strength()),
      _softness(Softness()),
      _from(unit->Owner()->Position()),
      _to(_from),
      _wasAlly(unit->IsAlly()) {
    // The handler keeps `this`, so a Fate must stay at its address while it is subscribed.
    _changes =
        unit->HealthController->OnHealthChanged.Add([this](const TroopHealthController& health, double now) {
            // From 100 to 70 the change is -30: one more blow, and 30 more damage. A change of 0
            // counts as neither blow nor cure.
            const double change = now - health.LastHealth();
            (change < 0 ? _blows : _cures) += change != 0;
            (change < 0 ? _damage : _healing) += std::abs(change);
        });
}

void Fate::Trait::Note(double value) {
    // Without a positive first value there is no ratio, so such a trait is never reported.
    if (_first <= 0) return;
    _least = std::min(_least, value / _first);
    _most = std::max(_most, value / _first);
}

std::string Fate::Trait::ToText(const char* less, const char* more) const {
    // Deviations of up to half a percent are left out. A pace that falls from 2 to 1.5 has a least
    // ratio of 0.75 and is told as 75 %; a trait that both fell and rose gives both parts.
    constexpr double hardly = 0.005;
    std::string text;
    if (_least < 1 - hardly) text = fmt::format("{} to {} %", less, Rounded(_least * 100));
    if (_most > 1 + hardly) AddToList(text, fmt::format("{} to {} %", more, Rounded(_most * 100)), ", ");
    return text;
}

double Fate::Pace() const {
    return _unit->MovementController ? _unit->MovementController->MovementSpeed() : 0;
}
double Fate::Strength() const { return _unit->StatsModule->GetStatValue(StatNames::DAMAGE); }
// How much of a blow it feels.
double Fate::Softness() const { return _unit->HealthController->GetReceivedDamageMultiplier(); }

// Has to run once per engine step, since each call adds one frame's time. When the unit is gone,
// the last values stay for ToText.
void Fate::Watch() {
    if (!_unit) return;
    // Frozen comes first, so that this time isn't counted as stunned as well.
    if (_unit->Frozen())
        _frozen += Hand::Frame;
    else if (!_unit->CanExecuteSkill())
        _stunned += Hand::Frame;
    // The pace during a stun or frost is left out, else it could be told as slowed too.
    if (_unit->CanExecuteSkill()) _pace.Note(Pace());
    _strength.Note(Strength());
    _softness.Note(Softness());
    // Stays true even if the unit later returns to its side.
    _hasTurned = _hasTurned || _unit->IsAlly() != _wasAlly;
    // Allies face towards positive X and enemies towards negative X. IsAlly is the side after
    // mirroring, so this needs no _ahead.
    if (_unit->View && (_unit->View->Owner()->Rotation().Rotate({1, 0, 0}).X > 0) != _unit->IsAlly())
        _looksBack += Hand::Frame;
    // The animator is asked only for the id of its state, so the name is found by comparing the
    // ids of all states.
    if (const auto animator = _unit->Animator(); animator && !_isDummy)
        for (const auto& [state, data] : animator->Controller()->States)
            if (animator->CurrentState() == AnimatorId(state)) _gestures.insert(state);
    _to = _unit->Owner()->Position();
    _health = _unit->HealthController->MaxHealth();
    if (const auto bar = _unit->HealthController->HealthBar())
        if (const auto fill = bar->Owner()->FindBelow("HealthImage")) {
            const Color color = fill->GetComponent<SpriteRenderer>()->Color();
            // In a mirrored act an ally fights on the other side, with that side's colour. The
            // names are swapped there, so that both acts give the same text.
            _bar = (color.G > color.R) == (_ahead > 0) ? "green " : "red ";
        }
}

std::string Fate::ToText() const {
    std::string text;
    const auto add = [&](bool isTrue, const std::string& fact) {
        if (isTrue && !fact.empty()) AddToList(text, fact, ", ");
    };
    constexpr float step = 0.1f;
    // Forwards is the direction in which the act's allies look, for enemies too: an enemy that
    // goes from X 3 to 1 moves backwards by 2, but in a mirrored act forwards by 2.
    const float way = _ahead * (_to.X - _from.X);
    add(!_isDummy, _bar + "health " + Rounded(_health));
    add(!_isDummy && _pace.First() > 0, "pace " + Rounded(_pace.First()));
    add(true, fmt::format("{}", fmt::join(_gestures, " ")));
    add(_blows > 0, fmt::format("{} x -{}", _blows, Rounded(_damage / _blows)));
    add(_cures > 0, fmt::format("{} x +{}", _cures, Rounded(_healing / _cures)));
    add(std::abs(way) > step, (way > 0 ? "forwards by " : "backwards by ") + Rounded(std::abs(way)));
    add(_stunned > 0, fmt::format("stunned for {} s", Rounded(_stunned)));
    add(_frozen > 0, fmt::format("frozen for {} s", Rounded(_frozen)));
    add(_looksBack > 0.1, fmt::format("looks back for {} s", Rounded(_looksBack)));
    add(true, _pace.ToText("slowed", "hurried"));
    add(true, _strength.ToText("weakened", "strengthened"));
    add(true, _softness.ToText("hardened", "softened"));
    add(_hasTurned, "possessed");
    // A unit that no longer exists counts as dead.
    add(!_unit || !_unit->IsAlive(), "dead");
    return text;
}

void Act::OpenBattlefield() {
    Engine::Reset();
    Photographer::OpenDisplay();  // else there would be few looks and sounds
    const auto loading = Scenes::Load("Battle");
    // Loading alone isn't enough: the loop goes on until the trial has an outcome.
    while (BattleTrial::Outcome().empty()) {
        Engine::Step(Hand::Frame);
        if (loading->IsDone()) loading->Done().Result();
    }
    // From here on the game's time is another one than that of the device.
    constexpr double pause = 5;
    // With a scale of 0, these seconds pass for the device but not for the game.
    Clock::SetTimeScale(0);
    Engine::Step(pause);
    Clock::SetTimeScale(1);
}

// The fixed seeds make acts repeatable. The sound handler keeps `this`, so the destructor has to
// replace it.
Act::Act(bool isMirrored) : _isMirrored(isMirrored) {
    GameStateManager::Instance()->SetGameState(GameState::Combat);
    Random::Shared().Seed(1);
    Random::Looks().Seed(1);
    AudioOutput::TakeOver([this](const AudioClip& clip) { ++_heard[clip.Name()]; });
}

Act::~Act() {
    _arrivals.clear();
    FightSetup::Clear();
    Play(Hand::Frame);  // what is left of them begins
    GameStateManager::Instance()->SetGameState(GameState::Store);
    AudioOutput::Mix().StopAll();
    constexpr double untilAllIsGone = 4;
    Play(untilAllIsGone);
    // Forgets what was seen during the act, so that only what still shows after the wait counts as
    // left over.
    _seen.clear();
    NoteSights();
    for (const auto& [name, sight] : _seen) leftovers.insert(name);
    AudioOutput::TakeOver([](const AudioClip&) {});
}

Ref<TroopController> Act::Enter(const std::string& name, const std::string& kind, bool isAlly, Vec2 place,
                                double power) {
    const auto troop = Assets::Load<ScriptableTroop>("battle/troops/" + kind);
    const float ahead = _isMirrored ? -1 : 1;
    // In a mirrored act an ally at X -2 is sent as an enemy at X 2.
    const auto unit = FightSetup::Send(*troop, isAlly != _isMirrored, power, Vec2{ahead * place.X, place.Y});
    // Without a name the unit fights but isn't watched.
    if (!name.empty()) _fates.emplace_back(name, unit, false, ahead);
    return unit;
}

// Sends a unit that neither moves nor attacks. `lost` is the share of its health that is already
// missing: 0.25 takes 2,500 of 10,000.
Ref<TroopController> Act::EnterDummy(const std::string& name, bool isAlly, Vec2 place, double lost,
                                     const std::string& kind) {
    constexpr double health = 10'000;
    const auto unit = Enter("", kind, isAlly, place);
    unit->TargetStrategy = TargetingStrategies::None;
    unit->AIModule->ForceUseSkills({});
    if (unit->MovementController) unit->MovementController->AddMovementBlocker(this);
    unit->HealthController->Initialize(health);
    if (lost > 0) unit->HealthController->IncrementHealth(-lost * health);
    // Watched only from here on, so that the health lost above isn't counted as a blow.
    _fates.emplace_back(name, unit, true, _isMirrored ? -1.0f : 1.0f);
    return unit;
}

void Act::Play(double seconds) {
    // Spawns announced before the first Play aren't counted.
    if (_arrivals.empty())
        for (const bool isAlly : {true, false})
            _arrivals.emplace_back(TroopHelper::GetCharacterManager(isAlly)->OnCharacterSpawned.Add(
                [this](const TroopController& unit) { ++_called[unit.Troop->Asset::Name()]; }));
    // Half a frame of tolerance rounds to the nearest number of frames, so that summed rounding
    // errors can't add one.
    for (double passed = 0; passed < seconds - Hand::Frame / 2; passed += Hand::Frame) {
        Engine::Step(Hand::Frame);
        ++_frames;
        for (Fate& fate : _fates) fate.Watch();
        if (_frames % FramesBetween == 0) NoteSights();
    }
}

std::string Act::Leftovers() {
    return fmt::format("Left on the field afterwards: {}\n",
                       leftovers.empty() ? "nothing" : fmt::to_string(fmt::join(leftovers, ", ")));
}

// Whatever isn't a part of the stage or of a unit's body, and what flies off from that.
void Act::NoteSights() {
    static const std::set<std::string> usual{"Armies", "Battlefield", "Contour", "HealthBar",
                                             "Shadow", "Tilt",        "Trial",   "UI"};
    std::unordered_set<Ref<SceneObject>> parts;
    for (const auto& look : Scenes::FindAll<Renderer>()) {
        const auto particles = look.As<ParticleSystem>();
        if (particles && particles->ParticleCount() == 0) continue;
        // Climbs to the topmost object, or to the one just below a unit, so that an effect of many
        // renderers counts once.
        Ref<SceneObject> part = look->Owner();
        while (part->Parent() && !part->Parent()->GetComponent<TroopController>()) part = part->Parent();
        if (!usual.contains(part->Name()))
            parts.insert(part);
        else if (particles)
            parts.insert(look->Owner());
    }
    for (const auto& part : parts)
        _seen.try_emplace(part->Name(), Sight{_frames}).first->second.Lasts += FramesBetween;
}

// Without countsSights, sounds and sights are only named, without numbers and times. Empty facts
// are kept here, and ToText skips them.
std::vector<std::pair<std::string, std::string>> Act::Facts(bool countsSights) const {
    std::vector<std::pair<std::string, std::string>> facts;
    for (const Fate& fate : _fates) facts.emplace_back(fate.Name(), fate.ToText());
    std::string called;
    for (const auto& [kind, number] : _called) AddToList(called, fmt::format("{} {}", number, kind), ", ");
    facts.emplace_back("joined by", called);
    std::string errors;
    for (const LogLevel level : {LogLevel::Error, LogLevel::Exception})
        for (const std::string& message : _log.Messages(level)) AddToList(errors, message, "; ");
    facts.emplace_back("logged", errors);
    std::string heard, seen;
    for (const auto& [clip, times] : _heard)
        AddToList(heard, countsSights ? fmt::format("{} x {}", times, clip) : clip, ", ");
    for (const auto& [name, sight] : _seen) {
        const std::string times = fmt::format(" {} s from {}", Rounded(sight.Lasts * Hand::Frame),
                                              Rounded(sight.From * Hand::Frame));
        AddToList(seen, name + (countsSights ? times : ""), ", ");
    }
    facts.emplace_back("heard", heard);
    facts.emplace_back("seen", seen);
    return facts;
}

std::string Act::ToText() const {
    std::string text;
    for (const auto& [who, what] : Facts())
        if (!what.empty()) text += fmt::format("    {}: {}\n", who, what);
    return text;
}

}  // namespace ombrik
