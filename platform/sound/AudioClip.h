#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Enumeration.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

DESCRIBED_ENUM(ClipWave, Sine, Triangle, Square, Noise)

// One instrument of a clip and what it plays.
struct ClipVoice {
    DESCRIBED_RECORD(ClipVoice)

    ClipWave Wave = ClipWave::Sine;
    float Volume = 0.5f;
    float Attack = 0.002f;  // seconds until a note has its full volume
    float Decay = 0;        // seconds in which it falls to about a third; 0: it keeps its volume

    // Notes with their lengths in steps, one after the other: "C4:2 F#4 -:3 A5>A3:4" is a C for two steps, an
    // F sharp for one, three steps of silence, and a glide over two octaves. "|" may part the bars.
    std::string Notes;
};

// A sound or a piece of music, written down as notes: the samples are made when it is first heard.
//
//     {"type": "AudioClip", "step": 0.07, "voices": [{"wave": "Triangle", "decay": 0.2, "notes": "B5 E6:6"}]}
//
// What is repeated has a name in small letters: with "phrases": {"riff": "E2 E2 B2"} the notes "riff*3 riff+5" play it three
// times, and then five half tones higher. A phrase may contain those above it.
class AudioClip : public Asset {
    DESCRIBED_CLASS(AudioClip, Asset)

public:
    static constexpr int SampleRate = 44100;

    float Length() const { return _length; }       // in seconds
    bool IsFanfare() const { return _isFanfare; }  // the music steps back for it

    // One channel between -1 and 1. Other threads may go on reading them after the end of the clip.
    using Samples = std::shared_ptr<const std::vector<float>>;
    Samples GetSamples();

protected:
    // Raises a FormatError when the notes are malformed.
    void OnLoaded() override;

private:
    float _step = 0.1f;
    OrderedMap<std::string, std::string> _phrases;
    std::vector<ClipVoice> _voices;
    bool _isFanfare = false;

    float _length = 0;
    Samples _samples;
    std::weak_ptr<const std::vector<float>> _music;  // is large, and kept only while it plays
};

}  // namespace ombrik
