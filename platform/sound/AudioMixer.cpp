/*
 * Turns the volume settings into factors for the mix. A setting is found by name among the groups,
 * kept in decibels for reading back, and passed on as a linear factor to the SoundMix of
 * AudioOutput. The pause is kept here and also told to AudioOutput, which asks for it again when
 * it opens a device.
 */
#include "platform/sound/AudioMixer.h"

#include <array>
#include <cmath>

#include "platform/scene/Engine.h"
#include "platform/sound/AudioOutput.h"

namespace ombrik {

namespace {

struct State {
    std::array<float, 2> Decibels = {};  // by group
    bool IsPaused = false;
    Event<> OutputChanged;
};

State& Current() {
    static State state;
    return state;
}

// The parameter of a group is called after it.
float* FindParameter(std::string_view name) {
    for (const Enumeration::Member& group : EnumerationOf(AudioGroup{}).Members()) {
        if (name == group.Name + "Volume") return &Current().Decibels[static_cast<std::size_t>(group.Value)];
    }
    return nullptr;
}

// Goes through the setters, so that the mix and the device are reset along with the values here.
const ResetHook resetHook([] {
    AudioMixer::SetFloat("SfxVolume", 0);
    AudioMixer::SetFloat("MusicVolume", 0);
    AudioMixer::SetPaused(false);
    Current().OutputChanged.RemoveAll();
});

}  // namespace

bool AudioMixer::SetFloat(std::string_view parameter, float decibels) {
    float* found = FindParameter(parameter);
    if (!found) return false;
    *found = decibels;
    const auto group = static_cast<AudioGroup>(found - Current().Decibels.data());
    // For -20 the factor is 0.1. At -80 the power would still leave 0.0001, so silence is set
    // outright.
    AudioOutput::Mix().SetGroupVolume(group, decibels <= -80 ? 0 : std::pow(10.0f, decibels / 20));
    return true;
}

float AudioMixer::GetFloat(std::string_view parameter) {
    const float* found = FindParameter(parameter);
    return found ? *found : 0;
}

void AudioMixer::SetPaused(bool isPaused) {
    Current().IsPaused = isPaused;
    AudioOutput::SetPaused(isPaused);
}

bool AudioMixer::IsPaused() { return Current().IsPaused; }

Event<>& AudioMixer::OutputChanged() { return Current().OutputChanged; }

}  // namespace ombrik
