#pragma once

#include <vector>

#include "platform/scene/Component.h"
#include "platform/sound/AudioClip.h"
#include "platform/sound/AudioMixer.h"

namespace ombrik {

// Plays sounds for its object. What repeats falls silent with it; all else is heard to its end, since a button often goes
// with its popup as soon as it is pressed. Time passes for a sound also when nobody can hear it.
class AudioSource : public Component {
    DESCRIBED_CLASS(AudioSource, Component)

public:
    // Starts the clip from its beginning. Nothing happens without a clip or on an inactive source.
    void Play();
    // Ends everything that this source plays.
    void Stop();
    // Whether the clip is playing; sounds played once do not count.
    bool IsPlaying() const;

    // Plays a clip beside whatever is playing, as often as called. It keeps the pitch that it begins with.
    void PlayOneShot(const Ref<AudioClip>& clip, float volume = 1);

    const Ref<AudioClip>& Clip() const { return _clip; }
    void SetClip(const Ref<AudioClip>& clip);  // another clip ends the old one
    float Volume() const { return _volume; }
    void SetVolume(float volume);
    float Pitch() const { return _pitch; }
    void SetPitch(float pitch);  // also changes the speed; at least 0.01
    bool IsMuted() const { return _mute; }
    void SetMuted(bool isMuted);

    void OnDisabled() override;

private:
    struct Sound {
        int Number;    // in the mix
        float Volume;  // of the sound itself
        float Pitch;
        double End;  // on the clock of AudioOutput
    };
    Sound Start(AudioClip& clip, bool isLooping, float volume) const;
    void ApplyChanges() const;

    Ref<AudioClip> _clip;
    float _volume = 1;
    float _pitch = 1;
    bool _mute = false;
    bool _loop = false;
    AudioGroup _output = AudioGroup::Sfx;

    bool _isStarted = false;
    Sound _main{};
    std::vector<Sound> _oneShots;
};

}  // namespace ombrik
