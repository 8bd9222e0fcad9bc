#include "tools/fights/Powers.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <map>
#include <vector>

#include "actions/perks/APerkSO.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearStatModule.h"
#include "board/production/GearTroopSpawnerController.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/data/Format.h"
#include "platform/data/Numbers.h"
#include "platform/data/Suggestion.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "tools/fights/Fight.h"
#include "trials/AbilityUses.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 60;

// Ten units fight against ten of the same kind; there are two kinds, with half of the fights each. Between equal
// armies the smallest advantage would always win, and fights of a run are never equal either: so the enemies' power
// varies by about a fifth in both directions. Then an army with a tenth more damage wins 58 % of its fights.
constexpr double EnemySpread = 0.141;
using Kinds = std::array<const char*, 2>;
Kinds KindsFor(const APerkSO& power) {
    if (power.Id == ItemNames::AbilityTwinShot || power.Id == ItemNames::AbilityRicochet)
        return {"Tribe", "BoneArcher"};
    if (power.Id == ItemNames::AbilityExtendedReach) return {"BeamBot", "BoneArcher"};
    const std::string& path = power.Path();
    if (path.ends_with("/EvilCorp")) return {"BeamBot", "JetpackMercenary"};
    if (path.ends_with("/Savage")) return {"Sharkbite", "SnowBunny"};
    if (path.ends_with("/Undead")) return {"Anubis", "BoneArcher"};
    return {"Caveman", "Tribe"};
}

// The fair range for a power of one level, in percent: of won duels, or of additional production.
struct Band {
    float Least, Most;
};
struct Fairness {
    std::array<Band, 3> Levels;
    float LargestGap;  // between the powers of two families, on the same level
};
constexpr Fairness FairPerks{{{{56, 74}, {60, 78}, {64, 84}}}, 16};  // stronger, since they go after a climb
constexpr Fairness FairAbilities{{{{54, 62}, {60, 70}, {65, 78}}}, 10};
constexpr Fairness FairHelp{{{{5, 10}, {10, 18}, {15, 25}}}, 10};  // on boards

struct Worth {
    std::string Name;
    std::array<float, 3> Levels{};
};

// The distance to the nearer end of the fair range; negative outside of it.
float Margin(float worth, const Band& band) { return std::min(worth - band.Least, band.Most - worth); }

// All fights of one kind of unit with a power of some level, or without any.
class Series {
public:
    Series(std::string kind, std::string power) : _kind(std::move(kind)), _power(std::move(power)) {}

    void AddFights(std::vector<Fight>& fights, int count, int firstSeed) {
        _next = count;
        for (int i = 0; i < count; ++i) {
            const double rank = (i + 0.5) / count;
            const int strength = RoundToInt(1000 * std::pow(rank / (1 - rank), EnemySpread));
            fights.push_back({.Text = fmt::format("10 {}@1000 | 10 {}@{}{}", _kind, _kind, strength, _power),
                              .Seed = firstSeed + i});
        }
    }
    // Takes the results of the fights that were added last, in their order.
    void Take(std::vector<Result>::const_iterator& result) {
        for (_fought += _next; _next > 0; --_next, ++result)
            _won += result->IsWon ? 1.0f : result->IsDrawn ? 0.5f : 0;
    }
    float Share() const { return _won * 100 / static_cast<float>(_fought); }

private:
    std::string _kind, _power;
    int _next = 0, _fought = 0;
    float _won = 0;
};

// One level of a power: a series for each kind of unit that fights with it, and those in which the same kinds fight
// without. These show the advantage of the left side, which doesn't count.
struct Trial {
    std::vector<Series> With;
    std::vector<const Series*> Without;

    // The share of won fights, in percent, if both armies were equal but for the power.
    float Gain() const {
        float worth = 50;
        for (std::size_t kind = 0; kind < With.size(); ++kind)
            worth += (With[kind].Share() - Without[kind]->Share()) / static_cast<float>(With.size());
        return worth;
    }
};

// Plays so many fights of each series. `seed` is that of the next fight.
void Play(const std::vector<Series*>& all, int count, int& seed) {
    std::vector<Fight> fights;
    for (Series* series : all) series->AddFights(fights, count, seed);
    seed += count;
    const auto results = PlayAll(fights);
    auto next = results.cbegin();
    for (Series* series : all) series->Take(next);
}

// A few hundred fights are only exact to a few percent, so powers near the edge of the fair range fight more often.
std::vector<Worth> FightWithPowers(const std::vector<Ref<APerkSO>>& powers, const Fairness& fairness,
                                   int seeds, int first) {
    constexpr int more = 4;       // factor
    constexpr float doubt = 2.5;  // in percent
    std::map<std::string, Series> without;
    std::vector<std::array<Trial, 3>> trials(powers.size());
    for (std::size_t power = 0; power < powers.size(); ++power) {
        for (const char* kind : KindsFor(*powers[power])) {
            const auto plain = without.try_emplace(kind, kind, "").first;
            for (std::size_t level = 0; level < 3; ++level) {
                trials[power][level].With.emplace_back(
                    kind, fmt::format("; {}:{}", NameOf(powers[power]->Id), level + 1));
                trials[power][level].Without.push_back(&plain->second);
            }
        }
    }
    const auto play = [&](int count, const auto& isWanted) {
        std::vector<Series*> wanted;
        for (auto& levels : trials)
            for (std::size_t level = 0; level < 3; ++level)
                if (isWanted(levels[level], fairness.Levels[level]))
                    for (Series& series : levels[level].With) wanted.push_back(&series);
        Play(wanted, count, first);
    };
    std::vector<Series*> plain;
    for (auto& [kind, series] : without) plain.push_back(&series);
    // All others are compared with these, so they have to be more exact.
    Play(plain, 2 * more * seeds, first);
    play(seeds / 2, [](const Trial&, const Band&) { return true; });
    play(more * seeds / 2,
         [](const Trial& trial, const Band& fair) { return Margin(trial.Gain(), fair) < doubt; });

    std::vector<Worth> worths;
    for (std::size_t power = 0; power < powers.size(); ++power) {
        const auto& levels = trials[power];
        worths.push_back({NameOf(powers[power]->Id), {levels[0].Gain(), levels[1].Gain(), levels[2].Gain()}});
    }
    return worths;
}

// Prints the table. Returns how many values lie outside of the fair range.
int Judge(const std::vector<Worth>& worths, const Fairness& fairness, const char* what) {
    int faults = 0;
    fmt::print("\n{:40}   first  second   third   ({})\n", "", what);
    for (const Worth& worth : worths) {
        fmt::print("{:40}", worth.Name);
        for (std::size_t level = 0; level < 3; ++level) {
            const bool isFair = Margin(worth.Levels[level], fairness.Levels[level]) >= -0.5f;
            fmt::print("{:6.0f}{} ", worth.Levels[level], isFair ? " " : "!");
            faults += !isFair;
        }
        fmt::print("\n");
    }
    for (std::size_t level = 0; level < 3; ++level) {
        const auto [least, most] =
            std::ranges::minmax(worths, {}, [level](const Worth& worth) { return worth.Levels[level]; });
        if (most.Levels[level] - least.Levels[level] <= fairness.LargestGap + 1) continue;
        fmt::print("On level {}, {} is worth far more than {}.\n", level + 1, most.Name, least.Name);
        ++faults;
    }
    return faults;
}

// A board as in the middle of a run. The gear in its centre has the ability.
class PowerBoard {
public:
    PowerBoard() {
        Files::SetDataFolder(_home);
        Engine::Reset();
        Scenes::Load("Workshop");
        const auto start = std::chrono::steady_clock::now();
        while (!GearGridController::Instance()) {
            MainThread::WaitForPending(std::chrono::milliseconds(1));
            Engine::Step(Frame);
            if (std::chrono::steady_clock::now() - start > std::chrono::minutes(2))
                throw Error("There is no board.");
        }
        BoardText::Place(*GearGridController::Instance(), Drawing);
        Wait();
    }
    ~PowerBoard() {
        Engine::Reset();
        std::filesystem::remove_all(_home);
    }

    Worth Measure(const APerkSO& ability) {
        Worth worth{NameOf(ability.Id)};
        const auto before = Released();
        for (std::size_t level = 0; level < 3; ++level) {
            const auto gear = GearGridController::Instance()->AllPegs[{2, 1}]->GearDisplay();
            const auto parameters = ability.CreateParameters();
            parameters->SetParameter(SkillSystemData().Gear, gear);
            const auto runner = std::make_shared<ActionSequenceRunner>(
                ability.GetActions(static_cast<int>(level)),
                LiveContext{{gear, gear, &gear->StatsModule()}, parameters}, worth.Name);
            Run(runner);
            Wait();
            worth.Levels[level] = Gain(before, Released());
            Cancel(runner);
            runner->Cleanup();
            Wait();
        }
        return worth;
    }

private:
    static constexpr const char* Drawing =
        "Spinner ProductionTwo Caveman ProductionTwo Spinner\n"
        "ProductionTwo Caveman Caveman Caveman ProductionTwo\n"
        "Spinner ProductionTwo Caveman ProductionTwo Spinner";

    static void Wait() {
        for (int frame = 0; frame < 30; ++frame) Engine::Step(Frame);
    }
    // By how many percent the production of the changed gears has grown.
    static float Gain(const std::vector<float>& before, const std::vector<float>& after) {
        float least = 0, most = 0;
        for (std::size_t i = 0; i < before.size(); ++i) {
            if (before[i] == after[i]) continue;
            least += before[i];
            most += after[i];
        }
        return least > 0 ? (most / least - 1) * 100 : 0;
    }
    // The worth of the units that each gear releases per second, from their damage and health.
    static std::vector<float> Released() {
        std::vector<float> worth;
        GearGridController::Instance()->ForEachGear([&](GearController& gear) {
            const auto spawner = gear.As<GearTroopSpawnerController>();
            if (!spawner) return;
            const auto unit =
                spawner->troop->InstantiateAndInitializeTroop(true, 100, 1, 1, SuperHyperTier::None, {});
            spawner->CharacterSpawned.Raise(*unit);
            auto& stats = *unit->StatsModule;
            worth.push_back(spawner->LastDisplayValue() *
                            static_cast<float>(stats.GetStatValue(StatNames::DAMAGE) *
                                               stats.GetStatValue(StatNames::HEALTH)));
            Destroy(unit->Owner());
        });
        return worth;
    }

    const std::filesystem::path _home =
        std::filesystem::temp_directory_path() / fmt::format("ombrik-duels-{}", getpid());
};

}  // namespace

int JudgePowers(const std::string& name, int seeds, int firstSeed) {
    std::vector<Ref<APerkSO>> perks, abilities;
    std::vector<std::string> helpers;  // paths, since the assets are loaded anew for each board
    std::vector<std::string> names;
    for (const char* folder : {"items/perks", "items/Abilities"}) {
        for (const auto& power : Assets::LoadAll<APerkSO>(folder)) {
            if (IsForShops(power->Id)) continue;
            names.push_back(NameOf(power->Id));
            if (!names.back().starts_with(name)) continue;
            if (IsForBoards(power->Id))
                helpers.push_back(power->Path());
            else
                (power.As<PerkSO>() ? perks : abilities).push_back(power);
        }
    }
    if (perks.empty() && abilities.empty() && helpers.empty())
        throw NotFoundError(Format("There is no perk or ability \"{0}\"{1}", name, DidYouMean(name, names)));
    int faults = 0;
    const auto fight = [&](const auto& powers, const Fairness& fairness) {
        if (!powers.empty())
            faults += Judge(FightWithPowers(powers, fairness, seeds, firstSeed), fairness, "% of duels won");
    };
    fight(perks, FairPerks);
    fight(abilities, FairAbilities);
    if (!helpers.empty()) {
        PowerBoard board;
        std::vector<Worth> worths;
        for (const auto& path : helpers) worths.push_back(board.Measure(*Assets::Load<APerkSO>(path)));
        faults += Judge(worths, FairHelp, "% more from the board");
    }
    return faults;
}

}  // namespace ombrik
