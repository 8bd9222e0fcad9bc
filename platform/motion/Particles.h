#pragma once

#include <vector>

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Geometry.h"
#include "platform/draw/Renderer.h"

namespace ombrik {

class Material;
class ParticleAttractor;
class Sprite;

// Each particle draws its own value from it. In JSON [smallest, largest], or one number.
struct ParticleRange {
    float Min = 0, Max = 0;
    bool operator==(const ParticleRange&) const = default;
};

DESCRIBED_ENUM(ParticleStop, StopEmitting, StopEmittingAndClear)

// Many small pictures that fly off, fade and vanish: sparks, smoke, coins. It emits by itself while it plays,
// and whenever it is told to. All sizes and speeds grow with the object, and directions turn with it. It
// works in the world and in a canvas, and without a window too. When it is deactivated its particles are
// gone.
//
// An effect may consist of several systems in one object tree: the calls with `withChildren` reach them all.
class ParticleSystem : public Renderer {
    DESCRIBED_CLASS(ParticleSystem, Renderer)

public:
    // Begins a pass, also when it plays already; one that has only just begun goes on. Those on their way
    // stay.
    void Play(bool withChildren = true);
    void Stop(bool withChildren = true, ParticleStop behavior = ParticleStop::StopEmitting);
    void Clear(bool withChildren = true);  // takes away all particles; playing goes on
    void Emit(int count);                  // now, whether it plays or not

    bool IsPlaying() const { return _isPlaying; }  // a pass runs
    bool IsAlive(bool withChildren = true) const;  // plays, or particles are left
    int ParticleCount() const { return static_cast<int>(_particles.size()); }
    float LongestLifetime() const { return Lifetime.Max; }

    // Emission.
    bool PlaysOnEnable = true;
    bool Loop = false;
    float Duration = 1;     // of one pass of playing, in seconds
    int Burst = 0;          // particles at the start of each pass
    float Rate = 0;         // and a second, all the time
    float Radius = 0;       // of the circle in which they begin
    bool Outwards = false;  // they begin on its edge, and fly away from its middle

    // Flight.
    ParticleRange Lifetime{1, 1};
    ParticleRange Speed;
    ParticleRange Direction{0, 360};  // in degrees, 90 is up
    ParticleRange Spin;               // in degrees a second
    float Gravity = 0;                // downwards, in units a second, each second
    bool RealTime = false;            // the game's speed does not touch it
    bool FollowsObject = false;       // otherwise those on their way stay behind when it moves

    // Looks. The curves run over each life, from 0 to 1; without keys they change nothing.
    Ref<ombrik::Sprite> Sprite;
    Ref<ombrik::Material> Material;
    ParticleRange Size{1, 1};  // width of the picture
    Color StartColor;
    Curve Alpha;
    Curve Growth;

    // Destroys its object once it has stopped and the last particle is gone.
    bool DestroysItself = false;

    void Draw(Painter& painter, const Affine& toScreen) const override;
    Rect Bounds() const override;
    void OnEnabled() override;
    void LateUpdate() override;
    void OnDisabled() override;

private:
    friend class ParticleAttractor;
    struct Particle {
        Vec2 Position;
        Vec2 Velocity;
        float Angle = 0;
        float Spin = 0;
        float Size = 1;
        float Age = 0;
        float Lifetime = 1;
        float Life = 0;    // the part of it that is over
        float Pulled = 0;  // the part of the way to the attractor that is done
        Color Tint;
    };

    template <class Action>
    void ForEach(bool withChildren, Action action);
    void EmitAt(Vec2 place, int count);
    void EmitOverTime(float seconds);
    void Fly(float seconds);
    void Arrive();
    float WidthOf(const Particle& particle) const;

    std::vector<Particle> _particles;
    Ref<ParticleAttractor> _attractor;
    Vec2 _lastPlace;
    Vec2 _emittedAt;     // where the object was when the last ones began
    float _time = 0;     // in the current pass
    float _unspent = 0;  // part of the next particle
    bool _isPlaying = false;
    bool _isFresh = false;  // the pass has begun, and nothing has changed since
};

// Draws particles to its object and tells of each that arrives. They first fly freely for a moment; then they
// are on their way for a fixed time, however far it is and wherever the object moves, and none is lost. While
// the attractor is inactive they fly freely, and may reach the end of their life.
class ParticleAttractor : public Component {
    DESCRIBED_CLASS(ParticleAttractor, Component)

public:
    // A system has one attractor, the last that it was added to.
    void AddParticleSystem(const Ref<ParticleSystem>& system);
    void RemoveParticleSystem(const Ref<ParticleSystem>& system);

    // Once for each particle, which counts as live until all listeners have been called.
    Event<> ParticleArrived;

    float FreeFlight = 0.25f;
    float FlightTime = 0.5f;
};

template <>
struct JsonForm<ParticleRange> {
    static ParticleRange Read(const Json& json);
    static Json Write(const ParticleRange& value);
};

}  // namespace ombrik
