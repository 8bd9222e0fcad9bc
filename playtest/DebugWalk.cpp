/*
 * Walks through the developer tools of the game as somebody with a mouse would, and returns 1 if
 * anything went wrong, else 0. One process first prepares a rich account; then each stop gets a
 * process, a copy of that account and a game that has been brought to the lobby. There a Developer
 * finds controls by label, presses them and checks the screen in several shapes. He gathers faults
 * instead of stopping at the first, and a stop with faults ends in an exception, by which its
 * process counts as failed.
 */
#include "playtest/DebugWalk.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <set>

#include "board/grid/GearGridController.h"
#include "debug/menu/CheatMenu.h"
#include "framework/modes/ModeManager.h"
#include "items/currencies/CurrencyService.h"
#include "items/gears/GearService.h"
#include "lobby/MainMenu.h"
#include "platform/core/Clock.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Scene.h"
#include "platform/ui/Dropdown.h"
#include "platform/ui/ElementFrame.h"
#include "platform/ui/ScrollRect.h"
#include "platform/ui/Text.h"
#include "playtest/Accounts.h"
#include "playtest/ContactSheet.h"
#include "playtest/Player.h"
#include "playtest/Processes.h"
#include "playtest/ScreenFaults.h"
#include "run/bookkeeping/GameProgressManager.h"
#include "run/bookkeeping/GameWorldStatsManager.h"
#include "run/flow/Gameplay.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/SdkDebugger.h"

namespace ombrik {

namespace {

// A developer with a mouse. He presses what he reads, and turns the wheel until he sees it.
class Developer {
public:
    Developer(PlayedGame& game, const PlaytestOptions& options) : _game(game), _options(options) {}

    // A button, a toggle, a list or an entry of one, by its text or by the name of its object.
    void Press(const std::string& label) {
        const auto control = Find(label);
        if (!control) throw Error(fmt::format("There is no \"{}\".", label));
        BringIntoView(*control);
        _game.Hand.Tap(*control);
        _game.Hand.Wait(0.3);
    }
    bool Sees(const std::string& label) const { return bool(Find(label)); }
    void Wait(double seconds) { _game.Hand.Wait(seconds); }
    void WaitFor(const std::string& what, const std::function<bool()>& hasHappened) {
        for (int tries = 0; !hasHappened(); ++tries) {
            // Gives up after about 30 seconds of the game's time: 301 waits of 0.1.
            if (tries > 300) throw Error("Nothing happens: " + what);
            _game.Hand.Wait(0.1);
        }
    }
    void Expect(const std::string& what, bool isSo) {
        if (!isSo) Complain(what);
    }

    // All that lies below that object, in each shape, and a picture of it.
    void Look(const std::string& name, const SceneObject& root) {
        ContactSheet sheet;
        for (const Shape shape : shapes) {
            // The same screen is opened anew in each shape, and gets a moment to adapt before it
            // is searched and its picture taken.
            Display::Open({.Width = shape.Width, .Height = shape.Height, .IsHeadless = true});
            _game.Hand.Wait(0.1);
            for (const auto& fault : FindScreenFaults(root))
                Complain(fmt::format("{} ({}x{}): {}", name, shape.Width, shape.Height, fault));
            sheet.Add(Display::LastFrame());
        }
        if (!_options.Pictures.empty()) sheet.Save(_options.Pictures / (name + ".png"));
        Display::Close();
        // Later presses happen in the first shape again, whatever shape was looked at last.
        Display::SetSize(shapes[0].Width, shapes[0].Height);
        _game.Hand.Wait(0.1);
    }

    int Faults() const { return static_cast<int>(_faults.size()); }
    void Complain(const std::string& fault) {
        // The set keeps a repeated fault from being printed and counted twice, for example when a
        // stop looks at the same place again.
        if (!_faults.insert(fault).second) return;
        fmt::print("{}\n", fault);
        std::fflush(stdout);
    }

private:
    // Only the last is wide enough for TwoColumns::Fit: 10 * 1280 is more than 11 * 720, while 10
    // * 1536 is less than 11 * 2048.
    static constexpr Shape shapes[] = {{720, 1280}, {1080, 2340}, {1536, 2048}, {1280, 720}};

    // Names of objects go before texts. A text leads to the control around it or, failing that, to
    // the first one below its parent, as with a caption beside a toggle. Null if neither is there.
    static Ref<SceneObject> Find(const std::string& label) {
        for (const auto& control : Scenes::FindAll<Selectable>())
            if (control->Owner()->Name() == label) return control->Owner();
        for (const auto& text : Scenes::FindAll<Text>()) {
            if (text->GetText() != label) continue;
            const auto around = text->Owner()->GetComponentInParent<Selectable>();
            // A list is a Selectable too. A text inside one would otherwise lead to the whole list
            // instead of the control beside it.
            if (around && !around->As<ScrollRect>()) return around->Owner();
            if (const auto beside = text->Owner()->Parent()->GetComponentInChildren<Selectable>())
                return beside->Owner();
        }
        return nullptr;
    }

    void BringIntoView(const SceneObject& control) {
        const auto list = control.GetComponentInParent<ScrollRect>();
        if (!list) return;
        const auto middle = [](const SceneObject& object) {
            return ElementFrame::ToScreen(object).Apply(ElementFrame::Of(object).Area.Size() * 0.5f);
        };
        const SceneObject& view = *list->Viewport()->Owner();
        // Half the height of the view on the screen. If the view is 1000 high, the control may be
        // up to 450 from its middle, so that it doesn't lie right at the edge.
        const float room = ElementFrame::Of(view).Area.Height * ElementFrame::ToScreen(view).ScaleY() / 2;
        // The wheel turns what lies under the pointer, so the pointer goes to the view first.
        Input::Move(middle(view));
        for (int turns = 0; turns < 500; ++turns) {
            const float distance = middle(control).Y - middle(view).Y;
            if (std::abs(distance) < room * 0.9f) return;
            // Y grows upwards: a control below the middle gives a negative distance and turns the
            // wheel down.
            Input::TurnWheel(distance < 0 ? -1 : 1);
            _game.Hand.Wait(0.05);
        }
        throw Error("The wheel doesn't lead there.");
    }

    // Both are only referred to and must outlive the Developer.
    PlayedGame& _game;
    const PlaytestOptions& _options;
    std::set<std::string> _faults;
};

// Needs a scene with a CheatMenu in it; the result isn't checked for null.
const SceneObject& Overlay() { return *Scenes::FindFirst<CheatMenu>()->Owner(); }
const SceneObject& Menu() { return *Overlay().Find("Menu"); }

// Each begins and ends in the lobby with the menu closed.
struct Stop {
    // What PlaytestOptions::Stops is compared with, letter by letter.
    std::string Name;
    std::function<void(Developer&)> Visit;
};

std::vector<Stop> Stops() {
    return {
        {"Menu",
         [](Developer& you) {
             you.Look("Lobby", Overlay());
             you.Press("OpenMenu");
             you.Look("Modules", Menu());
             you.Press("SettingsTab");
             you.Look("Settings", Menu());
             you.Press("ModulesTab");
             you.Press("Exit");
         }},
        {"SdkDebugger",
         [](Developer& you) {
             you.Press("OpenSdk");
             you.Look("SdkDebugger", *Scenes::FindFirst<SdkDebugger>()->Owner());
             you.Press("Close");
         }},
    };
}

}  // namespace

int WalkThroughDebugTools(const PlaytestOptions& options) {
    auto stops = Stops();
    // No names mean all stops. A name that fits none selects nothing and isn't reported.
    if (!options.Stops.empty())
        std::erase_if(stops, [&](const Stop& stop) {
            return std::ranges::find(options.Stops, stop.Name) == options.Stops.end();
        });
    const TemporaryFolder home;
    int faults = 0;
    // Counts processes, not single faults: a stop with three faults adds one.
    const auto hasEnded = [&](int, bool hasSucceeded) {
        faults += !hasSucceeded;
        return true;
    };
    // Must come before the walks, which copy this account. If it fails, that counts as well.
    RunInProcesses(
        1, [&](int) { LeaveAccount(home / "rich", "rich", options); }, hasEnded);
    const auto walk = [&](int job) {
        const auto account = home / std::to_string(job);
        // What one stop buys or changes must not show up at another, so none works on the
        // original.
        std::filesystem::copy(home / "rich", account, std::filesystem::copy_options::recursive);
        AccessProcess::Trust();
        auto settings = options.ForGame();
        settings.HasLessons = false;
        settings.HasEvents = true;
        PlayedGame game(account, options.Seed, std::move(settings));
        Player::Create(PlayerSkill::plain, game.Hand, options.Seed)->ComeHome();
        Developer you(game, options);
        try {
            stops[job].Visit(you);
        } catch (const std::exception& error) {
            // An exception ends the visit but joins the faults found so far, so it is printed and
            // counted like them.
            you.Complain(error.what());
        }
        if (you.Faults() > 0) throw Error(fmt::format("{}: {} faults", stops[job].Name, you.Faults()));
    };
    RunInProcesses(static_cast<int>(stops.size()), walk, hasEnded);
    return faults > 0 ? 1 : 0;
}

}  // namespace ombrik
