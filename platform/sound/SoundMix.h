#pragma once

#include <array>
#include <map>
#include <mutex>

#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioMixer.h"

namespace ombrik {

// Adds up the sounds that are playing. The game's thread starts and changes them while the sound card's
// thread takes the samples.
class SoundMix {
public:
    struct Sound {
        AudioClip::Samples Samples;
        AudioGroup Group = AudioGroup::Sfx;
        bool IsLooping = false;
        float Pitch = 1;  // also the speed
        float Volume = 1;
    };

    // Returns a number for the calls below, which are harmless when the sound is over.
    int Start(Sound sound);
    void Change(int number, float pitch, float volume);
    void Stop(int number);
    void StopAll();
    void SetGroupVolume(AudioGroup group, float factor);

    // The next samples, between -1 and 1.
    void Take(float* samples, int count);

private:
    struct Playing : Sound {
        double Position = 0;  // in samples of the clip
    };
    static bool Add(Playing& sound, float volume, float* samples, int count);

    std::mutex _mutex;  // guards all below
    std::map<int, Playing> _sounds;
    int _lastNumber = 0;
    std::array<float, 2> _groupVolumes = {1, 1};
};

}  // namespace ombrik
