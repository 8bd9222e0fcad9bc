#pragma once

#include <cstdint>
#include <filesystem>
#include <vector>

#include "platform/data/Geometry.h"

namespace ombrik {

// Pixels in memory, four bytes each (red, green, blue, alpha, not multiplied), from the top row down.
class Bitmap {
public:
    Bitmap() = default;
    Bitmap(int width, int height);  // transparent

    int Width() const { return _width; }
    int Height() const { return _height; }
    std::uint8_t* Row(int fromTop) { return _bytes.data() + std::size_t(fromTop) * _width * 4; }
    const std::uint8_t* Row(int fromTop) const { return _bytes.data() + std::size_t(fromTop) * _width * 4; }

    // By the coordinates of the screen: (0, 0) is the bottom left pixel. Raises an OutOfRangeError.
    Color At(int x, int y) const;

    // Raises an Error that names the file when it cannot be written.
    void SavePng(const std::filesystem::path& file) const;

private:
    int _width = 0;
    int _height = 0;
    std::vector<std::uint8_t> _bytes;
};

}  // namespace ombrik
