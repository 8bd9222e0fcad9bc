/*
 * Finds out whether pages and windows of the lobby keep up with changes that happen meanwhile. The
 * same page is looked at in a game that was running during the change and in one that began with
 * its result, and the differences are told. A look is a text with a line for each visible piece,
 * its place first and then its words, so it can pass between processes and through files;
 * TellDifference reads two such texts and pairs their pieces. The public functions supply the
 * changes: the screen is turned, errands are done, or the network comes back.
 */
#include "playtest/seen/SeenMeanwhile.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <set>
#include <sstream>

#include "framework/BaseGameContext.h"
#include "framework/popups/APopupOpener.h"
#include "framework/popups/Popup.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/screens/ScreenSystem.h"
#include "framework/views/UIService.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/draw/Sprite.h"
#include "platform/scene/Scene.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/Image.h"
#include "platform/ui/Mask.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/ScrollRect.h"
#include "playtest/Processes.h"
#include "playtest/month/Errands.h"
#include "playtest/players/Accounts.h"
#include "playtest/seen/Belongings.h"
#include "playtest/seen/CounterWatch.h"
#include "playtest/seen/Explorer.h"
#include "playtest/seen/Sight.h"
#include "playtest/walks/ChosenStops.h"
#include "playtest/walks/LobbyStops.h"
#include "progression/chests/DailyChestService.h"
#include "progression/quests/ActivityService.h"
#include "progression/quests/QuestSO.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// The stop that Look has to leave before it can open it.
constexpr const char* Home = "PreGameRootCanvasController";

// A text or a picture on the screen.
struct Piece {
    std::string Words;
    Rect Place;

    // Some breathe a little, each since another moment.
    bool IsLike(const Piece& other) const {
        // The middle may move by less than 12 and the size differ by less than 24 in each
        // direction. A piece that lies 11 to the side is the same, one that lies 12 aside is
        // another.
        constexpr float sway = 12;
        const Vec2 middle = Place.Center() - other.Place.Center(), size = Place.Size() - other.Place.Size();
        return Words == other.Words && std::abs(middle.X) < sway && std::abs(middle.Y) < sway &&
               std::abs(size.X) < 2 * sway && std::abs(size.Y) < 2 * sway;
    }
};

// Gives the place of an element on the screen. The transform may flip the element, so the smaller
// and the larger values are sorted out before the rectangle is made.
Rect PlaceOnScreen(const SceneObject& object) {
    const Affine toScreen = ElementFrame::ToScreen(object);
    const Vec2 one = toScreen.Apply({}), other = toScreen.Apply(ElementFrame::Of(object).Area.Size());
    return Rect::Between({std::min(one.X, other.X), std::min(one.Y, other.Y)},
                         {std::max(one.X, other.X), std::max(one.Y, other.Y)});
}

// Walks down the tree and collects the visible texts and pictures that touch the window. An
// inactive or nearly transparent object ends the walk there, so nothing below it is told either.
void FindPieces(const SceneObject& object, Rect window, std::vector<Piece>& pieces) {
    if (!object.IsActive() || ElementFrame::Of(object).Alpha < 0.05f) return;
    const Rect place = PlaceOnScreen(object);
    std::string words;
    // A text goes before a picture on the same object. Names of pictures are put in parentheses,
    // so that they can't be taken for equal words.
    if (const auto text = object.GetComponent<Text>())
        words = Plain(text->GetText());
    else if (const auto image = object.GetComponent<Image>(); image && image->Sprite() &&
                                                              image->Color().A > 0.05f &&
                                                              image->Sprite()->Name() != "Rays")  // they turn
        words = "(" + image->Sprite()->Name() + ")";
    if (!words.empty() && window.Overlaps(place)) pieces.push_back({words, place});
    // What lies below a mask is visible only within it. The window is a copy, so the siblings of
    // the mask are still measured by the old one, and so is the mask itself.
    if (object.GetComponent<Mask>()) window = place;
    for (const auto& child : object.Children()) FindPieces(*child, window, pieces);
}

// A card comes first, then the popup opened last, and the screens of the main menu if neither is
// there.
Ref<SceneObject> OpenedLast() {
    if (const auto card = Scenes::FindFirst<BasePopUp>()) return card->Owner();
    const auto& popups = PopupSystem::Current()->ActivePopups();
    return popups.empty() ? GetOpenMainMenu()->ScreenSystem()->Owner() : popups.back()->Owner();
}

// What is in sight of it, a line for each piece.
std::string TellPieces(const Hand& hand, const std::string& before = "") {
    // Collects the pieces twice, the second time with the lists scrolled to their middle, to reach
    // rows that the first look can't see. A piece that is in sight both times is listed twice,
    // which does no harm, since the comparison pairs pieces one by one.
    const auto last = OpenedLast();
    const Rect screen{0, 0, Display::Size().X, Display::Size().Y};
    std::vector<Piece> pieces;
    FindPieces(*last, screen, pieces);
    for (const auto& list : last->GetComponentsInChildren<ScrollRect>())
        list->SetVerticalNormalizedPosition(0.5f);
    hand.Wait(0.5);
    FindPieces(*last, screen, pieces);
    std::string told;
    // Read depends on this order: four numbers, then the words up to the end of the line.
    for (const auto& [words, place] : pieces)
        told += fmt::format("{} {} {} {} {}{}\n", place.X, place.Y, place.Width, place.Height, before, words);
    return told;
}

struct Happening {
    std::function<void()> Happen;
    double Seconds;  // until everybody has noticed
};
// When the change comes in a look. With LongAgo, Look doesn't cause it, so the caller must have
// done so before.
enum class When { BeforeItOpens, WhileItIsOpen, LongAgo };

std::string Look(PlayedGame& game, const LobbyStop& stop, const Happening& happening, When when) {
    return PlayOn([&] {
        // Equal seeds make random choices come out alike in the looks that are compared.
        Random::Shared().Seed(1);
        Random::Looks().Seed(1);
        game.Witness.HavePatience();
        // Leaves the page for another tab, so that opening the stop really opens it again.
        if (stop.Name == Home)
            GetOpenMainMenu()->SimulateClickOnTab(TabId::Boss, true);  // it is open already
        if (when == When::BeforeItOpens) {
            happening.Happen();
            game.Hand.Wait(happening.Seconds);
        }
        stop.Open();
        game.Hand.Wait(stop.SettlesAfter);
        // The wait after this line is the same in all three cases. If the change takes 3 seconds
        // to be noticed, a page that is open gets them after the change, and one that opens later
        // gets them both before it opens and after it has settled.
        if (when == When::WhileItIsOpen) happening.Happen();
        game.Hand.Wait(happening.Seconds);
        return TellPieces(game.Hand);
    });
}

// All pages, and whatever their buttons open. Each piece says where it was seen.
std::string LookAround(const PlayedGame& game) {
    std::string told;
    const auto look = [&](const std::string& name, const std::function<void()>& open) {
        told += PlayOn([&] {
            Random::Looks().Seed(1);
            open();
            game.Hand.Wait(2);
            // Lists may open at any row, so they are set to the top first; TellPieces then scrolls
            // them to the middle from an equal start.
            for (const auto& list : OpenedLast()->GetComponentsInChildren<ScrollRect>())
                list->SetVerticalNormalizedPosition(1);
            game.Hand.Wait(0.5);
            return TellPieces(game.Hand, name + ": ");
        });
    };
    const auto menu = GetOpenMainMenu();
    for (const TabId page : {TabId::Root, TabId::IAPShop, TabId::Deck, TabId::Gacha, TabId::Skill,
                             TabId::Boss, TabId::TowerMode}) {
        // Clicking on the tab that is already open might not open the page again, so another one
        // is visited first.
        if (page == menu->CurrentTab()) menu->SimulateClickOnTab(TabId::Boss, true);
        game.Hand.Wait(0.5);
        menu->SimulateClickOnTab(page, true);
        game.Hand.Wait(0.5);
        // The page is open by now, so there is nothing left to do before the look.
        look(NameOf(page), [] {});
        for (const auto& button : menu->Owner()->GetComponentsInChildren<PopupOpener>())
            look(std::string(button->GetType().Name()), [&] { button->OpenPopup(); });
    }
    return told;
}

std::vector<Piece> Read(const std::string& text) {
    std::vector<Piece> pieces;
    std::istringstream lines(text);
    // Stops at the first line that doesn't begin with four numbers, which is also how it ends
    // after the last one.
    for (Piece piece; lines >> piece.Place.X >> piece.Place.Y >> piece.Place.Width >> piece.Place.Height;) {
        // Skips the space after the numbers, so "0 0 0 0 Again: x" gives the words "Again: x".
        std::getline(lines >> std::ws, piece.Words);
        pieces.push_back(piece);
    }
    return pieces;
}

std::string TellDifference(const std::string& seen, const std::string& expected) {
    auto pieces = Read(seen), right = Read(expected);
    // Each piece that is seen uses up one like it among the expected. If a picture is there twice
    // but expected once, the second is told as "shows"; what is left of the expected is told as
    // "lacks".
    std::erase_if(pieces, [&](const Piece& piece) {
        const auto same =
            std::ranges::find_if(right, [&](const Piece& other) { return piece.IsLike(other); });
        if (same == right.end()) return false;
        right.erase(same);
        return true;
    });
    std::string text;
    for (const auto& [title, rest] : {std::pair("shows", pieces), {"lacks", right}})
        for (const auto& [words, place] : rest)
            text += fmt::format("    {} {} at {:.0f}, {:.0f}\n", title, words, place.Center().X,
                                place.Center().Y);
    return text;
}

// Compares them with those of a lobby that begins afterwards.
std::string TellDifferences(PlayedGame& game, Explorer& explorer, const std::vector<LobbyStop>& stops,
                            const Happening& happening) {
    // Both looks at each stop are taken before the change happens for good, while the lobby still
    // belongs to the time before it.
    std::vector<std::array<std::string, 2>> seen;
    for (const LobbyStop& stop : stops)
        seen.push_back({Look(game, stop, happening, When::WhileItIsOpen),
                        Look(game, stop, happening, When::BeforeItOpens)});
    happening.Happen();
    game.Hand.Wait(happening.Seconds);
    // A lobby that starts after the change can't have missed it, so its looks serve as the
    // expected ones.
    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
    game.Hand.Wait(5);
    explorer.ComeHome();
    std::string text = fmt::format("{} pages and windows look alike, except:\n", stops.size());
    for (std::size_t i = 0; i < stops.size(); ++i) {
        const auto right = Look(game, stops[i], happening, When::LongAgo);
        // The entries are in the order of the stops, so the same index belongs to the same stop.
        const auto& [open, opened] = seen[i];
        if (const auto told = TellDifference(open, right); !told.empty())
            text += stops[i].Name + ", which was open,\n" + told;
        if (const auto told = TellDifference(opened, right); !told.empty())
            text += stops[i].Name + ", opened later,\n" + told;
    }
    return text;
}

void MakeAccount(const std::filesystem::path& folder) {
    if (!RunInProcess([&] { LeaveAccount(folder, "rich", PlaytestOptions()); }))
        throw Error("There is no account.");
}

}  // namespace

std::string TellTurns() {
    const TemporaryFolder home;
    MakeAccount(home / "rich");
    auto stops = LobbyStops();
    // A list that was scrolled shows the same part of it, not the same things.
    std::erase_if(stops,
                  [](const LobbyStop& stop) { return stop.IsInMotion || stop.Name.starts_with("Shop"); });
    // In a game that begins in one shape, and gets the other one while each of them is open.
    const auto look = [&](const std::string& name, Vec2 first, Vec2 then) {
        // Runs in its own process on a fresh copy of the account, so that neither the looks before
        // nor the other shape leave anything behind.
        const auto play = [&] {
            std::filesystem::copy(home / "rich", home / name, std::filesystem::copy_options::recursive);
            PlayedGame game(home / name, 1,
                            {.Width = static_cast<int>(first.X),
                             .Height = static_cast<int>(first.Y),
                             .HasLessons = false,
                             .Language = "EN"});
            Explorer explorer(game);
            explorer.ComeHome();
            const auto turn = [&] { Display::SetSize(static_cast<int>(then.X), static_cast<int>(then.Y)); };
            // The looks lie beside the copied account, whose folder is called like their prefix:
            // the look at DeckScreen in the turned game goes to "turnedDeckScreen".
            for (const LobbyStop& stop : stops)
                Files::Write(home / (name + stop.Name), Look(game, stop, {turn, 3}, When::WhileItIsOpen));
        };
        if (!RunInProcess(play)) throw Error("The lobby can't be seen.");
    };
    const Vec2 upright{1080, 1920}, wide{1920, 1080};
    std::string text;
    for (const auto& [name, first, then] :
         {std::tuple("Laid down", upright, wide), {"Put up", wide, upright}}) {
        look("turned", first, then);
        // The expected game has the final shape from the start and is "turned" to the same size,
        // so both go through the same steps and waits.
        look("right", then, then);
        text += fmt::format("{}: {} pages and windows look alike, except:\n", name, stops.size());
        for (const LobbyStop& stop : stops) {
            const auto told = TellDifference(Files::Read(home / ("turned" + stop.Name)).value(),
                                             Files::Read(home / ("right" + stop.Name)).value());
            if (!told.empty()) text += stop.Name + "\n" + told;
        }
        // The next round copies the account to the same names, and the copy would fail on files
        // that are already there.
        for (const char* account : {"turned", "right"}) std::filesystem::remove_all(home / account);
    }
    return text;
}

std::string TellDeeds() {
    const TemporaryFolder home;
    MakeAccount(home / "rich");
    PlayedGame game(home / "rich", 1, {.HasLessons = false, .Language = "EN"});
    Explorer explorer(game);
    explorer.ComeHome();
    for (const QuestGroupType type : {QuestGroupType::Daily, QuestGroupType::Weekly})
        for (const auto& quest : GetActivityService()->GetActiveQuestGroupNoRefresh(type)->Quests)
            quest->AddProgression(quest->GoalAmount);
    GetDailyChestService()->EnsureHasChest();
    LookAround(game);  // all that follows is seen for the second time
    explorer.ComeHome();
    CounterWatch counters;
    game.AfterFrame = [&] { counters.Look(); };
    const auto player = Player::Create(PlayerSkill::plain, game.Hand, 1);
    Errands errands(game, *player);
    // What he gets when he does the same again, in the form of what he sees.
    const auto tellGain = [&](const Errands::Errand& errand) -> std::string {
        // Errands with a limit aren't tried a second time.
        if (errand.Rules.Most > 0) return "";
        return PlayOn([&] {
            Random::Shared().Seed(1);
            const Belongings had = ReadBelongings();
            errands.Do(errand.Name);
            std::string told;
            // The four zeros stand for a place, so that a gain passes through Read like a piece.
            // As these places are all equal, only the words decide whether two gains match.
            for (const std::string& gain : Differences(had, ReadBelongings()))
                told += "0 0 0 0 Again: " + gain + "\n";
            return told;
        });
    };
    std::string text;
    std::set<std::string> done;
    // The set of errands already done keeps each from being compared more than once.
    const auto isWanted = [&](const Errands::Errand& errand) {
        return !errand.Rules.AsksServer && !errand.Rules.Play && !done.contains(errand.Name);
    };
    const auto compare = [&](const Errands::Errand& errand) {
        done.insert(errand.Name);
        // Each look waits for what is left until this moment. At 100 the moment is 120, and a look
        // that gets to the wait at 107 waits 13 more. The 20 seconds have to cover the restart and
        // the way home.
        const double moment = Clock::UnscaledTime() + 20;  // for both, since some time is counted down
        const auto look = [&](bool beginsAnew) {
            return PlayOn([&] {
                if (beginsAnew) {
                    BaseGameContext::Instance()->RestartAsync(nullptr).Forget();
                    game.Hand.Wait(5);
                    explorer.ComeHome();
                }
                game.Hand.Wait(moment - Clock::UnscaledTime());
                return LookAround(game) + tellGain(errand);
            });
        };
        // The game that went on is compared with the one that began anew, so "shows" marks what
        // only the running game still has.
        text += errand.Name + counters.Take() + "\n" + TellDifference(look(false), look(true));
    };
    errands.Run(isWanted, compare);
    return text;
}

std::string TellLateAnswers() {
    const TemporaryFolder home;
    MakeAccount(home / "rich");
    // Has to come before the game starts, so that the lobby is built without the network.
    Device::SetInternetReachable(false);
    PlayedGame game(home / "rich", 1, {.HasLessons = false, .Language = "EN"});
    Explorer explorer(game);
    explorer.ComeHome();
    auto stops = LobbyStops();
    KeepChosen(stops, {Home, "BossModeChapterSelectionScreen", "DeckScreen", "GachaScreen",
                       "SkillTreeViewController", "IAPCanvasController", "BuyGemsCanvasController",
                       "PlayerProfilePopup", "LeaderboardPopup", "UISettingsMenuController", "QuestPopup",
                       "DailyChestPopup", "RankPyramidPopup"});
    // Six seconds more than the minute, so that a question and its answer fit in.
    constexpr double nextQuestion = 66;  // the server is asked for events once a minute
    return TellDifferences(game, explorer, stops, {[] { Device::SetInternetReachable(true); }, nextQuestion});
}

}  // namespace ombrik
