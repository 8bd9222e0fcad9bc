#pragma once

#include <functional>
#include <string>

#include "common/IRemoteConfig.h"
#include "common/utility/Singleton.h"
#include "platform/core/Event.h"

namespace ombrik {

class GameStateManager;

class ABTestingDoubleSpeedConfig : public IRemoteConfig {
    DESCRIBED_CLASS(ABTestingDoubleSpeedConfig, IRemoteConfig)

public:
    int speedUpMinLevelToShow = 3;
    bool DefaultSpeedTestEnabled = false;
    float DefaultSpeedMultiplier = 1.5f;
};

// The settings of this device (volumes, haptics) and the speed of game time, which follows from the run's
// phase, the pause and the player's choice of double speed. A pause stops game time, but not in the lobby.
class WorldSettingsManager : public Singleton<WorldSettingsManager> {
    DESCRIBED_CLASS(WorldSettingsManager, Singleton<WorldSettingsManager>)

public:
    // Volumes go from 0.0001, which is silence, to 1.
    static float MusicLevel();
    static float SFXLevel();
    void SetMusicVolumeLevel(float value01);
    void SetSFXVolumeLevel(float value01);
    static Event<float>& OnMusicValueChanged();
    static Event<float>& OnSFXValueChanged();

    static bool IsHapticEnabled();
    void SetHapticActivationStatus(bool status);

    // It lasts until everybody who paused the game has ended his own pause, or until a run or the lobby begins.
    static bool IsPaused();
    void SetPause(bool pause, const std::string& who);
    void EndPauses();
    Event<bool> PausedChanged;

    // Fights at double speed. This is kept with the player's progress, not on the device.
    static bool DoubleSpeedActive();
    void SetTimescaleStatus(bool status);
    void TriggerDoubleTimescale();
    static Event<bool>& OnDoubleSpeedActiveStatusChanged();

    // From now on the speed follows the run's phases. Without `stateManager` the game is in the lobby.
    void AttachToGameStateManager(const Ref<GameStateManager>& stateManager);
    void UpdateTimeScale();

    // For developers: one speed for everything, while the override is on.
    static constexpr float MIN_TIMESCALE_OVERRIDE = 1, MAX_TIMESCALE_OVERRIDE = 10;
    static void SetDebugOverrideTimescale(bool isOn);
    void SetBaseTimeScaleSpeed(float timeScale);
    float TimeScaleOverride() const { return _timeScaleOverride; }

    void OnCreated() override;

private:
    void Initialize();
    void ChangePauses(const std::function<void()>& change);
    double FindTimeScale() const;

    Ref<GameStateManager> _gameStateManager;
    float _timeScaleOverride = 1;
};

// Silences the audio source beside it while the game is paused.
class AudioController_GamePaused : public Component {
    DESCRIBED_CLASS(AudioController_GamePaused, Component)

public:
    void OnFirstFrame() override;
};

}  // namespace ombrik
