#pragma once

#include <string_view>

#include "platform/core/Event.h"
#include "platform/data/Enumeration.h"

namespace ombrik {

// Which of the player's volume settings a sound follows.
DESCRIBED_ENUM(AudioGroup, Sfx, Music)

// The volume of all sounds together. It has one parameter in decibels for each group: "SfxVolume" and
// "MusicVolume"; 0 leaves the sounds as they are, -80 and less is silence.
class AudioMixer {
public:
    // An unknown name is harmless: setting it tells false, reading it gives 0.
    static bool SetFloat(std::string_view parameter, float decibels);
    static float GetFloat(std::string_view parameter);

    // Halts all sounds where they are.
    static void SetPaused(bool isPaused);
    static bool IsPaused();

    // Raised when the sound goes to another device.
    static Event<>& OutputChanged();
};

}  // namespace ombrik
