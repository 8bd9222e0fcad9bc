#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace ombrik {

// Records the sound of a run in three files: "BEGINNING-Heard.wav" has what a player hears, "-Music.wav" and
// "-Sfx.wav" only one group each. "-Phases.txt" lists the seconds at which the game's phase changed, and a keep or a boss
// fell; "-Clips.txt" those at which each clip began. tools/loudness reads them.
class SoundRecorder {
public:
    SoundRecorder(std::filesystem::path folder, std::string beginning);

    void Listen();  // call it after each frame
    void Save() const;

private:
    std::filesystem::path _folder;
    std::string _beginning;
    std::vector<float> _heard, _music, _sfx;
    bool _hasFallen = false;  // a keep or a boss lies on the field
    std::string _phase, _phases, _clips;
    std::shared_ptr<std::vector<std::string>> _started;  // clips, since the last frame
};

}  // namespace ombrik
