/*
 * Draws rough pictures in letters of what the screen shows during runs and of the boards at their
 * start. For the runs, a Sketcher looks at the game after each frame and keeps one sketch of each
 * phase or popup, set side by side in strips. Each of these runs has a process of its own and
 * hands its text back through a file. The boards are all spawned one after the other within a
 * single run.
 */
#include "playtest/seen/SeenScreens.h"

#include <fmt/format.h>

#include <set>
#include <utility>
#include <vector>

#include "battlefield/stage/GameStateManager.h"
#include "board/grid/GearGridController.h"
#include "board/grid/ScriptableGridData.h"
#include "platform/content/Assets.h"
#include "platform/data/Enumeration.h"
#include "platform/data/Random.h"
#include "platform/data/Split.h"
#include "platform/draw/Camera.h"
#include "platform/draw/Display.h"
#include "platform/scene/SceneObject.h"
#include "platform/system/Files.h"
#include "playtest/PlayedGame.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Player.h"
#include "playtest/seen/Sketch.h"
#include "playtest/walks/Photographer.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

class Sketcher {
public:
    // Called after each frame. A popup hides the phase below it, so its name goes first. The time
    // starts again from zero whenever the sight changes.
    void Watch() {
        const auto phase = GameStateManager::Instance();
        if (!phase || GameStateManager::IsLobby(phase->CurrentGameState())) return;
        const auto popup = Player::TopPopup();
        const GameState state = phase->CurrentGameState();
        const std::string sight = popup ? popup->Name() : NameOf(state);
        if (std::exchange(_sight, sight) != sight) _seconds = 0;
        const double before = std::exchange(_seconds, _seconds + Hand::Frame);
        // Measured by the phase even when a popup lies over it, so a popup during combat also has
        // to stay for 4 seconds.
        const double untilItStands = state == GameState::Combat ? 4 : 1;
        // True only in the one frame in which the time passes the limit. The insertion comes last,
        // so a sight that vanishes too early isn't marked as seen and gets another chance.
        if (before > untilItStands || _seconds <= untilItStands || !_seen.insert(sight).second) return;
        constexpr int width = 24;
        // A letter stands for 24 pixels across and 48 down, hence the half of Y below: 1080 x 2400
        // pixels become 45 columns and 50 rows.
        const Vec2 size = Display::Size() / width;
        AddToList(_names, sight, ", ");
        _strip.Add(
            Sketch::OfScreen({}, static_cast<int>(size.X), static_cast<int>(size.Y / 2), width, {0, 0, 0}));
        constexpr int inStrip = 4;
        if (_seen.size() % inStrip == 0) EndStrip();
    }
    // Writes the names above their sketches and empties both for the next strip. It has to be
    // called once more after the run, for a last strip of fewer than four; when nothing is waiting
    // it adds nothing.
    void EndStrip() {
        if (_names.empty()) return;
        _text += std::exchange(_names, {}) + "\n" + std::exchange(_strip, {}).ToText();
    }
    const std::string& Text() const { return _text; }

private:
    std::string _sight, _names, _text;
    double _seconds = 0;
    std::set<std::string> _seen;
    Sketch _strip;
};

}  // namespace

std::string TellScreensOfRuns() {
    std::string text;
    for (const PlaytestOptions& options : {PlaytestOptions{.Levels = {20}},
                                           {.Levels = {1}, .Boss = "Wolf"},
                                           {.Levels = {1}, .IsTower = true}}) {
        const TemporaryFolder home;
        const auto play = [&] {
            PlayedGame game(home / "accounts" / std::to_string(options.Levels.front()), 1,
                            {.HasLessons = false, .Language = "EN"});
            Photographer::OpenDisplay();
            Sketcher sketcher;
            game.AfterFrame = [&] { sketcher.Watch(); };
            const auto player = Player::Create(PlayerSkill::plain, game.Hand, 1);
            player->Boss = options.Boss;
            player->ClimbsTower = options.IsTower;
            player->PlayRun();
            sketcher.EndStrip();
            // The process ends with its memory, so the text goes into the shared temporary folder,
            // from where it is read below.
            Files::Write(home / "text", sketcher.Text());
        };
        // The run starts only if the accounts were made, as it opens the folder that they leave.
        if (!RunInProcess([&] { MakeAccounts(home / "accounts", PlayerSkill::plain, 1, options); }) ||
            !RunInProcess(play))
            throw Error("The run has failed.");
        text += Files::Read(home / "text").value();
    }
    return text;
}

std::string TellBoards() {
    struct HasSeenEnough {};
    const TemporaryFolder home;
    PlayedGame game(home / "account", 1, {.HasLessons = false, .Language = "EN"});
    Photographer::OpenDisplay();
    const auto player = Player::Create(PlayerSkill::plain, game.Hand, 1);
    std::string text;
    player->RunBegins = [&] {
        for (const auto& grid : Assets::LoadAll<ScriptableGridData>("board/grids")) {
            // Seeded anew for each grid, so that a board's picture doesn't depend on how many
            // boards came before it.
            Random::Shared().Seed(1);
            Random::Looks().Seed(1);
            GearGridController::Instance()->SpawnGrid(*grid);
            game.Witness.HavePatience();
            game.Hand.Wait(2);
            constexpr int width = 14, columns = 51, rows = 15;
            const Vec3 board = GearGridController::Instance()->Owner()->Position();
            const Vec2 middle = Vec2::Of(Camera::Main()->WorldToScreen(board));
            // Rows are twice as high as columns are wide, so half the height is rows times width:
            // the corner lies 357 pixels left of the board's middle and 210 above it, for a sketch
            // of 714 x 420.
            const Vec2 corner = middle - Vec2{columns / 2.0f, rows} * static_cast<float>(width);
            text += grid->Asset::Name() + "\n" + Sketch::OfScreen(corner, columns, rows, width, {}).ToText();
        }
        throw HasSeenEnough();
    };
    try {
        player->PlayRun();
    } catch (const HasSeenEnough&) {
    }
    return text;
}

}  // namespace ombrik
