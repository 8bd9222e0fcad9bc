/*
 * Records the sound of a game frame by frame, as three tracks and two lists of what happened when.
 * The constructor takes over the audio output; from then on Listen fetches as many samples as one
 * frame lasts, and has to be called once per frame, because time is counted in samples and not by
 * a clock. Save writes all that was gathered.
 */
#include "playtest/SoundRecorder.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdint>

#include "battlefield/effects/Remains.h"
#include "battlefield/stage/GameStateManager.h"
#include "platform/sound/AudioOutput.h"
#include "platform/system/Files.h"
#include "playtest/players/Hand.h"

namespace ombrik {

namespace {

// Writes a file with one channel of 16 bits.
void WriteWave(const std::filesystem::path& file, const std::vector<float>& samples) {
    constexpr std::uint32_t rate = AudioClip::SampleRate;
    const auto size = static_cast<std::uint32_t>(samples.size() * 2);
    std::string content;
    content.reserve(size + 44);
    // Appends the bytes of the value as they lie in memory, so its type decides the length of the
    // field. The format wants the low byte first, as little-endian processors store it.
    const auto add = [&content](auto value) {
        content.append(reinterpret_cast<const char*>(&value), sizeof(value));
    };
    content += "RIFF";
    // The length of all that follows this field: the header of 44 bytes without its first 8, and
    // the samples.
    add(size + 36);
    content += "WAVEfmt ";
    add(std::uint32_t{16});
    add(std::uint16_t{1});
    add(std::uint16_t{1});
    add(rate);
    add(rate * 2);
    add(std::uint16_t{2});
    add(std::uint16_t{16});
    content += "data";
    add(size);
    // Mixed sounds can exceed 1, which would overflow 16 bits without the clamp. 0.5 becomes
    // 16384, and 3.0 becomes 32767 like 1.0.
    for (const float sample : samples)
        add(static_cast<std::int16_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)));
    Files::Write(file, content);
}

}  // namespace

SoundRecorder::SoundRecorder(std::filesystem::path folder, std::string beginning)
    : _folder(std::move(folder)),
      _beginning(std::move(beginning)),
      _started(std::make_shared<std::vector<std::string>>()) {
    // The lambda shares the list instead of pointing to this recorder, which may therefore be
    // moved, as into an optional, and still gets the clips.
    AudioOutput::TakeOver([started = _started](const AudioClip& clip) { started->push_back(clip.Path()); });
}

void SoundRecorder::Listen() {
    constexpr auto count = static_cast<std::size_t>(AudioClip::SampleRate * Hand::Frame + 0.5);
    const std::size_t before = _heard.size();
    // Measured before the samples of this frame are added, so entries bear the time at which the
    // frame begins.
    const double seconds = static_cast<double>(before) / AudioClip::SampleRate;
    const auto stage = GameStateManager::Instance();
    const std::string phase = stage ? NameOf(stage->CurrentGameState()) : "";
    if (std::exchange(_phase, phase) != phase) _phases += fmt::format("{:.2f} {}\n", seconds, phase);
    const bool lies = Remains::SecondsToWatch() > 0;
    // Only the beginning of a fall is noted; its end just resets the flag for the next one.
    if (std::exchange(_hasFallen, lies) != lies && lies) _phases += fmt::format("{:.2f} Fall\n", seconds);
    // The exchange empties the shared list, so a clip is written once, in the frame after it was
    // started or in the same one.
    for (const std::string& clip : std::exchange(*_started, {}))
        _clips += fmt::format("{:.2f} {}\n", seconds, clip);
    // New samples are 0, which is silence. During a pause they stay so, and the other tracks grow
    // by the same length, which keeps all three in step.
    _heard.resize(before + count);
    if (AudioMixer::IsPaused()) {
        _music.resize(_heard.size());
        _sfx.resize(_heard.size());
        return;
    }
    SoundMix& mix = AudioOutput::Mix();
    // Has to come before Taken, which gives the shares of the groups in what was just mixed.
    mix.Take(&_heard[before], static_cast<int>(count));
    const auto append = [](std::vector<float>& all, const std::vector<float>& more) {
        all.insert(all.end(), more.begin(), more.end());
    };
    append(_music, mix.Taken(AudioGroup::Music));
    append(_sfx, mix.Taken(AudioGroup::Sfx));
}

void SoundRecorder::Save() const {
    WriteWave(_folder / (_beginning + "-Heard.wav"), _heard);
    WriteWave(_folder / (_beginning + "-Music.wav"), _music);
    WriteWave(_folder / (_beginning + "-Sfx.wav"), _sfx);
    Files::Write(_folder / (_beginning + "-Phases.txt"), _phases);
    Files::Write(_folder / (_beginning + "-Clips.txt"), _clips);
}

}  // namespace ombrik
