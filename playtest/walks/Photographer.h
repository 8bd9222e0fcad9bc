#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "debug/scenes/FilmStrip.h"

namespace ombrik {

// Takes a picture of each phase of a run and of each popup, as soon as nothing moves any more, and a strip of film of each
// fight against a building or a boss, and of its fall. If something appears again, its new picture replaces the old one.
class Photographer {
public:
    // The files are called "BEGINNING-Combat.png". Opens the display if it is closed.
    Photographer(std::filesystem::path folder, std::string beginning);

    // From now on everything looks and sounds as for players. Frames are only drawn for pictures.
    static void OpenDisplay();

    void Watch();  // call it after each frame
    void TakePicture(const std::string& name) const;

private:
    struct Film {
        std::string Name;
        FilmStrip Strip;
        int Between;  // frames from one picture to the next
        int Length;   // in frames
        int Passed = 0;
    };
    void FollowFight();
    void Shoot();
    void EndFilm();
    std::filesystem::path FileOf(const std::string& name) const;

    std::filesystem::path _folder;
    std::string _beginning;
    std::string _sight;
    double _since = 0;
    bool _isTaken = false;
    double _fought = 0;  // seconds since the fight began
    std::optional<Film> _film;
};

}  // namespace ombrik
