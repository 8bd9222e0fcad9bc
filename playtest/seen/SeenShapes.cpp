/*
 * Opens a game with a screen of the given size and language, goes through seven pages of the lobby
 * and sketches each in letters. The account comes from another process, and the Explorer has to
 * come home before the tabs of the main menu can be clicked.
 */
#include "playtest/seen/SeenShapes.h"

#include "framework/screens/MainMenuScreen.h"
#include "platform/core/Error.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/seen/Explorer.h"
#include "playtest/seen/Sketch.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

std::string TellShape(int width, int height, const std::string& language) {
    const TemporaryFolder home;
    if (!RunInProcess([&] { LeaveAccount(home / "12", "12", PlaytestOptions()); }))
        throw Error("There is no account.");
    Photographer::OpenDisplay();
    PlayedGame game(home / "12", 1,
                    {.Width = width, .Height = height, .HasLessons = false, .Language = language});
    Explorer explorer(game);
    explorer.ComeHome();
    std::string text;
    for (const TabId page : {TabId::Root, TabId::IAPShop, TabId::Deck, TabId::Gacha, TabId::Skill,
                             TabId::Boss, TabId::TowerMode}) {
        // Each page gets the same chances, whatever was drawn before it.
        Random::Looks().Seed(1);
        GetOpenMainMenu()->SimulateClickOnTab(page, true);
        game.Hand.Wait(2);
        constexpr int columns = 64;
        // The width must be at least 64, or a letter would have no pixels and the division below
        // would fail. 1280 x 720 gives letters of 20 pixels and 18 rows.
        const int letter = width / columns;
        text += NameOf(page) + "\n" +
                Sketch::OfScreen({}, columns, height / (2 * letter), letter, {0, 0, 0}).ToText();
    }
    return text;
}

}  // namespace ombrik
