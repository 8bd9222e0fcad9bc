/*
 * Lets players with two random fingers loose on copies of prepared accounts, each in a process of
 * its own. PlayFingers makes the accounts, then gives each job a folder, a level and a seed. In
 * each frame of Play the fingers send their input, the hand lets the game simulate the frame, and
 * the referee compares the result with what it saw in the frame before. A broken rule is thrown as
 * an Error, and a job that fails prints the command that repeats it.
 */
#include "playtest/players/Fingers.h"

#include <fmt/format.h>

#include <algorithm>

#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/modules/GearPurchaseModule.h"
#include "common/utility/MiscUtility.h"
#include "framework/notifications/NotificationService.h"
#include "framework/notifications/Notifications.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/ui/controls/Selectable.h"
#include "playtest/Processes.h"
#include "playtest/lessons/LessonSight.h"
#include "playtest/lessons/Newcomer.h"
#include "playtest/players/Accounts.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/Gameplay.h"
#include "trials/ChildProcess.h"
#include "trials/TemporaryFolder.h"
#include "tutorial/pointing/Fingertip.h"

namespace ombrik {

namespace {

constexpr double Minutes = 5;

// A finger that presses, drags and is lifted at random.
class Finger {
public:
    Finger(int touch, Random& random) : _touch(touch), _random(random) {}

    // Acts again after one to eight frames. A lifted finger can only press. One that is down moves
    // two times out of three and is otherwise lifted, and one lift in twenty is a cancelled touch
    // instead of a release.
    void Move() {
        if (--_patience > 0) return;
        _patience = 1 + _random.Below(8);
        if (!std::exchange(_isDown, true)) return Input::Press(Target(), _touch);
        if (_random.Below(3) > 0) return Input::Move(Target(), _touch);
        _isDown = false;
        _random.Below(20) == 0 ? Input::Cancel(_touch) : Input::Release(_touch);
    }

private:
    // Often the same place as before, or that of the other finger.
    Vec2 Target() {
        // Static, so that both fingers share it. One time in three it is kept, which leads to
        // repeated taps on one spot and to both fingers on the same object.
        static Vec2 last;
        if (_random.Below(3) > 0) last = Somewhere();
        return last;
    }
    Vec2 Somewhere() {
        const Vec2 screen = Display::Size();
        // Aims at gears or usable controls, half of the time each. One time in eight, or if there
        // are no such objects, any point of the screen will do.
        const auto objects = _random.Below(2) ? ObjectsOf<GearController>() : Controls();
        if (objects.empty() || _random.Below(8) == 0)
            return {_random.Float(0, screen.X), _random.Float(0, screen.Y)};
        return PlaceOnScreen(*MiscUtility::GetRandom(objects, _random));
    }
    template <class T>
    static std::vector<Ref<SceneObject>> ObjectsOf() {
        std::vector<Ref<SceneObject>> objects;
        for (const auto& component : Scenes::FindAll<T>()) objects.push_back(component->Owner());
        return objects;
    }
    static std::vector<Ref<SceneObject>> Controls() {
        auto controls = ObjectsOf<Selectable>();
        std::erase_if(controls, [](const auto& control) {
            return !control->template GetComponent<Selectable>()->IsInteractable();
        });
        return controls;
    }

    const int _touch;
    // Shared with the other finger and the turns of the screen, so the order of the calls decides
    // who draws which number. Another draw anywhere changes all that follow for the same seed.
    Random& _random;
    int _patience = 0;
    bool _isDown = false;
};

// Changes the shape of the screen at any moment.
void TurnScreen(Random& random) {
    constexpr std::pair<int, int> shapes[] = {
        {720, 1280}, {1080, 2340}, {1536, 2048}, {1280, 720}, {1000, 1000}};
    const auto [width, height] = shapes[random.Below(std::size(shapes))];
    Display::SetSize(width, height);
}

// Checks the rules of the run in each frame, and raises an Error if one is broken.
class Referee : public Object {
    DESCRIBED_CLASS(Referee, Object)

public:
    Referee() {
        const auto bus = GetNotificationService();
        bus->Subscribe(NotificationGameplay::WaveStarted, this, &Referee::WaveStarted);
        bus->Subscribe(NotificationGameplay::WaveFinished, this, &Referee::WaveFinished);
    }

    bool IsRunOn() const {
        const auto run = Scenes::FindFirst<Gameplay>();
        return run && run->IsActive();
    }
    void Watch() {
        // The notification only sets the flag; the Error is raised here, in the loop of the
        // player.
        if (_hasTwoFights) throw Error("A second fight has begun beside the first.");
        const auto phase = GameStateManager::Instance();
        const bool isShopping = phase && phase->CurrentGameState() == GameState::Store;
        const int coins = isShopping ? GameWorldStatsManager::Instance()->Coins() : 0;
        // Outside of the shop the coins count as 0, so entering it with 50 looks like earning 50.
        // The check below therefore needs two shop frames in a row. There, going from 30 to 45
        // coins must be explained by a gear worth 15 that has just gone, or by a lesson.
        const int earned = coins - std::exchange(_coins, coins);
        // The exchange stands first because it must run in each frame, whatever the other
        // conditions say.
        if (std::exchange(_isShopping, isShopping) && isShopping && earned > 0 && !IsSale(earned) &&
            !IsOfLesson(earned))
            throw Error(fmt::format("{} coins have come from nowhere.", earned));
        // The list is renewed only after the check, as IsSale needs the gears and prices of the
        // frame before.
        _gears.clear();
        if (!isShopping) return;
        for (const auto& gear : Scenes::FindAll<GearController>()) {
            if (gear->IsEnabled()) _gears.emplace_back(gear, gear->PurchaseModule().SellValue());
        }
    }

private:
    void WaveStarted(NotificationEventData) {
        const auto run = Scenes::FindFirst<Gameplay>();
        // Two starts in the same run without a finish between them are two fights. A new run may
        // start while the old one never finished its wave.
        _hasTwoFights = _fighting && _fighting == run;
        _fighting = run;
    }
    void WaveFinished(NotificationEventData) { _fighting = nullptr; }
    // Lessons give coins for what the player shall buy.
    static bool IsOfLesson(int earned) { return earned <= 60 && LessonSight::Now().Lesson; }
    bool IsSale(int earned) const {
        return std::ranges::any_of(_gears, [&](const auto& gear) {
            return gear.second == earned && (!gear.first || !gear.first->IsEnabled());
        });
    }

    Ref<Gameplay> _fighting;
    bool _hasTwoFights = false, _isShopping = false;
    int _coins = 0;
    // The gears of the last frame, each with the price of its sale.
    std::vector<std::pair<Ref<GearController>, int>> _gears;
};
DESCRIBE(Referee)

void Play(const std::filesystem::path& home, int seed, const PlaytestOptions& options) {
    auto settings = options.ForGame();
    if (!options.Pictures.empty())
        settings.Photographer.emplace(options.Pictures, fmt::format("Fingers{}", seed));
    PlayedGame game(home, seed, std::move(settings));
    Random random(static_cast<std::uint64_t>(seed));
    Finger left(0, random), right(1, random);
    Referee referee;
    game.Play([&] {
        // Five minutes of game time are about 18,000 frames, so Escape is pressed some 30 times
        // and the screen changes its shape some 20 times.
        for (double time = 0; time < Minutes * 60; time += Hand::Frame) {
            left.Move();
            right.Move();
            if (random.Below(600) == 0) Input::RunScript("key Escape");
            if (random.Below(900) == 0) TurnScreen(random);
            game.Hand.Wait(Hand::Frame);
            referee.Watch();
            // A player can't leave the lobby with an incomplete deck, or during a lesson that random touches don't
            // follow.
            if (!referee.IsRunOn() || LessonSight::Now().Lesson) game.Witness.HavePatience();
        }
        if (options.Walk.empty()) return;
        // The random fingers may still be down and the screen may have any shape, so both are put
        // in order before the lessons are played.
        for (const int touch : {0, 1}) Input::Cancel(touch);
        Display::SetSize(options.Width, options.Height);
        LearnEverything(game, seed);
    });
}

}  // namespace

int PlayFingers(const PlaytestOptions& options) {
    const TemporaryFolder home;
    const auto levelOf = [&](int job) {
        if (!options.Walk.empty()) return 1;
        // The jobs take the levels in turn: with levels 1, 10 and 20, job 4 gets the second, 10.
        return options.Levels[static_cast<std::size_t>(job) % options.Levels.size()];
    };
    if (!RunInProcess([&] { MakeAccounts(home / "accounts", PlayerSkill::plain, 1, options); })) return 1;
    bool isFine = true;
    RunInProcesses(
        options.Fingers,
        [&](int job) {
            EndHangAfter(20);
            // Several jobs can start from the same account, so each plays on a copy and leaves the
            // prepared one unchanged.
            const auto own = home / fmt::format("player{}", job);
            std::filesystem::copy(home / "accounts" / std::to_string(levelOf(job)), own,
                                  std::filesystem::copy_options::recursive);
            Play(own, options.Seed + job, options);
        },
        [&](int job, bool hasSucceeded) {
            // A single finger job has number 0, so its seed is the printed one, and the only level
            // given is its level.
            if (!hasSucceeded)
                fmt::print("tools/playtest {}--fingers 1 --levels {} --seed {}\n",
                           options.Walk.empty() ? "" : "--walk newcomer ", levelOf(job), options.Seed + job);
            return isFine = hasSucceeded;
        });
    if (isFine) fmt::print("{} players with two fingers broke nothing.\n", options.Fingers);
    return isFine ? 0 : 1;
}

}  // namespace ombrik
