#pragma once

#include "common/utility/Singleton.h"
#include "platform/motion/Tween.h"

namespace ombrik {

class AudioClip;
class AudioSource;

// The music of lobby and battle: one piece at a time, faded from one to the next.
class GameplayMusicController : public Singleton<GameplayMusicController> {
    DESCRIBED_CLASS(GameplayMusicController, Singleton<GameplayMusicController>)

public:
    enum class State { Stopped, Playing, Muted };

    // While muted the piece only begins with Unmute.
    void PlayMusic(const Ref<AudioClip>& clip, float volume);
    void Mute();  // because something else plays music
    void Unmute();
    void EnsurePlaying();  // call it after something else, such as an advertisement, has stopped the sound
    State CurrentState() const { return _state; }

private:
    void Transition(const Ref<AudioClip>& clip, float volume);

    Ref<AudioSource> _audioSource;
    Ref<AudioClip> _clip;  // the latest piece, also while it is muted
    float _volume = 1;     // of that piece
    State _state = State::Stopped;
    Tween _transitionSequence;
};

}  // namespace ombrik
