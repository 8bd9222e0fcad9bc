/*
 * Plays each combination of skill, level and run number as a job of its own and gathers the
 * reports. For each boss, `PlayLevels` lets a `LevelRuns` make the accounts, list the runs and
 * play them, in this order. A job hands its result on through a file, which `Note` reads into
 * `_reports`. There the runs of a skill and level stand side by side, and the tables are cut out
 * of these blocks. For a fit, the reports are gathered by entry of the enemies' table before the
 * factors are sought.
 */
#include "playtest/levels/LevelRuns.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include <algorithm>
#include <deque>
#include <functional>
#include <map>
#include <numeric>

#include "framework/RemoteConfigService.h"
#include "items/gears/GearService.h"
#include "lobby/MainMenu.h"
#include "modes/boss/BossMissionSO.h"
#include "modes/tower/TowerModeService.h"
#include "platform/content/Assets.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/system/Files.h"
#include "playtest/Processes.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/levels/CardTable.h"
#include "playtest/levels/LevelFit.h"
#include "playtest/levels/LevelTable.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Cards.h"
#include "playtest/players/Powers.h"
#include "trials/ChildProcess.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

using Path = std::filesystem::path;

constexpr const char* ReportName = "report.json";

// One job. `Skill` says how the player acts, `Account` whose belongings he has; they differ in the
// run for the pictures of a defeat, where an idle player uses the account of another skill.
struct LevelRun {
    PlayerSkill Skill;
    int Level = 1;
    int Number = 1;
    bool IsWitnessed = false;     // pictures are taken or sounds recorded
    // The default takes the value given to `Skill`, so `Skill` has to be declared before it.
    PlayerSkill Account = Skill;  // the skill with which the account was made
    double EnemyPower = 1;
};

// `PlayAll` comes first, since it fills the lists that the other public methods read. It appends
// to the list of runs, so an object is good for one call.
class LevelRuns {
public:
    explicit LevelRuns(const PlaytestOptions& options) : _options(options) {}

    // Adds the runs to the fits of the table entries that their levels use. Two bosses may share an entry.
    void AddTo(std::map<std::size_t, LevelFit>& fits) const {
        for (const int level : _options.Levels)
            for (const auto& [skill, runs] : ReportsOfLevel(level))
                fits[EntryOf(level)].Add(Fair(skill, level), runs);
    }
    void PrintFit(const std::map<std::size_t, double>& factors) const {
        // `Shares` fills in the fair shares and the measured ones. The latter are replaced below
        // by those expected at the fitted power, because the measured ones come from runs against
        // enemies of very different power.
        auto levels = Shares();
        for (LevelShares& level : levels) {
            level.EnemyPower = factors.at(EntryOf(level.Level));
            std::vector<double> decks;
            for (const auto& [skill, runs] : ReportsOfLevel(level.Level)) {
                level.Won[skill] = LevelFit::ExpectedShare(runs, level.EnemyPower);
                for (const RunReport& run : runs) decks.push_back(run.Deck);
            }
            // The mean over the runs of all skills in that level, not one for each skill.
            level.Deck = std::reduce(decks.begin(), decks.end()) / static_cast<double>(decks.size());
        }
        LevelTable::PrintFit(levels);
    }
    void PrintSummary() const {
        LevelTable::PrintShares(Shares());
        // The run for the pictures of a defeat stands behind the first `_inTable` reports and is
        // left out here. It would count as a loss of its cards, though its player does nothing.
        if (!_options.Cards.empty())
            PrintCards({_reports.begin(), _reports.begin() + static_cast<std::ptrdiff_t>(_inTable)});
        LevelTable::PrintQuests(Reports());
    }
    // Prints a table of the results, unless `isQuiet`.
    bool PlayAll(bool isQuiet = false) {
        _isQuiet = isQuiet;
        // The accounts have to exist before the first run, because `Play` copies their folders. If
        // one is missing, no run is listed or played.
        if (!MakeAllAccounts()) return false;
        ListRuns();
        // The first function plays a run, the second takes in its result. Success is read from
        // `_isWrong`, which `Note` sets.
        RunInProcesses(
            static_cast<int>(_runs.size()), [this](int run) { Play(static_cast<std::size_t>(run)); },
            [this](int run, bool hasSucceeded) { return Note(static_cast<std::size_t>(run), hasSucceeded); });
        return !_isWrong;
    }
    std::map<PlayerSkill, std::vector<RunReport>> Reports() const {
        std::map<PlayerSkill, std::vector<RunReport>> runs;
        for (std::size_t i = 0; i < _inTable; ++i) runs[_runs[i].Skill].push_back(_reports[i]);
        return runs;
    }

private:
    // Each run has an account of its own, because the results of a player's summons make a great difference.
    bool MakeAllAccounts() {
        bool areThere = true;
        // Job numbers are split into skill and run: with 10 runs for each skill, job 23 is for the
        // skill with index 2 and the number `FirstRun` + 3. The accounts are made once for a skill
        // and number and then serve all levels.
        RunInProcesses(
            static_cast<int>(_options.Skills.size()) * _options.Runs,
            [this](int job) {
                const PlayerSkill skill = _options.Skills[static_cast<std::size_t>(job / _options.Runs)];
                const int number = _options.FirstRun + job % _options.Runs;
                MakeAccounts(HomeOf(skill, number), skill, number, _options);
            },
            [&](int, bool hasSucceeded) { return areThere &= hasSucceeded; });
        return areThere;
    }

    // The order matters: skill, then level, then number. Other methods step through the list in
    // blocks of `Runs` and take the first run of a block as a sign of its skill and level. With 3
    // levels and 10 runs, the second skill begins at index 30.
    void ListRuns() {
        const bool areWitnessed = !_options.Pictures.empty() || !_options.Sound.empty();
        for (const PlayerSkill skill : _options.Skills) {
            for (const int level : _options.Levels) {
                for (int i = 0; i < _options.Runs; ++i)
                    _runs.push_back({.Skill = skill,
                                     .Level = level,
                                     .Number = _options.FirstRun + i,
                                     .IsWitnessed = areWitnessed && i == 0,
                                     .EnemyPower = EnemyPowerOf(i)});
            }
        }
        // Has to be set before the run for the defeat is appended, so that this run stays outside
        // of the tables.
        _inTable = _runs.size();
        // One run is for the pictures of a defeat.
        if (areWitnessed)
            _runs.push_back({PlayerSkill::idle, _options.Levels.back(), _options.FirstRun, true,
                             _options.Skills.front()});
        // `Note` writes by index in whatever order the runs end, so both lists need their full
        // size before the first run starts.
        _reports.resize(_runs.size());
        _isDone.resize(_runs.size());
    }

    // Of the enemies in that run of a level.
    double EnemyPowerOf(int run) const {
        // `run` counts from 0 within a block and doesn't include `FirstRun`, so the powers cover
        // the full spread whatever the first number is.
        return _options.Fit > 0 ? LevelFit::EnemyPowerOf(run, _options.Runs, _options.Fit) : _options.Enemies;
    }

    Path HomeOf(PlayerSkill skill, int number) const {
        return _home / NameOf(skill) / std::to_string(number);
    }
    Path FolderOf(std::size_t run) const { return _home / ("run" + std::to_string(run)); }

    void Play(std::size_t index) const {
        EndHangAfter(20);
        const LevelRun& run = _runs[index];
        // The run works on a copy, so the account stays as it was made. The run for the defeat
        // needs this: it starts from the same folder as a run in the table.
        std::filesystem::copy(HomeOf(run.Account, run.Number) / std::to_string(run.Level), FolderOf(index),
                              std::filesystem::copy_options::recursive);
        auto settings = _options.ForGame();
        settings.EnemyPower = run.EnemyPower;
        // Lessons are only played in the first level, and in the one for which a lesson prepares the first chest.
        const bool isPrepared = run.Level == LessonPlan::LevelOf(TutorialId::DailyChest_Preset) + 1;
        // Bosses and the tower count their levels from 1 too, so the number of the level alone
        // doesn't tell whether there are lessons.
        settings.HasLessons = (run.Level == 1 || isPrepared) && _options.Boss.empty() && !_options.IsTower;
        // For example "Wolf8-plain".
        const std::string name = fmt::format("{}{}-{}", _options.Boss, run.Level, NameOf(run.Skill));
        if (run.IsWitnessed && !_options.Pictures.empty())
            settings.Photographer.emplace(_options.Pictures, name);
        if (run.IsWitnessed && !_options.Sound.empty()) settings.Recorder.emplace(_options.Sound, name);
        // Seed 2, level 8 and number 3 give 2008003. Levels and numbers below 1000 can't collide.
        // The skill isn't part of it, so players of different skills meet the same seed in the
        // same level and run.
        const int seed = (_options.Seed * 1000 + run.Level) * 1000 + run.Number;
        RunReport report;
        // `deck` and `cards` are declared outside of the `try`, so that a run that breaks off
        // still reports what was known of them.
        double deck = 0;
        std::vector<std::string> cards;
        Assets::Load<TowerModeSettings>("campaign/tower/Settings")->PerksEnabled = _options.HasPerks;
        try {
            PlayedGame game(FolderOf(index), seed, std::move(settings));
            game.Play([&] {
                const auto player = Player::Create(run.Skill, game.Hand, seed);
                player->Boss = _options.Boss;
                player->ClimbsTower = _options.IsTower;
                if (!_options.Cards.empty()) {
                    GetRemoteConfiguration<BalancingProcessConfig>()->EvaluateProgressOnStart =
                        _options.AreAnswered;
                    // Draws from the seed of the run, so that repeating the run repeats the draw.
                    Random random(static_cast<std::uint64_t>(seed));
                    cards = Cards(_options.Cards).TakeDeck(random);
                }
                player->Favourite = _options.Favourite;
                if (_options.Upgrades > 0) {
                    player->ComeHome();
                    SpendPayOf(_options.Upgrades, run.Skill == PlayerSkill::careless);
                }
                // Read after the upgrades and before the run, so it is the power with which the
                // player sets out.
                deck = GetGearService()->GetTotalPower();
                Powers powers;
                powers.Give(_options.With);
                // `powers` is captured by reference. This holds because it lives until the end of
                // this function, after `PlayRun` has returned.
                player->RunBegins = [&] { powers.BeginRun(); };
                player->PlayRun();
            });
            report = game.Witness.Report();
        } catch (const std::exception& error) {
            // against enemies that are far too strong, an endless fight is no error
            const bool isForgiven = dynamic_cast<const EndlessFight*>(&error) && run.EnemyPower > 1;
            // After an exception the report has its initial values, apart from what is set below.
            // A forgiven run thus goes into the results without a problem, while an endless fight
            // against enemies of power 1 or less is still reported.
            if (!isForgiven) report.Problem = error.what();
        }
        report.Level = run.Level;
        report.EnemyPower = run.EnemyPower;
        report.Deck = deck;
        report.Cards = cards;
        // The name is relative, but `Note` looks in the folder of the run. So that folder has to
        // be the current directory at this point.
        Files::Write(ReportName, JsonWriter().Write(report).ToText());
    }

    // Handles two kinds of failure: an exception in the run arrives as the `Problem` of its
    // report, while a job that failed or left no file gets a general text here. Returns false for
    // both.
    bool Note(std::size_t index, bool hasSucceeded) {
        const auto text = Files::Read(FolderOf(index) / ReportName);
        RunReport& report = _reports[index];
        if (hasSucceeded && text)
            report = ReadJson<RunReport>(*text);
        else
            report.Problem = "The run has left no report.";
        _isDone[index] = true;
        // Has to come after the report was read, because the file lies in this folder.
        std::filesystem::remove_all(FolderOf(index));
        // The printed command repeats just this run: `--first` gives it the same number, which
        // goes into the seed and picks the account.
        if (!report.Problem.empty()) {
            const LevelRun& run = _runs[index];
            fmt::print("{}\ntools/playtest --levels {} --runs 1 --skill {} --first {} {}\n", report.Problem,
                       run.Level, NameOf(run.Skill), run.Number, _options.Repeated());
            _isWrong = true;
            return false;
        }
        // In a fit, the runs of a block face different powers, so a row with their share of
        // victories would say little.
        if (_options.Fit == 0 && !_isQuiet) PrintFinishedRows();
        return true;
    }

    // Prints levels in their order, each as soon as all of its runs are over.
    void PrintFinishedRows() {
        const auto size = static_cast<std::size_t>(_options.Runs);
        // The block that begins at `_printed` is the next row. The check against `_inTable` comes
        // before the flags are read, which keeps the search within the table and away from the run
        // for the defeat.
        const auto isNextDone = [&] {
            const auto begin = _isDone.begin() + static_cast<std::ptrdiff_t>(_printed);
            return _printed < _inTable && std::all_of(begin, begin + _options.Runs, std::identity());
        };
        // If the second block is over before the first, nothing is printed; once the first is over
        // too, this loop prints both. `continue` below still moves on to the next block.
        for (; isNextDone(); _printed += size) {
            const LevelRun& first = _runs[_printed];
            if (_options.ShowsFinales) {
                LevelTable::PrintFinales(NameOfLevel(first.Level), first.Skill, ReportsOf(_printed));
                continue;
            }
            // Levels are listed anew for each skill, so the first level marks the beginning of a
            // skill's table.
            if (first.Level == _options.Levels.front()) {
                if (_printed > 0) fmt::print("\n");
                if (_options.Skills.size() > 1) fmt::print("{}\n", NameOf(first.Skill));
                LevelTable::PrintHeader();
            }
            LevelTable::PrintRow(first.Level, Fair(first.Skill, first.Level), ReportsOf(_printed));
        }
    }

    std::vector<RunReport> ReportsOf(std::size_t firstRun) const {
        const auto begin = _reports.begin() + static_cast<std::ptrdiff_t>(firstRun);
        return {begin, begin + _options.Runs};
    }

    // Such as "Wolf 8".
    std::string NameOfLevel(int level) const {
        const char* mode = _options.IsTower ? "Tower" : "Level";
        return fmt::format("{} {}", _options.Boss.empty() ? mode : _options.Boss.c_str(), level);
    }
    FairShare Fair(PlayerSkill skill, int level) const {
        if (_options.IsTower) return FairShare::OfTower(skill, level);
        return _options.Boss.empty() ? FairShare::Of(skill, level) : FairShare::OfBoss(skill, level);
    }
    // The index in the table of enemies. All later rounds of the campaign use the entries of the second one, the first tier
    // of each boss those of the second tier of the boss before.
    std::size_t EntryOf(int level) const {
        const int index = level - 1;
        // Level 26 has index 25 and keeps it. Level 60 has index 59 and gets 25 + 59 % 25 = 34,
        // the same entry as level 35.
        if (_options.Boss.empty() && !_options.IsTower && index >= LevelsOfARound)
            return static_cast<std::size_t>(LevelsOfARound + index % LevelsOfARound);
        constexpr std::size_t levelsOfATier = 10;
        const auto missions = Assets::Load<BossMissionSettingsSO>("campaign/bosses/Missions");
        const auto& all = missions->AllBossMissions;
        const auto boss = std::ranges::find(all, _options.Boss, &BossMissionSO::LevelID);
        // The place of the boss in the list, or 0 if it isn't there, as for the campaign and the
        // tower. Level 1 of the second boss gives 10, which is also the entry of level 11 of the
        // first boss.
        const auto before = boss == all.end() ? 0 : static_cast<std::size_t>(boss - all.begin());
        return before * levelsOfATier + static_cast<std::size_t>(index);
    }

    std::map<PlayerSkill, std::vector<RunReport>> ReportsOfLevel(int level) const {
        std::map<PlayerSkill, std::vector<RunReport>> reports;
        // One step is one block, whose first run stands for the level and skill of the others.
        for (std::size_t run = 0; run < _inTable; run += static_cast<std::size_t>(_options.Runs))
            if (_runs[run].Level == level) reports[_runs[run].Skill] = ReportsOf(run);
        return reports;
    }
    std::vector<LevelShares> Shares() const {
        std::vector<LevelShares> levels;
        for (const int level : _options.Levels) {
            LevelShares& shares = levels.emplace_back(LevelShares{.Level = level});
            for (const auto& [skill, runs] : ReportsOfLevel(level)) {
                shares.Won[skill] = 100.0 *
                                    static_cast<double>(std::ranges::count(runs, true, &RunReport::IsWon)) /
                                    static_cast<double>(runs.size());
                shares.Fair[skill] = Fair(skill, level);
            }
        }
        return levels;
    }

    // Only a reference, so the options have to outlive this object.
    const PlaytestOptions& _options;
    const TemporaryFolder _home;
    // `_runs`, `_reports` and `_isDone` belong together by index.
    std::vector<LevelRun> _runs;
    std::vector<RunReport> _reports;
    std::vector<bool> _isDone;
    // `_inTable` counts the runs at the front of the list that belong in the tables. `_printed`
    // counts those whose rows are out, and grows by whole blocks.
    std::size_t _inTable = 0, _printed = 0;  // numbers of runs
    bool _isWrong = false, _isQuiet = false;
};

// An empty name stands for the campaign and the tower.
std::vector<std::string> ReadBosses(const std::string& option) {
    // A list with the empty name lets the loop in `PlayLevels` run once, without a boss.
    if (option.empty()) return {option};
    std::vector<std::string> playable;
    for (const auto& boss :
         Assets::Load<BossMissionSettingsSO>("campaign/bosses/Missions")->AllBossMissions) {
        if (!boss->IsForeshadowed) playable.push_back(boss->LevelID);
    }
    if (option == "all") return playable;
    if (std::ranges::find(playable, option) == playable.end())
        throw Error(
            fmt::format("The boss {} can't be played. These can: {}.", option, fmt::join(playable, ", ")));
    return {option};
}

}  // namespace

int PlayLevels(const PlaytestOptions& options) {
    ReadContent();
    if (!options.Cards.empty()) Cards{options.Cards};  // raises an Error for a wrong one
    const std::vector<std::string> bosses = ReadBosses(options.Boss);
    // A deque leaves its elements in place when it grows at the end, so the references held by
    // earlier `LevelRuns` stay valid. A vector could move the options away from under them.
    std::deque<PlaytestOptions> own;  // referred to by the runs
    std::deque<LevelRuns> played;
    // Shared by all bosses, because two of them can use the same entry. For this reason the
    // factors are sought only after the last boss was played.
    std::map<std::size_t, LevelFit> fits;
    for (const std::string& boss : bosses) {
        if (bosses.size() > 1 && !options.ShowsFinales) fmt::print("{}\n", boss);
        own.push_back(options);
        own.back().Boss = boss;
        LevelRuns& runs = played.emplace_back(own.back());
        if (!runs.PlayAll()) return 1;
        if (options.Fit > 0)
            runs.AddTo(fits);
        else if (!options.ShowsFinales)
            runs.PrintSummary();
    }
    if (options.Fit == 0) return 0;
    std::map<std::size_t, double> factors;
    for (const auto& [entry, fit] : fits) factors[entry] = fit.Find(options.Fit);
    for (const LevelRuns& runs : played) runs.PrintFit(factors);
    if (!options.IsTower)  // the tower's table has one entry for five floors
        LevelFit::PrintPowers(options.Boss.empty() ? "ABDifficultyByLevel" : "BossModeDifficultyByLevel",
                              factors);
    return 0;
}

std::map<PlayerSkill, std::vector<RunReport>> PlayRuns(const PlaytestOptions& options) {
    LevelRuns runs(options);
    if (!runs.PlayAll(true)) throw Error("Some runs went wrong.");
    return runs.Reports();
}

}  // namespace ombrik
