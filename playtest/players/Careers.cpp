/*
 * Plays whole careers from the first level to the last, each in a process and a folder of its own,
 * and prints how many tries the levels took. Play runs in the child: it plays runs, lets a
 * Collector claim and spend after each, and leaves a CareerReport as JSON. PlayCareers reads these
 * reports in the parent, where careers and reports share their indices. The tables are printed
 * only if all careers came through without a problem.
 */
#include "playtest/players/Careers.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <functional>
#include <map>
#include <memory>

#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/players/Collector.h"
#include "trials/ChildProcess.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

constexpr const char* ReportName = "career.json";
constexpr int DeadEnd = 30;    // tries of one level after which a career is given up
constexpr int LastLevel = 80;  // in the fourth round of the boards

// Tries and AtHome have the same length, and their index is the player's level counted from zero;
// the tables print it plus one.
struct CareerReport {
    DESCRIBED_RECORD(CareerReport)
    std::vector<int> Tries;      // for each level
    std::vector<Claims> AtHome;  // what was claimed in each level
    int EarlyMegabytes = 0;      // memory after ten minutes
    int LateMegabytes = 0;       // memory at the end
    std::string Problem;         // what went wrong; empty if nothing did
};
DESCRIBE(CareerReport, Tries, AtHome, EarlyMegabytes, LateMegabytes, Problem)

struct Career {
    PlayerSkill Skill;
    int Number;
};

int MegabytesInUse() {
    long all = 0, resident = 0;
    // The second number in this file is the resident memory in pages. 51'200 pages of 4096 bytes
    // are 209'715'200 bytes, and the shift by 20 makes that 200 MB.
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<int>(resident * getpagesize() >> 20);
}

void Play(const Career& career, const std::filesystem::path& folder, const PlaytestOptions& options) {
    EndHangAfter(180);
    const int seed = options.Seed * 1000 + career.Number;
    PlayedGame game(folder, seed, options.ForGame());
    // The skill can change with the number of tries, so players are created when first needed and
    // kept: one who returns goes on with the state he had.
    std::map<PlayerSkill, std::unique_ptr<Player>> players;
    CareerReport report;
    try {
        const auto level = [] { return PlayerLevel(); };
        int runs = 0;
        while (level() < LastLevel) {
            // Remembered before the run, because a win changes the level. The try and everything
            // claimed afterwards count for the level in which the run began.
            const int played = level();
            // On a repeated level the size stays the same and the counts are kept. On a new level
            // an entry with zero is added.
            report.Tries.resize(static_cast<std::size_t>(played) + 1);
            report.AtHome.resize(report.Tries.size());
            // Thirty tries are allowed; the thirty-first is counted and then gives up before it is
            // played.
            if (++report.Tries.back() > DeadEnd)
                throw Error(fmt::format("Level {} is a dead end.", played + 1));
            game.Witness.ExpectRun();
            // Receives the number of tries before this one, so 0 on the first.
            const PlayerSkill skill = SkillAfter(report.Tries.back() - 1, career.Skill);
            auto& player = players[skill];
            if (!player) player = Player::Create(skill, game.Hand, seed);
            player->PlayRun();
            report.AtHome.back() += Collector(career.Skill == PlayerSkill::careless).Spend(++runs);
            report.LateMegabytes = MegabytesInUse();
            // This is the time of the game, counted in frames, and not that of the clock on the
            // wall.
            const double minutes = Clock::FrameCount() * Hand::Frame / 60;
            // Taken once, after the first run that ends beyond ten minutes. It stays 0 in a career
            // that is shorter.
            if (minutes > 10 && report.EarlyMegabytes == 0) report.EarlyMegabytes = report.LateMegabytes;
        }
    } catch (const std::exception& error) {
        // A failure becomes part of the report, so the tries up to then are still written and the
        // parent can tell what went wrong.
        report.Problem = error.what();
    }
    Files::Write(ReportName, JsonWriter().Write(report).ToText());
}

// Prints a line for each level, with a text for each skill, which sees the reports of its careers.
void PrintLevels(
    const char* columns, const std::vector<Career>& careers, const std::vector<CareerReport>& reports,
    const PlaytestOptions& options,
    const std::function<std::string(const std::vector<const CareerReport*>&, std::size_t)>& text) {
    const auto print = [&](const std::string& first, const auto& textOf) {
        std::string line = fmt::format("{:<7}", first);
        for (const PlayerSkill skill : options.Skills) line += fmt::format("{:<38}", textOf(skill));
        // The columns are padded to a fixed width, which would leave spaces at the end of the
        // line.
        line.erase(line.find_last_not_of(' ') + 1);
        fmt::print("{}\n", line);
    };
    print("level", [&](PlayerSkill skill) { return fmt::format("{}: {}", NameOf(skill), columns); });
    // The first report sets the number of lines, and the texts use at(), so a shorter report would
    // throw. That is why careers with a problem must not get here.
    for (std::size_t level = 0; level < reports.front().Tries.size(); ++level) {
        print(std::to_string(level + 1), [&](PlayerSkill skill) {
            std::vector<const CareerReport*> some;
            for (std::size_t i = 0; i < careers.size(); ++i)
                if (careers[i].Skill == skill) some.push_back(&reports[i]);
            return text(some, level);
        });
    }
}

void PrintTables(const std::vector<Career>& careers, const std::vector<CareerReport>& reports,
                 const PlaytestOptions& options) {
    using Reports = std::vector<const CareerReport*>;
    PrintLevels("tries, most", careers, reports, options, [&](const Reports& some, std::size_t level) {
        int all = 0, most = 0;
        for (const CareerReport* report : some) {
            // Tries of 1, 2 and 2 are shown as a mean of 1.7 and a most of 2.
            all += report->Tries.at(level);
            most = std::max(most, report->Tries.at(level));
        }
        return fmt::format("{:.1f}  {}", all / static_cast<double>(some.size()), most);
    });
    fmt::print("\nclaimed by a player while he was in the level\n");
    PrintLevels("quests gifts chests tiers", careers, reports, options,
                [&](const Reports& some, std::size_t level) {
                    Claims sum;
                    for (const CareerReport* report : some) sum += report->AtHome.at(level);
                    const auto mean = [&](int claims) { return claims / static_cast<double>(some.size()); };
                    return fmt::format("{:.1f}  {:.1f}  {:.1f}  {:.1f}", mean(sum.Quests), mean(sum.Gifts),
                                       mean(sum.Chests), mean(sum.Tiers));
                });
    const auto most = [&](int CareerReport::*megabytes) {
        // The member pointer picks the field, so one function finds the highest value among all
        // careers for both measurements.
        return std::invoke(megabytes, std::ranges::max(reports, {}, megabytes));
    };
    fmt::print("\nmemory {} MB after ten minutes, {} MB at the end\n", most(&CareerReport::EarlyMegabytes),
               most(&CareerReport::LateMegabytes));
}

}  // namespace

int PlayCareers(const PlaytestOptions& options) {
    const TemporaryFolder home;
    std::vector<Career> careers;
    for (const PlayerSkill skill : options.Skills) {
        // Numbers start at FirstRun and are the same for each skill: from 5 with three runs they
        // are 5, 6 and 7. Careers of different skills with the same number thus share a seed.
        for (int i = 0; i < options.Runs; ++i) careers.push_back({skill, options.FirstRun + i});
    }
    // Has its full size from the start, so each job can fill its own place in whatever order the
    // processes end.
    std::vector<CareerReport> reports(careers.size());
    bool isWrong = false;
    RunInProcesses(
        static_cast<int>(careers.size()),
        [&](int job) { Play(careers[static_cast<std::size_t>(job)], home / std::to_string(job), options); },
        [&](int job, bool hasSucceeded) {
            const auto index = static_cast<std::size_t>(job);
            const auto text = Files::Read(home / std::to_string(job) / ReportName);
            if (hasSucceeded && text)
                reports[index] = ReadJson<CareerReport>(*text);
            else
                reports[index].Problem = "The run has left no report.";
            // A report can hold a problem even if its process succeeded, since Play catches
            // exceptions. The printed command repeats just this career, because its number and the
            // options give the same seed.
            if (reports[index].Problem.empty()) return true;
            fmt::print("{}\ntools/playtest --career --runs 1 --skill {} --first {} {}\n",
                       reports[index].Problem, NameOf(careers[index].Skill), careers[index].Number,
                       options.Repeated());
            isWrong = true;
            return false;
        });
    if (isWrong) return 1;
    PrintTables(careers, reports, options);
    return 0;
}

}  // namespace ombrik
