// The program: reads its options, opens the screen and steps the engine until the game ends.

#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <optional>
#include <random>
#include <sstream>
#include <string>
#include <thread>
#include <tuple>
#include <utility>
#include <vector>

#include "board/gear/BoardGear.h"
#include "debug/scenes/BattleTrial.h"
#include "debug/scenes/ScriptPictures.h"
#include "debug/scenes/Workshop.h"
#include "framework/Realtime.h"
#include "framework/widgets/StartFailure.h"
#include "persistence/session/NakamaServer.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/Log.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/AppIcon.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/ScreenFrame.h"
#include "platform/system/Build.h"
#include "platform/system/CommandLine.h"
#include "platform/system/Device.h"
#include "platform/system/Files.h"
#include "platform/system/Memory.h"
#include "platform/ui/Theme.h"
#include "sdk_bridge/AccessProcess.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "server_client/local/LocalGameServer.h"

namespace ombrik {
namespace {

constexpr const char* HelpText =
    R"(Ombrik {}

Usage: ombrik [options]

  --size WxH              size of the window in pixels (720x1280)
  --headless              draws into memory; no screen is needed
  --frames N              ends after that many frames
  --step SECONDS          every frame lasts that long, whatever the clock says (headless: 1/60)
  --screenshot FILE[@N]   saves frame N, or else the last one, as a PNG; may be given several times
  --script FILE           plays input from a file: "tap 360 640", "wait 30", "key Escape", ... The pictures that it asks
                          for ("@picture NAME") come into screenshots/. Headless and without --frames it ends the game
  --data FOLDER           keeps progress and settings there
  --offline               begins without a network
  --server ADDRESS        plays with that game server, such as http://127.0.0.1:7350, not with the one inside
  --remote FILE           lays values over the remote ones: {{"ReviveConfig": {{"RerollCost": 25}}}}
  --offers FILE           offers what the file says, in place of assets/liveops/Offers.json
  --sdk FILE              changes how ads and purchases behave: {{"ads": {{"noFill": 0.5}}, "store": {{"next": ["Late"]}}}}
  --serve PORT            is the local game server for other programs on this machine, and no game
  --debug                 with developers' tools. Like --scene, --battle and --board it keeps its data apart from the player's
                          own, unless --data names a folder
  --scene NAME            begins with another scene than Boot, for developers ("Gallery"); implies --debug
  --battle "10 Caveman, 2 Viking | 14 InfectedRat"
                          lets two armies fight; spells of the allies may follow: "; Fireball 3" (every 3 seconds).
                          Headless it only says how it ends, or what happened by --frames
  --board FILE            begins in the workshop with the board that is drawn there, and the enemies of --battle.
                          Headless and without --frames it plays a minute of combat, and compares what each gear
                          promises with what it releases
  --seed N                another course of the battle, other offers in the workshop (1)
  --help, --version)";

struct Screenshot {
    std::string File;
    std::optional<int> Frame;  // none: the last one
};

struct Options {
    DisplayOptions Display;
    std::optional<int> Frames;
    std::optional<double> Step;
    std::vector<Screenshot> Screenshots;
    std::string Script;
    std::string Remote;
    std::string Sdk;
    std::string Scene = "Boot";
    std::optional<int> ServePort;
    std::string Battle;
    std::string Board;
    int Seed = 1;
    bool IsForDevelopers = false;
    bool HasDataFolder = false;
};

Screenshot ReadScreenshot(CommandLine& line) {
    const std::string text = line.Text();
    const auto at = text.rfind('@');
    if (at == std::string::npos) return {text, std::nullopt};
    const auto frame = ParseInt(text.substr(at + 1));
    if (frame.value_or(0) <= 0) line.Refuse(text, "a file, or one with its frame such as start.png@60");
    return {text.substr(0, at), frame};
}

// Empty if the program has nothing more to do.
std::optional<Options> ReadOptions(int count, char** values) {
    Options options;
    DisplayOptions& display = options.Display;
    bool isOver = false;
    CommandLine line(fmt::format(fmt::runtime(HelpText), build::Version()), count, values);
    const auto readForDevelopers = [&](std::string& option) {
        option = line.Text();
        options.IsForDevelopers = true;
    };
    const bool isStarted = line.Read({
        {"--version", [&] { fmt::print("Ombrik {}\n", build::Version()), isOver = true; }},
        {"--headless", [&] { display.IsHeadless = true; }},
        {"--size", [&] { std::tie(display.Width, display.Height) = line.Size(); }},
        {"--frames", [&] { options.Frames = line.Number(); }},
        {"--step", [&] { options.Step = line.NumberAbove(0); }},
        {"--screenshot", [&] { options.Screenshots.push_back(ReadScreenshot(line)); }},
        {"--script", [&] { options.Script = line.File(); }},
        {"--offline", [] { Device::SetInternetReachable(false); }},
        {"--server", [&] { NakamaServer::UseAddress(line.Text()); }},
        {"--remote", [&] { options.Remote = line.File(); }},
        {"--offers", [&] { LocalGameServer::OffersFile = line.File(); }},
        {"--sdk", [&] { options.Sdk = line.File(); }},
        {"--serve", [&] { options.ServePort = line.Number(); }},
        {"--debug", [&] { options.IsForDevelopers = true; }},
        {"--scene", [&] { readForDevelopers(options.Scene); }},
        {"--battle", [&] { readForDevelopers(options.Battle); }},
        {"--board", [&] { readForDevelopers(options.Board); }},
        {"--seed", [&] { options.Seed = line.Number(); }},
        {"--data", [&] { Files::SetDataFolder(line.Text()), options.HasDataFolder = true; }},
    });
    if (!isStarted || isOver) return std::nullopt;
    if (display.IsHeadless && !options.Step) options.Step = 1.0 / 60;
    return options;
}

std::string ReadText(const std::string& file) {
    std::ifstream stream(file);
    if (!stream) throw Error(file + " cannot be read.");
    std::ostringstream text;
    text << stream.rdbuf();
    return text.str();
}

// Opens the screen. At its end it ends the game and closes the screen, even after an error.
class OpenScreen {
public:
    // If nobody sees the screen, it only sets its size.
    OpenScreen(const DisplayOptions& options, bool isSeen) {
        if (isSeen) {
            Display::Open(options);
            AppIcon::Show();
        } else {
            Display::SetSize(options.Width, options.Height);
        }
    }
    ~OpenScreen() {
        Engine::End();
        Display::Close();
    }
};

// The result of a battle or board that plays by itself; empty until it is over.
const std::string& Outcome() {
    return BattleTrial::Outcome().empty() ? Workshop::Outcome() : BattleTrial::Outcome();
}

// Since the machine has started, with the hours that it has slept: countdowns go on meanwhile.
double SecondsPassed() {
    timespec time{};
    clock_gettime(CLOCK_BOOTTIME, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

void Run(const Options& options) {
    using Watch = std::chrono::steady_clock;
    LocalGameServer::GameTime = Realtime::UtcNow;
    LocalGameServer::CanConfirmTime = false;
    Theme::Current();  // first: else whatever file names a colour would be blamed for a mistake in the theme
    const auto loading = Scenes::Load(options.Scene);
    ScriptPictures pictures("screenshots");
    const bool endsWithScript = options.Display.IsHeadless && !options.Frames && !options.Script.empty();
    double last = SecondsPassed();
    Watch::time_point next;
    for (int frame = 1; !Engine::IsQuitting() && (!options.Frames || frame <= *options.Frames); ++frame) {
        if (options.Display.IsHeadless && !Outcome().empty()) break;
        if (options.Display.IsHeadless && !options.Frames && StartFailure::HasHappened()) break;
        if (endsWithScript && !Input::IsWaiting()) break;
        ScreenFrame::WaitWhileMinimised();
        const Watch::time_point frameStart = Watch::now();
        const double now = SecondsPassed(), elapsed = now - std::exchange(last, now);
        // After longer ones the game rather slows down than to fall further behind.
        constexpr double longestFrame = 0.1;
        ScreenFrame::Step(options.Step.value_or(elapsed), options.Step.value_or(longestFrame));
        if (loading->IsDone()) loading->Done().Result();  // without its first scene there is no game

        pictures.Watch();
        for (const Screenshot& screenshot : options.Screenshots) {
            if (screenshot.Frame == frame) Display::SaveScreenshot(screenshot.File);
        }
        if (!options.Display.IsHeadless && Clock::TargetFrameRate() > 0) {
            const std::chrono::duration<double> pause(1.0 / Clock::TargetFrameRate());
            // Counts on from the last one. Drawing has waited for the screen already: from there each frame would come a little
            // later, until it missed a picture.
            next = std::max(next + std::chrono::duration_cast<Watch::duration>(pause), frameStart);
            std::this_thread::sleep_until(next);
        }
    }
    for (const Screenshot& screenshot : options.Screenshots) {
        if (!screenshot.Frame) Display::SaveScreenshot(screenshot.File);
    }
}

void PrepareBattle(Options& options) {
    Log::SetPrintedLevel(LogLevel::Warning);  // else each unit that dies while it strikes logs a line
    if (options.Display.IsHeadless) UseLargePages();
    BattleTrial::Prepare({BattleText::Parse(options.Battle), options.Seed});
    options.Scene = "Battle";
}

void PrepareBoard(Options& options) {
    Workshop::Plan plan{.Board = ReadText(options.Board), .BoardFile = options.Board, .Seed = options.Seed};
    if (!options.Battle.empty()) plan.Battle = std::exchange(options.Battle, {});
    plan.IsMeasured = options.Display.IsHeadless && !options.Frames && options.Script.empty();
    if (plan.IsMeasured) Log::SetPrintedLevel(LogLevel::Warning);
    Assets::LoadAll<BoardGear>("board");  // with a mistake in one the workshop would neither begin nor end
    Workshop::Prepare(plan);
    options.Scene = "Workshop";
}

// Prints the result for scripts, and how fast the battle was computed. False if a battle couldn't begin.
bool ReportOutcome(std::chrono::steady_clock::time_point start) {
    if (Outcome().empty()) return true;
    fmt::print("{}\n", Outcome());
    if (BattleTrial::Outcome().empty()) return true;
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    fmt::print(stderr, "{:.0f} times real time\n", BattleTrial::FoughtSeconds() / seconds);
    return BattleTrial::FoughtSeconds() > 0;
}

// Runs until the program is killed. All that the server has answered is on the disk by then.
[[noreturn]] void Serve(int port) {
    const LoopbackServer server(LocalGameServer::Shared().OverHttp(), port);
    fmt::print("The local game server is at {}\n", server.Url());
    std::fflush(stdout);
    while (true) pause();
}

}  // namespace
}  // namespace ombrik

int main(int count, char** values) {
    using namespace ombrik;
    try {
        std::optional<Options> options = ReadOptions(count, values);
        if (!options) return 0;
        if (options->IsForDevelopers) {
            AccessProcess::Trust();
            if (!options->HasDataFolder) Files::SetDataFolder(Files::DataFolder().string() + "-debug");
        }
        Files::ClaimDataFolder();  // raises an error if another game uses the folder
        if (options->ServePort) Serve(*options->ServePort);
        if (!options->Remote.empty()) {
            const std::string values = ReadText(options->Remote);
            // If the file is broken, the built-in values are used, as with a broken answer of the real service.
            Guarded(options->Remote,
                    [&] { Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->AddRemoteItems(values); });
        }
        LocalSdkSettings::IsLifelike = !options->Display.IsHeadless;
        // Else the first words of a boss would be the same after each start. Headless all pictures can be repeated.
        if (!options->Display.IsHeadless) Random::Looks().Seed(std::random_device{}());
        if (!options->Sdk.empty()) {
            const std::string settings = ReadText(options->Sdk);
            Guarded(options->Sdk, [&] { Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Add(settings); });
        }
        if (!options->Board.empty()) PrepareBoard(*options);
        if (!options->Battle.empty()) PrepareBattle(*options);
        // A battle or board that plays by itself needs no window.
        const bool playsItself = !options->Battle.empty() ||
                                 (!options->Board.empty() && !options->Frames && options->Script.empty());
        const bool isSeen = !playsItself || !options->Display.IsHeadless || !options->Screenshots.empty();
        const OpenScreen screen(options->Display, isSeen);
        if (!options->Script.empty()) Input::RunScript(ReadText(options->Script));
        const auto start = std::chrono::steady_clock::now();
        Run(*options);
        if (StartFailure::HasHappened()) return 1;
        return ReportOutcome(start) || !options->Display.IsHeadless ? 0 : 1;
    } catch (const std::exception& error) {
        fmt::print(stderr, "ombrik: {}\n", error.what());
        return 1;
    }
}
