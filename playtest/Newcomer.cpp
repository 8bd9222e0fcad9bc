/*
 * Lets a simulated player learn lessons by tapping through runs and lobby, and tells by the exit
 * code whether he got what he should. With lessons named, one round of processes leaves an account
 * for each in a folder of its own, and a second round plays on from those folders. With none
 * named, a single player begins from nothing. While he plays, the diary watches the game's frames,
 * and each visit to the lobby gives the unfulfilled wishes another try.
 */
#include "playtest/Newcomer.h"

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "commerce/chains/ChainedOfferPopup.h"
#include "commerce/chains/EventButton.h"
#include "commerce/prices/PurchaseButton.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/widgets/AccessControlButton.h"
#include "items/gears/Gear.h"
#include "modes/tower/TowerModeService.h"
#include "persistence/PlayerLevel.h"
#include "platform/core/Clock.h"
#include "platform/scene/Scene.h"
#include "platform/ui/BackKey.h"
#include "platform/ui/Button.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/EventSystem.h"
#include "playtest/Accounts.h"
#include "playtest/Collector.h"
#include "playtest/LessonDiary.h"
#include "playtest/LessonPlan.h"
#include "playtest/Processes.h"
#include "progression/battlepass/views/BattlePassPopup.h"

namespace ombrik {

namespace {

// Plays runs and lobby visits in turn. The diary decides what has been learnt, the wishes what has
// been tried, and the two together when to stop.
class Newcomer {
public:
    Newcomer(PlayedGame& game, int seed, std::vector<TutorialId> lessons)
        : _game(game),
          _hand(game.Hand),
          _player(Player::Create(PlayerSkill::good, game.Hand, seed)),
          _diary(game.Hand, std::move(lessons)) {
        // The game keeps a pointer to this object, so no frame may be stepped once it is gone. The
        // diary thus sees frames during runs and waits too, not just between taps.
        game.AfterFrame = [this] { _diary.Watch(); };
    }

    // Until he has learnt all and tried all.
    bool Play(bool isNew) {
        // Bounds the loop for a player who never learns everything. What is still lacking then
        // shows in the result below.
        constexpr int mostRuns = 30;
        int runs = 0;
        // A prepared account may learn its lesson in the lobby without any run, so it looks there
        // first. A new player starts with a run.
        if (!isNew) LookAround();
        while (runs < mostRuns && !(_diary.HasLearntAll() && (!isNew || HasTriedAll()))) {
            _game.Witness.ExpectRun();
            _player->PlayRun();
            LookAround();
            Collector().Spend(++runs);
        }
        for (const Wish& wish : _wishes) {
            if (isNew && !wish.IsFulfilled) fmt::print("He never {}: {}.\n", wish.Name, wish.Obstacle);
        }
        // Print stands first so that it runs even when a wish is left over. The wishes count for a
        // new player alone.
        return _diary.Print(isNew) && (!isNew || HasTriedAll());
    }

private:
    // What no lesson leads to. Each tries it, and tells what was in the way; nothing if it was done.
    struct Wish {
        // Completes a sentence that begins with "He" or "He never", so it has to be in the past
        // tense.
        const char* Name;
        std::string (Newcomer::*Try)();
        // Stands until the first try, and is what gets printed if there never was one.
        std::string Obstacle = "he never came home";
        bool IsFulfilled = false;
    };
    bool HasTriedAll() const { return std::ranges::all_of(_wishes, &Wish::IsFulfilled); }

    void LookAround() {
        Settle();
        _diary.NoteLobbyVisit();
        for (Wish& wish : _wishes) {
            // Asked again for each wish, since the one before may have played a run and not ended
            // at home. A wish that failed is tried again at the next visit.
            if (wish.IsFulfilled || !IsHome()) continue;
            wish.Obstacle = (this->*wish.Try)();
            wish.IsFulfilled = wish.Obstacle.empty();
            if (wish.IsFulfilled)
                fmt::print("He {} after {:.0f} minutes.\n", wish.Name, Clock::UnscaledTime() / 60);
            std::fflush(stdout);
            Settle();
        }
        // The gears' page may still be open from its wish, so he goes back before he spends or
        // plays.
        if (IsHome()) Tap(GetOpenMainMenu()->Owner()->FindBelow("HomeTab"));
    }

    static bool IsHome() {
        const auto phase = GameStateManager::Instance();
        return phase && phase->CurrentGameState() == GameState::Pregame;
    }
    // Until the lobby presents nothing more.
    void Settle() {
        if (!IsHome()) return;
        // Comes home at least once, even with no popup open. Nothing limits the rounds but the
        // popups running out.
        do _player->ComeHome();
        while (!PopupSystem::Current()->IsEmpty());
    }
    static bool IsOpen(const Ref<SceneObject>& entry) {
        // A control without an AccessControlButton has no lock, so being active is enough.
        const auto access = entry->GetComponent<AccessControlButton>();
        return entry->IsActiveInHierarchy() && (!access || access->HasAccess());
    }
    // Only what lies open can be tapped.
    void Tap(const Ref<SceneObject>& control) {
        // Aims at the middle, so a control of 200 by 80 is tapped at 100, 40 of its own area,
        // carried over to the screen. The first thing hit there has to belong to the control.
        // Otherwise something covers it, and the error names what.
        const Vec2 middle = ElementFrame::Of(*control).Area.Size() * 0.5f;
        const auto hits = EventSystem::RaycastAll(ElementFrame::ToScreen(*control).Apply(middle));
        if (hits.empty() || !hits.front()->IsBelow(*control))
            throw Error(fmt::format("{} can't be tapped: {} lies there.", control->Name(),
                                    hits.empty() ? "nothing" : hits.front()->Name()));
        _hand.Tap(*control);
        _hand.Wait(1);
    }

    std::string LookAtGears() {
        const auto tab = GetOpenMainMenu()->Owner()->FindBelow("GearsTab");
        if (!IsOpen(tab)) return "the page stays locked";
        Tap(tab);
        Settle();
        // An open page isn't enough: the wish is fulfilled when the diary has the lesson that
        // belongs to it.
        const bool isAll = _diary.HasLearnt(TutorialId::Dummy);
        return isAll ? "" : "nothing told him what a training dummy is";
    }

    std::string TakeChainStep() {
        const auto badge = Scenes::FindFirst<EventButton>();
        if (!badge) return "no chain of offers is there";
        Tap(badge->Owner());
        const auto popup = Popup::TryGetActive<ChainedOfferPopup>();
        if (!popup) return "its badge opens nothing";
        // A first step that is bought already is left alone and counts as taken. The state is read
        // again after the tap, as the tap alone proves nothing.
        if (popup->GetStateForIndex(0) != ChainedOfferButton::State::Bought)
            Tap(popup->GetFirstButton()->PurchaseButtonComponent()->Owner());
        const bool isTaken = popup->GetStateForIndex(0) == ChainedOfferButton::State::Bought;
        _hand.Wait(2);
        // Closed whether or not the step was taken, so that the popup doesn't cover what the next
        // wish taps.
        Tap(popup->Owner()->FindBelow("CloseButton"));
        return isTaken ? "" : "the free step isn't his";
    }

    std::string OpenPass() {
        const auto entry = GetOpenMainMenu()->Owner()->FindBelow("SeasonPass");
        if (!IsOpen(entry)) return "it stays locked";
        Tap(entry);
        Settle();
        return _diary.HasLearnt(TutorialId::MainBattlePassInfo) ? "" : "nothing told him what it is";
    }

    std::string ClimbTower() {
        if (!IsOpen(GetOpenMainMenu()->Owner()->FindBelow("Tower"))) return "it stays locked";
        // Set for this run alone and taken back after it, because Play uses the same player for
        // its own runs.
        _player->ClimbsTower = true;
        _game.Witness.ExpectRun();
        _player->PlayRun();
        _player->ClimbsTower = false;
        return GetTowerModeService()->Save().BestFloorReached > 0 ? "" : "he fell on the first floor";
    }

    PlayedGame& _game;
    Hand& _hand;
    std::unique_ptr<Player> _player;
    LessonDiary _diary;
    // The order here is the order in which they are tried at each visit.
    std::vector<Wish> _wishes{{"looked at his gears", &Newcomer::LookAtGears},
                              {"took the free step of a chain", &Newcomer::TakeChainStep},
                              {"opened the season's pass", &Newcomer::OpenPass},
                              {"climbed a floor of the tower", &Newcomer::ClimbTower}};
};

std::vector<TutorialId> ReadLessons(const std::vector<std::string>& names) {
    std::vector<TutorialId> lessons;
    for (const std::string& name : names) {
        // A misspelt name ends the program's work here, before any process has started. No names
        // at all give an empty list, which stands for the new player.
        const auto id = EnumFromName<TutorialId>(name);
        if (!id) throw Error(fmt::format("There is no lesson {}.", name));
        lessons.push_back(*id);
    }
    return lessons;
}

}  // namespace

int PlayNewcomer(const PlaytestOptions& options) {
    const TemporaryFolder home;
    const auto lessons = ReadLessons(options.Stops);
    bool isFine = true;
    const auto note = [&](int, bool hasSucceeded) {
        // One failure sticks, whatever comes after it.
        isFine &= hasSucceeded;
        return true;
    };
    // Both rounds must agree on this: the account left for stop 2 is the one that the game of stop
    // 2 opens. For a new player nothing is put there beforehand.
    const auto folderOf = [&](int stop) { return home / std::to_string(stop); };
    // Each lesson alone begins with an account that knows all those before it.
    RunInProcesses(
        static_cast<int>(lessons.size()),
        [&](int stop) {
            const TutorialId lesson = lessons[static_cast<std::size_t>(stop)];
            LeaveAccount(folderOf(stop), LessonPlan::LevelOf(lesson), {lesson}, options);
        },
        note);
    const auto play = [&](int stop) {
        // Twenty minutes of real time, after which the signal ends the process unless something
        // handles it. It works even where no check between frames is reached.
        alarm(1200);  // for a frame that never ends
        auto settings = options.ForGame();
        const std::string name = lessons.empty() ? "Newcomer" : options.Stops[static_cast<std::size_t>(stop)];
        if (!options.Pictures.empty()) settings.Photographer.emplace(options.Pictures, name);
        PlayedGame game(folderOf(stop), options.Seed, std::move(settings));
        bool hasAll = false;
        game.Play([&] {
            // A prepared account answers only for its own lesson, a new player for the whole plan.
            const auto own = lessons.empty() ? LessonPlan::OfNewPlayer()
                                             : std::vector{lessons[static_cast<std::size_t>(stop)]};
            hasAll = Newcomer(game, options.Seed, own).Play(lessons.empty());
        });
        if (!hasAll) throw Error("That isn't what a new player should get.");
    };
    // Three lessons make three stops, and none still makes one, for the new player. If an account
    // couldn't be prepared, nothing is played.
    if (isFine) RunInProcesses(std::max(1, static_cast<int>(lessons.size())), play, note);
    return isFine ? 0 : 1;
}

}  // namespace ombrik
