/*
 * Starts clips in the shared mix and remembers for each its number, volume, pitch and the time at
 * which it will end. Whether the clip plays is judged by that time and not by the mix, which holds
 * no sound when nothing can be heard. The setters change the fields first and then send the new
 * values to the sounds by number.
 */
#include "platform/sound/AudioSource.h"

#include <algorithm>
#include <limits>

#include "platform/data/Describe.h"
#include "platform/sound/AudioOutput.h"

namespace ombrik {

DESCRIBE(AudioSource, (_clip, Optional), _volume, _pitch, _mute, _loop, _output, Play, Stop)

void AudioSource::Play() {
    if (!_clip || !IsActiveAndEnabled()) return;
    // The number is overwritten next, after which the old sound could no longer be stopped.
    AudioOutput::Mix().Stop(_main.Number);
    _main = Start(*_clip, _loop, 1);
    _isStarted = true;
}

void AudioSource::Stop() {
    AudioOutput::Mix().Stop(_main.Number);
    for (const Sound& sound : _oneShots) AudioOutput::Mix().Stop(sound.Number);
    _oneShots.clear();
    _isStarted = false;
}

void AudioSource::OnDisabled() {
    if (_loop) return Stop();
    // These sounds go on in the mix, but with their numbers gone no later change of volume reaches
    // them.
    _oneShots.clear();
    _isStarted = false;
}

bool AudioSource::IsPlaying() const { return _isStarted && AudioOutput::Time() < _main.End; }

void AudioSource::PlayOneShot(const Ref<AudioClip>& clip, float volume) {
    if (!clip || !IsActiveAndEnabled()) return;
    // Forgets the sounds that are over, or the list would grow with each call.
    std::erase_if(_oneShots, [](const Sound& sound) { return sound.End <= AudioOutput::Time(); });
    _oneShots.push_back(Start(*clip, false, volume));
}

void AudioSource::SetClip(const Ref<AudioClip>& clip) {
    if (clip == _clip) return;
    AudioOutput::Mix().Stop(_main.Number);
    _isStarted = false;
    _clip = clip;
}

void AudioSource::SetVolume(float volume) {
    _volume = std::clamp(volume, 0.0f, 1.0f);
    ApplyChanges();
}

void AudioSource::SetPitch(float pitch) {
    const float before = std::exchange(_pitch, std::max(pitch, 0.01f));
    _main.Pitch = _pitch;
    const double left = _main.End - AudioOutput::Time();
    // With 4 seconds left, going from pitch 1 to 2 leaves 4 * 1 / 2 = 2. The infinite end of a
    // loop stays infinite.
    if (left > 0) _main.End = AudioOutput::Time() + left * before / _pitch;
    ApplyChanges();
}

void AudioSource::SetMuted(bool isMuted) {
    _mute = isMuted;
    ApplyChanges();
}

AudioSource::Sound AudioSource::Start(AudioClip& clip, bool isLooping, float volume) const {
    const int number = AudioOutput::Start(
        clip,
        {.Group = _output, .IsLooping = isLooping, .Pitch = _pitch, .Volume = _mute ? 0 : _volume * volume});
    const double length = isLooping ? std::numeric_limits<double>::infinity() : clip.Length() / _pitch;
    return {number, volume, _pitch, AudioOutput::Time() + length};
}

void AudioSource::ApplyChanges() const {
    const auto apply = [this](const Sound& sound) {
        AudioOutput::Mix().Change(sound.Number, sound.Pitch, _mute ? 0 : _volume * sound.Volume);
    };
    apply(_main);
    std::ranges::for_each(_oneShots, apply);
}

}  // namespace ombrik
