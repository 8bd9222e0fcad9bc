#pragma once

#include <filesystem>
#include <string>

namespace ombrik {

// Takes a picture of each phase of a run and of each popup, as soon as it has settled. Of those that come again the last one
// stays: then there is most to see.
class Photographer {
public:
    // The pictures are called "BEGINNING-Combat.png".
    Photographer(std::filesystem::path folder, std::string beginning)
        : _folder(std::move(folder)), _beginning(std::move(beginning)) {}

    void Watch();  // after each frame
    void TakePicture(const std::string& name) const;

private:
    std::filesystem::path FileOf(const std::string& name) const;

    std::filesystem::path _folder;
    std::string _beginning;
    std::string _sight;
    double _since = 0;
    bool _isTaken = false;
};

}  // namespace ombrik
