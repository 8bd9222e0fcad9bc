#pragma once

#include <functional>

#include "platform/sound/SoundMix.h"

namespace ombrik {

// Brings sounds to the sound card. For AudioSource and AudioMixer. Without a window or a sound card nothing
// is heard, and the calls do nothing.
class AudioOutput {
public:
    // Seconds of sound since the program start: real time, as sampled each frame, without the pauses.
    static double Time();

    // The parameters are those of SoundMix; the clip's samples are only made when they can be heard.
    static int Start(AudioClip& clip, SoundMix::Sound sound);
    static SoundMix& Mix();

    static void SetPaused(bool isPaused);

    // For tools that listen: from now on the caller takes the samples from the mix, not a sound card, and is told which
    // clips begin.
    static void TakeOver(std::function<void(const AudioClip&)> onStarted);
};

}  // namespace ombrik
