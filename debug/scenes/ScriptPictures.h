#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "debug/scenes/FilmStrip.h"

namespace ombrik {

// Does what an input script asks for and only somebody with a view of the screen can do:
//     @picture Merge          saves what is seen as "Merge.png"
//     @film Lift 0 400 720 500  begins a strip of film: every third frame beside the one before, in half the size. The
//                             numbers choose a part of the screen
//     @cut                    saves the strip
//     @size 1280 720          resizes the screen, as a player does with the window
//     @tap Trigger MainMenu   presses what shows this text or has this name in content, if it is in sight
class ScriptPictures {
public:
    explicit ScriptPictures(std::filesystem::path folder) : _folder(std::move(folder)) {}

    void Watch();  // after each frame

private:
    void Follow(const std::string& order);
    void Save(const Bitmap& picture, const std::string& name) const;

    std::filesystem::path _folder;
    std::optional<FilmStrip> _film;  // that is being taken
    std::string _filmName;
    int _frame = 0;
};

}  // namespace ombrik
