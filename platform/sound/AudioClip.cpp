/*
 * Turns notes written as text into samples. Phrases are read first, then the notes of each voice,
 * in which the phrases are written out; every note becomes a wave with slopes at both ends, and
 * the voices are added up. OnLoaded goes through the text once to find mistakes and the length,
 * and GetSamples reads it again when the sound is needed. It relies on the length from OnLoaded,
 * which therefore has to come first.
 */
#include "platform/sound/AudioClip.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <map>
#include <numbers>
#include <sstream>

#include "platform/core/Error.h"
#include "platform/data/Describe.h"
#include "platform/data/Numbers.h"

namespace ombrik {

DESCRIBE(ClipVoice, (Wave, "wave"), (Volume, "volume"), (Attack, "attack"), (Decay, "decay"),
         (Notes, "notes"))
DESCRIBE(AudioClip, _step, _phrases, _voices, _isFanfare)

namespace {

// Between Frequency and LastFrequency the pitch glides; if they are equal it is steady.
struct Note {
    double Frequency = 0;  // 0: silence
    double LastFrequency = 0;
    double Steps = 1;

    // Makes a note the key of a map, so GetSamples can reuse what sounds the same.
    auto operator<=>(const Note&) const = default;
};
using Phrases = std::map<std::string, std::vector<Note>, std::less<>>;

double FrequencyOf(std::string_view name) {
    constexpr std::string_view letters = "C D EF G A B";  // at their distance in half tones from C
    // The place in `letters` is the distance: D is at 2, F at 5, A at 9. A space would be found as
    // well and has to be ruled out.
    const auto halfTones = name.empty() || name[0] == ' ' ? std::string_view::npos : letters.find(name[0]);
    const bool isSharp = name.size() == 3 && name[1] == '#';
    const int octave = name.empty() ? -1 : name.back() - '0';
    if (halfTones == std::string_view::npos || octave < 0 || octave > 9 || (name.size() != 2 && !isSharp)) {
        throw FormatError(fmt::format("\"{}\" is no note", name));
    }
    constexpr int fromC0ToA4 = 57;
    // A4 gives 12 * 4 + 9 - 57 = 0 and so 440 Hz; C4 gives -9, about 261.6 Hz.
    const double distance = 12.0 * octave + static_cast<double>(halfTones) + (isSharp ? 1 : 0) - fromC0ToA4;
    return 440 * std::exp2(distance / 12);
}

Note ReadNote(std::string_view text) {
    Note note;
    const auto colon = text.find(':');
    if (colon != std::string_view::npos) {
        // A number that can't be read becomes 0 and fails the same test; written as a negation,
        // that also turns away NaN.
        note.Steps = ParseDouble(text.substr(colon + 1)).value_or(0);
        if (!(note.Steps > 0 && note.Steps < 1000))
            throw FormatError(fmt::format("\"{}\" has no length in steps", text));
    }
    const std::string_view pitch = text.substr(0, colon);
    // Silence keeps its length, so "-:3" moves the next note three steps on.
    if (pitch == "-") return note;
    const auto glide = pitch.find('>');
    note.Frequency = FrequencyOf(pitch.substr(0, glide));
    note.LastFrequency =
        glide == std::string_view::npos ? note.Frequency : FrequencyOf(pitch.substr(glide + 1));
    return note;
}

// "riff", "riff+5", "riff*3" or "riff-7*2"
void AddPhrase(std::string_view text, const Phrases& phrases, std::vector<Note>& notes) {
    // In "riff-7*2" the part before the star is "riff-7", and the sign parts it into the name and
    // 7 half tones. The factor is 2^(-7/12), about 0.67.
    const auto star = text.find('*');
    const std::string_view pitched = text.substr(0, star);
    const auto sign = pitched.find_first_of("+-");
    const auto numberAfter = [text](std::string_view all, std::size_t place, int otherwise) {
        if (place == std::string_view::npos) return otherwise;
        const auto number = ParseInt(all.substr(place + 1));
        if (!number || *number < 1 || *number > 99)
            throw FormatError(fmt::format("\"{}\" is no phrase", text));
        return *number;
    };
    const auto phrase = phrases.find(pitched.substr(0, sign));
    if (phrase == phrases.end()) throw FormatError(fmt::format("There is no phrase for \"{}\"", text));
    const int halfTones = numberAfter(pitched, sign, 0);
    const double factor =
        std::exp2((sign != std::string_view::npos && pitched[sign] == '-' ? -halfTones : halfTones) / 12.0);
    for (int times = numberAfter(text, star, 1); times > 0; --times) {
        // Works on copies, so the phrase keeps its own pitch. Silence has frequency 0 and stays
        // silent.
        for (Note note : phrase->second) {
            note.Frequency *= factor;
            note.LastFrequency *= factor;
            notes.push_back(note);
        }
        // Tested after each repetition, because phrases within phrases multiply: three levels of
        // "*99" would make nearly a million notes out of one.
        constexpr std::size_t most = 100'000;
        if (notes.size() > most) throw FormatError(fmt::format("\"{}\" has too many notes", text));
    }
}

std::vector<Note> ReadNotes(const std::string& text, const Phrases& phrases) {
    std::vector<Note> notes;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        // A small letter begins a phrase; notes begin with a capital or "-".
        if (word[0] >= 'a' && word[0] <= 'z')
            AddPhrase(word, phrases, notes);
        else if (word != "|")
            notes.push_back(ReadNote(word));
    }
    return notes;
}

Phrases ReadPhrases(const OrderedMap<std::string, std::string>& texts) {
    Phrases phrases;
    // The right side is worked out before the name enters the map. A phrase that names itself or a
    // later one is thus an error.
    for (const auto& [name, text] : texts) phrases[name] = ReadNotes(text, phrases);
    return phrases;
}

// Runs through one wave after the other; `phase` counts them.
class Oscillator {
public:
    explicit Oscillator(ClipWave wave) : _wave(wave) {}

    float Next(double frequency) {
        // At 440 Hz this adds about 0.01, so a wave takes about 100 samples. The phase stays below
        // 1, and a changing frequency makes no jump in the wave.
        _phase += frequency / AudioClip::SampleRate;
        if (_phase >= 1) {
            _phase -= std::floor(_phase);
            // Changes once per wave, so noise holds each value for a whole wave and sounds
            // brighter on higher notes. Overflow just wraps around, as the type is unsigned.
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
                // The upper 24 bits, divided by 2^23, run from 0 to just below 2, so the result
                // lies from -1 to just below 1.
                return static_cast<float>(_random >> 8) / (1 << 23) - 1;
        }
        return 0;
    }

private:
    ClipWave _wave;
    double _phase = 0;
    std::uint32_t _random = 1;
};

// The note must not be silent, because the glide divides by its frequency.
std::vector<float> Play(const ClipVoice& voice, const Note& note, std::size_t count) {
    // Short slopes at both ends: a wave that breaks off clicks.
    const float attack = std::max(voice.Attack, 0.002f) * AudioClip::SampleRate;
    const float release = 0.006f * AudioClip::SampleRate;
    // The factor for one sample: after Decay seconds the volume has fallen to 1/e, about 0.37.
    const float decay = voice.Decay > 0 ? std::exp(-1 / (voice.Decay * AudioClip::SampleRate)) : 1;
    // Also for one sample. From A5 to A3 the `count` factors multiply to 220 / 880 = 1/4, and
    // equal times cover equal numbers of half tones.
    const double glide = std::pow(note.LastFrequency / note.Frequency, 1.0 / static_cast<double>(count));

    std::vector<float> samples(count);
    Oscillator oscillator(voice.Wave);
    double frequency = note.Frequency;
    float volume = voice.Volume;
    for (std::size_t index = 0; index < count; ++index) {
        const float slope =
            std::min({1.0f, static_cast<float>(index) / attack, static_cast<float>(count - index) / release});
        samples[index] = oscillator.Next(frequency) * volume * slope;
        volume *= decay;
        frequency *= glide;
    }
    return samples;
}

}  // namespace

void AudioClip::OnLoaded() {
    constexpr int longest = 600;  // all samples are kept in memory
    if (_step <= 0) throw FormatError("step has to be above 0");
    double length = 0;
    // All phrases are read, so a mistake in one that no voice uses is reported too.
    const Phrases phrases = ReadPhrases(_phrases);
    for (const ClipVoice& voice : _voices) {
        if (!(voice.Volume >= 0 && voice.Volume <= 1)) throw FormatError("volume has to be from 0 to 1");
        double steps = 0;
        for (const Note& note : ReadNotes(voice.Notes, phrases)) steps += note.Steps;
        // Voices play at the same time, so the longest one counts. "B5 E6:6" with a step of 0.07
        // has 7 steps, 0.49 seconds.
        length = std::max(length, steps * _step);
    }
    // 600 seconds are 26.46 million samples, about 106 MB.
    if (length > longest) throw FormatError(fmt::format("a clip lasts at most {} seconds", longest));
    _length = static_cast<float>(length);
}

AudioClip::Samples AudioClip::GetSamples() {
    if (_samples) return _samples;
    if (auto music = _music.lock()) return music;
    const auto placeOf = [](double seconds) {
        return static_cast<std::size_t>(std::lround(seconds * SampleRate));
    };
    // Start and length of a note are rounded separately: 1.5 and 1.5 samples become 2 and 2, which
    // ends at 4 instead of 3. Hence one more, and the limit on `count` below.
    std::vector<float> samples(placeOf(_length) + 1);
    const Phrases phrases = ReadPhrases(_phrases);
    for (const ClipVoice& voice : _voices) {
        // For each voice anew, as the same note sounds different with another wave, volume or
        // decay.
        std::map<Note, std::vector<float>> played;  // music repeats most of its notes
        double time = 0;
        for (const Note& note : ReadNotes(voice.Notes, phrases)) {
            // Rounded from the exact time and not added up from rounded lengths, or else the
            // voices would drift apart.
            const std::size_t start = placeOf(time);
            time += note.Steps * _step;
            if (note.Frequency <= 0) continue;
            std::vector<float>& sound = played[note];
            if (sound.empty()) sound = Play(voice, note, placeOf(note.Steps * _step));
            const std::size_t count = std::min(sound.size(), samples.size() - start);
            for (std::size_t index = 0; index < count; ++index) samples[start + index] += sound[index];
        }
    }
    constexpr float longestSound = 10;
    auto made = std::make_shared<const std::vector<float>>(std::move(samples));
    // Short sounds stay with the clip. Of a long one it has just a weak pointer: the samples go
    // when the last user lets go of them, and the next call makes them again.
    if (_length > longestSound)
        _music = made;
    else
        _samples = made;
    return made;
}

}  // namespace ombrik
