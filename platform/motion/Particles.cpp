/*
 * Simulates, draws and measures the particles of a system, and lets an attractor pull them in.
 * Each LateUpdate first moves the particles that exist, then emits those that have come due, and
 * last reports and removes those that have reached the attractor. Positions are kept in the
 * coordinates of the object's Position, not relative to the object, so following it takes an
 * explicit shift. Size and speed take in the object's scale once, at emission. Play, Stop, Clear
 * and IsAlive go through ForEach, which reaches either this system or those found from its object
 * downwards.
 */
#include "platform/motion/Particles.h"

#include <algorithm>
#include <cmath>

#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/draw/Material.h"
#include "platform/draw/Painter.h"
#include "platform/draw/Sprite.h"
#include "platform/motion/Ease.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(ParticleSystem, (Sprite, Optional), PlaysOnEnable, Loop, Duration, Burst, Rate, Radius, Outwards,
         Lifetime, Speed, Direction, Spin, Gravity, RealTime, FollowsObject, (Material, Optional), Size,
         (StartColor, "color"), Alpha, Growth, DestroysItself, Emit)
DESCRIBE(ParticleAttractor, FreeFlight, FlightTime)

namespace {

// Members must call this as `ombrik::Draw`, because ParticleSystem::Draw hides the name inside the
// class.
float Draw(const ParticleRange& range) { return Random::Looks().Float(range.Min, range.Max); }

// The result is a factor, so a curve without keys has to give 1: evaluated, it would make the
// particles vanish.
float Along(const Curve& curve, float part) { return curve.Keys.empty() ? 1 : curve.Evaluate(part); }

}  // namespace

// Plays, stops and clears all systems of an effect.
template <class Action>
void ParticleSystem::ForEach(bool withChildren, Action action) {
    if (!withChildren) return action(*this);
    for (const auto& system : Owner()->GetComponentsInChildren<ParticleSystem>(true)) action(*system);
}

void ParticleSystem::Play(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) {
        // A system that begins on being enabled and is told to play in the same frame would
        // otherwise burst twice. The mark lasts until the next LateUpdate, Stop or Clear.
        if (!system.Owner()->IsActiveInHierarchy() || system._isFresh) return;
        system._isPlaying = system._isFresh = true;
        system._time = 0;
        system._unspent = 0;
        // Forgets where the object was in an earlier pass; otherwise the first particles would be
        // strewn along the way from there.
        system._emittedAt = Vec2::Of(system.Owner()->Position());
        system.Emit(system.Burst);
    });
}

void ParticleSystem::Stop(bool withChildren, ParticleStop behavior) {
    ForEach(withChildren, [&](ParticleSystem& system) {
        system._isPlaying = system._isFresh = false;
        if (behavior == ParticleStop::StopEmittingAndClear) system._particles.clear();
    });
}

void ParticleSystem::Clear(bool withChildren) {
    ForEach(withChildren, [](ParticleSystem& system) {
        system._particles.clear();
        // The burst of a pass just begun has gone with the rest, so a Play in the same frame must
        // be able to emit it again.
        system._isFresh = false;
    });
}

bool ParticleSystem::IsAlive(bool withChildren) const {
    bool isAlive = false;
    // ForEach is not const because Play and Stop change the systems; the action here only reads
    // them.
    const_cast<ParticleSystem*>(this)->ForEach(withChildren, [&](const ParticleSystem& system) {
        isAlive |= system._isPlaying || !system._particles.empty();
    });
    return isAlive;
}

void ParticleSystem::Emit(int count) { EmitAt(Vec2::Of(Owner()->Position()), count); }

void ParticleSystem::EmitAt(Vec2 place, int count) {
    // Fly keeps this place up to date only while there are particles. Without a new beginning
    // here, the first ones would be shifted by all that the object moved in the meantime.
    if (_particles.empty()) _lastPlace = place;
    const float scale = std::abs(Owner()->Scale().X);
    // More than anybody can tell apart would only take all memory.
    constexpr int most = 10'000;
    // With 9,990 particles alive, a call for 50 adds 10. At the limit, or with a negative count,
    // the loop below does not run.
    count = std::min(count, most - ParticleCount());
    for (int i = 0; i < count; ++i) {
        const Vec2 direction = Affine::Turned(ombrik::Draw(Direction)).AxisX;
        const Vec2 start = Outwards ? direction * Radius : Random::Looks().InUnitCircle() * Radius;
        _particles.push_back(
            {.Position = place + start * scale,
             .Velocity = Vec2::Of(Owner()->Rotation().Rotate(direction)) * (ombrik::Draw(Speed) * scale),
             .Spin = ombrik::Draw(Spin),
             .Size = ombrik::Draw(Size) * scale,
             .Lifetime = ombrik::Draw(Lifetime),
             .Tint = StartColor});
    }
}

void ParticleSystem::OnEnabled() {
    // Only this system: whether another one in the tree begins is up to its own PlaysOnEnable.
    if (PlaysOnEnable) Play(false);
}

void ParticleSystem::OnDisabled() { Stop(false, ParticleStop::StopEmittingAndClear); }

void ParticleSystem::LateUpdate() {
    // Stands before the early return, so that a system that isn't simulated can be started anew in
    // the next frame too.
    _isFresh = false;
    // Without a display an endless effect needn't be simulated.
    if (Loop && _isPlaying && !_attractor && !Display::IsOpen()) return;
    const auto seconds = static_cast<float>(RealTime ? Clock::UnscaledDeltaTime() : Clock::DeltaTime());
    // Flying comes before emitting, so that new particles are first drawn where they began and not
    // a frame further on.
    Fly(seconds);
    if (_isPlaying) EmitOverTime(seconds);
    // Listeners run within Arrive and may destroy this system, so `self` is tested before any
    // member is read again.
    const Ref<ParticleSystem> self = this;
    Arrive();
    if (self && DestroysItself && !IsAlive()) Destroy(Owner());
}

void ParticleSystem::EmitOverTime(float seconds) {
    // The fraction is carried over to the next frame: a Rate of 30 at 60 frames a second adds 0.5
    // each time and emits one particle every other frame.
    _unspent += Rate * seconds;
    const float whole = std::floor(_unspent);
    _unspent -= whole;
    // Those of one frame lie along the way, so that the trail of what is fast has no gaps.
    const Vec2 place = Vec2::Of(Owner()->Position()), before = std::exchange(_emittedAt, place);
    if (whole < 2 || FollowsObject || before == place) {
        Emit(ToInt(whole));
    } else {
        // With 4 particles they begin at 1/4, 1/2, 3/4 and the end of the way, so the next frame
        // goes on without a doubled place.
        for (float i = 1; i <= whole; ++i) EmitAt(Lerp(before, place, i / whole), 1);
    }

    _time += seconds;
    if (_time < Duration) return;
    if (!Loop) {
        _isPlaying = false;
    } else {
        // Keeps what is beyond the end, so passes don't drift: 1.03 seconds of a pass of 1 leave
        // 0.03. A long frame that spans several passes still gives one burst, and a Duration of 0
        // gives one every frame.
        _time = Duration > 0 ? std::fmod(_time, Duration) : 0;
        Emit(Burst);
    }
}

void ParticleSystem::Fly(float seconds) {
    if (_particles.empty()) return;
    Vec2 shift;
    if (FollowsObject) {
        const Vec2 place = Vec2::Of(Owner()->Position());
        shift = place - std::exchange(_lastPlace, place);
    }
    // An attractor that is inactive counts as none: particles then age by their own lifetime and
    // are removed at its end.
    const ParticleAttractor* attractor =
        _attractor && _attractor->IsActiveAndEnabled() ? _attractor.Get() : nullptr;
    const Vec2 goal = attractor ? Vec2::Of(attractor->Owner()->Position()) : Vec2();
    const float fall = Gravity != 0 ? Gravity * std::abs(Owner()->Scale().Y) : 0;

    for (Particle& particle : _particles) {
        // Under an attractor the Alpha and Growth curves spread over the whole trip, 0.75 seconds
        // by default. Life is summed up in parts, so a change of attractor midway goes on from the
        // part reached.
        const float lifetime = attractor ? attractor->FreeFlight + attractor->FlightTime : particle.Lifetime;
        particle.Life = lifetime > 0 ? std::min(particle.Life + seconds / lifetime, 1.0f) : 1;
        particle.Age += seconds;
        particle.Angle += particle.Spin * seconds;
        particle.Velocity.Y -= fall * seconds;
        particle.Position += particle.Velocity * seconds + shift;
        if (!attractor || particle.Age <= attractor->FreeFlight) continue;
        // What is left of the way shrinks to nothing by the end of the flight, also when the goal moves.
        const float flown = std::min(particle.Age - attractor->FreeFlight, seconds);
        const float before = particle.Pulled;
        particle.Pulled =
            attractor->FlightTime > 0 ? std::min(before + flown / attractor->FlightTime, 1.0f) : 1;
        const Easing ease(Ease::InQuad);
        const float left = 1 - ease.Evaluate(before);
        // The step is a share of the way still left, not of the whole. From 0.5 to 0.6 pulled, the
        // eased values are 0.25 and 0.36, so the particle covers 0.11 / 0.75, about 15 percent, of
        // its present distance. At 1 the step is 1, which puts it exactly on the goal.
        const float step = left > 0 ? (ease.Evaluate(particle.Pulled) - ease.Evaluate(before)) / left : 1;
        particle.Position = Lerp(particle.Position, goal, step);
    }
    // With an attractor Life may reach 1 without removal; Arrive takes such particles away once
    // they are fully pulled.
    if (!attractor) std::erase_if(_particles, [](const Particle& particle) { return particle.Life >= 1; });
}

void ParticleSystem::Arrive() {
    // Listeners may clear it, emit more or destroy it.
    const Ref<ParticleSystem> self = this;
    const auto hasArrived = [](const Particle& particle) { return particle.Pulled >= 1; };
    while (self && _attractor) {
        if (std::ranges::none_of(_particles, hasArrived)) return;
        Guarded("ParticleArrived", [&] { _attractor->ParticleArrived.Raise(); });
        // Searched anew after the listeners, who may have changed the list; an iterator from
        // before could be invalid. Each round removes at most one particle, so each is told of
        // separately.
        const auto arrived = std::ranges::find_if(_particles, hasArrived);
        if (arrived != _particles.end()) _particles.erase(arrived);
    }
}

void ParticleSystem::Draw(Painter& painter, const Affine& toScreen) const {
    if (!Sprite) return;
    SpriteLook look;
    if (Material) look.Material = &Material->Properties;
    const float height = Sprite->Size().Y / Sprite->Size().X;
    for (const Particle& particle : _particles) {
        look.Tint = particle.Tint.WithAlpha(particle.Tint.A * Along(Alpha, particle.Life));
        const float width = WidthOf(particle);
        // The rectangle lies around the origin, so the picture turns about its own middle before
        // it is moved to its place.
        painter.DrawSprite(*Sprite, {-width / 2, -width * height / 2, width, width * height},
                           toScreen * Affine::Moved(particle.Position) * Affine::Turned(particle.Angle),
                           look);
    }
}

float ParticleSystem::WidthOf(const Particle& particle) const {
    return particle.Size * Along(Growth, particle.Life);
}

Rect ParticleSystem::Bounds() const {
    if (_particles.empty() || !Sprite) return {};
    // Half the diagonal reaches the corners at any angle, so the bounds need not look at the
    // rotation. A square picture of width 2 reaches about 1.41 to each side.
    const float diagonal = std::hypot(1.0f, Sprite->Size().Y / Sprite->Size().X);
    Vec2 min = _particles.front().Position, max = min;
    for (const Particle& particle : _particles) {
        const float reach = WidthOf(particle) * diagonal / 2;
        min = {std::min(min.X, particle.Position.X - reach), std::min(min.Y, particle.Position.Y - reach)};
        max = {std::max(max.X, particle.Position.X + reach), std::max(max.Y, particle.Position.Y + reach)};
    }
    return Rect::Between(min, max);
}

void ParticleAttractor::AddParticleSystem(const Ref<ParticleSystem>& system) { system->_attractor = this; }

void ParticleAttractor::RemoveParticleSystem(const Ref<ParticleSystem>& system) {
    // Another attractor may have taken over the system since; that one must not be cut off.
    if (system && system->_attractor == this) system->_attractor = nullptr;
}

ParticleRange JsonForm<ParticleRange>::Read(const Json& json) {
    // A single number becomes both ends, so each draw gives that value. Write puts out the pair
    // even then.
    if (json.IsNumber()) return {static_cast<float>(json.AsDouble()), static_cast<float>(json.AsDouble())};
    const Vec2 ends = JsonForm<Vec2>::Read(json);
    return {ends.X, ends.Y};
}

Json JsonForm<ParticleRange>::Write(const ParticleRange& value) {
    return JsonForm<Vec2>::Write({value.Min, value.Max});
}

}  // namespace ombrik
