#pragma once

#include <filesystem>
#include <vector>

#include "platform/draw/Bitmap.h"

namespace ombrik {

// Of a screen, in pixels.
struct Shape {
    int Width, Height;
};
// Phones, tablets, and both turned: whatever players see has to be right in all of them.
inline constexpr Shape shapesOfScreens[] = {{720, 1280},  {1080, 2400}, {768, 1024},
                                            {1000, 1000}, {1024, 768},  {1280, 720}};

// Pictures side by side, half as large.
class ContactSheet {
public:
    void Add(const Bitmap& picture) { _pictures.push_back(picture); }
    bool IsEmpty() const { return _pictures.empty(); }
    void Save(const std::filesystem::path& file) const;

private:
    std::vector<Bitmap> _pictures;
};

}  // namespace ombrik
