#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace ombrik {

// Records the sound of a run in three files: "BEGINNING-Heard.wav" has what a player hears, "-Music.wav" and
// "-Sfx.wav" only one group each. "-Phases.txt" lists the seconds at which the game's phase changed.
class SoundRecorder {
public:
    SoundRecorder(std::filesystem::path folder, std::string beginning);

    void Listen();  // call it after each frame
    void Save() const;

private:
    std::filesystem::path _folder;
    std::string _beginning;
    std::vector<float> _heard, _music, _sfx;
    std::string _phase, _phases;
};

}  // namespace ombrik
