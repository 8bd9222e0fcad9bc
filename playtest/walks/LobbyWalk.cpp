/*
 * Visits the stops of the lobby and counts what is wrong with them. WalkThroughLobby makes one
 * account, copies it for each job and runs the jobs in processes of their own. A job either goes
 * through its share of the stops with Walk and Visit, or tries them while the account is replaced.
 * Faults are printed where they are found; to the parent, a job with faults is one failed process.
 * HurryThroughLobby uses none of this: it opens the stops in the caller's game and ends at the
 * first error.
 */
#include "playtest/walks/LobbyWalk.h"

#include <fmt/format.h>
#include <sys/resource.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

#include "collection/skilltree/SkillButtonController.h"
#include "common/localization/Localization.h"
#include "framework/screens/MainMenuScreen.h"
#include "framework/views/UIService.h"
#include "liveops/FeatureInstancesManager.h"
#include "lobby/rewards/ZoneUnlockedDisplayController.h"
#include "persistence/session/NakamaManager.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/ui/RectTransform.h"
#include "platform/ui/Text.h"
#include "playtest/Processes.h"
#include "playtest/players/Accounts.h"
#include "playtest/walks/AccountChange.h"
#include "playtest/walks/ChosenStops.h"
#include "playtest/walks/ContactSheet.h"
#include "playtest/walks/LobbyStops.h"
#include "playtest/walks/ScreenFaults.h"
#include "sdk_bridge/CheatSettings.h"
#include "trials/TemporaryFolder.h"

namespace ombrik {

namespace {

// Buys skills until the tree shows nodes in every state.
void GrowSkills() {
    const auto tree = SkillTreeManager::Instance();
    // The number of nodes bought serves as the index of the next one, counted from 0. value()
    // throws if the column has no such node.
    const auto next = [&](int column) {
        return tree->TryGetRowIndex(column, SkillTreeManager::NodesBought(column)).value();
    };
    for (int column = 0; column < SkillTreeManager::NB_LINES; ++column) {
        // Afterwards each column stands before a node that isn't Normal, which is why a Step can
        // be bought next.
        while (tree->TypeOfRow(next(column)) == RowType::Normal)
            tree->PurchaseLastSkillInColumn(column, RowType::Normal);
    }
    tree->PurchaseLastSkillInColumn(0, RowType::Step);
    // Columns 0 and 2 get two more purchases and column 1 gets one, so that they don't all end
    // alike.
    for (const int column : {0, 0, 1, 2, 2}) tree->PurchaseLastSkillInColumn(column, RowType::Normal);
}

// Waits until the game server has told which live features run.
void WaitForEvents(PlayedGame& game) {
    const auto features = NakamaManager::Instance()->FeatureInstancesManager();
    // One patience covers the whole wait, because it is created before the first pass and checked
    // after each.
    for (const StartPatience patience; features->GetLiveFeaturesDefinitions().empty(); patience.Check()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));  // the server answers in real time
        game.Witness.HavePatience();
        game.Hand.Wait(0.1);
    }
}

struct Round {
    std::string Name;      // a part of the pictures' names
    std::string Language;  // if empty, each text is in the language in which it is longest
    std::string Remote;    // for variants of the game that are off by default
};
// The value of "jsonConfig" is itself JSON within a string, so its quotes need their backslashes.
// The raw literal passes these on unchanged.
constexpr const char* Variants = R"({
        "GearGxpUpgradeSystem": {"Activate": true},
        "ABTestingSkillTreeImprovement": {"EnableUiImprovement": true, "EnableLimitedRewards": true},
        "ABTestingGearDropRateDisplay": {"Enable": true},
        "DailyChestConfig": {"Enable": true},
        "RvPlacementRemoteConfig": {"enabled": true, "jsonConfig": "{\"placements\": [{\"id\": \"consecutive_loss\", \"limits\": {\"rewards\": {\"ChestWood\": {\"required_rv\": 2}, \"ChestSteel\": {\"required_rv\": 3}}}}]}"}
    })";
std::vector<Round> RoundsIn(const std::vector<std::string>& languages) {
    std::vector<Round> rounds;
    // Languages "DE" and "FR" give the rounds DE, FR and variants, the last of them in DE. With no
    // languages the rounds are longest, AR and variants, and the variants also use the longest
    // texts.
    for (const std::string& language : languages) rounds.push_back({language, language, ""});
    if (languages.empty())
        rounds = {{"longest", "", ""}, {"AR", "AR", ""}};  // Arabic is aligned to the right
    rounds.push_back({"variants", rounds.front().Language, Variants});
    return rounds;
}

Ref<SceneObject> TopOfScreen() {
    // The search for faults looks at one object only. A card goes before popups, then comes the
    // popup last in the list, and the menu is taken if neither is there.
    if (const auto card = Scenes::FindFirst<BasePopUp>()) return card->Owner();
    const auto& popups = PopupSystem::Current()->ActivePopups();
    return popups.empty() ? GetOpenMainMenu()->Owner() : popups.back()->Owner();
}

// Returns the number of faults that it has printed.
int Visit(const LobbyStop& stop, PlayedGame& game, const PlaytestOptions& options, const std::string& round) {
    int faults = 0;
    std::set<std::string> known;
    const auto complain = [&](const std::string& fault, const std::string& where) {
        // A fault that shows in several shapes is printed and counted once, with the first shape.
        // The set belongs to this visit, so another stop can report the same fault again.
        if (!known.insert(fault).second) return;
        fmt::print("{} ({}, {}): {}\n", stop.Name, round, where, fault);
        ++faults;
    };
    ContactSheet sheet;
    try {
        Display::Close();  // drawing is only necessary for pictures, and takes long
        Display::SetSize(ShapesOfScreens[0].Width, ShapesOfScreens[0].Height);
        // Each stop starts from the same tab, wherever the one before has led.
        GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
        GetOpenMainMenu()->TabsController()->FadeIn(true);
        game.Hand.Wait(0.3);
        if (!options.Sound.empty()) game.Recorder.emplace(options.Sound, stop.Name + "-" + round);
        stop.Open();
        game.Hand.Wait(stop.SettlesAfter);
        // Opened after the stop has settled, so the frames until then cost no drawing.
        Display::Open(
            {.Width = ShapesOfScreens[0].Width, .Height = ShapesOfScreens[0].Height, .IsHeadless = true});
        for (const Shape shape : ShapesOfScreens) {
            Display::SetSize(shape.Width, shape.Height);
            // Lets the layout follow the new size before it is searched and its picture is taken.
            game.Hand.Wait(0.1);
            const auto found =
                stop.IsInMotion ? std::vector<std::string>() : FindScreenFaults(*TopOfScreen());
            for (const auto& fault : found) complain(fault, fmt::format("{}x{}", shape.Width, shape.Height));
            sheet.Add(Display::LastFrame());
        }
        if (game.Recorder) game.Recorder->Save();
        // Leave comes before the popups are closed, so it can still rely on what the stop has
        // opened.
        if (stop.Leave) stop.Leave();
        CloseAllPopups(game);
    } catch (const std::exception& error) {
        // An exception becomes a fault of this stop, so the loop in Walk goes on to the next. The
        // pictures taken before it are still saved below.
        complain(error.what(), "error");
    }
    if (!options.Pictures.empty() && !sheet.IsEmpty())
        sheet.Save(options.Pictures / fmt::format("{}-{}.png", stop.Name, round));
    return faults;
}

void Walk(const std::filesystem::path& account, const std::vector<LobbyStop>& stops, const Round& round,
          const PlaytestOptions& options) {
    auto settings = options.ForGame();
    // The settings are moved into the game below, so variants must be chosen before it is created.
    if (!round.Remote.empty()) settings.RemoteItems = round.Remote;
    if (!options.Sound.empty())
        settings.Recorder.emplace(options.Sound, "Start");  // records how the music begins
    PlayedGame game(account, options.Seed, std::move(settings));
    Player::Create(PlayerSkill::plain, game.Hand, options.Seed)->ComeHome();
    GrowSkills();
    WaitForEvents(game);
    if (round.Language.empty())
        Localization::ShowLongestStrings(true);
    else
        Localization::SetLanguage(round.Language);
    // Comes after the choice of language, so that texts which are already on the screen change
    // too.
    Localization::TranslateAll();
    int faults = 0;
    for (const LobbyStop& stop : stops) faults += Visit(stop, game, options, round.Name);
    // Raised only after the last stop, so that one run reports the faults of the whole share. The
    // Error makes this process fail, which is how the parent learns of them.
    if (faults > 0) throw Error(fmt::format("{} faults ({})", faults, round.Name));
}

void ReplaceAccounts(const std::filesystem::path& account, const std::vector<LobbyStop>& stops,
                     const PlaytestOptions& options) {
    PlayedGame game(account, options.Seed, options.ForGame());
    const auto player = Player::Create(PlayerSkill::plain, game.Hand, options.Seed);
    player->ComeHome();
    WaitForEvents(game);
    AccountChange change(game, *player);
    // Counting, unlike a search for the first failure, tries every stop. All of them go through
    // the same change and player, one after the other.
    const auto faulty =
        std::ranges::count_if(stops, [&](const LobbyStop& stop) { return !change.IsBorneBy(stop); });
    if (faulty > 0) throw Error(fmt::format("{} pages don't bear that the account is replaced", faulty));
}

// Measures the start until the lobby is drawn. Raises an Error if it needs too much memory. The time is only printed,
// since it depends on the machine.
void MeasureStart(const std::filesystem::path& account) {
    constexpr int room = 120;  // in MB
    const auto start = std::chrono::steady_clock::now();
    // The folder must be set before the scene loads, so that the game starts with this account.
    Files::SetDataFolder(account);
    Files::ClaimDataFolder();
    Display::Open(
        {.Width = ShapesOfScreens[0].Width, .Height = ShapesOfScreens[0].Height, .IsHeadless = true});
    CheatSettings::PlayWithoutLessons();
    Scenes::Load("Boot");
    Witness witness;
    const StartPatience patience;
    // Steps by hand, without a PlayedGame, until the main menu exists. The log is watched and the
    // patience checked after each step.
    do {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(Hand::Frame);
        witness.WatchLog();
        patience.Check();
    } while (!GetOpenMainMenu());
    Engine::Step(Hand::Frame);
    const std::chrono::duration<double> seconds = std::chrono::steady_clock::now() - start;
    // Counts the processor time of the whole process, including what it used before the clock
    // above was started.
    const double processor = static_cast<double>(std::clock()) / CLOCKS_PER_SEC;
    // These frames come after the time is taken but before the memory is read, so they count only
    // towards the memory.
    for (int frame = 0; frame < 60; ++frame) Engine::Step(Hand::Frame);  // until everything has been drawn
    rusage used{};
    getrusage(RUSAGE_SELF, &used);
    // Linux gives the peak in kilobytes. The division rounds down: 123,000 becomes 120 and passes,
    // 123,904 becomes 121 and fails.
    const long megabytes = used.ru_maxrss / 1024;
    fmt::print("The lobby is there after {:.2f} s ({:.2f} s of the processor), with {} MB.\n",
               seconds.count(), processor, megabytes);
    if (megabytes > room) throw Error(fmt::format("A start may take {} MB.", room));
}

// Checks the search for faults: makes a mistake in the lobby, and raises an Error if it isn't found.
void CheckThatFaultsAreSeen() {
    // Needs a lobby that is already running in this process.
    if (const auto chapter = Popup::TryGetActive<ZoneUnlockedDisplayController>())
        chapter->Close();  // it would cover the lobby
    const auto menu = GetOpenMainMenu()->Owner();
    const auto expect = [&](const char* complaint) {
        // Searches anew at each call, and is content if any of the faults contains the words.
        const auto faults = FindScreenFaults(*menu);
        if (std::ranges::none_of(
                faults, [&](const auto& fault) { return fault.find(complaint) != std::string::npos; }))
            throw Error(fmt::format("The walk doesn't notice what \"{}\".", complaint));
    };
    const auto label = menu->FindBelow("GearsTab")->GetComponentInChildren<Text>();
    std::string text = label->GetText();
    // Three doublings make the text eight times as long: 5 letters become 40, too many for the
    // label.
    for (int doubled = 0; doubled < 3; ++doubled) text += text;
    label->SetText(text);
    // The complaint is recognised by the long text that it quotes.
    expect(text.c_str());
    RectTransform::Of(*menu->FindBelow("Settings"))->SetAnchoredPosition({400, 0});
    expect("Settings is not wholly on the screen");
    const auto classes = ClassesThatNeedAStop();  // none if OMBRIK_ASSETS names content without its code
    if (!classes.empty() && !classes.contains("LanguagePopUp")) throw Error("The walk misses popups.");
}

}  // namespace

void HurryThroughLobby(PlayedGame& game) {
    WaitForEvents(game);
    for (const LobbyStop& stop : LobbyStops()) {
        if (stop.Name == "ClaimedQuest") continue;  // quests aren't available in the first levels
        try {
            // Asked for anew at each stop, as opening one may take long.
            game.Witness.HavePatience();
            GetOpenMainMenu()->SimulateClickOnTab(TabId::Root, true);
            stop.Open();
            // Shortens the usual 2 seconds to 0.4, but keeps a stop's own time if that is shorter.
            game.Hand.Wait(std::min(stop.SettlesAfter, 0.4));
            if (stop.Leave) stop.Leave();
            CloseAllPopups(game);
        } catch (const std::exception& error) {
            // Adds the stop's name, since the message alone wouldn't tell which one failed.
            throw Error(stop.Name + ": " + error.what());
        }
    }
}

int WalkThroughLobby(const PlaytestOptions& options) {
    auto stops = LobbyStops();
    int faults = 0;
    // Must come before KeepChosen, or each stop that wasn't chosen would be reported as missing.
    for (const std::string& name : ClassesThatNeedAStop()) {
        if (std::ranges::find(stops, name, &LobbyStop::Name) != stops.end()) continue;
        fmt::print("{} has no stop.\n", name);
        ++faults;
    }
    KeepChosen(stops, options.Stops);
    // Holds all accounts, so it has to outlive the processes below.
    const TemporaryFolder home;
    // Every later job starts from a copy of this account, so without it there is nothing to walk
    // with.
    if (!RunInProcess([&] { LeaveAccount(home / "rich", "rich", options); })) return 1;
    const auto copy = [&](const std::string& name) {
        // Each game gets a folder of its own, so that what it saves doesn't reach the others.
        std::filesystem::copy(home / "rich", home / name, std::filesystem::copy_options::recursive);
        return home / name;
    };
    faults += !RunInProcess([&] {
        // The order matters: the check below works on the lobby that this start leaves open.
        MeasureStart(copy("start"));
        CheckThatFaultsAreSeen();
    });
    // The stops of each round are divided among several processes. In a last round accounts are replaced.
    constexpr int walkers = 4;
    const auto rounds = RoundsIn(options.Languages);
    RunInProcesses(
        walkers * static_cast<int>(rounds.size() + 1),
        [&](int job) {
            const auto account = copy(std::to_string(job));
            std::vector<LobbyStop> own;
            // Job 5 takes the stops 1, 5, 9 and so on, as 5 % 4 is 1. With 5 / 4 = 1 it belongs to
            // the second round.
            for (auto stop = static_cast<std::size_t>(job % walkers); stop < stops.size(); stop += walkers)
                own.push_back(stops[stop]);
            const auto round = static_cast<std::size_t>(job / walkers);
            // With three rounds, jobs 12 to 15 get the number 3, which is past the last round, and
            // replace accounts.
            if (round < rounds.size())
                Walk(account, own, rounds[round], options);
            else
                ReplaceAccounts(account, own, options);
        },
        [&](int, bool hasSucceeded) {
            // A failed job adds one, however many faults it has printed.
            faults += !hasSucceeded;
            return true;
        });
    // The count itself would be a poor exit code: Unix keeps only 8 bits, so 256 would look like
    // success.
    return faults > 0 ? 1 : 0;
}

}  // namespace ombrik
