#pragma once

#include <filesystem>
#include <vector>

#include "platform/draw/Bitmap.h"

namespace ombrik {

// The size of a screen in pixels.
struct Shape {
    int Width, Height;
};
// Phones and tablets, upright and turned.
inline constexpr Shape ShapesOfScreens[] = {{720, 1280},  {1080, 2400}, {768, 1024},
                                            {1000, 1000}, {1024, 768},  {1280, 720}};

// Joins pictures side by side into one, at half their size.
class ContactSheet {
public:
    void Add(const Bitmap& picture) { _pictures.push_back(picture); }
    bool IsEmpty() const { return _pictures.empty(); }
    void Save(const std::filesystem::path& file) const;

private:
    std::vector<Bitmap> _pictures;
};

}  // namespace ombrik
