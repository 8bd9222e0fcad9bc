/*
 * Drives the settings manager through volumes, game states and pauses, and reads the result from
 * the mixer, the stored preferences and the clock. The time scale follows from the game state
 * together with the double-speed flag, the remote multiplier, the debug override and the open
 * pauses. The tests therefore set a state, change one of these inputs and compare the scale.
 */
#include "run/WorldSettingsManager.h"

#include "battlefield/stage/GameStateManager.h"
#include "common/haptics/HapticService.h"
#include "framework/RemoteConfigService.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/sound/AudioSource.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"
#include "tests/Content.h"
#include "tests/Game.h"

namespace ombrik {
namespace {

using testing::ElementsAre;

class WorldSettingsManagerTest : public GameTest {
protected:
    WorldSettingsManagerTest() {
        if (!phase) phase = SceneObject::Create("GameState")->AddComponent<GameStateManager>();
        settings->AttachToGameStateManager(phase);
    }
    double SpeedIn(GameState state) {
        phase->SetGameState(state);
        return Clock::TimeScale();
    }
    void CountOnNormalSpeed(float speed) {
        const auto config = GetRemoteConfiguration<ABTestingDoubleSpeedConfig>();
        config->DefaultSpeedTestEnabled = true;
        config->DefaultSpeedMultiplier = speed;
    }

    Ref<WorldSettingsManager> settings = WorldSettingsManager::Instance();
    Ref<GameStateManager> phase = GameStateManager::Instance();
};

TEST_F(WorldSettingsManagerTest, KeepsTheVolumesOfTheDevice) {
    EXPECT_EQ(WorldSettingsManager::SFXLevel(), 1);
    EXPECT_TRUE(HapticService::Enabled());
    std::vector<float> heard;
    WorldSettingsManager::OnSFXValueChanged().Add([&](float level) { heard.push_back(level); });
    settings->SetSFXVolumeLevel(0);
    settings->SetMusicVolumeLevel(1.7f);
    // A level of 0 is raised to 0.0001, as the logarithm of 0 has no finite value: 20 *
    // log10(0.0001) = -80 decibels. At the other end 1.7 is cut to 1, which is 0 decibels.
    EXPECT_THAT(heard, ElementsAre(0.0001f));
    EXPECT_FLOAT_EQ(AudioMixer::GetFloat("SfxVolume"), -80);
    EXPECT_EQ(AudioMixer::GetFloat("MusicVolume"), 0);
    EXPECT_EQ(Preferences::GetFloat("SFXLevel"), 0.0001f);
    EXPECT_EQ(Preferences::GetFloat("MusicLevel"), 1);
}

TEST_F(WorldSettingsManagerTest, FightsRunFasterForWhoWantsIt) {
    EXPECT_EQ(SpeedIn(GameState::Combat), 1);
    settings->TriggerDoubleTimescale();
    EXPECT_TRUE(GetData<GameParams>()->DoubleSpeedActive);
    EXPECT_EQ(Clock::TimeScale(), 2);
    CountOnNormalSpeed(1.5f);
    // Double speed wins over the test multiplier in combat, so the scale is 2 and not 1.5 or 3.
    // The store takes the 1.5, and loading stays at 1.
    EXPECT_EQ(SpeedIn(GameState::Combat), 2);
    EXPECT_EQ(SpeedIn(GameState::Store), 1.5);
    EXPECT_EQ(SpeedIn(GameState::PregameLoading), 1);
    CountOnNormalSpeed(0);
    EXPECT_EQ(SpeedIn(GameState::Store), 1);
    // A base speed of 3 changes nothing yet; it counts once the override is set and access is
    // given.
    settings->SetBaseTimeScaleSpeed(3);
    EXPECT_EQ(Clock::TimeScale(), 1);
    WorldSettingsManager::SetDebugOverrideTimescale(true);
    AccessProcess::Trust();
    EXPECT_EQ(SpeedIn(GameState::Combat), 3);
}

TEST_F(WorldSettingsManagerTest, APauseStopsTheRunButNotTheLobby) {
    const auto music = MakeObject(R"({"AudioSource": {}, "AudioController_GamePaused": {}})");
    Engine::Step(0.1);
    SpeedIn(GameState::Pregame);
    settings->SetPause(true, "somebody");
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_TRUE(music->GetComponent<AudioSource>()->IsMuted());
    settings->SetPause(false, "somebody");

    SpeedIn(GameState::Store);
    int changes = 0;
    settings->PausedChanged.Add([&](bool) { ++changes; });
    settings->SetPause(true, "somebody");
    // Pauses are kept by the name of who asked, so a repeated request counts once and a single
    // release by "somebody" ends it. The release by "somebody else" leaves the game paused and
    // raises no further change.
    settings->SetPause(true, "somebody");
    settings->SetPause(true, "somebody else");
    settings->SetPause(false, "somebody else");
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(SpeedIn(GameState::Combat), 0);
    settings->SetPause(false, "somebody");
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_FALSE(music->GetComponent<AudioSource>()->IsMuted());
}

TEST_F(WorldSettingsManagerTest, WithoutARunTheGameIsInTheLobby) {
    SpeedIn(GameState::Store);
    // The last state was Store, where a pause stops the clock. With the state manager gone, the
    // pause leaves the scale at 1, as it does in Pregame.
    DestroyNow(phase->Owner());
    settings->SetPause(true, "somebody");
    EXPECT_EQ(Clock::TimeScale(), 1);
}

}  // namespace
}  // namespace ombrik
