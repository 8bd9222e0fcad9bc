/*
 * Plays the visits of simulated players over a month, one life of the game per visit, and prints
 * what their diaries hold. PlayMonth turns each seed into a player and a visit number, from which
 * a Visit derives its time and circumstances. MonthPlayer then starts the game in that player's
 * folder and does errands and runs. What must outlast a life lies in files: the home folder, the
 * diary beside it and the mark that everything is sent. If the phone sleeps overnight, the
 * evening's life also plays the morning, and the morning's own life only loads a copy for Night to
 * compare.
 */
#include "playtest/month/Month.h"

#include <fmt/format.h>

#include <numeric>
#include <optional>
#include <set>

#include "framework/screens/MainMenuScreen.h"
#include "persistence/PlayerLevel.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/ui/controls/Button.h"
#include "playtest/month/Errands.h"
#include "playtest/month/MonthDiary.h"
#include "playtest/month/MonthTable.h"
#include "playtest/players/Bookkeeper.h"
#include "server_client/local/LocalGameServer.h"
#include "trials/Lives.h"
#include "trials/Possessions.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Noted in the diary like an errand, though it is none, so that CheckThatAllOpensAgain can look up
// when the last such visit was.
constexpr const char* WrongClock = "a visit with a wrong clock or without a network";
constexpr int VisitsADay = 3;
constexpr int RunsOfVisit[VisitsADay] = {1, 1, 2};
constexpr double Hours[VisitsADay] = {8, 13, 20};

// Visit casts 1 to 5 to this type, so None must stay first, and a new circumstance needs a larger
// range there.
enum class Circumstance { None, ADayBehind, AYearAhead, AnotherZone, SummerTime, NoNetwork };

// Numbers the visits of all players in one row and multiplies by a factor without a common divisor
// with their count. Each visit thus gets a place of its own, and exactly `Kills` places lie below
// `Kills`, if there are that many visits. With 2 runs of 2 days there are 12 visits and the factor
// is 7: for 2 kills, visits 0 and 7 are chosen, as 49 % 12 is 1.
bool IsVisitKilled(int player, int number, const PlaytestOptions& options) {
    const int all = options.Runs * options.Days * VisitsADay;
    int scattered = all * 5 / 8;  // spreads the killed visits evenly
    while (std::gcd(scattered, all) != 1) ++scattered;
    // The product is made in 64 bits, since it grows with the square of the number of visits.
    const std::int64_t place =
        (static_cast<std::int64_t>(player) * options.Days * VisitsADay + number) * scattered % all;
    return place < options.Kills;
}

// Whether the game isn't closed after that visit. In half of the nights the phone only sleeps.
bool IsSlept(int player, int number, const PlaytestOptions& options) {
    // The first visit asks about number -1, before which there was no night.
    const bool isEvening = number >= 0 && number % VisitsADay == VisitsADay - 1;
    // The last evening has no morning to wake up to, and a killed game can't sleep. Player 0
    // sleeps after days 1, 3, 5, player 1 after days 2, 4, 6.
    return isEvening && number + 1 < options.Days * VisitsADay && (number / VisitsADay + player) % 2 == 0 &&
           !IsVisitKilled(player, number, options);
}

// The time and the circumstances of a visit.
struct Visit {
    // Depends on nothing but its arguments, because several lives build the same visit and must
    // agree on it: the evening's life looks ahead to the morning that another life then loads.
    // Number 4 is day 2, `OfDay` 1, at 13 hours: 24 + 13 = 37 hours after the first day's start.
    Visit(int player, int number, const PlaytestOptions& options)
        : Day(number / VisitsADay + 1),
          OfDay(number % VisitsADay),
          IsKilled(IsVisitKilled(player, number, options)),
          EndsAsleep(IsSlept(player, number, options)),
          BeginsAsleep(IsSlept(player, number - 1, options)) {
        const std::int64_t firstDay = 1'773'100'800;  // the first day of a season
        Time = DateTime::FromUnixSeconds(firstDay) + TimeSpan::FromHours(24.0 * (Day - 1) + Hours[OfDay]);
        constexpr int oneIn = 6;
        Random random(static_cast<std::uint64_t>(options.Seed) * 1'000'003 +
                      static_cast<std::uint64_t>(player) * 1009 + static_cast<std::uint64_t>(number));
        // Visits on either side of a sleep get no circumstance: one game plays both with the clock
        // settings of the evening, and its morning is compared with that of another game. The
        // first visit of a player is spared too.
        if (number > 0 && !EndsAsleep && !BeginsAsleep && random.Below(oneIn) == 0)
            What = static_cast<Circumstance>(1 + random.Below(5));
    }
    // The error of the device's clock.
    TimeSpan Lie() const {
        return TimeSpan::FromDays(What == Circumstance::ADayBehind   ? -1
                                  : What == Circumstance::AYearAhead ? 365
                                                                     : 0);
    }
    TimeSpan Zone() const {
        return TimeSpan::FromHours(What == Circumstance::AnotherZone  ? 9
                                   : What == Circumstance::SummerTime ? 2
                                                                      : 1);
    }

    int Day, OfDay;
    DateTime Time;  // the correct time
    bool IsKilled, EndsAsleep, BeginsAsleep;
    Circumstance What = Circumstance::None;
};

// Besides returning settings, this replaces the server's time, the local offset and the
// reachability of the network for the whole process, so it has to run before the game is made.
PlayedGame::Settings SettingsOf(const Visit& visit, const PlaytestOptions& options) {
    auto settings = options.ForGame();
    settings.HasRaces = visit.IsKilled && !visit.BeginsAsleep;  // else both games of a night aren't alike
    LocalGameServer::GameTime = [start = visit.Time] {
        return start + TimeSpan::FromSeconds(Clock::UnscaledTime());
    };
    // Only the device's clock is wrong. The server keeps the correct time, and both go on with the
    // unscaled time of the game.
    settings.Now = [lie = visit.Lie()] { return LocalGameServer::GameTime() + lie; };
    Clock::ReplaceLocalOffset([zone = visit.Zone()](DateTime) { return zone; });
    Device::SetInternetReachable(visit.What != Circumstance::NoNetwork);
    if (!options.Pictures.empty())
        settings.Photographer.emplace(options.Pictures, fmt::format("Day{}-{}", visit.Day, visit.OfDay + 1));
    return settings;
}

std::unique_ptr<Player> PlayerOf(int number, const PlaytestOptions& options, PlayedGame& game, int seed,
                                 int defeats = 0) {
    // Skills are dealt in turn: with two of them, players 0, 2 and 4 share the first. The defeats
    // at the current level then adjust it.
    const PlayerSkill skill = options.Skills[static_cast<std::size_t>(number) % options.Skills.size()];
    return Player::Create(SkillAfter(defeats, skill), game.Hand, seed);
}

// A night after which the game goes on. The same evening also ends with a game that is closed: whoever starts that in the
// morning must find what the other one has after its sleep, down to the buttons at home.
class Night {
public:
    // Named after the evening's day, so that both lives write to the same purse: for a morning of
    // day 4 that is "night3".
    Night(std::filesystem::path home, const Visit& morning, const LifeReport& report)
        : _home(std::move(home)),
          _morning(morning.Time),
          _report(report.OfPurse(fmt::format("night{}", morning.Day - 1))) {}

    void Sleep(PlayedGame& game, Player& player) const {
        Engine::SetPaused(true);
        tasks::FinishWork();
        // The copy of an earlier night has to go first, since copying doesn't overwrite files and
        // would fail on them.
        std::filesystem::remove_all(Closed());
        // Copied after the pause and the pending work, so that their changes are in it, but before
        // the sleep, of which the closed game must know nothing.
        std::filesystem::copy(_home, Closed(), std::filesystem::copy_options::recursive);
        game.Sleep((_morning - LocalGameServer::GameTime()).TotalSeconds());
        Tell("owns", game, player);
    }
    // Lies beside the home folder, not in it, else the copy would contain itself.
    std::filesystem::path Closed() const { return _home.string() + ".closed"; }
    void Compare(PlayedGame& game, Player& player) const { Tell("loaded", game, player); }

private:
    // At the same time of both games, so that no countdown ends in between.
    void Tell(const char* word, PlayedGame& game, Player& player) const {
        constexpr double aWhile = 60;
        player.GoHome();
        // Both games wait until a minute after the morning's time, however long each took to get
        // home. The wait may bring up something new, hence the second way home.
        const DateTime time = _morning + TimeSpan::FromSeconds(aWhile);
        while (LocalGameServer::GameTime() < time) game.Hand.Wait(0.1);
        player.GoHome();
        std::string there = PossessionsNow();
        const auto page = GetOpenMainMenu();
        if (!page) return;  // a lesson has begun a run
        // Only buttons that can be pressed are listed, so one that is hidden or disabled in just
        // one of the games shows up as a difference.
        for (const auto& button : page->Owner()->GetComponentsInChildren<Button>()) {
            if (button->Owner()->IsActiveInHierarchy() && button->IsInteractable())
                there += fmt::format("button:{}=1 ", button->Name());
        }
        _report.Write("time", ClocksNow());
        _report.Write(word, there);
    }

    const std::filesystem::path _home;
    const DateTime _morning;
    const LifeReport _report;
};

class MonthPlayer {
public:
    MonthPlayer(const std::filesystem::path& home, int number, int seed, const Visit& visit,
                const LifeReport& report, const PlaytestOptions& options)
        : _home(home),
          _visit(visit),
          _report(report),
          _random(static_cast<std::uint64_t>(seed)),
          _diary(home.string() + ".diary", home / "analytics.jsonl"),
          _allIsSent(home / "all-is-sent"),
          _isOnAnotherDevice(LeaveOldDevice(home)),
          _game(home, seed, SettingsOf(visit, options)),
          _player(PlayerOf(number, options, _game, seed, _diary.TriesOf(PlayerLevel()))),
          _errands(_game, *_player) {
        // On another device the game starts with a new account, whose possessions mustn't be
        // compared with the old ones. FindAccount opens the books after the login.
        if (!_isOnAnotherDevice) _books.emplace(_report, _random);
        _player->Takes = [this](const char* thing) { _diary.NoteErrand(thing, _visit.Time); };
        BeginVisit();
        // The hook keeps a pointer to this object, which therefore must stay in place while the
        // game plays.
        _game.AfterFrame = [this] { Watch(); };
    }

    // Plays the whole visit, and the one after a night in which the game isn't closed.
    void Play(const Visit& next) {
        _game.Play([&] {
            Come();
            if (!next.BeginsAsleep) return;
            Night(_home, next, _report).Sleep(_game, *_player);
            // From here on errands are noted with the morning's day and time. The game's settings
            // stay those of the evening.
            _visit = next;
            BeginVisit();
            Come();
        });
    }

private:
    void BeginVisit() {
        _diary.BeginVisit(_visit.Day, PlayerLevel());
        if (_visit.What != Circumstance::None) _diary.NoteErrand(WrongClock, _visit.Time);
        constexpr int longest = 30'000;  // in frames
        // At 3600 frames a minute, the kill comes within about eight minutes of play, or not at
        // all if the visit ends sooner. -1 means that none is due.
        _framesLeft = _visit.IsKilled ? _random.Below(longest) : -1;
    }

    void Come() {
        if (!_books) FindAccount();
        DoErrands();
        for (int run = 0; run < RunsOfVisit[_visit.OfDay]; ++run) {
            _game.Witness.ExpectRun();
            // Noted before the run, so that a try counts even if the game is killed during it. The
            // next life reads the count to adjust the player's skill.
            _diary.NoteTry(PlayerLevel());
            _player->PlayRun();
            _player->Settle();
        }
        DoErrands();
        CheckThatAllOpensAgain();
        Close();
    }

    // Once in a month the player changes to another device. That is only possible if the server has all changes. Then
    // everything on the device is deleted, except for what belongs to the server and the store.
    bool LeaveOldDevice(const std::filesystem::path& home) const {
        // Removing the mark makes it count for a single start, whether or not the player changes
        // devices now.
        const bool isSent = std::filesystem::remove(_allIsSent);
        const auto& deeds = _diary.Deeds();
        if (!isSent || !deeds.contains(Errands::Mail) || deeds.contains(Errands::OtherDevice) ||
            _visit.IsKilled || _visit.What != Circumstance::None)
            return false;
        const std::set<std::string> kept{"server", "purchases.json", "analytics.jsonl"};
        // The entries are collected before any is deleted, because deleting during the iteration
        // could disturb it.
        for (const auto& entry :
             std::vector<std::filesystem::directory_entry>(std::filesystem::directory_iterator(home), {}))
            if (!kept.contains(entry.path().filename())) std::filesystem::remove_all(entry);
        return true;
    }

    // On another device the player is a new one, until the lobby's settings offer the login.
    void FindAccount() {
        // Makes up to six attempts with a run between them, then gives up.
        for (int runs = 0; !_errands.Do(Errands::OtherDevice); ++runs) {
            constexpr int most = 5;
            if (runs == most) throw Error("The player can't get to the account on another device.");
            _game.Witness.ExpectRun();
            _player->PlayRun();
            _player->Settle();
        }
        // Do() doesn't report to the diary as Run() does. Without this note the player would
        // change devices again.
        _diary.NoteErrand(Errands::OtherDevice, _visit.Time);
        _report.Write("begins", Errands::OtherDevice);
        // everything that was taken for a day or a season can be taken again: some of that only the device knew
        _report.Write("time", ClocksNow(TimeSpan::FromDays(4000)));
        _books.emplace(_report, _random);
    }

    void Watch() {
        if (++_frames % 3600 == 0) _diary.NoteMinute();
        if (NakamaManager::ReloadingGame() || !_books) return;
        _books->Watch();
        // `_level` starts at -1, so the first watched frame of each life notes a level too.
        if (const int level = PlayerLevel(); std::exchange(_level, level) != level) _diary.NoteLevel(level);
        // Counts only frames that get this far, not those of a reload. The books have seen the
        // current frame before the kill is ordered.
        if (_framesLeft >= 0 && --_framesLeft < 0) Bookkeeper::KillSoon();
    }

    void DoErrands() {
        if (!Player::IsInLobby()) return;
        const auto isWanted = [&](const Errands::Errand& errand) {
            const auto deed = _diary.Deeds().find(errand.Name);
            const int times = deed == _diary.Deeds().end() ? 0 : deed->second.Times;
            if (errand.Name == Errands::OtherDevice) return false;
            if (errand.Rules.Most > 0 && times >= errand.Rules.Most) return false;
            // Written before each attempt, even one that then proves impossible, so that the
            // report names the errand ahead of any change it makes.
            _report.Write("begins", errand.Name);
            return true;
        };
        _errands.Run(isWanted,
                     [&](const Errands::Errand& errand) { _diary.NoteErrand(errand.Name, _visit.Time); });
    }

    // Looks for errands that should be possible again but weren't done for too long, not counting the time in which
    // the clock was wrong.
    void CheckThatAllOpensAgain() const {
        const auto& deeds = _diary.Deeds();
        const auto lie = deeds.find(WrongClock);
        for (const Errands::Errand& errand : Errands::All()) {
            const auto deed = deeds.find(errand.Name);
            if (errand.Rules.Hours == 0 || deed == deeds.end()) continue;
            // Counts from the later of the two times, so a recent visit with a wrong clock
            // postpones the complaint.
            const DateTime since =
                lie == deeds.end() ? deed->second.Last : std::max(lie->second.Last, deed->second.Last);
            constexpr double aDay = 24;  // visits take place at different hours
            // An errand with 24 hours may pause for 72. Done on day 1 at 20:00, it still passes on
            // day 4 at 20:00 but fails on day 5 at 8:00.
            if (_visit.Time - since > TimeSpan::FromHours(2 * errand.Rules.Hours + aDay))
                throw Error(fmt::format("{}: nothing since {}, and the clock is right.", errand.Name,
                                        deed->second.Last.ToText("yyyy-MM-dd HH:mm")));
        }
    }

    void Close() {
        _game.Hand.Wait(1);
        for (const StartPatience patience; !NakamaManager::Instance()->SavePendingDataNow(); patience.Check())
            _game.Hand.Wait(0.1);
        // Reported only once saving has succeeded, and before anything is sent.
        _report.Write("saved");
        const Task<bool> sending = NakamaManager::Instance()->Data()->SendPendingData();
        for (const StartPatience patience; !sending.IsDone(); patience.Check()) _game.Hand.Wait(0.1);
        if (sending.Result()) std::ofstream(_allIsSent) << "yes";
    }

    const std::filesystem::path _home;
    Visit _visit;
    const LifeReport& _report;
    Random _random;
    MonthDiary _diary;
    const std::filesystem::path _allIsSent;
    // Members are initialised in the order of their declaration, and this one clears the folder.
    // It needs the visit, the diary and the mark before it, and must come before `_game`, which
    // opens that folder.
    const bool _isOnAnotherDevice;
    PlayedGame _game;
    std::unique_ptr<Player> _player;
    Errands _errands;
    std::optional<Bookkeeper> _books;  // only after the login on another device
    int _frames = 0, _framesLeft = -1, _level = -1;
};

}  // namespace

int PlayMonth(const PlaytestOptions& options) {
    const TemporaryFolder accounts;
    const int visits = options.Days * VisitsADay;
    const auto homeOf = [&](int player) { return accounts / std::to_string(player); };
    const int result = PlayLives(
        options.Runs * visits, options.Seed,
        [&](const std::filesystem::path&, int seed, const LifeReport& report) {
            // Undoes the numbering of the lives: with 90 visits and `Seed` 7, life 724 is 724 / 90
            // - 7 = player 1, visit 4. A player's visits are consecutive, as each builds on the
            // files of the one before.
            const int player = seed / visits - options.Seed, number = seed % visits;
            const Visit visit(player, number, options);
            // The evening's life has already played this visit, so the copy is only loaded and
            // compared, and the real home folder stays untouched.
            if (visit.BeginsAsleep) {
                const Night night(homeOf(player), visit, report);
                PlayedGame game(night.Closed(), seed, SettingsOf(visit, options));
                game.Play([&] { night.Compare(game, *PlayerOf(player, options, game, seed)); });
            } else {
                MonthPlayer(homeOf(player), player, seed, visit, report, options)
                    .Play(Visit(player, number + 1, options));
            }
        },
        visits);
    // The diaries are read back from their files before `accounts` goes out of scope.
    std::vector<MonthDiary> diaries;
    for (int player = 0; player < options.Runs; ++player)
        diaries.emplace_back(homeOf(player).string() + ".diary", homeOf(player) / "analytics.jsonl");
    PrintMonth(diaries);
    return result;
}

}  // namespace ombrik
