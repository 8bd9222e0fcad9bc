// A battle without game rules: units look for the nearest enemy, walk up to it, and shoot. Whatever time this
// doesn't take is left for real skills.

#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <vector>

#include "benchmarks/CpuTime.h"
#include "common/pooling/PoolSystem.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/Random.h"
#include "platform/motion/Animator.h"
#include "platform/motion/Tween.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "tests/Content.h"

namespace ombrik {

namespace {

constexpr const char* SoldierTemplate = R"({
    "Soldier": {}, "Animator": {},
    "children": [{"name": "Body"}, {"name": "Shadow"}]})";
constexpr const char* BulletTemplate = R"({"name": "Bullet", "children": [{"name": "Trail"}]})";
// The event 0.2 seconds into "Attack" names Soldier::Shoot, so the bullet leaves in the middle of
// the swing rather than when the trigger is set.
constexpr const char* SoldierAnimations = R"({
    "parameters": {"Running": false, "Attack": "trigger"},
    "states": {
        "Idle": {"loop": true, "tracks": {"Body/scale.y": [[0, 1], [0.4, 1.05], [0.8, 1]]},
                 "transitions": {"Run": "Running"}},
        "Run": {"loop": true, "tracks": {"Body/position.y": [[0, 0], [0.2, 0.1], [0.4, 0]],
                                         "Body/rotation": [[0, 0], [0.2, 5], [0.4, 0]]},
                "transitions": {"Idle": "!Running"}},
        "Attack": {"tracks": {"Body/rotation": [[0, 0], [0.2, 25], [0.4, 0]]}, "events": [[0.2, "Shoot"]],
                   "transitions": {"Idle": "end"}}
    },
    "anyState": {"Attack": "Attack"}})";

}  // namespace

// One unit of the battle. Update picks a target, walks until it is within Range and then triggers
// the attack, whose animation event calls Shoot. Join must come before the first Update, since it
// sets the side and the animator, and both sides need at least one member before anybody searches.
class Soldier : public Component {
    DESCRIBED_CLASS(Soldier, Component)
public:
    static std::array<std::vector<Ref<Soldier>>, 2> Sides;  // sorted by place, from left to right
    static Ref<SceneObject> Bullet;
    static int Shots;

    // Appends without regard to place; SortSides has to put the list in order before Search can
    // rely on it.
    void Join(int side) {
        _side = side;
        _animator = Owner()->GetComponent<Animator>();
        Sides[side].push_back(this);
    }
    static void SortSides() {
        for (auto& side : Sides)
            std::ranges::sort(side, {},
                              [](const auto& soldier) { return soldier->Owner()->LocalPosition().X; });
    }

    void Update() override {
        static constexpr AnimatorId running("Running"), attack("Attack");
        const double now = Clock::Time();
        // A target is kept for 1.5 seconds, so most frames do without a search.
        if (!_target || now >= _nextSearch) {
            Search();
            _nextSearch = now + 1.5;
        }
        SceneObject& object = *Owner();
        const Vec3 way = _target->Owner()->Position() - object.Position();
        const float distance = way.Length();
        if (distance > Range) {
            // Dividing by the distance leaves only the direction, so everybody walks one unit of
            // length a second. The distance can't be 0 here, because it is greater than Range.
            object.SetPosition(object.Position() + way * (static_cast<float>(Clock::DeltaTime()) / distance));
        } else if (now >= _nextShot) {
            // This only starts the animation. The next one may follow after 2 seconds, as long as
            // the target stays within Range.
            _animator->SetTrigger(attack);
            _nextShot = now + 2;
        }
        _animator->SetBool(running, distance > Range);
    }

    void Shoot() {
        ++Shots;
        const auto bullet = PoolSystem::Spawn(Bullet, Owner()->Position(), {});
        // The bullet flies to where the target stands now and doesn't follow it. The callback
        // holds the bullet itself, because it goes back to the pool after Shoot has returned.
        Tween::Move(bullet, _target->Owner()->Position(), 0.3f).OnComplete([bullet] {
            PoolSystem::Despawn(bullet);
        });
    }

private:
    static constexpr float Range = 2;

    // Takes the first enemy at the same X or further right, or the last one if there is none: with
    // enemies at 1, 4 and 7, a soldier at 5 gets 7, and so does one at 8. The binary search needs
    // few steps even among many enemies, but depends on the order that SortSides makes.
    void Search() {
        const auto& enemies = Sides[1 - _side];
        const auto place = [](const Ref<Soldier>& soldier) { return soldier->Owner()->LocalPosition().X; };
        const auto next = std::ranges::lower_bound(enemies, Owner()->LocalPosition().X, {}, place);
        _target = next == enemies.end() ? enemies.back() : *next;
    }

    int _side = 0;
    Ref<Animator> _animator;
    Ref<Soldier> _target;
    double _nextSearch = 0, _nextShot = 0;
};
// Makes Shoot known by name, which the animation event needs.
DESCRIBE(Soldier, Shoot)

std::array<std::vector<Ref<Soldier>>, 2> Soldier::Sides;
Ref<SceneObject> Soldier::Bullet;
int Soldier::Shots = 0;

namespace {

// With "moved", moves that animators make are written back to the objects, as if rules read them.
// Goals: 200 units at 600 times real time, and with 1,000 units each one costs at most 1.3 times as much as with 200.
void Battle(benchmark::State& state) {
    Engine::Reset();
    const int count = static_cast<int>(state.range(0));
    const auto controller = Assets::Create<AnimatorController>();
    JsonReader().Read(*controller, Json::Parse(SoldierAnimations));
    // Shoot takes its bullets from the pool, so this has to exist before the first step.
    SceneObject::Create("Pools")->AddComponent<PoolSystem>();
    const auto bullet = TemplateReader().Read(Json::Parse(BulletTemplate), "bullet");
    const auto soldier = TemplateReader().Read(Json::Parse(SoldierTemplate), "soldier");
    soldier->GetComponent<Animator>()->SetController(controller);
    soldier->GetComponent<Animator>()->SetOnlyLooks(state.range(1) == 0);
    Soldier::Bullet = bullet.get();
    // The sides are static and would otherwise keep the soldiers of the previous run.
    Soldier::Sides = {};
    Soldier::Shots = 0;
    // A fixed seed gives the same places in each run with the same count.
    Random random(1);
    // The field grows with the count: 200 units stand between -10 and 10 and 1,000 between -50 and
    // 50, ten for each unit of length both times. So the cost of one unit can be compared between
    // the counts.
    const float width = static_cast<float>(count) / 20;
    for (int i = 0; i < count; ++i) {
        const Vec3 place{random.Float(-width, width), random.Float(-3, 3), 0};
        Instantiate(Ref(soldier.get()), place)->GetComponent<Soldier>()->Join(i % 2);
    }

    constexpr double frame = 1.0 / 60;
    const auto step = [&] {
        // 90 frames are 1.5 seconds, as long as a soldier keeps his target.
        if (Clock::FrameCount() % 90 == 0) Soldier::SortSides();
        Engine::Step(frame);
    };
    // Five seconds pass unmeasured, so that the start of the battle doesn't count. The shots fired
    // in them are dropped as well.
    for (int i = 0; i < 300; ++i) step();
    Soldier::Shots = 0;
    const double start = CpuTime();
    for (auto _ : state) step();
    const double seconds = CpuTime() - start, frames = static_cast<double>(state.iterations());

    // Static, because it has to outlast the run with 200 units that sets it. That run is
    // registered first; without it the ratio is left out.
    static double costOfOneAmong200 = 0;
    const double costOfOne = seconds / frames / count;
    if (count == 200 && state.range(1) == 0) costOfOneAmong200 = costOfOne;
    // If 6,000 frames, which are 100 seconds of battle, take 0.1 seconds of the processor's time,
    // this is 1,000.
    state.counters["timesRealTime"] = frames * frame / seconds;
    state.counters["nanosecondsForOne"] = costOfOne * 1e9;
    // With 2 seconds between attacks, a soldier who is always within Range comes to about 0.5;
    // walking lowers it. It shows whether the measured battle was really fought.
    state.counters["shotsOfOneASecond"] = Soldier::Shots / (frames * frame) / count;
    if (costOfOneAmong200 > 0) state.counters["toOneAmong200"] = costOfOne / costOfOneAmong200;
    Engine::Reset();
}
// Three counts run with "moved" at 0, then 200 units once more with it at 1, which shows what
// writing the moves back costs.
BENCHMARK(Battle)
    ->ArgNames({"units", "moved"})
    ->ArgsProduct({{200, 400, 1000}, {0}})
    ->Args({200, 1})
    ->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace ombrik
