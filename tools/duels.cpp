// Plays thousands of battles without a window:
//     tools/duels [--unit NAME] [--seeds N]      every unit against five armies, and every spell
//     tools/duels --chaos N [--first N]          random armies and spells; whatever goes wrong is an error
//     tools/duels --powers [--unit NAME]         what each perk and ability is worth, and whether that is fair

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <map>
#include <new>
#include <optional>
#include <thread>

#include "actions/perks/APerkSO.h"
#include "battlefield/actions/runtime/ActionSequenceRunner.h"
#include "battlefield/actions/skills/SkillSystemData.h"
#include "battlefield/stage/CharacterManager.h"
#include "battlefield/stage/GameStateManager.h"
#include "battlefield/units/TroopController.h"
#include "battlefield/units/TroopHelper.h"
#include "battlefield/units/TroopMovementController.h"
#include "battlefield/units/TroopStatsModule.h"
#include "board/grid/BoardText.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/input/GearPlacementModule.h"
#include "board/modules/GearStatModule.h"
#include "board/production/GearTroopSpawnerController.h"
#include "common/config/BalancingOverrides.h"
#include "common/utility/MiscUtility.h"
#include "debug/scenes/BattleTrial.h"
#include "framework/BaseGameContext.h"
#include "framework/RemoteConfigService.h"
#include "framework/sequences/SequenceService.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/motion/TweenState.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"

namespace ombrik {
namespace {

constexpr double Frame = 1.0 / 60;

struct Options {
    std::string Unit;  // empty: all units
    int Seeds = 0;     // 0: as many as the table needs
    bool Powers = false;
    int Chaos = 0;
    int First = 1;
};

Options ReadOptions(int count, char** values) {
    Options options;
    for (int i = 1; i < count; i += 2) {
        const std::string name = values[i];
        if (name == "--powers") {
            options.Powers = true;
            --i;
            continue;
        }
        const std::string value = i + 1 < count ? values[i + 1] : "";
        const int number = ParseInt(value).value_or(0);
        if (name == "--unit" && !value.empty())
            options.Unit = value;
        else if (name == "--seeds" && number > 0)
            options.Seeds = number;
        else if (name == "--chaos" && number > 0)
            options.Chaos = number;
        else if (name == "--first" && number > 0)
            options.First = number;
        else
            throw Error(
                "Usage: tools/duels [--unit NAME] [--seeds N] | --powers [--unit NAME] [--seeds N] [--first "
                "N] | "
                "--chaos N [--first N]");
    }
    return options;
}

struct Fight {
    std::string Text;
    int Seed = 1;
    // If set, the targeting service chooses targets for all units, and for spells in this mode. Otherwise
    // everybody chooses his own.
    std::optional<SpellTargetingMode> Rules;
    double LongestTime = 90;
    bool LooksForLeftovers = false;
};

// The result of a fight, in memory that all processes share.
struct Result {
    enum { NotFought, Fighting, Fought, Wrong } State = NotFought;
    bool IsWon = false;  // by the allies
    bool IsDrawn = false;
    float Margin = 0;  // the health that the winners have left, as a part of the total; below 0 for enemies
};

bool IsReady() {
    const auto context = BaseGameContext::Instance().As<BattleContext>();
    return context && context->IsReady();
}

double HealthOf(bool isAlly) {
    double health = 0;
    for (const auto& troop : TroopHelper::GetAllyTroops(isAlly))
        if (troop && troop->IsAlive()) health += troop->HealthController->Health();
    return health;
}

// A number that changes whenever somebody moves or is hurt.
double Trace() {
    double trace = 0;
    for (const bool isAlly : {true, false}) {
        for (const auto& troop : TroopHelper::GetAllyTroops(isAlly)) {
            if (troop) trace += troop->Owner()->Position().X * 31 + troop->HealthController->Health();
        }
    }
    return trace;
}

// Without anybody who can walk, only dummies and buildings are left, and the fight may never end.
bool CanSomebodyWalk() {
    for (const bool isAlly : {true, false}) {
        for (const auto& troop : TroopHelper::GetAllyTroops(isAlly))
            if (troop && troop->IsAlive() && troop->MovementController) return true;
    }
    return false;
}

// Creates the battlefield with both armies.
void Prepare(const Fight& fight) {
    Engine::Reset();
    Display::SetSize(1280, 720);
    BattleTrial::Prepare({BattleText::Parse(fight.Text), fight.Seed, fight.LongestTime});
    const auto loading = Scenes::Load("Battle");
    while (!IsReady() && BattleTrial::Outcome().empty()) {
        Engine::Step(Frame);
        if (loading->IsDone()) loading->Done().Result();  // raises the error that prevents the battle
    }
}

// Counts what still runs after all units have been removed: tweens, and 1 if there are skills.
std::size_t CountLeftovers() {
    for (const bool isAlly : {true, false}) TroopHelper::GetCharacterManager(isAlly)->ClearNow(false);
    GameStateManager::Instance()->SetGameState(GameState::Store);
    for (int frame = 0; frame < 10 * 60; ++frame) Engine::Step(Frame);
    return TweenState::Running().size() + GetSequenceService()->HasRunningSequences();
}

Result Play(const Fight& fight) {
    LogCapture log;
    Prepare(fight);
    if (fight.Rules && IsReady()) {
        const auto config = GetRemoteConfiguration<TargetingConfig>();
        config->UnitTargetingMode = UnitTargetingMode::IDEAL;
        config->SpellTargetingMode = *fight.Rules;
        config->IsOverkillAvoidanceEnabled = true;
    }
    double atStart = 0, trace = 0;
    int stillFrames = 0;
    while (BattleTrial::Outcome().empty()) {
        Engine::Step(Frame);
        if (atStart == 0) atStart = HealthOf(true) + HealthOf(false);
        const double now = Trace();
        stillFrames = now == trace ? stillFrames + 1 : 0;
        trace = now;
    }
    const double allies = HealthOf(true), enemies = HealthOf(false);
    Result result{.State = Result::Fought,
                  .IsWon = BattleTrial::Outcome().starts_with("Allies"),
                  .IsDrawn = BattleTrial::Outcome().starts_with("Nobody"),
                  .Margin = static_cast<float>((allies - enemies) / std::max(atStart, 1.0))};
    std::string problem;
    for (const LogEntry& entry : log.Entries()) {
        if (entry.Level >= LogLevel::Error && problem.empty()) problem = entry.Message;
    }
    if (problem.empty() && stillFrames > 20 * 60 && CanSomebodyWalk())
        problem = "nobody moves any more: " + BattleTrial::Outcome();
    if (problem.empty() && fight.LooksForLeftovers) {
        if (const auto left = CountLeftovers(); left > 0)
            problem = fmt::format("{} things run on when all is over", left);
    }
    if (!problem.empty()) {
        fmt::print("--battle \"{}\" --seed {}: {}\n", fight.Text, fight.Seed, problem);
        std::fflush(stdout);
        result.State = Result::Wrong;
    }
    return result;
}

// Plays all fights, on all processors. A fight that crashes doesn't affect the others.
std::vector<Result> PlayAll(const std::vector<Fight>& fights) {
    struct Board {
        std::atomic<std::size_t> Next = 0;
    };
    const std::size_t size = sizeof(Board) + fights.size() * sizeof(Result);
    void* shared = mmap(nullptr, size, PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) throw Error("There is no memory left.");
    auto* board = new (shared) Board;
    auto* results = reinterpret_cast<Result*>(board + 1);
    const auto start = [&] {
        std::fflush(stdout);
        if (fork() != 0) return;
        for (std::size_t i; (i = board->Next++) < fights.size();) {
            results[i].State = Result::Fighting;
            try {
                results[i] = Play(fights[i]);
            } catch (const std::exception& error) {  // such as invalid content
                fmt::print("--battle \"{}\" --seed {}: {}\n", fights[i].Text, fights[i].Seed, error.what());
                results[i].State = Result::Wrong;
            }
        }
        std::fflush(stdout);
        _exit(0);
    };
    for (unsigned worker = std::max(1u, std::thread::hardware_concurrency()); worker > 0; --worker) start();
    for (int status; ::wait(&status) > 0;) {
        if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) start();
    }
    std::vector<Result> all(results, results + fights.size());
    munmap(shared, size);
    for (std::size_t i = 0; i < all.size(); ++i) {
        if (all[i].State != Result::Fighting) continue;
        fmt::print("--battle \"{}\" --seed {}: it crashed\n", fights[i].Text, fights[i].Seed);
        all[i].State = Result::Wrong;
    }
    return all;
}

std::vector<std::string> Troops() {
    std::vector<std::string> names;
    for (const auto& troop : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
        if (troop->troopController) names.push_back(troop->Asset::Name());
    }
    return names;
}

std::vector<std::string> Spells() {
    std::vector<std::string> names;
    for (const std::string& path : Assets::List("battle/spells"))
        names.push_back(path.substr(path.rfind('/') + 1));
    return names;
}

// Random battles (--chaos)

Fight RandomFight(int number, const std::vector<std::string>& troops,
                  const std::vector<std::string>& spells) {
    Random random(static_cast<std::uint64_t>(number));
    const auto any = [&](const std::vector<std::string>& names) {
        return MiscUtility::GetRandom(names, random);
    };
    const auto army = [&] {
        std::vector<std::string> parts;
        for (int kinds = random.Int(1, 6); kinds > 0; --kinds)
            parts.push_back(fmt::format("{} {}@{}", random.Int(1, 7), any(troops), random.Int(20, 300)));
        return fmt::format("{}", fmt::join(parts, ", "));
    };
    Fight fight{.Text = army(), .Seed = number, .LooksForLeftovers = true};
    fight.Text += " | " + army();
    std::vector<std::string> cast;
    for (int count = random.Below(4); count > 0; --count)
        cast.push_back(fmt::format("{} {}", any(spells), 1 + random.Below(8)));
    if (!cast.empty()) fight.Text += fmt::format("; {}", fmt::join(cast, ", "));
    if (number % 3 == 0)
        fight.Rules = number % 2 == 0 ? SpellTargetingMode::IDEAL : SpellTargetingMode::BELOW;
    return fight;
}

int PlayChaos(const Options& options) {
    const auto troops = Troops(), spells = Spells();
    std::vector<Fight> fights;
    for (int i = 0; i < options.Chaos; ++i) fights.push_back(RandomFight(options.First + i, troops, spells));
    const auto results = PlayAll(fights);
    const auto wrong = std::ranges::count(results, Result::Wrong, &Result::State);
    fmt::print("{} battles, {} went wrong\n", results.size(), wrong);
    return wrong > 0 ? 1 : 0;
}

// Duels

// Armies of equal power but with different strengths.
constexpr const char* Armies[] = {"6 Caveman", "6 InfectedRat", "6 BoneArcher", "6 FlyingDemon",
                                  "2 Caveman, 2 BoneArcher, 2 Ember"};

struct Row {
    std::string Name;
    std::vector<int> Margins;  // in percent, one for each army
    int Wins = 0;
};

// A boss fights alone against many.
int CountOf(const std::string& troop) {
    return Assets::Load<ScriptableTroop>("battle/troops/" + troop)->IsMiniBoss ? 2 : 6;
}

std::vector<Row> FightArmies(const std::vector<std::string>& troops, int seeds) {
    std::vector<Fight> fights;
    for (const auto& troop : troops) {
        const int count = CountOf(troop);
        for (const char* army : Armies) {
            for (int seed = 1; seed <= seeds; ++seed)
                fights.push_back({.Text = fmt::format("{} {} | {}", count, troop, army), .Seed = seed});
        }
    }
    const auto results = PlayAll(fights);
    std::vector<Row> rows;
    auto result = results.begin();
    for (const auto& troop : troops) {
        Row& row = rows.emplace_back(troop);
        for (std::size_t army = 0; army < std::size(Armies); ++army) {
            float sum = 0;
            for (int seed = 0; seed < seeds; ++seed, ++result) {
                sum += result->Margin;
                row.Wins += result->IsWon;
            }
            row.Margins.push_back(RoundToInt(sum * 100 / static_cast<float>(seeds)));
        }
    }
    return rows;
}

void PrintRows(std::vector<Row> rows, int battles) {
    std::ranges::sort(rows, std::greater(), &Row::Wins);
    fmt::print(
        "Six of a kind, or two bosses, against {}.\nThe health that the winners kept, in percent; negative "
        "when the others "
        "won:\n\n",
        fmt::join(Armies, "; "));
    std::map<std::vector<int>, std::string> known;
    for (const Row& row : rows) {
        fmt::print("{:20}{:>5}   {:3} of {} won", row.Name, fmt::join(row.Margins, " "), row.Wins, battles);
        if (row.Wins == battles) fmt::print("   wins everything");
        if (row.Wins == 0) fmt::print("   loses everything");
        // The unit comes from another gear, or has the same results as another unit.
        const auto gear = Assets::Load<ScriptableTroop>("battle/troops/" + row.Name)->ScriptableGear;
        if (gear && gear->Asset::Name() != row.Name) fmt::print("   belongs to {}", gear->Asset::Name());
        const auto [twin, isNew] = known.emplace(row.Margins, row.Name);
        fmt::print("{}\n", isNew ? "" : "   fights like " + twin->second);
    }
}

// Compares battles with each spell to the same battles without it.
void PrintIdleSpells() {
    const auto spells = Spells();
    constexpr int seeds = 3;
    std::vector<Fight> fights;
    const auto add = [&](const std::string& spell) {
        for (int seed = 1; seed <= seeds; ++seed)
            fights.push_back({.Text = "6 Caveman | 4 Caveman, 4 BoneArcher" + spell, .Seed = seed});
    };
    add("");
    for (const auto& spell : spells) add("; " + spell + " 2");
    const auto results = PlayAll(fights);
    std::vector<std::string> idle;
    for (std::size_t i = 0; i < spells.size(); ++i) {
        const auto first = results.begin() + static_cast<std::ptrdiff_t>((i + 1) * seeds);
        if (std::ranges::equal(first, first + seeds, results.begin(), results.begin() + seeds, {},
                               &Result::Margin, &Result::Margin))
            idle.push_back(spells[i]);
    }
    fmt::print("\nSpells that change nothing: {}\n",
               idle.empty() ? "none" : fmt::format("{}", fmt::join(idle, ", ")));
}

int PlayDuels(Options options) {
    if (options.Seeds == 0) options.Seeds = 10;
    const auto troops = options.Unit.empty() ? Troops() : std::vector{options.Unit};
    PrintRows(FightArmies(troops, options.Seeds), options.Seeds * static_cast<int>(std::size(Armies)));
    if (options.Unit.empty()) PrintIdleSpells();
    return 0;
}

// Powers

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

// They only change prices, which duels can't show.
bool IsForShops(ItemNames id) {
    return id == ItemNames::AbilityGoodFortune || id == ItemNames::AbilityBetterDeals;
}
// They change the production of gears, which a board has to show.
bool IsForBoards(ItemNames id) {
    using enum ItemNames;
    return id == AbilityQuickAssembly ||
           (id >= AbilityProductionCooldownTopBottom && id <= AbilityHealthIncreaseLeftRight);
}

// The fair range for a power of one level, in percent: of won duels, or of additional production.
struct Band {
    float Least, Most;
};
constexpr Band DuelBands[] = {{54, 62}, {60, 70}, {65, 78}};
constexpr Band ProductionBands[] = {{5, 10}, {10, 18}, {15, 25}};
constexpr float LargestGap = 10;  // between the powers of two families, on the same level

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

// Returns by how many percent more fights are won with each power. The fights without a power show the
// advantage of the left side, which is subtracted. A few hundred fights are only exact to a few percent, so
// powers near the edge of the fair range fight more often.
std::vector<Worth> FightWithPowers(const std::vector<Ref<APerkSO>>& powers, int seeds, int first) {
    constexpr int more = 4;                                // factor
    constexpr float doubt = 2.5;                           // in percent
    std::map<std::string, Series> without;                 // by the kind of unit
    std::vector<std::array<std::vector<Series>, 3>> with;  // by power and level, one series for each kind
    for (const auto& power : powers) {
        auto& levels = with.emplace_back();
        for (const char* kind : KindsFor(*power)) {
            without.try_emplace(kind, kind, "");
            for (std::size_t level = 0; level < 3; ++level)
                levels[level].emplace_back(kind, fmt::format("; {}:{}", NameOf(power->Id), level + 1));
        }
    }
    const auto fight = [&](const std::vector<Series*>& all, int count) {
        std::vector<Fight> fights;
        for (Series* series : all) series->AddFights(fights, count, first);
        first += count;
        const auto results = PlayAll(fights);
        auto next = results.cbegin();
        for (Series* series : all) series->Take(next);
    };
    const auto worth = [&](std::size_t power, std::size_t level) {
        float sum = 50;
        const Kinds kinds = KindsFor(*powers[power]);
        for (std::size_t i = 0; i < kinds.size(); ++i)
            sum += (with[power][level][i].Share() - without.at(kinds[i]).Share()) / 2;
        return sum;
    };
    std::vector<Series*> all;
    for (auto& [kind, series] : without) all.push_back(&series);
    fight(all, 2 * more * seeds);  // all others are compared with these, so they have to be more exact
    all.clear();
    for (auto& levels : with)
        for (auto& level : levels)
            for (Series& series : level) all.push_back(&series);
    fight(all, seeds / 2);
    all.clear();
    for (std::size_t power = 0; power < powers.size(); ++power)
        for (std::size_t level = 0; level < 3; ++level)
            if (Margin(worth(power, level), DuelBands[level]) < doubt)
                for (Series& series : with[power][level]) all.push_back(&series);
    fight(all, more * seeds / 2);

    std::vector<Worth> worths;
    for (std::size_t power = 0; power < powers.size(); ++power)
        worths.push_back({NameOf(powers[power]->Id), {worth(power, 0), worth(power, 1), worth(power, 2)}});
    return worths;
}

// Prints the table. Returns how many values lie outside of the fair range.
int Judge(const std::vector<Worth>& worths, const Band (&bands)[3], const char* what) {
    int faults = 0;
    fmt::print("\n{:40}   first  second   third   ({})\n", "", what);
    for (const Worth& worth : worths) {
        fmt::print("{:40}", worth.Name);
        for (std::size_t level = 0; level < 3; ++level) {
            const bool isFair = Margin(worth.Levels[level], bands[level]) >= -0.5f;
            fmt::print("{:6.0f}{} ", worth.Levels[level], isFair ? " " : "!");
            faults += !isFair;
        }
        fmt::print("\n");
    }
    for (std::size_t level = 0; level < 3 && !worths.empty(); ++level) {
        const auto [least, most] =
            std::ranges::minmax(worths, {}, [level](const Worth& worth) { return worth.Levels[level]; });
        if (most.Levels[level] - least.Levels[level] <= LargestGap + 1) continue;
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
            gear->PlacementModule().onEndDrag.Raise();  // as if the player had just placed it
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

int PlayPowers(const Options& options) {
    std::vector<Ref<APerkSO>> fighters;
    std::vector<std::string> helpers;  // paths, since the assets are loaded anew for each board
    for (const char* folder : {"items/perks", "items/Abilities"}) {
        for (const auto& power : Assets::LoadAll<APerkSO>(folder)) {
            if (!options.Unit.empty() && !NameOf(power->Id).starts_with(options.Unit)) continue;
            if (IsForShops(power->Id)) continue;
            if (IsForBoards(power->Id))
                helpers.push_back(power->Path());
            else
                fighters.push_back(power);
        }
    }
    const int seeds = options.Seeds > 0 ? options.Seeds : 200;
    int faults = Judge(FightWithPowers(fighters, seeds, options.First), DuelBands, "% of duels won");
    if (!helpers.empty()) {
        PowerBoard board;
        std::vector<Worth> worths;
        for (const auto& path : helpers) worths.push_back(board.Measure(*Assets::Load<APerkSO>(path)));
        faults += Judge(worths, ProductionBands, "% more from the board");
    }
    return faults > 0 ? 1 : 0;
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    using namespace ombrik;
    try {
        const Options options = ReadOptions(count, values);
        Log::SetPrintedLevel(getenv("DUELS_LOG") ? LogLevel::Warning : LogLevel::Exception);
        if (options.Powers) return PlayPowers(options);
        return options.Chaos > 0 ? PlayChaos(options) : PlayDuels(options);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
