#include "playtest/players/Careers.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>
#include <functional>
#include <numeric>

#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Collector.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/ProgressService.h"

namespace ombrik {

namespace {

constexpr const char* reportName = "career.json";
constexpr int deadEnd = 30;  // tries of one level after which a career is given up
// After so many defeats in a level, careless players play it like plain ones.
constexpr int patience = 4;

struct CareerReport {
    DESCRIBED_RECORD(CareerReport)
    std::vector<int> Tries;  // for each level
    int EarlyMegabytes = 0;  // memory after ten minutes
    int LateMegabytes = 0;   // memory at the end
    std::string Problem;     // what went wrong; empty if nothing did
};
DESCRIBE(CareerReport, Tries, EarlyMegabytes, LateMegabytes, Problem)

struct Career {
    PlayerSkill Skill;
    int Number;
};

int MegabytesInUse() {
    long all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return static_cast<int>(resident * getpagesize() >> 20);
}

void Play(const Career& career, const std::filesystem::path& folder, const PlaytestOptions& options) {
    alarm(3600);
    const int seed = options.Seed * 1000 + career.Number;
    PlayedGame game(folder, seed, options.ForGame());
    const auto player = Player::Create(career.Skill, game.Hand, seed),
               thoughtful = Player::Create(std::max(career.Skill, PlayerSkill::plain), game.Hand, seed);
    CareerReport report;
    try {
        const auto level = [] { return PlayerLevel(); };
        const int last = CurrentChaptersProgression()->TotalLevels();
        int runs = 0;
        while (level() <= last) {  // includes the first level of the next round
            const int played = level();
            report.Tries.resize(static_cast<std::size_t>(played) + 1);
            if (++report.Tries.back() > deadEnd)
                throw Error(fmt::format("Level {} is a dead end.", played + 1));
            game.Witness.ExpectRun();
            (report.Tries.back() > patience ? thoughtful : player)->PlayRun();
            Collector(career.Skill == PlayerSkill::careless).Spend(++runs);
            report.LateMegabytes = MegabytesInUse();
            const double minutes = Clock::FrameCount() * Hand::Frame / 60;
            if (minutes > 10 && report.EarlyMegabytes == 0) report.EarlyMegabytes = report.LateMegabytes;
        }
    } catch (const std::exception& error) {
        report.Problem = error.what();
    }
    Files::Write(reportName, JsonWriter().Write(report).ToText());
}

void PrintTable(const std::vector<Career>& careers, const std::vector<CareerReport>& reports,
                const PlaytestOptions& options) {
    fmt::print("{:<7}", "level");
    for (const PlayerSkill skill : options.Skills)
        fmt::print("{:<24}", fmt::format("{}: tries, most", NameOf(skill)));
    fmt::print("\n");
    for (std::size_t level = 0; level < reports.front().Tries.size(); ++level) {
        fmt::print("{:<7}", level + 1);
        for (const PlayerSkill skill : options.Skills) {
            std::vector<int> tries;
            for (std::size_t i = 0; i < careers.size(); ++i)
                if (careers[i].Skill == skill) tries.push_back(reports[i].Tries.at(level));
            fmt::print("{:<24}", fmt::format("{:.1f}  {}",
                                             std::accumulate(tries.begin(), tries.end(), 0.0) / options.Runs,
                                             std::ranges::max(tries)));
        }
        fmt::print("\n");
    }
    const auto most = [&](int CareerReport::*megabytes) {
        return std::invoke(megabytes, std::ranges::max(reports, {}, megabytes));
    };
    fmt::print("memory {} MB after ten minutes, {} MB at the end\n", most(&CareerReport::EarlyMegabytes),
               most(&CareerReport::LateMegabytes));
}

}  // namespace

int PlayCareers(const PlaytestOptions& options) {
    const TemporaryFolder home;
    std::vector<Career> careers;
    for (const PlayerSkill skill : options.Skills) {
        for (int i = 0; i < options.Runs; ++i) careers.push_back({skill, options.FirstRun + i});
    }
    std::vector<CareerReport> reports(careers.size());
    bool isWrong = false;
    RunInProcesses(
        static_cast<int>(careers.size()),
        [&](int job) { Play(careers[static_cast<std::size_t>(job)], home / std::to_string(job), options); },
        [&](int job, bool hasSucceeded) {
            const auto index = static_cast<std::size_t>(job);
            const auto text = Files::Read(home / std::to_string(job) / reportName);
            if (hasSucceeded && text)
                reports[index] = ReadJson<CareerReport>(*text);
            else
                reports[index].Problem = "The game crashed.";
            if (reports[index].Problem.empty()) return true;
            fmt::print("{}\ntools/playtest --career --runs 1 --skill {} --first {} {}\n",
                       reports[index].Problem, NameOf(careers[index].Skill), careers[index].Number,
                       options.Repeated());
            isWrong = true;
            return false;
        });
    if (isWrong) return 1;
    PrintTable(careers, reports, options);
    return 0;
}

}  // namespace ombrik
