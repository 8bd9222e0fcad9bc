/*
 * Starts the game in a data folder of its own and drives it frame by frame from a test. The
 * constructor sets up clock, settings and seed before it loads the scenes. From then on the hand
 * moves time forward by calling Step, which advances the engine by one fixed frame and then lets
 * the watchers look at it. Without races, pending work is finished before a frame begins, so that
 * a seed gives the same battles again.
 */
#include "playtest/PlayedGame.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "common/config/Difficulty.h"
#include "common/localization/Localization.h"
#include "framework/RemoteConfigService.h"
#include "framework/SceneLoaderService.h"
#include "modes/tower/TowerModeConfig.h"
#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/core/FinishWork.h"
#include "platform/data/JsonReader.h"
#include "platform/data/JsonWriter.h"
#include "platform/data/Numbers.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/scene/ScreenFrame.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/CheatSettings.h"
#include "sdk_bridge/LocalGrindleBackend.h"
#include "start/OmbrikContext.h"
#include "trials/PutAside.h"

namespace ombrik {

namespace {

// Of the campaign, the bosses and the tower.
void MultiplyEnemyPower(double factor) {
    // Changes the loaded tables in place, so it has to come after the start has read them, and
    // once only, as the factors would multiply. A power of 120 with a factor of 1.5 becomes 180.
    const auto campaign = GetRemoteConfiguration<ABDifficultyByLevel>();
    const auto bosses = GetRemoteConfiguration<BossModeDifficultyByLevel>();
    for (auto* table : {&campaign->MinimumGearPower, &campaign->MaximumGearPower, &bosses->MinimumGearPower,
                        &bosses->MaximumGearPower}) {
        for (int& power : *table) power = RoundToInt(power * factor);
    }
    const auto tower = GetRemoteConfiguration<ABTowerModeDifficulty>();
    // The tower keeps its numbers as JSON text. They are read, scaled and written back, and OnRead
    // runs again for the new text.
    auto config = ReadJson<TowerModeNakamaConfig>(tower->TowerModeNakamaConfigJson);
    for (double& power : config.Difficulty.FloorXMinPowerMultipliers) power *= factor;
    tower->TowerModeNakamaConfigJson = JsonWriter().Write(config).ToText();
    tower->OnRead();
}

}  // namespace

// The hand's callback holds a pointer to this object, which therefore has to stay where it is.
PlayedGame::PlayedGame(const std::filesystem::path& dataFolder, int seed, Settings settings)
    : Hand([this] { Step(); }),
      Photographer(std::move(settings.Photographer)),
      Recorder(std::move(settings.Recorder)),
      _hasRaces(settings.HasRaces) {
    Witness.ExpectedError = std::move(settings.ExpectedError);
    // The folder is set before it is claimed, and ahead of all the settings and loading that
    // follow.
    Files::SetDataFolder(dataFolder);
    Files::ClaimDataFolder();
    constexpr std::int64_t day = 1'773'144'000;  // a day in the season, with the tower open
    Preferences::SetText("TimeServers", " ");    // asks no servers for the time
    Clock::ReplaceUtc(settings.Now ? settings.Now : [] { return DateTime::FromUnixSeconds(day); });
    if (!settings.Sdk.empty()) Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->Add(settings.Sdk);
    if (!settings.RemoteItems.empty())
        Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->AddRemoteItems(settings.RemoteItems);
    Display::SetSize(settings.Width, settings.Height);
    if (Recorder) ombrik::Photographer::OpenDisplay();
    // The main scene, in which a new player's run begins at once, is always loaded in the same frame: a start with more
    // or less to do doesn't change the battles of a seed.
    constexpr int firstFrame = 200;
    OmbrikContext::SetMainScene("Nothing");
    if (!settings.HasLessons) CheatSettings::PlayWithoutLessons();
    Random::Shared().Seed(static_cast<std::uint64_t>(seed));
    Scenes::Load("Boot");
    // Goes on when the scene is there and frame 200 is reached. Whether the start is done by frame
    // 120 or 180, the main scene is asked for at the same frame. A start longer than that would
    // shift it.
    WaitFor("Nothing", firstFrame);
    // Waits for the start to have loaded the tables, and comes before the main scene begins a
    // battle with them.
    if (settings.EnemyPower != 1) MultiplyEnemyPower(settings.EnemyPower);
    if (settings.Language == "longest")
        Localization::ShowLongestStrings(true);
    else if (!settings.Language.empty())
        Localization::SetLanguage(settings.Language);
    // Seeded a second time because the start may have drawn more or fewer numbers, which would
    // carry over into the battles.
    Random::Shared().Seed(static_cast<std::uint64_t>(seed));
    OmbrikContext::SetMainScene("MainScene");
    GetSceneLoaderService()
        ->LoadSceneAsync("MainScene", LoadSceneMode::Additive, nullptr, nullptr, nullptr, true)
        .Forget();
    // Frame 200 has passed by now, so this waits for the scene alone.
    WaitFor("MainScene", firstFrame);
}

void StartPatience::Check() const {
    constexpr std::chrono::milliseconds longestRound{200};
    const auto now = Watch::now();
    // A round counts for 200 ms at most, so a process that was held up for 5 s loses only 0.2 s of
    // its patience. Giving up thus takes more than 600 rounds, however slow they are.
    _waited += std::min<Watch::duration>(now - std::exchange(_lastRound, now), longestRound);
    if (_waited > std::chrono::minutes(2)) throw Error("The game doesn't start.");
}

void PlayedGame::WaitFor(const std::string& scene, int firstFrame) {
    const StartPatience patience;
    while (!Scenes::Find(scene) || Clock::FrameCount() < firstFrame) {
        // With races, work from other threads lands in whichever frame it is ready. Without them
        // it is finished first, so its timing can't change the outcome.
        if (_hasRaces)
            MainThread::WaitForPending(std::chrono::milliseconds(1));
        else
            tasks::FinishWork();
        Engine::Step(Hand::Frame);
        Witness.WatchLog();
        patience.Check();
    }
}

void PlayedGame::Play(const std::function<void()>& play) const {
    try {
        play();
    } catch (...) {
        // The picture is taken before the error travels on, while the screen still shows the
        // trouble. The recording is saved on both ways out.
        if (Photographer) Photographer->TakePicture("Problem");
        if (Recorder) Recorder->Save();
        throw;
    }
    if (Recorder) Recorder->Save();
}

void PlayedGame::Sleep(double seconds) {
    constexpr double longest = 0.1;  // as in main.cpp
    Engine::SetPaused(true);
    TakeUpInNextFrame();
    if (!_hasRaces) tasks::FinishWork();
    // The whole sleep passes in a single step, not in many of Hand::Frame. Photographer, Recorder
    // and AfterFrame don't get to see it.
    ScreenFrame::Step(seconds, longest);
    Witness.HavePatience();
}

void PlayedGame::Step() {
    if (!_hasRaces) tasks::FinishWork();
    Engine::Step(Hand::Frame);
    if (Photographer) Photographer->Watch();
    if (Recorder) Recorder->Listen();
    Witness.Watch();
    // Comes last, so that whoever listens finds the frame complete and already looked at by the
    // others.
    if (AfterFrame) AfterFrame();
}

}  // namespace ombrik
