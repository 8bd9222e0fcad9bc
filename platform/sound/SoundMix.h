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
        bool IsFanfare = false;  // the music steps back for it
    };

    // Returns a number for the calls below, which are harmless when the sound is over.
    int Start(Sound sound);
    void Change(int number, float pitch, float volume);
    void Stop(int number);
    void StopAll();
    void SetGroupVolume(AudioGroup group, float factor);

    // The next samples, between -1 and 1.
    void Take(float* samples, int count);
    // What that group was of the last samples, before all was kept within these limits.
    const std::vector<float>& Taken(AudioGroup group) const {
        return _taken[static_cast<std::size_t>(group)];
    }

private:
    // A volume that takes a moment for each change: a jump would click.
    class Fader {
    public:
        explicit Fader(float volume) : _volume(volume), _target(volume) {}
        void MoveTo(float target);
        float Next();
        bool IsSilent() const { return _volume == 0 && _target == 0; }

    private:
        float _volume, _target;
        float _change = 0;
        int _left = 0;  // samples until the target
    };
    struct Playing : Sound {
        SoundMix::Fader Fader;
        bool IsEnding = false;
        double Position = 0;  // in samples of the clip
    };
    float VolumeOf(const Sound& sound) const;
    static bool Add(Playing& sound, std::vector<float>& samples);
    void StepBackForFanfares(int count);
    void SoftenCrowd(int count);
    float Limited(float sample);

    std::mutex _mutex;  // guards all below, but for what was taken
    std::map<int, Playing> _sounds;
    int _lastNumber = 0;
    std::array<float, 2> _groupVolumes = {1, 1};
    float _musicBehindFanfares = 1;
    float _softness = 1;  // a factor for each effect, while many play
    float _limit = 1;     // a factor for everything
    std::array<std::vector<float>, 2> _taken;
};

}  // namespace ombrik
