/*
 * Plays whole runs with a simulated player and returns, as one text, what was seen in them. Each
 * telling function makes a temporary home, starts a PlayedGame in it and lets a Diarist or an
 * Explorer gather the words. The campaign begins with an empty home, the others with an account
 * that GameWith has made before. One game goes through all runs of a text, so their order matters:
 * each begins with what the runs before it have left.
 */
#include "playtest/seen/SeenRuns.h"

#include <fmt/format.h>

#include <memory>

#include "actions/blessings/BlessingsService.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "board/grid/ScriptableGridData.h"
#include "framework/modes/ModeManager.h"
#include "platform/content/Assets.h"
#include "platform/draw/Camera.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/seen/Diarist.h"
#include "playtest/seen/Explorer.h"
#include "playtest/walks/Photographer.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/Gameplay.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/AccessProcess.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

constexpr int LevelsOfNewPlayer = 12;

// A game with the account with which a plain player begins the first of these levels.
std::unique_ptr<PlayedGame> GameWith(const TemporaryFolder& home, const PlaytestOptions& options) {
    // The account is made in a process of its own, so nothing that this leaves in memory reaches
    // the game started below. Only the files under home pass from one to the other.
    if (!RunInProcess([&] { MakeAccounts(home / "accounts", PlayerSkill::plain, 1, options); }))
        throw Error("There is no account.");
    // The account's folder bears the number of the first level, so Levels must not be empty: {13}
    // leads to accounts/13.
    return std::make_unique<PlayedGame>(home / "accounts" / std::to_string(options.Levels.front()), 1,
                                        PlayedGame::Settings{.HasLessons = false, .Language = "EN"});
}

std::string TellVictoryAndDefeat(const PlaytestOptions& options) {
    // Declared before the game and so destroyed after it: the folder has to outlast the game whose
    // account lies in it.
    const TemporaryFolder home;
    const auto game = GameWith(home, options);
    Photographer::OpenDisplay();  // else nothing on the screen moves
    Diarist player(*game, Diarist::Interest::Screen);
    // Boss and tower have to be chosen before the first PlayAndTell, and both runs below keep the
    // choice.
    player.Boss = options.Boss;
    player.ClimbsTower = options.IsTower;
    player.PlayAndTell("A victory");
    // Lose comes before the run that it concerns, so the victory has to be told first.
    player.Lose();
    player.PlayAndTell("A defeat");
    return player.Text();
}

// What the board tells of each gear and place that there is.
std::string TellAboutPieces(const PlayedGame& game, Explorer& explorer) {
    std::string text;
    for (const auto& grid : Assets::LoadAll<ScriptableGridData>("board/grids")) {
        if (!grid->Asset::Name().starts_with("Showcase")) continue;
        text += PlayOn([&] {
            std::string told;
            GearGridController::Instance()->SpawnGrid(*grid);
            game.Hand.Wait(5);
            // The pegs are asked for after the wait, when the grid has been spawned. Each is
            // tapped where it rests, turned from a place in the world into one on the screen.
            for (const auto& peg : GearGridController::Instance()->GetAllPegs())
                told += explorer.TellTap(Vec2::Of(Camera::Main()->WorldToScreen(peg->RestingPosition())));
            return told;
        });
    }
    return text;
}

}  // namespace

std::string TellCampaign() {
    const TemporaryFolder home;
    PlayedGame game(home / "player", 1, {.HasLessons = false, .Language = "EN"});
    Diarist player(game, Diarist::Interest::Board);
    for (int level = 1; level <= LevelsOfNewPlayer; ++level) {
        // Level 7 is told twice, first lost and then played again in the usual way, so the levels
        // after it are still reached.
        if (level == 7) {  // he has gems to go on for
            player.Lose();
            player.PlayAndTell(fmt::format("Level {}, lost", level));
        }
        const bool isBlessed = level == LevelsOfNewPlayer;
        // The blessings are activated before the last run starts, so they count from its
        // beginning.
        if (isBlessed) GetBlessingsService()->ActivateAllBlessings();
        player.PlayAndTell(fmt::format("Level {}{}", level, isBlessed ? " with all blessings" : ""));
    }
    return player.Text();
}

std::string TellLaterLevels() {
    constexpr int lastLevel = 25;  // from then on the boards come again
    const TemporaryFolder home;
    const auto game = GameWith(home, {.Levels = {LevelsOfNewPlayer + 1}});
    Diarist player(*game, Diarist::Interest::Board);
    for (int level = LevelsOfNewPlayer + 1; level <= lastLevel; ++level)
        player.PlayAndTell(fmt::format("Level {}", level));
    return player.Text();
}

// The run is entered through PlayRun, but all the telling happens in RunBegins, which leaves the
// run by throwing HasSeenEnough. The local type makes sure that the catch below takes nothing
// else: real errors still get out.
std::string TellTouchesInRun(bool isTower) {
    struct HasSeenEnough {};
    const TemporaryFolder home;
    const auto game = GameWith(home, {.Levels = {LevelsOfNewPlayer + 1}});
    Explorer explorer(*game);
    const auto player = Player::Create(PlayerSkill::plain, game->Hand, 1);
    player->ClimbsTower = isTower;
    std::string text;
    const auto end = [&](const char* title, const std::function<void()>& reach) {
        // Reaching the end and telling it happen in the same PlayOn, with a wait between them, so
        // that the Explorer meets the screen that has come up by then.
        text += title + PlayOn([&] {
                    reach();
                    game->Hand.Wait(5);
                    return explorer.TellRun();
                });
    };
    player->RunBegins = [&] {
        if (!isTower) text = TellAboutPieces(*game, explorer);
        text += explorer.TellRun();
        if (isTower) throw HasSeenEnough();  // it was lost there already
        end("A victory\n", [] {
            // Access is needed for the cheat and has to be taken away before TellRun looks at the
            // screen.
            AccessProcess::Trust();
            const int fights = GameProgressManager::Instance()->FightCount();
            ModeManager::Instance()->CurrentMode().As<Gameplay>()->CheatWinWave(fights);
            AccessProcess::SetAccess(false);  // no player sees the developers' buttons
        });
        end("A defeat\n", [&] {
            PurchaseShopController::OpenShop()->Close(true);
            game->Hand.Wait(5);
            const auto stats = GameWorldStatsManager::Instance();
            // The damage equals all the health that is left, so this one blow is enough however
            // the fights before went.
            stats->TakeDamage(stats->CurrentHealth());
        });
        throw HasSeenEnough();
    };
    try {
        player->PlayRun();
    } catch (const HasSeenEnough&) {
    }
    return text;
}

std::string TellBossRuns() { return TellVictoryAndDefeat({.Levels = {1}, .Boss = "Wolf"}); }
std::string TellTowerRuns() { return TellVictoryAndDefeat({.Levels = {1}, .IsTower = true}); }

}  // namespace ombrik
