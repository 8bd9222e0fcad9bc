#include "platform/sound/AudioClip.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <sstream>

#include "platform/core/Error.h"
#include "platform/data/Describe.h"

namespace ombrik {

DESCRIBE(ClipVoice, (Wave, "wave"), (Volume, "volume"), (Decay, "decay"), (Notes, "notes"))
DESCRIBE(AudioClip, _step, _voices)

namespace {

struct Note {
    double Frequency = 0;  // 0: silence
    double LastFrequency = 0;
    double Steps = 1;
};

double FrequencyOf(std::string_view name) {
    constexpr std::string_view letters = "C D EF G A B";  // at their distance in half tones from C
    const auto halfTones = name.empty() || name[0] == ' ' ? std::string_view::npos : letters.find(name[0]);
    const bool isSharp = name.size() == 3 && name[1] == '#';
    const int octave = name.empty() ? -1 : name.back() - '0';
    if (halfTones == std::string_view::npos || octave < 0 || octave > 9 || (name.size() != 2 && !isSharp)) {
        throw FormatError(fmt::format("\"{}\" is no note", name));
    }
    constexpr int fromC0ToA4 = 57;
    const double distance = 12.0 * octave + static_cast<double>(halfTones) + (isSharp ? 1 : 0) - fromC0ToA4;
    return 440 * std::exp2(distance / 12);
}

Note ReadNote(std::string_view text) {
    Note note;
    const auto colon = text.find(':');
    if (colon != std::string_view::npos) {
        const char* end = text.data() + text.size();
        const auto [rest, error] = std::from_chars(text.data() + colon + 1, end, note.Steps);
        if (error != std::errc() || rest != end || !(note.Steps > 0 && note.Steps < 1000)) {
            throw FormatError(fmt::format("\"{}\" has no length in steps", text));
        }
    }
    const std::string_view pitch = text.substr(0, colon);
    if (pitch == "-") return note;
    const auto glide = pitch.find('>');
    note.Frequency = FrequencyOf(pitch.substr(0, glide));
    note.LastFrequency =
        glide == std::string_view::npos ? note.Frequency : FrequencyOf(pitch.substr(glide + 1));
    return note;
}

std::vector<Note> ReadNotes(const std::string& text) {
    std::vector<Note> notes;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word != "|") notes.push_back(ReadNote(word));
    }
    return notes;
}

// Runs through one wave after the other; `phase` counts them.
class Oscillator {
public:
    explicit Oscillator(ClipWave wave) : _wave(wave) {}

    float Next(double frequency) {
        _phase += frequency / AudioClip::SampleRate;
        if (_phase >= 1) {
            _phase -= std::floor(_phase);
            _random = _random * 1664525 + 1013904223;
        }
        const float phase = static_cast<float>(_phase);
        switch (_wave) {
            case ClipWave::Sine:
                return std::sin(phase * 2 * std::numbers::pi_v<float>);
            case ClipWave::Triangle:
                return 1 - 4 * std::abs(phase - 0.5f);
            case ClipWave::Square:
                return phase < 0.5f ? 0.5f : -0.5f;
            case ClipWave::Noise:
                return static_cast<float>(_random >> 8) / (1 << 23) - 1;
        }
        return 0;
    }

private:
    ClipWave _wave;
    double _phase = 0;
    std::uint32_t _random = 1;
};

// Adds a note to the samples from `start` on.
void Play(const ClipVoice& voice, const Note& note, float* start, std::size_t count) {
    // Short slopes at both ends: a wave that breaks off clicks.
    const float attack = 0.002f * AudioClip::SampleRate;
    const float release = 0.006f * AudioClip::SampleRate;
    const float decay = voice.Decay > 0 ? std::exp(-1 / (voice.Decay * AudioClip::SampleRate)) : 1;
    const double glide = std::pow(note.LastFrequency / note.Frequency, 1.0 / static_cast<double>(count));

    Oscillator oscillator(voice.Wave);
    double frequency = note.Frequency;
    float volume = voice.Volume;
    for (std::size_t index = 0; index < count; ++index) {
        const float slope =
            std::min({1.0f, static_cast<float>(index) / attack, static_cast<float>(count - index) / release});
        start[index] += oscillator.Next(frequency) * volume * slope;
        volume *= decay;
        frequency *= glide;
    }
}

}  // namespace

void AudioClip::OnLoaded() {
    constexpr int longest = 600;  // all samples are kept in memory
    if (_step <= 0) throw FormatError("step has to be above 0");
    double length = 0;
    for (const ClipVoice& voice : _voices) {
        double steps = 0;
        for (const Note& note : ReadNotes(voice.Notes)) steps += note.Steps;
        length = std::max(length, steps * _step);
    }
    if (length > longest) throw FormatError(fmt::format("a clip lasts at most {} seconds", longest));
    _length = static_cast<float>(length);
}

const AudioClip::Samples& AudioClip::GetSamples() {
    if (_samples) return _samples;
    const auto placeOf = [](double seconds) {
        return static_cast<std::size_t>(std::lround(seconds * SampleRate));
    };
    std::vector<float> samples(placeOf(_length) + 1);
    for (const ClipVoice& voice : _voices) {
        double time = 0;
        for (const Note& note : ReadNotes(voice.Notes)) {
            const std::size_t start = placeOf(time);
            time += note.Steps * _step;
            if (note.Frequency > 0)
                Play(voice, note, &samples[start], std::min(placeOf(time), samples.size()) - start);
        }
    }
    _samples = std::make_shared<const std::vector<float>>(std::move(samples));
    return _samples;
}

}  // namespace ombrik
