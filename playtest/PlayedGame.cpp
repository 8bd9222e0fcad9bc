#include "playtest/PlayedGame.h"

#include <chrono>

#include "platform/content/Assets.h"
#include "platform/core/Clock.h"
#include "platform/data/Random.h"
#include "platform/draw/Display.h"
#include "platform/scene/Engine.h"
#include "platform/scene/Scene.h"
#include "platform/system/Files.h"
#include "platform/system/MainThread.h"
#include "sdk_bridge/LocalGrindleBackend.h"

namespace ombrik {

PlayedGame::PlayedGame(const std::filesystem::path& dataFolder, int seed, Settings settings)
    : Hand([this] { Step(); }), Photographer(std::move(settings.Photographer)) {
    Files::SetDataFolder(dataFolder);
    Files::ClaimDataFolder();
    Clock::ReplaceUtc([] { return DateTime::FromUnixSeconds(1'700'000'000); });
    if (!settings.RemoteItems.empty())
        Assets::Load<LocalSdkSettings>("sdk/LocalSdk")->AddRemoteItems(settings.RemoteItems);
    Random::Shared().Seed(static_cast<std::uint64_t>(seed));
    Display::SetSize(settings.Width, settings.Height);
    Scenes::Load("Boot");
    // Disk and server decide when the game is there, so the run begins in a frame of its own.
    constexpr int firstFrame = 200;
    while (!Scenes::Find("MainScene") || Clock::FrameCount() < firstFrame) {
        MainThread::WaitForPending(std::chrono::milliseconds(1));
        Engine::Step(Hand::Frame);
        Witness.WatchLog();
    }
}

void PlayedGame::Play(const std::function<void()>& play) const {
    try {
        play();
    } catch (...) {
        if (Photographer) Photographer->TakePicture("Problem");
        throw;
    }
}

void PlayedGame::Step() {
    Engine::Step(Hand::Frame);
    if (Photographer) Photographer->Watch();
    Witness.Watch();
    if (AfterFrame) AfterFrame();
}

}  // namespace ombrik
