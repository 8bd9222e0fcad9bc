// The cost of bodies that code moves in each frame, and of the contacts between them.

#include <benchmark/benchmark.h>

#include <vector>

#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/physics/Physics.h"
#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Rigidbody.h"
#include "platform/scene/Engine.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

namespace {

constexpr int UnitLayer = 8, BulletLayer = 9;

// Units and bullets that wander through a field 6 high. It resets the engine when it begins and
// ends, so two crowds can't exist at once.
class Crowd {
public:
    // The density is always the same: ten units of width for every 200 bodies.
    explicit Crowd(int units, BodyKind kind = BodyKind::Kinematic)
        : _width(static_cast<float>(units) / 20), _kind(kind) {
        Engine::Reset();
        for (int i = 0; i < units; ++i) Add(UnitLayer, 0.3f, 0);
        // Three bullets for every ten units: 1,000 units get 300. Units have a mask of 0, bullets
        // have only the bit of the unit layer, 1 << 8 = 256.
        for (int i = 0; i < units * 3 / 10; ++i) Add(BulletLayer, 0.1f, 1 << UnitLayer);
        // Lets the physics take in the new bodies before anything is timed.
        Engine::Step(0.02);
    }
    ~Crowd() { Engine::Reset(); }

    void Move() {
        // The speed is a reference into the list, so a turn lasts beyond this call.
        for (auto& [object, speed] : _moving) {
            Vec3 place = object->Position() + speed * 0.02f;
            // A body may go past the edge by one step, at most 0.2 along each axis for a bullet.
            // Its speed is then reversed, and the next step leads it back.
            if (place.X < 0 || place.X > _width) speed.X = -speed.X;
            if (place.Y < 0 || place.Y > 6) speed.Y = -speed.Y;
            object->SetPosition(place);
        }
    }
    Vec2 AnyPlace() { return {_random.Float(0, _width), _random.Float(0, 6)}; }

private:
    struct Moving {
        Ref<SceneObject> Object;
        Vec3 Speed;
    };
    void Add(int layer, float radius, int wanted) {
        const auto object = SceneObject::Create("body");
        object->SetLayer(layer);
        object->SetPosition(AnyPlace());
        const auto body = object->AddComponent<Rigidbody>();
        body->Kind = _kind;
        // Without gravity, Dynamic bodies also go the way that Move gives them, so the two kinds
        // can be compared.
        body->GravityScale = 0;
        body->LayerMask = wanted;
        const auto collider = object->AddComponent<CircleCollider>();
        collider->SetRadius(radius);
        collider->SetTrigger(true);
        const float speed = layer == BulletLayer ? 10.0f : 1.0f;
        _moving.push_back({object, Vec3{_random.Float(-speed, speed), _random.Float(-speed, speed), 0}});
    }

    float _width;
    BodyKind _kind;
    // The fixed seed gives each run the same places and speeds. AnyPlace draws from the same
    // sequence.
    Random _random{1};
    std::vector<Moving> _moving;
};

// Goal: less than a millisecond with 1,000 units and 300 bullets.
void StepMovedBodies(benchmark::State& state) {
    Crowd crowd(static_cast<int>(state.range(0)), static_cast<BodyKind>(state.range(1)));
    for (auto _ : state) {
        // Setting the positions is part of the measured time, as moved bodies are what the step
        // has to deal with.
        crowd.Move();
        PhysicsWorld::Current().Step();
    }
    // Counts the units alone, though the bullets are moved and stepped too.
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(StepMovedBodies)
    ->ArgNames({"units", "kinematic"})
    ->ArgsProduct({{250, 500, 1000, 2000}, {static_cast<int>(BodyKind::Kinematic)}})
    ->Args({1000, static_cast<int>(BodyKind::Dynamic)})
    ->Unit(benchmark::kMicrosecond);

// Each member of a crowd, which has just moved, asks the physics for its neighbours.
void AskInACrowd(benchmark::State& state) {
    Crowd crowd(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        crowd.Move();
        // No physics step lies between the move and the questions, so they meet bodies whose
        // places have just changed. As many questions of each sort are asked as there are units,
        // from random places in the field rather than from the bodies' own.
        for (int i = 0; i < state.range(0); ++i) {
            const Vec2 place = crowd.AnyPlace();
            // The mask limits both questions to units, while the bullets still move among them.
            benchmark::DoNotOptimize(Physics::FindAllIn(place, 0.5f, 1 << UnitLayer));
            benchmark::DoNotOptimize(Physics::RayCast(place, {1, 0.2f}, 5, 1 << UnitLayer));
        }
    }
    state.SetItemsProcessed(state.iterations() * state.range(0));
}
BENCHMARK(AskInACrowd)->Arg(250)->Arg(1000)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
