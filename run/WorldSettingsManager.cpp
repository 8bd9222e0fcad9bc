/*
 * Keeps volumes, haptics, pauses and double speed, and turns them into mixer levels and the
 * clock's time scale. Most of the state sits in one static `settings` record, so the static
 * getters need no instance; the instance itself holds the attached game state manager and the
 * override speed. Double speed, phase changes and the end of a pause lead to UpdateTimeScale,
 * which lets FindTimeScale pick the speed. The start of a pause sets the clock directly in
 * ChangePauses.
 */
#include "run/WorldSettingsManager.h"

#include <algorithm>
#include <cmath>

#include "battlefield/stage/GameStateManager.h"
#include "common/haptics/HapticService.h"
#include "framework/RemoteConfigService.h"
#include "framework/localization/TokenHandler.h"
#include "items/config/RunSettings.h"
#include "persistence/records/ProgressSaves.h"
#include "persistence/session/NakamaManager.h"
#include "platform/core/Clock.h"
#include "platform/data/Describe.h"
#include "platform/draw/Display.h"
#include "platform/input/Input.h"
#include "platform/scene/Engine.h"
#include "platform/sound/AudioSource.h"
#include "platform/system/Preferences.h"
#include "sdk_bridge/AccessProcess.h"

namespace ombrik {

DESCRIBE(ABTestingDoubleSpeedConfig, speedUpMinLevelToShow, DefaultSpeedTestEnabled, DefaultSpeedMultiplier)
DESCRIBE(WorldSettingsManager)
DESCRIBE(AudioController_GamePaused)

namespace {

constexpr int FastestFrameRate = 60;

// One volume with its preference key and mixer parameter. Set stores, applies and announces the
// clamped level, so the three can't drift apart. Until the first Set or Load the level reads 0,
// below the range.
struct Volume {
    const char* Key;
    const char* MixerParameter;
    float Level = 0;
    Event<float> Changed;

    void Set(float value01) {
        Level = std::clamp(value01, 0.0001f, 1.0f);
        Preferences::SetFloat(Key, Level);
        // The mixer takes decibels: 1 gives 0, 0.5 about -6 and the lower bound 0.0001 gives -80.
        // Without that bound, 0 would give minus infinity.
        AudioMixer::SetFloat(MixerParameter, 20 * std::log10(Level));
        Changed.Raise(Level);
    }
    void Load() { Set(Preferences::GetFloat(Key, 1)); }
};

struct WorldSettings {
    Volume Music{"MusicLevel", "MusicVolume"};
    Volume Sfx{"SFXLevel", "SfxVolume"};
    bool HasInitialized = false;
    bool IsHapticEnabled = false;
    TokenHandler Pauses{"Pauses"};
    bool IsSpeedOverridden = false;
    Event<bool> DoubleSpeedChanged;
};

WorldSettings settings;
// This also clears HasInitialized, so the next OnCreated loads the preferences again.
const ResetHook reset([] { settings = WorldSettings(); });

}  // namespace

float WorldSettingsManager::MusicLevel() { return settings.Music.Level; }
float WorldSettingsManager::SFXLevel() { return settings.Sfx.Level; }
bool WorldSettingsManager::IsHapticEnabled() { return settings.IsHapticEnabled; }
bool WorldSettingsManager::IsPaused() { return !settings.Pauses.IsTokenFree(); }
bool WorldSettingsManager::DoubleSpeedActive() {
    const auto params = GetData<GameParams>();  // none while the records are loaded anew
    return params && params->DoubleSpeedActive;
}
Event<float>& WorldSettingsManager::OnMusicValueChanged() { return settings.Music.Changed; }
Event<float>& WorldSettingsManager::OnSFXValueChanged() { return settings.Sfx.Changed; }
Event<bool>& WorldSettingsManager::OnDoubleSpeedActiveStatusChanged() { return settings.DoubleSpeedChanged; }

void WorldSettingsManager::OnCreated() {
    Singleton::OnCreated();
    if (!IsInstance()) return;
    Owner()->SurviveSceneChanges();
    // The flag outlives the instance, so a later instance doesn't load the settings a second time.
    if (!std::exchange(settings.HasInitialized, true)) Initialize();
}

void WorldSettingsManager::Initialize() {
    Clock::SetTargetFrameRate(std::min(Display::RefreshRate(), FastestFrameRate));
    Input::SetMultiTouch(false);
    // Haptics are on for a device that has no stored value yet. The setter writes the value
    // straight back, so the preference exists from then on.
    SetHapticActivationStatus(Preferences::GetInt("HapticEnabled", 1) == 1);
    settings.Sfx.Load();
    settings.Music.Load();
    UpdateTimeScale();
}

void WorldSettingsManager::SetMusicVolumeLevel(float value01) { settings.Music.Set(value01); }
void WorldSettingsManager::SetSFXVolumeLevel(float value01) { settings.Sfx.Set(value01); }

void WorldSettingsManager::SetHapticActivationStatus(bool status) {
    Preferences::SetInt("HapticEnabled", status ? 1 : 0);
    HapticService::SetEnabled(status);
    settings.IsHapticEnabled = status;
}

// `who` is the token that holds the pause, so a pause must be ended with the name that began it.
void WorldSettingsManager::SetPause(bool pause, const std::string& who) {
    ChangePauses(
        [&] { pause ? settings.Pauses.DisableWithToken(who) : settings.Pauses.EnableWithToken(who); });
}

void WorldSettingsManager::EndPauses() {
    ChangePauses([] { settings.Pauses = TokenHandler("Pauses"); });
}

// Compares the state before and after the change, so overlapping pauses count as one. If A and B
// pause and then A and B end, listeners hear only A's start and B's end.
void WorldSettingsManager::ChangePauses(const std::function<void()>& change) {
    const bool wasPaused = IsPaused();
    change();
    if (IsPaused() == wasPaused) return;
    // Listeners run before the clock changes, so they still see the old time scale.
    PausedChanged.Raise(IsPaused());
    if (IsPaused())
        Clock::SetTimeScale(GameStateManager::IsLobby(GamePhase::Current()) ? 1 : 0);
    else
        UpdateTimeScale();
}

// Needs the player's records to be loaded. The choice is saved and the clock set before the event,
// so listeners find both up to date.
void WorldSettingsManager::SetTimescaleStatus(bool status) {
    const auto params = GetData<GameParams>();
    params->DoubleSpeedActive = status;
    params->Save();
    UpdateTimeScale();
    settings.DoubleSpeedChanged.Raise(status);
}

void WorldSettingsManager::TriggerDoubleTimescale() { SetTimescaleStatus(!DoubleSpeedActive()); }

void WorldSettingsManager::AttachToGameStateManager(const Ref<GameStateManager>& stateManager) {
    // Connects only once, because the lobby can be entered several times in one scene.
    if (std::exchange(_gameStateManager, stateManager) != stateManager)
        stateManager->OnStateChanged.Add(this, [this](GameState) { UpdateTimeScale(); });
    // Runs for an already connected manager too, since the phase may have changed since the last
    // call.
    UpdateTimeScale();
}

// Stores the flag only; the clock follows at the next UpdateTimeScale.
void WorldSettingsManager::SetDebugOverrideTimescale(bool isOn) { settings.IsSpeedOverridden = isOn; }

void WorldSettingsManager::SetBaseTimeScaleSpeed(float timeScale) {
    _timeScaleOverride = timeScale;
    UpdateTimeScale();
}

// While the game reloads, time runs at 1 even during a pause. Otherwise a paused clock is left
// alone, so a phase change can't undo the 0 set by ChangePauses.
void WorldSettingsManager::UpdateTimeScale() {
    if (NakamaManager::ReloadingGame())
        Clock::SetTimeScale(1);
    else if (!IsPaused())
        Clock::SetTimeScale(FindTimeScale());
}

// The first match wins: the granted override, then 1 in the lobby or without a manager, then the
// configured speeds. In combat the boost replaces the default speed and isn't multiplied by it: a
// default of 1.5 and a boost of 2 give 2, not 3.
double WorldSettingsManager::FindTimeScale() const {
    if (settings.IsSpeedOverridden && AccessProcess::IsGranted()) return _timeScaleOverride;
    if (!_gameStateManager || GameStateManager::IsLobby(GamePhase::Current())) return 1;
    const auto normal = GetRemoteConfiguration<ABTestingDoubleSpeedConfig>();
    double speed = normal->DefaultSpeedTestEnabled ? normal->DefaultSpeedMultiplier : 1;
    if (_gameStateManager->CurrentGameState() == GameState::Combat && DoubleSpeedActive())
        speed = GetRemoteConfiguration<SpeedBoostConfig>()->SpeedMultiplier;
    return speed > 0 ? speed : 1;  // a wrong remote value can't stop the run
}

void AudioController_GamePaused::OnFirstFrame() {
    if (const auto settings = WorldSettingsManager::Instance())
        settings->PausedChanged.Add(Owner()->GetComponent<AudioSource>().Get(), &AudioSource::SetMuted);
}

}  // namespace ombrik
