/*
 * Plays the game as somebody who learns it from its lessons, and checks that he gets through.
 * `PlayNewcomer` prepares accounts, plays them in separate processes for each language, and at
 * last closes the game in the middle of lessons; with `Untaught` it plays accounts that missed
 * their lessons instead. These ways and `Learn` share the class `Newcomer`, which alternates runs
 * with visits to the lobby while its diary watches the frames. Since the processes share no
 * memory, results come back as success or failure, or as a file in the account's folder.
 */
#include "playtest/lessons/Newcomer.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <fstream>

#include "battlefield/stage/GameStateManager.h"
#include "collection/reveal/BannerNavigationBar.h"
#include "commerce/ads/RvPlacementService.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/EventButton.h"
#include "commerce/prices/PurchaseButton.h"
#include "common/names/ItemNames.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/Gear.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/scene/Scene.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/controls/Button.h"
#include "playtest/Processes.h"
#include "playtest/lessons/LessonDiary.h"
#include "playtest/lessons/LessonInspector.h"
#include "playtest/lessons/LessonPlan.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Collector.h"
#include "progression/battlepass/views/BattlePassPopup.h"
#include "trials/ChildProcess.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// A player together with the diary of his lessons. `LetInspect`, `CallWhenLessonShows` and
// `CloseAfter` set the same callback, so only the last of them has an effect; call it before
// `Play`.
class Newcomer {
public:
    Newcomer(PlayedGame& game, int seed, std::vector<TutorialId> lessons)
        : _game(game),
          _hand(game.Hand),
          _player(Player::Create(PlayerSkill::good, game.Hand, seed)),
          _diary(game.Hand, std::move(lessons)) {
        // Keeps the callback that was there and calls it first, so the diary joins it instead of
        // replacing it. Frames that pass while the inspector looks don't get to the diary, since
        // they aren't part of playing the lesson.
        game.AfterFrame = [this, others = game.AfterFrame] {
            if (others) others();
            if (!_isInspecting) _diary.Watch();
        };
    }
    // Lets the inspector look at everything that a lesson shows before the player follows it.
    void LetInspect(LessonInspector& inspector) {
        _player->WhileLearning().LessonShows = [&] {
            const double now = Clock::UnscaledTime();
            _isInspecting = true;
            inspector.Look();
            _isInspecting = false;
            // Hands the diary the time that the look took: if it began at 40 and ended at 43.5
            // seconds, 3.5 are to be forgotten. Otherwise the lesson would seem that much longer.
            _diary.Forget(Clock::UnscaledTime() - now);
            _game.Witness.HavePatience();  // players who know the game get many lessons in one visit
        };
    }

    void CallWhenLessonShows(std::function<void()> call) {
        _player->WhileLearning().LessonShows = std::move(call);
    }

    // Closes the game once that lesson has shown so many things and is about to be followed further. Everything is saved
    // by then.
    void CloseAfter(TutorialId lesson, int things) {
        _player->WhileLearning().LessonShows = [this, lesson, things]() mutable {
            // The order matters: `things` only goes down when this lesson shows something, not
            // another one. With 0 the first thing already gets past this line; with 2 the first
            // two return here and the third goes on. The count lives in the lambda, which is why
            // that is mutable.
            if (LessonSight::Now().Lesson != lesson || --things >= 0) return;
            _player->WhileLearning().LessonShows = nullptr;
            _hand.Wait(2.5);
            // Ends the process at once, without destructors and without flushing buffered output,
            // much like a game that gets killed. Code 0 is no failure, so `CloseInLessons` needs
            // another sign to tell this end from a lesson that was played through.
            _exit(0);
        };
    }

    // Plays until all lessons have come and all wishes are fulfilled. Returns whether nothing was wrong.
    bool Play(bool isNew, bool isTold) {
        constexpr int mostRuns = 30;
        int runs = 0;
        // An account with a past may have lessons waiting in the lobby, and then needs no run to
        // get them.
        if (!isNew) LookAround();
        // The limit ends the loop for a player whose lessons never come. The wishes only keep a
        // new player going; others try them too during their visits, but needn't succeed.
        while (runs < mostRuns && !(_diary.HasLearntAll() && (!isNew || HasTriedAll()))) {
            _game.Witness.ExpectRun();
            _player->PlayRun();
            LookAround();
            ++runs;
            // Before these lessons he doesn't know how, and whoever finds it out by himself has had them.
            if (LessonPlan::HasLearnt(TutorialId::LevelUp) && LessonPlan::HasLearnt(TutorialId::SkillTree))
                Collector().Spend(runs);
        }
        for (const Wish& wish : _wishes) {
            // Gives lines such as "He never climbed a floor of the tower: it stays locked."
            if (isNew && isTold && !wish.IsFulfilled)
                fmt::print("He never {}: {}.\n", wish.Name, wish.Obstacle);
        }
        // `Print` stands first so that the diary is printed even if a wish has failed.
        return _diary.Print(isNew, isTold) && (!isNew || HasTriedAll());
    }

    // Badges and offers of videos only appear after certain lessons. Checks that a player who had those late sees
    // them, too.
    bool SeesWhatOthersSee() {
        std::vector<std::string> missing;
        // Collects what is missing instead of stopping at the first, so that one run reports it
        // all. An element that exists but is hidden counts as missing, too.
        const auto look = [&](const char* page, const std::vector<std::string>& parts) {
            for (const std::string& part : parts) {
                const auto element = GetOpenMainMenu()->Owner()->FindBelow(part);
                if (!element || !element->IsActiveInHierarchy())
                    missing.push_back(fmt::format("{} on {}", part, page));
            }
        };
        // A lesson or window that is still open would get in the way of the tap on the tab below.
        ComeToRest();
        const auto elite = GetOpenMainMenu()->Owner()->FindBelow("ElitePlayButton");  // before some levels
        // Some levels have the elite button in place of the usual one, so only the one that should
        // be there is looked for.
        const bool isElite = elite && elite->IsActiveInHierarchy();
        look("the home page",
             {"DailyChests", "Quests", "Bosses", isElite ? "ElitePlayButton" : "PlayButton"});
        Tap(GetOpenMainMenu()->Owner()->FindBelow("SummonTab"));
        look("the summons' page", {"SummonX1Button", "SummonX10Button"});
        if (GetOpenMainMenu()
                ->Owner()
                ->FindBelow("BannerButtonsRoot")
                ->GetComponentsInChildren<BannerButton>()
                .size() < 2)
            missing.push_back("the second banner");
        if (!GetRvPlacementService()->IsChestUpgradeChipRvAvailable())
            missing.push_back("the video for a chest");
        // Leaves the page of the summons again, so that the player ends where he began.
        _player->GoHome();
        for (const std::string& each : missing) fmt::print("The player doesn't see {}.\n", each);
        return missing.empty();
    }

private:
    // Something to do that no lesson leads to. `Try` returns what has prevented it, or an empty text.
    struct Wish {
        const char* Name;
        // A pointer to a member function, so the table of wishes can name methods of `Newcomer`;
        // `LookAround` calls it on this object.
        std::string (Newcomer::*Try)();
        // Holds as long as `Try` was never called. Later each attempt overwrites it, so the
        // message tells what prevented the last one.
        std::string Obstacle = "he never came home";
        bool IsFulfilled = false;
    };
    bool HasTriedAll() const { return std::ranges::all_of(_wishes, &Wish::IsFulfilled); }

    void LookAround() {
        _player->Settle();
        _diary.NoteLobbyVisit();
        // Wishes that failed are tried again at the next visit, since a later lesson may unlock
        // what they need.
        for (Wish& wish : _wishes) {
            if (wish.IsFulfilled || !Player::IsInLobby()) continue;
            ComeToRest();
            // The remaining wishes wait for the next visit. Going on would look for the lobby's
            // buttons in the middle of a run.
            if (!Player::IsAtHome()) return;  // a lesson has begun a run
            wish.Obstacle = (this->*wish.Try)();
            wish.IsFulfilled = wish.Obstacle.empty();
            // The attempt may have opened a window or started a lesson, which has to be dealt with
            // before the next wish.
            _player->Settle();
        }
        if (Player::IsInLobby()) _player->GoHome();
    }

    // At home, and nothing goes on: for a moment a window that a tap has closed catches another one, and lessons begin.
    void ComeToRest() {
        // The check comes after the pause, so a lesson that begins within that half second is
        // noticed and the loop goes round again. It also ends when the player has left the lobby,
        // so a caller that needs the home page must check, as `LookAround` does.
        do {
            _player->GoHome();
            _hand.Wait(0.5);
        } while (Player::IsInLobby() && (LessonSight::Now().Lesson || Player::TopPopup()));
    }

    static bool IsOpen(const Ref<SceneObject>& entry) {
        const auto access = entry->GetComponent<AccessControlButton>();
        // An entry without access control only has to be visible; one with it must also grant
        // access.
        return entry->IsActiveInHierarchy() && (!access || access->HasAccess());
    }
    void Tap(const Ref<SceneObject>& control) {
        Hand::CheckReach(*control);
        _hand.Tap(*control);
        // Gives the screen time to react, since callers look for the opened window right after
        // this.
        _hand.Wait(1);
    }

    std::string LookAtGears() {
        const auto tab = GetOpenMainMenu()->Owner()->FindBelow("GearsTab");
        if (!IsOpen(tab)) return "the page stays locked";
        Tap(tab);
        _player->Settle();
        // Opening the page isn't enough: the wish is only fulfilled once the lesson about the
        // dummy is learnt. Until then the tab is tapped again at each visit.
        return LessonPlan::HasLearnt(TutorialId::Dummy) ? "" : "nothing told him what a training dummy is";
    }

    std::string TakeChainStep() {
        const auto badge = Scenes::FindFirst<EventButton>();
        if (!badge) return "no chain of offers is there";
        Tap(badge->Owner());
        const auto popup = Popup::TryGetActive<ChainedOfferPopup>();
        if (!popup) return "its badge opens nothing";
        // The step may be taken already, for instance before the game was closed. Then nothing is
        // bought and the wish still counts as fulfilled.
        if (popup->GetStateForIndex(0) != ChainedOfferButton::State::Bought)
            Tap(popup->GetFirstButton()->PurchaseButtonComponent()->Owner());
        // Read before the window closes, and kept for the result, because the popup is closed in
        // either case.
        const bool isTaken = popup->GetStateForIndex(0) == ChainedOfferButton::State::Bought;
        _hand.Wait(2);
        Tap(popup->Owner()->FindBelow("CloseButton"));
        return isTaken ? "" : "the free step isn't his";
    }

    std::string OpenPass() {
        const auto entry = GetOpenMainMenu()->Owner()->FindBelow("SeasonPass");
        if (!IsOpen(entry)) return "it stays locked";
        Tap(entry);
        _player->Settle();
        // As with the gears, the page must have led to its lesson; seeing it open doesn't fulfil
        // the wish.
        return LessonPlan::HasLearnt(TutorialId::MainBattlePassInfo) ? "" : "nothing told him what it is";
    }

    std::string ClimbTower() {
        if (!IsOpen(GetOpenMainMenu()->Owner()->FindBelow("Tower"))) return "it stays locked";
        auto& climb = GetTowerModeService()->Save();
        if (climb.BestFloorReached > 0) return "";  // the tower was played before the game was killed
        // Only a first climb is checked for a ticket here. A later attempt, after a fall, goes
        // straight to the run.
        if (climb.FirstTimePlaying() && GetWallet()->GetAmount(ItemNames::TowerModeTicket) < 1)
            return "the player has no ticket";
        // Set for this one run only. If it stayed on, the runs that `Play` starts afterwards would
        // go to the tower, too.
        _player->ClimbsTower = true;
        _game.Witness.ExpectRun();
        _player->PlayRun();
        _player->ClimbsTower = false;
        // Asks the service again after the run instead of using `climb` from before it. One
        // finished floor is enough.
        return GetTowerModeService()->Save().BestFloorReached > 0 ? "" : "he fell on the first floor";
    }

    PlayedGame& _game;
    Hand& _hand;
    std::unique_ptr<Player> _player;
    LessonDiary _diary;
    bool _isInspecting = false;
    // Tried in this order at each visit. The tower comes last, as it is the only one that plays a
    // whole run.
    std::vector<Wish> _wishes{{"looked at his gears", &Newcomer::LookAtGears},
                              {"took the free step of a chain", &Newcomer::TakeChainStep},
                              {"opened the season's pass", &Newcomer::OpenPass},
                              {"climbed a floor of the tower", &Newcomer::ClimbTower}};
};

// Makes an account whose player has had all lessons before that one.
void LeaveAccountFor(TutorialId lesson, const std::filesystem::path& folder, const PlaytestOptions& options) {
    constexpr int mostIsOpen = 12;  // the level for lessons that aren't in the plan
    // A lesson of the plan gets its own level, such as 4 for Shop. One outside of it would get
    // 1000, which is cut to 12. The lesson itself is passed as the one to leave out, so it is
    // still to come.
    LeaveAccount(folder, std::min(LessonPlan::LevelOf(lesson), mostIsOpen), {lesson}, options);
}

// Closes the game in the middle of each lesson and starts it again: first at the first thing that the lesson shows, then at
// the second, until the player gets through. The Witness compares what it says after each start with what is there.
bool CloseInLessons(const std::vector<TutorialId>& lessons, const PlaytestOptions& options) {
    constexpr int mostLives = 40;
    const TemporaryFolder home;
    struct Life {
        // One lesson and the folder of its account, which is kept from start to start so that each
        // continues where the last was closed.
        TutorialId Lesson{};
        std::filesystem::path Home;
        // The file is the sign between processes: a game that was closed on purpose succeeds as
        // well, but only one that got through leaves it.
        bool IsOver() const { return std::filesystem::exists(Home / "Learnt"); }
    };
    std::vector<Life> lives;
    for (const TutorialId id : lessons) lives.push_back({id, home / NameOf(id)});
    bool isFine = true;
    // Returns false from the first failure on, unlike the `note` of the other two ways to play,
    // which returns true so that the rest is still played.
    const auto note = [&](int, bool hasSucceeded) { return isFine &= hasSucceeded; };
    RunInProcesses(
        static_cast<int>(lives.size()),
        [&](int life) {
            const auto& [lesson, folder] = lives.at(static_cast<std::size_t>(life));
            LeaveAccountFor(lesson, folder, options);
        },
        note);
    const auto live = [&](const Life& life, int things) {
        EndHangAfter(20);
        PlayedGame game(life.Home, options.Seed, options.ForGame());
        if (!options.Pictures.empty())
            game.Photographer.emplace(options.Pictures,
                                      fmt::format("Closed{}{}", NameOf(life.Lesson), things));
        game.Play([&] {
            const auto plan = LessonPlan::OfNewPlayer();
            // Without `Stops` the list also holds variants that the present remote values don't
            // give. They have nothing to play and go straight to the file below, which ends their
            // life. A lesson that was asked for is played in any case.
            if (!options.Stops.empty() || std::ranges::find(plan, life.Lesson) != plan.end()) {
                Newcomer newcomer(game, options.Seed, {life.Lesson});
                newcomer.CloseAfter(life.Lesson, things);
                if (!newcomer.Play(false, false)) throw Error("The player doesn't get through.");
            }
            // Only reached if the game wasn't closed on the way, so the lesson showed no more than
            // `things` things.
            std::ofstream(life.Home / "Learnt") << things;
        });
    };
    // All lessons that are left play side by side, one start in each turn. One that shows three
    // things after each start is closed in turns 0, 1 and 2 and gets through in turn 3.
    for (int things = 0; isFine && !lives.empty(); ++things) {
        RunInProcesses(
            static_cast<int>(lives.size()),
            [&](int life) { live(lives.at(static_cast<std::size_t>(life)), things); },
            [&](int life, bool hasSucceeded) {
                const TutorialId lesson = lives.at(static_cast<std::size_t>(life)).Lesson;
                // In turn `things` the game has been closed that often before, once in each
                // earlier turn.
                if (!hasSucceeded)
                    fmt::print("That was after {} was closed {} times in its middle.\n", NameOf(lesson),
                               things);
                return note(life, hasSucceeded);
            });
        // Only after the processes have ended, since they and `note` find their lesson by its
        // index in this list.
        std::erase_if(lives, &Life::IsOver);
        // Without this limit a lesson that starts anew each time and shows ever more would keep
        // the loop going.
        if (things == mostLives && !lives.empty()) {
            fmt::print("{} never ends.\n", NameOf(lives.front().Lesson));
            return false;
        }
    }
    return isFine;
}

// Lets players get their lessons late: each has won many levels, but never had a lesson.
int PlayUntaught(const PlaytestOptions& options) {
    const TemporaryFolder home;
    // Holds each member of the enumeration, also those without a level, so the accounts start with
    // no lesson learnt.
    std::vector<TutorialId> every;
    for (const auto& lesson : EnumerationOf(TutorialId{}).Members())
        every.push_back(static_cast<TutorialId>(lesson.Value));
    const int players = static_cast<int>(options.Untaught.size());
    const auto levelOf = [&](int player) { return options.Untaught[static_cast<std::size_t>(player)]; };
    const auto homeOf = [&](int player) { return home / fmt::format("Player{}", player); };
    int problems = 0;
    const auto note = [&](int player, bool hasSucceeded) {
        if (!hasSucceeded) fmt::print("That was after {} won levels.\n", levelOf(player));
        // Counts the failure, but returns true, so one player's trouble doesn't hide that of the
        // others.
        problems += !hasSucceeded;
        return true;
    };
    RunInProcesses(
        players, [&](int player) { LeaveAccount(homeOf(player), levelOf(player), every, options); }, note);
    const auto play = [&](int player) {
        EndHangAfter(20);
        PlayedGame game(homeOf(player), options.Seed, options.ForGame());
        if (!options.Pictures.empty())
            game.Photographer.emplace(options.Pictures, fmt::format("Untaught{}", levelOf(player)));
        bool hasAll = false;
        game.Play([&] {
            // Has to be made inside of `Play`, as the plan reads the remote values of the running
            // game.
            Newcomer newcomer(game, options.Seed, LessonPlan::OfUntaught(levelOf(player)));
            // Below 9 won levels some of the badges may rightly be absent, so only players from
            // there on are asked for them. `Play` comes first, because the late lessons are what
            // brings them.
            hasAll = newcomer.Play(false, true) && (levelOf(player) < 9 || newcomer.SeesWhatOthersSee());
        });
        if (!hasAll) throw Error("The player doesn't get through the lessons that are left.");
    };
    // If an account couldn't be made, nothing is played: its player would start from a wrong
    // state.
    if (problems == 0) RunInProcesses(players, play, note);
    return problems == 0 ? 0 : 1;
}

}  // namespace

void Learn(PlayedGame& game, int seed, std::vector<TutorialId> lessons, std::function<void()> lessonShows) {
    Newcomer newcomer(game, seed, std::move(lessons));
    newcomer.CallWhenLessonShows(std::move(lessonShows));
    // The player tries his wishes here, too, but a failed one is neither printed nor an error:
    // only the lessons count.
    if (!newcomer.Play(false, false)) throw Error("The player doesn't get all lessons.");
}

void LearnEverything(PlayedGame& game, int seed, std::function<void()> lessonShows) {
    auto lessons = LessonPlan::OfNewPlayer();
    // It shows nothing, but prepares a run, and a game that was killed may have won that one already.
    std::erase(lessons, TutorialId::DailyChest_Preset);
    Learn(game, seed, std::move(lessons), std::move(lessonShows));
}

int PlayNewcomer(const PlaytestOptions& options) {
    // `Untaught` goes before the other choices: with it, `Stops` and `Languages` aren't looked at.
    if (!options.Untaught.empty()) return PlayUntaught(options);
    const TemporaryFolder home;
    const auto lessons = LessonPlan::Named(options.Stops);
    // Prints the diary of the first round only. The others are for finding texts that are cut off.
    const auto rounds =
        options.Languages.empty() ? std::vector<std::string>{"EN", "longest", "AR"} : options.Languages;
    // Without chosen lessons the whole plan counts as one stop. The 1 also keeps the divisions
    // below from dividing by zero.
    const int stops = std::max(1, static_cast<int>(lessons.size()));
    bool isFine = true;
    const auto note = [&](int, bool hasSucceeded) {
        isFine &= hasSucceeded;
        return true;
    };
    // Each chosen lesson is played alone, by a player who has had all lessons before it.
    RunInProcesses(
        static_cast<int>(lessons.size()),
        [&](int stop) {
            const TutorialId lesson = lessons[static_cast<std::size_t>(stop)];
            LeaveAccountFor(lesson, home / options.Stops[static_cast<std::size_t>(stop)], options);
        },
        note);
    const auto play = [&](int job) {
        EndHangAfter(20);
        // Jobs count through the stops first and then the rounds. With 2 stops and 3 rounds, job 3
        // is the second stop in the second round.
        const auto stop = static_cast<std::size_t>(job % stops);
        const std::string& round = rounds[static_cast<std::size_t>(job / stops)];
        const std::string name = lessons.empty() ? "Newcomer" : options.Stops[stop];
        // Each job gets a folder of its own, because the jobs of different rounds would otherwise
        // change the same account. For a chosen lesson it starts as a copy of the prepared one;
        // for the whole plan it starts without one, so the player is new.
        const auto own = home / fmt::format("{}{}", name, job);
        if (!lessons.empty())
            std::filesystem::copy(home / name, own, std::filesystem::copy_options::recursive);
        auto settings = options.ForGame();
        settings.Language = round;
        PlayedGame game(own, options.Seed, std::move(settings));
        if (!options.Pictures.empty()) game.Photographer.emplace(options.Pictures, name + "-" + round);
        LessonInspector inspector(game, options.Pictures, name + "-" + round);
        bool hasAll = false;
        game.Play([&] {
            // Checked here and not before the start, since which list applies depends on the
            // running game's remote values.
            if (!lessons.empty() && !LessonPlan::IsListed(lessons[stop]))
                throw Error("assets/tutorial/Lessons.json doesn't list " + name + ".");
            const auto plan = lessons.empty() ? LessonPlan::OfNewPlayer() : std::vector{lessons[stop]};
            Newcomer newcomer(game, options.Seed, plan);
            newcomer.LetInspect(inspector);
            // Only the whole plan makes the player new, with wishes to fulfil. The first `stops`
            // jobs are those of the first round, whose diary is told.
            hasAll = newcomer.Play(lessons.empty(), job < stops);
        });
        // Comes before the faults on the screen: if both are wrong, this is the one that is
        // raised.
        if (!hasAll) throw Error("That isn't what a new player should get.");
        if (inspector.Faults() > 0) throw Error(fmt::format("{} faults ({})", inspector.Faults(), round));
    };
    if (isFine) RunInProcesses(stops * static_cast<int>(rounds.size()), play, note);
    // The last and longest part only starts if the rest went well. Without chosen lessons it takes
    // each one that has a level, including variants.
    if (isFine) isFine = CloseInLessons(lessons.empty() ? LessonPlan::WithLevel() : lessons, options);
    return isFine ? 0 : 1;
}

}  // namespace ombrik
