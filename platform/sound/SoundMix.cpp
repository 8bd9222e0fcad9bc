#include "platform/sound/SoundMix.h"

#include <algorithm>
#include <cmath>

namespace ombrik {

int SoundMix::Start(Sound sound) {
    std::lock_guard lock(_mutex);
    _sounds.emplace(++_lastNumber, Playing{std::move(sound)});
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
    _sounds.erase(number);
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
    std::fill_n(samples, count, 0.0f);
    std::lock_guard lock(_mutex);
    for (auto entry = _sounds.begin(); entry != _sounds.end();) {
        Playing& sound = entry->second;
        const float volume = sound.Volume * _groupVolumes[static_cast<std::size_t>(sound.Group)];
        entry = Add(sound, volume, samples, count) ? std::next(entry) : _sounds.erase(entry);
    }
    for (int index = 0; index < count; ++index) samples[index] = std::clamp(samples[index], -1.0f, 1.0f);
}

// Tells whether the sound goes on afterwards.
bool SoundMix::Add(Playing& sound, float volume, float* samples, int count) {
    const std::vector<float>& clip = *sound.Samples;
    const double last = static_cast<double>(clip.size()) - 1;
    if (last < 1 || sound.Pitch <= 0) return false;
    for (int index = 0; index < count; ++index) {
        if (sound.Position >= last) {
            if (!sound.IsLooping) return false;
            sound.Position = std::fmod(sound.Position, last);
        }
        const auto place = static_cast<std::size_t>(sound.Position);
        const float part = static_cast<float>(sound.Position - static_cast<double>(place));
        samples[index] += volume * (clip[place] + part * (clip[place + 1] - clip[place]));
        sound.Position += sound.Pitch;
    }
    return true;
}

}  // namespace ombrik
