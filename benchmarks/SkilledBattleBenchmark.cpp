// The cost of real units with their real skills. The difference to BattleBenchmark is what the game's rules cost.

#include <benchmark/benchmark.h>

#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "benchmarks/CpuTime.h"
#include "board/production/GearTroopSpawnerController.h"
#include "debug/scenes/BattleTrial.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Format.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Memory.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 60;

// Ten units of width for every 200 fighters. There are eight kinds, and none can die, so that the crowd stays.
void FillBattlefield(int count) {
    const auto loading = Scenes::Load("Battle");
    while (BattleTrial::Outcome().empty()) Engine::Step(Frame);  // it begins with a battle of empty armies
    std::vector<Ref<ScriptableTroop>> kinds;
    for (const char* kind : {"Caveman", "InfectedRat", "SkeletonSpawn", "SkeletonTankSpawn", "BoneArcher",
                             "Ember", "FlyingDemon", "Firefly"})
        kinds.push_back(Assets::Load<ScriptableTroop>(Format("battle/troops/{0}", kind)));
    // All allies come from one gear, which has the abilities.
    const auto gear =
        Scenes::FindFirst<BattleTrial>()->Owner()->GetComponentInChildren<GearTroopSpawnerController>(true);
    Random random(1);
    const float half = static_cast<float>(count) / 40;
    for (int i = 0; i < count; ++i) {
        const bool isAlly = i % 2 == 0;
        const Vec3 place{random.Float(-half, half), random.Float(-0.9f, 0.9f), 0};
        const auto unit =
            kinds[static_cast<std::size_t>(i / 2) % kinds.size()]->InstantiateAndInitializeTroop(
                isAlly, 100, 1, 1, SuperHyperTier::None, place);
        if (isAlly && gear) gear->CharacterSpawned.Raise(*unit);
        unit->HealthController->Initialize(1e12);
    }
}

// Goals: 200 units at 500 times real time, and with 1,000 units each one costs at most 1.3 times as much as with 200.
void BattleWithSkills(benchmark::State& state) {
    UseLargePages();  // as all tools that run battles without a window
    Engine::Reset();
    Log::SetPrintedLevel(LogLevel::Warning);
    const int count = static_cast<int>(state.range(0));
    Display::SetSize(1280 * std::max(count / 200, 1), 720);
    FillBattlefield(count);
    for (int i = 0; i < 300; ++i) Engine::Step(Frame);

    double health = 0;
    const auto sumHealth = [&] {
        double sum = 0;
        for (const bool isAlly : {true, false}) {
            for (const auto& unit : TroopHelper::GetAllyTroops(isAlly))
                sum += unit->HealthController->Health();
        }
        return sum;
    };
    health = sumHealth();
    const double start = CpuTime();
    for (auto _ : state) Engine::Step(Frame);
    const double seconds = CpuTime() - start, frames = static_cast<double>(state.iterations());

    static double costOfOneAmong200 = 0;
    const double costOfOne = seconds / frames / count;
    if (count == 200) costOfOneAmong200 = costOfOne;
    state.counters["timesRealTime"] = frames * Frame / seconds;
    state.counters["nanosecondsForOne"] = costOfOne * 1e9;
    state.counters["damageOfOneASecond"] = (health - sumHealth()) / (frames * Frame) / count;
    if (costOfOneAmong200 > 0) state.counters["toOneAmong200"] = costOfOne / costOfOneAmong200;
    Engine::Reset();
}
BENCHMARK(BattleWithSkills)->Arg(200)->Arg(400)->Arg(1000)->Iterations(6000)->Unit(benchmark::kMicrosecond);

// The same battle with drawing, without a graphics card. Goal: with 100 units a frame takes less than the 16
// ms of 60 frames a second.
void BattleOnTheScreen(benchmark::State& state) {
    Engine::Reset();
    Log::SetPrintedLevel(LogLevel::Warning);
    Display::Open({.IsHeadless = true});
    FillBattlefield(static_cast<int>(state.range(0)));
    for (int i = 0; i < 60; ++i) Engine::Step(Frame);
    for (auto _ : state) Engine::Step(Frame);
    Engine::Reset();
    Display::Close();
}
BENCHMARK(BattleOnTheScreen)->Arg(50)->Arg(100)->Arg(200)->Unit(benchmark::kMillisecond)->UseRealTime();

// What a frame costs with the 15 perks of a run, and an ability in each of the gear's three slots, or without.
double CostWithPowers(bool hasPowers) {
    constexpr int frames = 1000;
    Engine::Reset();
    Display::Open({.IsHeadless = true});
    if (hasPowers) {
        BattleTrial::Prepare({BattleText::Parse(
            "|; Perk_AttackAll:3, Perk_CooldownAll:3, Perk_DefenseAll:3, Perk_DodgeAll:3, "
            "Perk_SelfhealAll:3, Perk_StunAll:3, "
            "Perk_AttackUndead:3, Perk_DefenseUndead:3, Perk_StunUndead:3, Perk_AttackOrigins:3, "
            "Perk_DodgeOrigins:3, "
            "Perk_SelfhealOrigins:3, Perk_AttackWilds:3, Perk_DodgeWilds:3, Perk_StunWilds:3, "
            "AbilityStrikeBack:3, AbilityFrostShot:3, AbilityCriticalImpact:3")});
    }
    FillBattlefield(100);
    for (int i = 0; i < 300; ++i) Engine::Step(Frame);
    const double start = CpuTime();
    for (int i = 0; i < frames; ++i) Engine::Step(Frame);
    return (CpuTime() - start) / frames;
}

// Goal: powers make a frame at most 1.15 times as expensive. Battles with and without them take turns, so that
// other programs slow down both.
void BattleWithPowers(benchmark::State& state) {
    Log::SetPrintedLevel(LogLevel::Warning);
    double without = 0, with = 0;
    for (auto _ : state) {
        without += CostWithPowers(false);
        with += CostWithPowers(true);
    }
    const auto rounds = static_cast<double>(state.iterations());
    state.counters["millisecondsWithout"] = without / rounds * 1e3;
    state.counters["milliseconds"] = with / rounds * 1e3;
    state.counters["toOneWithout"] = with / without;
    Engine::Reset();
    Display::Close();
}
BENCHMARK(BattleWithPowers)->Iterations(3)->Unit(benchmark::kSecond);

}  // namespace
}  // namespace ombrik
