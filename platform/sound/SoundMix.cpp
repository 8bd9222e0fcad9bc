/*
 * Mixes the playing sounds into blocks of samples. Start, Change, Stop and SetGroupVolume merely
 * note what is wanted, and Take acts on it: it moves the factors for music and crowds, leads each
 * fader to its new volume, adds the sounds up by group and limits the sum. A stopped sound
 * therefore stays in the map until Take has faded it out.
 */
#include "platform/sound/SoundMix.h"

#include <algorithm>
#include <cmath>

namespace ombrik {

void SoundMix::Fader::MoveTo(float target) {
    // Take calls this for each block, and an unchanged target must not start the fade anew.
    if (target == _target) return;
    _target = target;
    // A hundredth of a second, from wherever an earlier fade has got to.
    _left = AudioClip::SampleRate / 100;
    _change = (target - _volume) / static_cast<float>(_left);
}

float SoundMix::Fader::Next() {
    // The last step sets the target itself: added steps may miss it by a rounding error, and
    // IsSilent compares with exactly 0.
    if (_left > 0) _volume = --_left == 0 ? _target : _volume + _change;
    return _volume;
}

int SoundMix::Start(Sound sound) {
    std::lock_guard lock(_mutex);
    const Fader fader(VolumeOf(sound));
    // Numbers begin with 1, so the 0 that AudioOutput::Start returns for an unheard sound matches
    // none.
    _sounds.emplace(++_lastNumber, Playing{std::move(sound), fader});
    return _lastNumber;
}

void SoundMix::Change(int number, float pitch, float volume) {
    std::lock_guard lock(_mutex);
    const auto found = _sounds.find(number);
    if (found == _sounds.end()) return;
    found->second.Pitch = pitch;
    found->second.Volume = volume;
}

void SoundMix::Stop(int number) {
    std::lock_guard lock(_mutex);
    const auto found = _sounds.find(number);
    if (found != _sounds.end()) found->second.IsEnding = true;
}

void SoundMix::StopAll() {
    std::lock_guard lock(_mutex);
    _sounds.clear();
}

void SoundMix::SetGroupVolume(AudioGroup group, float factor) {
    std::lock_guard lock(_mutex);
    _groupVolumes[static_cast<std::size_t>(group)] = factor;
}

void SoundMix::Take(float* samples, int count) {
    const auto size = static_cast<std::size_t>(count);
    for (std::vector<float>& group : _taken) group.assign(size, 0);
    std::lock_guard lock(_mutex);
    StepBackForFanfares(count);
    SoftenCrowd(count);
    for (auto entry = _sounds.begin(); entry != _sounds.end();) {
        Playing& sound = entry->second;
        sound.Fader.MoveTo(sound.IsEnding ? 0 : VolumeOf(sound));
        entry = Add(sound, _taken[static_cast<std::size_t>(sound.Group)]) ? std::next(entry)
                                                                          : _sounds.erase(entry);
    }
    for (std::size_t index = 0; index < size; ++index)
        samples[index] = Limited(_taken[0][index] + _taken[1][index]);
}

float SoundMix::VolumeOf(const Sound& sound) const {
    const float behindOthers = sound.Group == AudioGroup::Music ? _musicBehindFanfares
                               : sound.IsFanfare                ? 1
                                                                : _softness;
    return sound.Volume * _groupVolumes[static_cast<std::size_t>(sound.Group)] * behindOthers;
}

void SoundMix::StepBackForFanfares(int count) {
    constexpr float behind = 0.316f;  // 10 decibels less
    constexpr float seconds = 0.25f;
    const bool isFanfare = std::ranges::any_of(_sounds, [this](const auto& entry) {
        return entry.second.IsFanfare && VolumeOf(entry.second) > 0;  // the player may have silenced it
    });
    // The farthest that the factor may move in this block: 0.1 for a block of 0.025 seconds.
    const float most = static_cast<float>(count) / (seconds * AudioClip::SampleRate);
    _musicBehindFanfares += std::clamp((isFanfare ? behind : 1) - _musicBehindFanfares, -most, most);
}

// A crowd of effects would be a wall, behind which no music is heard: each is softer the more there are, so that all
// together hardly grow louder.
void SoundMix::SoftenCrowd(int count) {
    constexpr float few = 3;
    constexpr float seconds = 0.25f;
    const auto effects = static_cast<float>(std::ranges::count_if(
        _sounds, [](const auto& entry) { return entry.second.Group == AudioGroup::Sfx; }));
    const float most = static_cast<float>(count) / (seconds * AudioClip::SampleRate);
    // Up to 3 effects keep the factor 1; 12 of them get sqrt(3 / 12) = 0.5 each.
    _softness += std::clamp(std::sqrt(few / std::max(effects, few)) - _softness, -most, most);
}

// Where it gets too loud everything is turned down at once and comes back slowly: waves that are cut off rattle.
float SoundMix::Limited(float sample) {
    constexpr float loudest = 0.8f;  // between two samples it may be a little more
    constexpr float secondsToRecover = 0.3f;
    _limit = std::min(_limit + 1 / (secondsToRecover * AudioClip::SampleRate), 1.0f);
    // At a limit of 1, a sample of 1.6 lowers it to 0.5 and comes out as 0.8; the way back takes
    // 0.15 seconds.
    if (std::abs(sample) * _limit > loudest) _limit = loudest / std::abs(sample);
    return sample * _limit;
}

// Tells whether the sound goes on afterwards.
bool SoundMix::Add(Playing& sound, std::vector<float>& samples) {
    const std::vector<float>& clip = *sound.Samples;
    // Each step reads a sample and its neighbour, so the position must stay below the last one.
    // The size is converted before subtracting, since an empty clip would otherwise wrap around to
    // a huge number.
    const double last = static_cast<double>(clip.size()) - 1;
    if (last < 1 || sound.Pitch <= 0) return false;
    for (float& sample : samples) {
        if (sound.Position >= last) {
            if (!sound.IsLooping) return false;
            // Keeps the overshoot, so that the loop stays in time: with 5 samples, last is 4 and
            // position 4.5 becomes 0.5.
            sound.Position = std::fmod(sound.Position, last);
        }
        const auto place = static_cast<std::size_t>(sound.Position);
        const float part = static_cast<float>(sound.Position - static_cast<double>(place));
        sample += sound.Fader.Next() * (clip[place] + part * (clip[place + 1] - clip[place]));
        sound.Position += sound.Pitch;
    }
    // A sound that is merely at volume 0 goes on, and is in its right place when the volume
    // returns.
    return !sound.IsEnding || !sound.Fader.IsSilent();
}

}  // namespace ombrik
