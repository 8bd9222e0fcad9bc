// Plays whole runs of the game as its players do, and says how they went:
//     tools/playtest [--levels A-B] [--runs N] [--skill careless|plain|good|all] [--seed N] [--first RUN]

#include <fmt/format.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <filesystem>
#include <thread>

#include "framework/OmbrikContext.h"
#include "items/ItemService.h"
#include "items/rewards/RewardSystem.h"
#include "modes/GameplayService.h"
#include "modes/IMode.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/data/Numbers.h"
#include "platform/system/Files.h"
#include "playtest/Collector.h"
#include "playtest/LevelTable.h"
#include "playtest/PlayedGame.h"
#include "playtest/Player.h"
#include "playtest/Processes.h"

namespace ombrik {
namespace {

using Path = std::filesystem::path;

struct Options {
    int FirstLevel = 1, LastLevel = 3;
    int Runs = 5, FirstRun = 1;
    std::vector<PlayerSkill> Skills{PlayerSkill::plain};
    int Seed = 1;
};

constexpr const char* usage =
    "Usage: tools/playtest [--levels A-B] [--runs N] [--skill careless|plain|good|all] [--seed N] [--first "
    "RUN]";

Options ReadOptions(int count, char** values) {
    Options options;
    for (int i = 1; i < count; i += 2) {
        const std::string name = values[i];
        const std::string value = i + 1 < count ? values[i + 1] : "";
        const auto number = [&](std::string_view text) {
            const int read = ParseInt(text).value_or(0);
            if (read <= 0) throw Error(usage);
            return read;
        };
        if (name == "--levels") {
            const auto dash = value.find('-');
            options.FirstLevel = number(value.substr(0, dash));
            options.LastLevel =
                dash == std::string::npos ? options.FirstLevel : number(value.substr(dash + 1));
        } else if (name == "--runs") {
            options.Runs = number(value);
        } else if (name == "--first") {
            options.FirstRun = number(value);
        } else if (name == "--seed") {
            options.Seed = number(value);
        } else if (name == "--skill" && value == "all") {
            options.Skills = {PlayerSkill::careless, PlayerSkill::plain, PlayerSkill::good};
        } else if (name == "--skill") {
            const auto skill = EnumFromName<PlayerSkill>(value);
            if (!skill) throw Error(usage);
            options.Skills = {*skill};
        } else {
            throw Error(usage);
        }
    }
    return options;
}

// A place for the accounts of one call, which goes with it.
class TemporaryFolder {
public:
    TemporaryFolder() {
        std::string name = std::filesystem::temp_directory_path() / "ombrik-playtest-XXXXXX";
        if (!mkdtemp(name.data())) throw Error("There is no place for temporary files.");
        _path = name;
    }
    ~TemporaryFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(_path, ignored);
    }
    Path operator/(const std::string& name) const { return _path / name; }

private:
    Path _path;
};

// Wins each level once without playing it, spends the pay, and leaves a copy of the account in front of each level.
void MakeAccounts(const Path& folder, PlayerSkill skill, const Options& options) {
    std::filesystem::create_directories(folder / "1");  // the first run is that of somebody new
    if (options.LastLevel == 1) return;
    const Path own = folder / "own";
    std::atomic<int> writes = 0;
    Files::Observe([&](const Path&) { ++writes; });
    PlayedGame game(own, options.Seed);
    for (int level = 1; level < options.LastLevel;) {
        const auto mode = BaseGameContext::Get<GameplayService>()->GetCurrentMode();
        mode->OnWinFight();
        mode->TryGetModuleOfType<IRewardModeModule>()->GivePendingRewards(1);
        GetItemService()->Reward().ClaimPendingRewards(true);
        Collector(skill == PlayerSkill::careless).Spend(level - 1);
        if (++level < options.FirstLevel) continue;
        NakamaManager::Instance()->SavePendingDataNow();
        // Copies, mirrors and the server's own records follow on other threads.
        for (int before = -1; before != writes;) {
            before = writes;
            game.Hand.Wait(0.5);
            std::this_thread::sleep_for(std::chrono::milliseconds(30));
        }
        std::filesystem::copy(own, folder / std::to_string(level), std::filesystem::copy_options::recursive);
    }
}

struct Run {
    PlayerSkill Skill;
    int Level = 1;
    int Number = 1;

    int Seed(const Options& options) const { return (options.Seed * 1000 + Level) * 1000 + Number; }
    std::string Command(const Options& options) const {
        return fmt::format("tools/playtest --levels {} --runs 1 --skill {} --seed {} --first {}", Level,
                           NameOf(Skill), options.Seed, Number);
    }
};

constexpr const char* reportName = "report.json";

void Play(const Run& run, const Path& folder, int seed) {
    alarm(600);  // for a frame that never ends
    const auto start = std::chrono::steady_clock::now();
    PlayedGame game(folder, seed);
    std::string problem;
    try {
        Player::Create(run.Skill, game.Hand, seed)->PlayRun();
    } catch (const std::exception& error) {
        problem = error.what();
    }
    RunReport report = game.Witness.Report();
    report.Problem = problem;
    report.GameSeconds = Clock::Time();
    report.RealSeconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    Files::Write(reportName, JsonWriter().Write(report).ToText());
}

// Reads what a run has left; none when it crashed.
RunReport ReadReport(const Path& folder, bool hasSucceeded) {
    const auto text = Files::Read(folder / reportName);
    if (hasSucceeded && text) return ReadJson<RunReport>(*text);
    RunReport report;
    report.Problem = "The game crashed.";
    return report;
}

int PlayLevels(const Options& options) {
    const TemporaryFolder home;
    const auto folderOf = [&](PlayerSkill skill) { return home / NameOf(skill); };
    bool areThereAccounts = true;
    RunInProcesses(
        static_cast<int>(options.Skills.size()),
        [&](int job) {
            const PlayerSkill skill = options.Skills[static_cast<std::size_t>(job)];
            MakeAccounts(folderOf(skill), skill, options);
        },
        [&](int, bool hasSucceeded) { return areThereAccounts &= hasSucceeded; });
    if (!areThereAccounts) throw Error("The accounts could not be made.");

    std::vector<Run> runs;
    for (const PlayerSkill skill : options.Skills) {
        for (int level = options.FirstLevel; level <= options.LastLevel; ++level) {
            for (int i = 0; i < options.Runs; ++i) runs.push_back({skill, level, options.FirstRun + i});
        }
    }
    const auto runFolder = [&](int job) { return home / ("run" + std::to_string(job)); };
    std::vector<RunReport> reports(runs.size());
    std::vector<bool> isDone(runs.size());
    std::size_t printed = 0;
    double gameSeconds = 0, realSeconds = 0;
    int problem = -1;
    RunInProcesses(
        static_cast<int>(runs.size()),
        [&](int job) {
            const Run& run = runs[static_cast<std::size_t>(job)];
            std::filesystem::copy(folderOf(run.Skill) / std::to_string(run.Level), runFolder(job),
                                  std::filesystem::copy_options::recursive);
            Play(run, runFolder(job), run.Seed(options));
        },
        [&](int job, bool hasSucceeded) {
            const auto index = static_cast<std::size_t>(job);
            reports[index] = ReadReport(runFolder(job), hasSucceeded);
            isDone[index] = true;
            std::filesystem::remove_all(runFolder(job));
            gameSeconds += reports[index].GameSeconds;
            realSeconds += reports[index].RealSeconds;
            if (!reports[index].Problem.empty()) problem = job;
            // Rows in their order, as soon as all runs of a level are over.
            const auto size = static_cast<std::size_t>(options.Runs);
            const auto isRowDone = [&] {
                return printed < runs.size() &&
                       std::all_of(isDone.begin() + static_cast<std::ptrdiff_t>(printed),
                                   isDone.begin() + static_cast<std::ptrdiff_t>(printed + size),
                                   std::identity());
            };
            for (; problem < 0 && isRowDone(); printed += size) {
                const Run& first = runs[printed];
                if (first.Level == options.FirstLevel) {
                    if (options.Skills.size() > 1)
                        fmt::print("{}{}\n", printed > 0 ? "\n" : "", NameOf(first.Skill));
                    LevelTable::PrintHeader();
                }
                const auto begin = reports.begin() + static_cast<std::ptrdiff_t>(printed);
                LevelTable::PrintRow(first.Level, {begin, begin + options.Runs});
            }
            return problem < 0;
        });
    if (problem >= 0) {
        fmt::print("{}\n{}\n", reports[static_cast<std::size_t>(problem)].Problem,
                   runs[static_cast<std::size_t>(problem)].Command(options));
        return 1;
    }
    fmt::print(stderr, "{:.0f} times real time on each core\n", gameSeconds / realSeconds);
    return 0;
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    using namespace ombrik;
    try {
        Log::SetPrintedLevel(LogLevel::Exception);
        return PlayLevels(ReadOptions(count, values));
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 2;
    }
}
