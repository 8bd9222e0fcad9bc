// Plays thousands of battles without a window. See tools/duels --help.

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <map>
#include <vector>

#include "common/utility/MiscUtility.h"
#include "items/definitions/ScriptableTroop.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Random.h"
#include "platform/data/Suggestion.h"
#include "platform/system/CommandLine.h"
#include "tools/fights/Fight.h"
#include "tools/fights/Powers.h"

namespace ombrik {
namespace {

// Turns the command line into lists of battles, has PlayAll fight them and prints what the results
// show. PlayDuels sets units against fixed armies, PlayChaos makes up battles from seeds, and
// --powers hands over to JudgePowers. The functions put their battles into one flat vector and
// find the results again by position, so the loops that fill a list and those that read it must
// keep the same order.
constexpr const char* Usage =
    R"(Usage: tools/duels [options]

                 without one: every unit fights against five armies, and spells that change nothing are named
  --powers       measures what each perk and ability is worth, and ends with 1 if one isn't fair
  --chaos N      sends N pairs of random armies with random spells against each other, and ends with 1 if something goes wrong
  --unit NAME    only this unit, or only powers whose names begin like this
  --seeds N      more battles are more exact (10, for powers 200)
  --first N      other battles: begins with that seed (1)
  --warnings     prints the warnings of the log, too)";

struct Options {
    std::string Unit;  // empty: all units
    int Seeds = 0;     // 0: as many as the table needs
    bool Powers = false;
    int Chaos = 0;
    // The seeds of the following battles count up from this one.
    int First = 1;
};

std::vector<std::string> Troops() {
    std::vector<std::string> names;
    for (const auto& troop : Assets::LoadAll<ScriptableTroop>("battle/troops")) {
        // Troops without a controller are left out, so --unit doesn't accept them either.
        if (troop->troopController) names.push_back(troop->Asset::Name());
    }
    return names;
}

std::vector<std::string> Spells() {
    std::vector<std::string> names;
    // "battle/spells/Storm" becomes "Storm". Without a slash rfind gives npos, npos + 1 is 0, and
    // the whole path stays.
    for (const std::string& path : Assets::List("battle/spells"))
        names.push_back(path.substr(path.rfind('/') + 1));
    return names;
}

// Random battles (--chaos)

Fight RandomFight(int number, const std::vector<std::string>& troops,
                  const std::vector<std::string>& spells) {
    // All chance comes from the number, so --first with --chaos 1 brings back a single battle, as
    // long as the lists of troops and spells stay the same.
    Random random(static_cast<std::uint64_t>(number));
    const auto any = [&](const std::vector<std::string>& names) {
        return MiscUtility::GetRandom(names, random);
    };
    // Writes one army as text, such as "3 Caveman@120, 1 Ember@45". The same troop can be drawn
    // more than once.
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
    // Every third battle gets rules: 6 and 12 play with IDEAL, 3 and 9 with BELOW. In the others
    // Rules stays empty.
    if (number % 3 == 0)
        fight.Rules = number % 2 == 0 ? SpellTargetingMode::IDEAL : SpellTargetingMode::BELOW;
    return fight;
}

int PlayChaos(const Options& options) {
    const auto troops = Troops(), spells = Spells();
    std::vector<Fight> fights;
    // --first 500 --chaos 20 plays the battles 500 to 519.
    for (int i = 0; i < options.Chaos; ++i) fights.push_back(RandomFight(options.First + i, troops, spells));
    const auto results = PlayAll(fights);
    const auto wrong = std::ranges::count(results, Result::Wrong, &Result::State);
    // PlayAll has already printed each battle that went wrong, with its reason, so the sum is
    // enough here.
    fmt::print("{} battles, {} went wrong\n", results.size(), wrong);
    return wrong > 0 ? 1 : 0;
}

// Duels

// Armies of equal power but with different strengths.
constexpr const char* Armies[] = {"6 Caveman", "6 InfectedRat", "6 BoneArcher", "6 FlyingDemon",
                                  "2 Caveman, 2 BoneArcher, 2 Ember"};

struct Row {
    std::string Name;
    // In the order of Armies.
    std::vector<int> Margins;  // in percent, one for each army
    int Wins = 0;
};

// A boss fights alone against many.
int CountOf(const std::string& troop) {
    // The heading in PrintRows names these two numbers, so it has to change with them.
    return Assets::Load<ScriptableTroop>("battle/troops/" + troop)->IsMiniBoss ? 2 : 6;
}

std::vector<Row> FightArmies(const std::vector<std::string>& troops, int seeds, int first) {
    // Nested by troop, army and seed. With 10 seeds a troop has 50 battles in a row, and its
    // battles 10 to 19 are those against the second army.
    std::vector<Fight> fights;
    for (const auto& troop : troops) {
        const int count = CountOf(troop);
        for (const char* army : Armies) {
            // Each pairing gets the same seeds, so rows don't differ because one unit had other
            // seeds than another.
            for (int i = 0; i < seeds; ++i)
                fights.push_back({.Text = fmt::format("{} {} | {}", count, troop, army), .Seed = first + i});
        }
    }
    const auto results = PlayAll(fights);
    std::vector<Row> rows;
    // Runs on through all three loops below and is never set back, so they must mirror the loops
    // above.
    auto result = results.begin();
    for (const auto& troop : troops) {
        Row& row = rows.emplace_back(troop);
        for (std::size_t army = 0; army < std::size(Armies); ++army) {
            float sum = 0;
            for (int seed = 0; seed < seeds; ++seed, ++result) {
                sum += result->Margin;
                row.Wins += result->IsWon;
            }
            // The mean over the seeds: margins of 0.5, 0.3 and -0.2 add up to 0.6, which makes 20
            // percent.
            row.Margins.push_back(RoundToInt(sum * 100 / static_cast<float>(seeds)));
        }
    }
    return rows;
}

void PrintRows(std::vector<Row> rows, int battles) {
    std::ranges::sort(rows, std::greater(), &Row::Wins);
    fmt::print(
        "Six of a kind, or two bosses, against {}.\n"
        "The health that the winners kept, in percent; negative when the others won:\n\n",
        fmt::join(Armies, "; "));
    // The key is the whole list of margins. emplace keeps the first unit with a key, so each later
    // twin names that one, which stands higher in the table or has as many wins.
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
    // Fixed, since --seeds and --first don't reach this comparison.
    constexpr int seeds = 3;
    std::vector<Fight> fights;
    const auto add = [&](const std::string& spell) {
        for (int seed = 1; seed <= seeds; ++seed)
            fights.push_back({.Text = "6 Caveman | 4 Caveman, 4 BoneArcher" + spell, .Seed = seed});
    };
    // The battles without a spell have to come first: they take the places 0 to 2, so those of
    // spell i begin at (i + 1) * 3, which is 3 for the first one.
    add("");
    for (const auto& spell : spells) add("; " + spell + " 2");
    const auto results = PlayAll(fights);
    std::vector<std::string> idle;
    for (std::size_t i = 0; i < spells.size(); ++i) {
        const auto first = results.begin() + static_cast<std::ptrdiff_t>((i + 1) * seeds);
        // Compares the margins pairwise and exactly, seed by seed. One battle of the three that
        // ends differently is enough to keep a spell off the list.
        if (std::ranges::equal(first, first + seeds, results.begin(), results.begin() + seeds, {},
                               &Result::Margin, &Result::Margin))
            idle.push_back(spells[i]);
    }
    fmt::print("\nSpells that change nothing: {}\n",
               idle.empty() ? "none" : fmt::format("{}", fmt::join(idle, ", ")));
}

int PlayDuels(Options options) {
    if (options.Seeds == 0) options.Seeds = 10;
    const auto all = Troops();
    // Checked before any battle is fought, against the same list that a run without --unit goes
    // through.
    if (!options.Unit.empty() && std::ranges::find(all, options.Unit) == all.end())
        throw Error("There is no unit \"" + options.Unit + "\"" + DidYouMean(options.Unit, all));
    const auto troops = options.Unit.empty() ? all : std::vector{options.Unit};
    // The second argument is the number of battles in a row, 10 * 5 = 50 by default. PrintRows
    // compares the wins with it to find units that win everything.
    PrintRows(FightArmies(troops, options.Seeds, options.First),
              options.Seeds * static_cast<int>(std::size(Armies)));
    if (options.Unit.empty()) PrintIdleSpells();
    return 0;
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    using namespace ombrik;
    try {
        Options options;
        // Comes before the options are read, since --warnings replaces this level.
        Log::SetPrintedLevel(LogLevel::Exception);
        CommandLine line(Usage, count, values);
        if (!line.Read({{"--unit", [&] { options.Unit = line.Text(); }},
                        {"--seeds", [&] { options.Seeds = line.Number(); }},
                        {"--powers", [&] { options.Powers = true; }},
                        {"--chaos", [&] { options.Chaos = line.Number(); }},
                        {"--first", [&] { options.First = line.Number(); }},
                        {"--warnings", [] { Log::SetPrintedLevel(LogLevel::Warning); }}}))
            return 0;
        // Seeds is still 0 here unless it was given, which is why the defaults of 10 and 200 are
        // only filled in later.
        if (options.Chaos > 0 && (options.Powers || options.Seeds > 0 || !options.Unit.empty()))
            throw Error("--chaos chooses everything by itself, but for --first.");
        // JudgePowers returns the number of faults. The comparison turns it into 0 or 1, because
        // an exit code keeps only the lowest 8 bits and 256 faults would look like none.
        if (options.Powers)
            return JudgePowers(options.Unit, options.Seeds > 0 ? options.Seeds : 200, options.First) > 0;
        return options.Chaos > 0 ? PlayChaos(options) : PlayDuels(options);
    } catch (const std::exception& error) {
        // Errors end with 2, to tell them from the 1 of a run that was completed and found
        // something wrong.
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
