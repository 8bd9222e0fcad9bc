/*
 * Keeps one clip playing on a single audio source and fades whenever the clip or its volume
 * changes. PlayMusic stores both before it looks at the mute state, so that Unmute and
 * EnsurePlaying can send the stored pair through it again.
 */
#include "battlefield/stage/GameplayMusicController.h"

#include "platform/data/Describe.h"
#include "platform/sound/AudioSource.h"

namespace ombrik {

DESCRIBE(GameplayMusicController, _audioSource)

void GameplayMusicController::PlayMusic(const Ref<AudioClip>& clip, float volume) {
    _clip = clip;
    _volume = volume;
    if (_state == State::Muted) return;
    _state = State::Playing;
    Transition(clip, volume);
}

void GameplayMusicController::Mute() {
    // A fade that is still running could otherwise call Play from its callback after the Stop
    // below.
    _transitionSequence.Kill();
    _audioSource->Stop();
    _state = State::Muted;
}

void GameplayMusicController::Unmute() {
    // Muted has to be left first, since EnsurePlaying and PlayMusic both hold back in that state.
    if (_state == State::Muted) _state = State::Stopped;
    EnsurePlaying();
}

void GameplayMusicController::EnsurePlaying() {
    if (_state != State::Muted && _clip) PlayMusic(_clip, _volume);
}

void GameplayMusicController::Transition(const Ref<AudioClip>& clip, float volume) {
    _transitionSequence.Kill();
    const auto source = _audioSource;
    const auto fadeTo = [source](float target, float seconds) {
        return Tween::To(source, &AudioSource::Volume, &AudioSource::SetVolume, target, seconds);
    };
    const TweenSequence sequence;
    if (clip != source->Clip()) {
        sequence.Append(fadeTo(0.01f, 0.1f)).AppendCallback([source, clip] {
            source->SetClip(clip);
            source->Play();
        });
    } else if (!source->IsPlaying()) {
        source->Play();
    }
    sequence.Append(fadeTo(volume, 0.2f));
    sequence.SetRealTime().BindTo(source);
    _transitionSequence = sequence;
}

}  // namespace ombrik
