/*
 * Walks through the debug tools of a game as a user with a mouse would, and collects what looks or
 * works wrong. WalkThroughDebugTools joins the two lists of stops, prepares one account and gives
 * each stop a process of its own with a copy of that account, so what a stop changes can't reach
 * another. There a Developer is handed to the stop's Visit, which presses controls by their label,
 * checks the game's state with Expect and has Look examine the screens. Complaints gather in the
 * Developer; any of them fails the process, and failed processes decide the exit code.
 */
#include "playtest/walks/DebugWalk.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <set>

#include "actions/blessings/BlessingsService.h"
#include "battlefield/stage/GameStateManager.h"
#include "board/gear/GearController.h"
#include "board/grid/GearGridController.h"
#include "board/grid/GearPeg.h"
#include "common/localization/Localization.h"
#include "debug/menu/ACheatModule.h"
#include "debug/menu/CheatMenu.h"
#include "debug/options/DebugOptionsPanel.h"
#include "debug/simulator/SimulatorScreen.h"
#include "debug/tools/EditorMenuChapterSelectionController.h"
#include "debug/tools/EditorMenuLevelSelectionController.h"
#include "debug/tools/GearShopCheat.h"
#include "framework/Realtime.h"
#include "framework/popups/PopupSystem.h"
#include "framework/screens/UIManager.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "modes/boss/BossModeService.h"
#include "modes/boss/BossSave.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/Text.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/Slider.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/players/Player.h"
#include "playtest/walks/ChosenStops.h"
#include "playtest/walks/ContactSheet.h"
#include "playtest/walks/ScreenFaults.h"
#include "progression/quests/views/QuestPopup.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/generation/ChaptersProgressionSettings.h"
#include "run/generation/FightDetail.h"
#include "run/generation/ProgressService.h"
#include "run/shop/PurchaseShopController.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/SdkDebugger.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// A developer who uses the tools with a mouse: presses what has a certain text, and scrolls to it if necessary.
class Developer {
public:
    Developer(PlayedGame& game, const PlaytestOptions& options) : _game(game), _options(options) {}

    // Presses a button, a toggle or a list, found by its text or the name of its object, in one section of the menu or
    // anywhere.
    void Press(const std::string& label, const std::string& section = {}) { PressOn(*Get(label, section)); }
    // Chooses an entry of a list.
    void Choose(const std::string& list, int entry, const std::string& section = {}) {
        // The list has to be open before its entries can be looked up. They are searched below the
        // owner of the CheatMenu, wherever the control itself stands. Entry 2 is child 3 of
        // Content.
        Press(list, section);
        const auto opened = Scenes::FindFirst<CheatMenu>()->Owner()->Find("List");
        PressOn(*opened->FindBelow("Content")->Child(entry + 1));  // the first child is a template
    }
    void SetSlider(const std::string& section, int index, float part) {
        const auto slider = SectionOf(section)->GetComponentsInChildren<Slider>().at(index);
        // Scrolling comes first, since it moves the line, and ToScreen has to see where the line
        // ends up.
        _game.Hand.BringIntoView(*slider->Owner());
        const SceneObject& line = *slider->Owner()->Find("HandleArea");
        const Vec2 size = ElementFrame::Of(line).Area.Size();
        _game.Hand.TapAt(ElementFrame::ToScreen(line).Apply({size.X * part, size.Y / 2}));
        _game.Hand.Wait(0.2);
    }
    void Type(const std::string& field, const std::string& text, const std::string& section = {}) {
        Press(field, section);
        // Eight backspaces are enough for a field of up to eight letters, so the new text replaces
        // the old one rather than following it.
        for (int letter = 0; letter < 8; ++letter)
            Input::PressKey(KeyCode::Backspace), Input::ReleaseKey(KeyCode::Backspace);
        Input::Type(text);
        _game.Hand.Wait(0.5);
    }
    void Wait(double seconds) { _game.Hand.Wait(seconds); }
    void Carry(const SceneObject& gear, const SceneObject& peg) {
        _game.Hand.Carry(Vec2::Of(gear.Position()), Vec2::Of(peg.Position()));
        _game.Hand.Wait(0.5);
    }
    // Checks before each wait of 0.1 seconds and gives up after 301 of them, about 30 seconds. The
    // Error leaves the stop's Visit, so the steps after it are skipped, whereas a failed Expect
    // only notes a fault and goes on.
    void WaitFor(const std::string& what, const std::function<bool()>& hasHappened) {
        for (int tries = 0; !hasHappened(); ++tries) {
            if (tries > 300) throw Error("Nothing happens: " + what);
            _game.Hand.Wait(0.1);
        }
    }
    void Expect(const std::string& what, bool isSo) {
        if (!isSo) Complain(what);
    }

    // Looks for faults below that object in each shape of the screen, and takes a picture.
    void Look(const std::string& name, const SceneObject& root) {
        ContactSheet sheet;
        for (const Shape shape : shapes) {
            // The display opens anew for every shape, and the short wait lets the game take up the
            // new size before faults are sought.
            Display::Open({.Width = shape.Width, .Height = shape.Height, .IsHeadless = true});
            _game.Hand.Wait(0.1);
            // The shape is part of the message, so a fault seen in two shapes counts as two.
            for (const auto& fault : FindScreenFaults(root))
                Complain(fmt::format("{} ({}x{}): {}", name, shape.Width, shape.Height, fault));
            sheet.Add(Display::LastFrame());
        }
        if (!_options.Pictures.empty()) sheet.Save(_options.Pictures / (name + ".png"));
        // Goes back to the first shape, so that the presses after a look meet the same layout
        // whichever shape came last.
        Display::Close();
        Display::SetSize(shapes[0].Width, shapes[0].Height);
        _game.Hand.Wait(0.1);
    }

    int Faults() const { return static_cast<int>(_faults.size()); }
    void Complain(const std::string& fault) {
        if (!_faults.insert(fault).second) return;
        fmt::print("{}\n", fault);
    }

private:
    static constexpr Shape shapes[] = {{720, 1280}, {1080, 2340}, {1536, 2048}, {1280, 720}};

    // Finds a section by its module's title, and returns null if no window has it; Get turns that
    // into an Error.
    static Ref<SceneObject> SectionOf(const std::string& title) {
        for (const auto& section : Scenes::FindAll<Cheat::Window>())
            if (section->Module()->Title() == title) return section->Owner();
        return nullptr;
    }
    // Looks for a control in two rounds. An object with that name wins over a text; for a text,
    // the control around it is taken, or else one below the text's parent, as when a label stands
    // beside its toggle. Both rounds take the first fit, so a label that occurs more than once
    // needs a section.
    static Ref<SceneObject> Get(const std::string& label, const std::string& section) {
        const auto root = section.empty() ? nullptr : SectionOf(section);
        // A missing section must not fall back to the whole scene, where a control of the same
        // name could be pressed instead.
        if (!root && !section.empty()) throw Error("There is no section " + section);
        for (const auto& control :
             root ? root->GetComponentsInChildren<Selectable>() : Scenes::FindAll<Selectable>())
            if (control->Owner()->Name() == label) return control->Owner();
        for (const auto& text : root ? root->GetComponentsInChildren<Text>() : Scenes::FindAll<Text>()) {
            if (text->GetText() != label) continue;
            if (const auto around = text->Owner()->GetComponentInParent<Selectable>()) return around->Owner();
            if (const auto beside = text->Owner()->Parent()->GetComponentInChildren<Selectable>())
                return beside->Owner();
        }
        throw Error(fmt::format("There is no \"{}\" {}", label, section));
    }
    void PressOn(const SceneObject& control) {
        // The control may lie outside the visible part of a scrolled list, where a tap would miss
        // it. The wait lets the game react before the next step.
        _game.Hand.BringIntoView(control);
        _game.Hand.Tap(control);
        _game.Hand.Wait(0.3);
    }

    PlayedGame& _game;
    const PlaytestOptions& _options;
    std::set<std::string> _faults;
};

// Looked up at each call, since a restart of the game brings a new CheatMenu. There must be one in
// the scene, and the reference shouldn't be kept across a restart.
const SceneObject& Overlay() { return *Scenes::FindFirst<CheatMenu>()->Owner(); }
const SceneObject& Menu() { return *Overlay().Find("Menu"); }

// Each stop begins and ends in the lobby, with the menu closed.
struct Stop {
    std::string Name;
    std::function<void(Developer&)> Visit;
};

void BeginRun(Developer& you) {
    you.Press("PlayButton");
    you.WaitFor("a run", [] { return PurchaseShopController::IsStoreFullyOpen(); });
}

// Tools outside of the menu.
std::vector<Stop> ToolStops() {
    return {
        {"Options",
         [](Developer& you) {
             you.Press("OpenOptions");
             const auto panel = Scenes::FindFirst<DebugOptionsPanel>()->Owner();
             const auto groups = panel->FindBelow("Groups")->GetComponent<Dropdown>()->Options();
             for (int i = 0; i < static_cast<int>(groups.size()); ++i) {
                 you.Choose("Groups", i);
                 you.Look("Options" + groups[i].Text, *panel);
                 if (groups[i].Text != "Blessings") continue;
                 you.Press("Activate Speed");
                 you.Expect("A blessing runs", GetBlessingsService()->HasActiveBlessings());
             }
             you.Press("CloseButton");
             you.Expect("The panel closes", !panel->IsActive());
         }},
        {"Choosers",
         [](Developer& you) {
             // Tells once for each reload that it is over: the held menu must be gone, a new
             // CheatMenu must be there and no reload may be under way. It then holds the new menu,
             // so the next call is false until another reload. It has to be made while the old
             // menu still stands.
             const auto isLoaded = [menu = Ref(&Menu())]() mutable {
                 if (menu || !Scenes::FindFirst<CheatMenu>() || NakamaManager::ReloadingGame()) return false;
                 menu = &Menu();
                 return true;
             };
             // Both waits use this one copy by reference. Passed by value, WaitFor would update
             // its own copy, and the second wait would still hold the first menu, find it gone and
             // end at once.
             auto hasReloaded = isLoaded;
             you.Press("OpenMenu");
             you.Press("Set level", "Account");
             const auto chooser = Scenes::FindFirst<EditorMenuChapterSelectionController>();
             you.Look("Chapters", *chooser->Owner());
             you.Press(Localization::GetTranslation(
                 CurrentChaptersProgression()->Chapters.at(1)->DisplayNameLocalizationKey));
             you.Press("LEVEL 2");
             you.WaitFor("a chosen level reloads the game", [&] { return hasReloaded(); });
             // Chapters.at(1) was chosen, so the saved index, which counts from 0, has to be 1.
             you.Expect("The chapter is the chosen one", GetData<GameParams>()->SceneOn == 1);
             you.Wait(1);
             you.Press("OpenMenu");
             you.Press("Set Precise Level (starts at 1)", "Account");
             you.Look("PreciseLevel", *Scenes::FindFirst<EditorMenuLevelSelectionController>()->Owner());
             you.Type("LevelIndexInputField", "1");
             you.Press("SelectLevelButton");
             you.WaitFor("a typed level reloads the game", [&] { return hasReloaded(); });
             // The typed number counts from 1 and the value compared here from 0, so 1 has to
             // arrive as 0.
             you.Expect("The level is the typed one", GetData<GameParams>()->AnalyticsTracking == 0);
         }},
        {"Simulator",
         [](Developer& you) {
             you.Press("OpenMenu");
             you.Press("Open Simulator", "Troop Simulator");
             const auto screen = UIManager::Instance()->GetScreen<SimulatorScreen>();
             you.Look("Simulator", *screen->Owner());
             you.Press("FightAllEnemiesButton");
             you.Press("Fourfold");
             you.Look("SimulatorFights", *screen->Owner());
             you.Press("SkipButton");
             you.Press("StopButton");
             you.Press("LeaveButton");
             // Asks for the lobby at each try and closes open popups on the way. The loop goes
             // over a copy, as closing a popup may change the live list.
             you.WaitFor("the lobby after the simulator", [] {
                 // An offer may open by itself.
                 for (const auto& popup : std::vector(PopupSystem::Current()->ActivePopups())) popup->Close();
                 return GameStateManager::Instance()->CurrentGameState() == GameState::Pregame;
             });
         }},
        {"Quests",
         [](Developer& you) {
             Popup::New<QuestPopup>().Build()->OpenQuestScreen(QuestGroupType::Daily);
             you.Wait(1);
             const auto popup = Scenes::FindFirst<QuestPopup>();
             for (const char* button : {"AdvanceOneHour", "AdvanceOneDay", "ResetAllQuests", "More", "Reset"})
                 you.Press(button);
             you.Look("Quests", *popup->Owner());
         }},
        {"Shelf",
         [](Developer& you) {
             BeginRun(you);
             const auto shelf = Scenes::FindFirst<GearShopCheat>();
             you.Press("Handle");
             you.Wait(0.5);
             you.Look("Shelf", *shelf->Owner());
             // The first one is a spinner, which can't be moved.
             const auto slot = Scenes::FindAll<GearSlotCheat>().at(1);
             // Takes the first peg that exists, is unlocked and holds no gear; the drag needs one
             // that can receive it.
             Ref<GearPeg> free;
             for (const auto& peg : GearGridController::Instance()->AllPegs)
                 if (!free && peg && !peg->Locked() && !peg->GearDisplay()) free = peg;
             const auto gear = slot->Gear;
             you.Carry(*gear->Owner(), *free->Owner());
             you.Expect("A gear of the shelf lands on the board", free->GearDisplay() == gear);
             you.Press("Expand");
             you.Look("ShelfExpanded", *shelf->Owner());
             you.Press("Handle");
         }},
    };
}

std::vector<Stop> Stops() {
    return {
        {"Menu",
         [](Developer& you) {
             you.Look("Lobby", Overlay());
             you.Press("OpenMenu");
             you.Look("Modules", Menu());
             you.Press("SettingsTab");
             you.Look("Settings", Menu());
             const auto clock = Overlay().Find("Clock")->Child(0);
             you.Press("Clock");
             you.Expect("A tool that is switched off goes", !clock->IsActive());
             you.Press("Clock");
             you.Expect("It comes back", clock->IsActive());
             you.Press("ModulesTab");
             you.Press("Exit");
         }},
        {"SdkDebugger",
         [](Developer& you) {
             you.Press("OpenSdk");
             you.Look("SdkDebugger", *Scenes::FindFirst<SdkDebugger>()->Owner());
             you.Press("Close");
         }},
        {"Time",
         [](Developer& you) {
             you.Press("OpenMenu");
             // The right end of the slider stands for 10 and the left end for 1.
             you.SetSlider("TimeScale", 0, 1);
             you.Expect("TimeScale makes the game faster", Clock::TimeScale() == 10);
             you.SetSlider("TimeScale", 0, 0);
             you.Expect("TimeScale leaves the speed as it was", Clock::TimeScale() == 1);
             const auto before = Realtime::UtcNow();
             for (const char* button : {"+1min", "+10min", "+1h", "+10h"}) you.Press(button, "Timers");
             // The buttons add 1 + 10 + 60 + 600 = 671 minutes. The time that passes during the
             // presses comes on top, so the difference may be larger.
             you.Expect("Timers move the clock", Realtime::UtcNow() - before >= TimeSpan::FromMinutes(671));
             you.Press("Reset", "Timers");
             you.Expect("Reset brings the clock back",
                        Realtime::UtcNow() - before < TimeSpan::FromMinutes(1));
         }},
        {"Goods",
         [](Developer& you) {
             you.Press("OpenMenu");
             // The same index picks the currency here and the entry in the list, so both must keep
             // the same order.
             const auto currency = GetWallet()->Currencies.at(2);
             you.Choose("DropdownImage", 2, "Currencies");
             you.Type("Field", "1234", "Currencies");
             you.Press("Set", "Currencies");
             you.Expect("Set sets the chosen currency", currency->Amount() == 1234);
             you.Press("Add", "Currencies");
             // The field still holds 1234, so the sum is 1234 + 1234 = 2468.
             you.Expect("Add adds to it", currency->Amount() == 2468);

             auto& gears = GetGearService()->Inventory();
             you.Press("Ignore Deck Restrictions", "Deckbuilding");
             you.Press("Clear Gears", "Deckbuilding");
             // Counted after the clearing, because some gears may be left; the later checks only
             // compare with this number.
             const auto few = gears.Count();
             you.Choose("DropdownWithImage", 3, "Deckbuilding");
             you.Press("Submit", "Deckbuilding");
             you.Expect("Add gives a gear", gears.Count() == few + 1);
             you.Press("Get one gear of each", "Deckbuilding");
             you.Expect("Each gear is given", gears.Count() > few + 40);
             // The list stays open while Look runs, so its faults are found too; the second press
             // closes it.
             you.Press("DropdownWithImage", "Deckbuilding");
             you.Look("Deckbuilding", Menu());
             you.Press("DropdownWithImage", "Deckbuilding");
             you.Choose("DropdownWithImage", 1, "Daily Chest");
             you.Press("Set Drop", "Daily Chest");
             you.Press("Give 100% upgraderate", "Daily Chest");
             you.Press("Reset", "Daily Chest");
         }},
        {"Account",
         [](Developer& you) {
             you.Press("OpenMenu");
             for (const char* toggle :
                  {"Disable RVs", "Disable FTUE", "Deactivate Blessings", "Force miniboss"})
                 you.Press(toggle, "Account");
             you.Expect("Force miniboss puts one into the run",
                        bool(GameProgressManager::Instance()->HasEliteFight()));
             you.Press("Show Health Bar Numbers", "HP Display");
             const auto boss = GetBossModeService()->GetBossMissions().at(0);
             you.SetSlider("Boss Mode", 0, 0.5f);
             you.SetSlider("Boss Mode", 1, 0.5f);
             you.Look("Bosses", Menu());
             // Empties when the restart destroys the menu. The wait also asks for a new CheatMenu,
             // because the old one goes before the next is there.
             const Ref menu = &Menu();
             you.Press("Validate", "Boss Mode");
             you.WaitFor("Validate restarts the game",
                         [&] { return !menu && Scenes::FindFirst<CheatMenu>(); });
             // Read after the restart, so it shows that the level was kept and not just set for
             // the moment.
             you.Expect("Boss Mode sets levels", GetData<BossSave>()->GetHardModeLevel(boss->LevelID) == 2);
         }},
        {"Run",
         [](Developer& you) {
             BeginRun(you);
             you.Press("OpenMenu");
             you.Look("Run", Menu());
             const int coins = GameWorldStatsManager::Instance()->Coins();
             you.Press("+50<sprite=1>");
             you.Expect("Coins come", GameWorldStatsManager::Instance()->Coins() == coins + 50);
             you.Press("Hide All");
             you.Press("Exit");
             you.Look("Hidden", Overlay());
             you.Press("OpenMenu");
             you.Press("Hide All");
             const auto next = [] { return GameProgressManager::Instance()->FightIndex(); };
             // Read before the skip, which has to raise it by exactly one.
             const int fight = next();
             you.Press("Skip Wave");
             you.WaitFor("Skip Wave", [&] { return next() == fight + 1; });
             you.Press("OpenMenu");
             you.Press("Skip to next structure / boss");
             you.WaitFor("Skip to next structure / boss",
                         [&] { return GameProgressManager::Instance()->CurrentFight()->HasStructure(); });
             you.Press("OpenMenu");
             you.Press("Win");
             you.WaitFor("Win", [] {
                 return GameStateManager::Instance()->CurrentGameState() == GameState::WinGame;
             });
         }},
    };
}

}  // namespace

int WalkThroughDebugTools(const PlaytestOptions& options) {
    auto stops = Stops();
    std::ranges::move(ToolStops(), std::back_inserter(stops));
    KeepChosen(stops, options.Stops);
    // All processes work below this folder, so it must last until RunInProcesses has returned.
    const TemporaryFolder home;
    // The account is made once and copied for each stop; without it no stop can begin, so the
    // function ends with 1.
    if (!RunInProcess([&] { LeaveAccount(home / "rich", "rich", options); })) return 1;
    int faults = 0;
    // Counts the stops that failed, not their single faults. The walk runs in another process, so
    // only its success comes back here.
    const auto hasEnded = [&](int, bool hasSucceeded) {
        faults += !hasSucceeded;
        return true;
    };
    const auto walk = [&](int job) {
        const auto account = home / std::to_string(job);
        std::filesystem::copy(home / "rich", account, std::filesystem::copy_options::recursive);
        AccessProcess::Trust();
        auto settings = options.ForGame();
        settings.HasLessons = false;
        PlayedGame game(account, options.Seed, std::move(settings));
        // The stops press buttons of the lobby at once, so the player has to get there first.
        Player::Create(PlayerSkill::plain, game.Hand, options.Seed)->ComeHome();
        game.Hand.Wait(0.1);  // an offer that has just closed still covers the buttons
        Developer you(game, options);
        // A stop that breaks off counts as one more fault, and the faults found before it are
        // still counted below.
        try {
            stops[job].Visit(you);
        } catch (const std::exception& error) {
            you.Complain(error.what());
        }
        // Throwing is how this process reports failure to hasEnded; the messages themselves are
        // printed already.
        if (you.Faults() > 0) throw Error(fmt::format("{}: {} faults", stops[job].Name, you.Faults()));
    };
    RunInProcesses(static_cast<int>(stops.size()), walk, hasEnded);
    return faults > 0 ? 1 : 0;
}

}  // namespace ombrik
