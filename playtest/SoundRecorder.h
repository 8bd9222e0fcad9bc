#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace ombrik {

// Listens to a run, and leaves it as three files: "BEGINNING-Heard.wav" is what a player hears, "-Music.wav" and "-Sfx.wav" are
// the two groups alone. "-Phases.txt" says from which second on the game was in which phase. Many sounds belong to the looks, which are there only while a display is open.
class SoundRecorder {
public:
    SoundRecorder(std::filesystem::path folder, std::string beginning);

    void Listen();  // after each frame
    void Save() const;

private:
    std::filesystem::path _folder;
    std::string _beginning;
    std::vector<float> _heard, _music, _sfx;
    std::string _phase, _phases;
};

}  // namespace ombrik
