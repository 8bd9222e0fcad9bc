/*
 * Reads single pixels by screen coordinates and writes the whole picture to a PNG file through
 * SDL.
 */
#include "platform/draw/Bitmap.h"

#include <SDL.h>
#include <SDL_image.h>

#include "platform/core/Error.h"

namespace ombrik {

Bitmap::Bitmap(int width, int height)
    : _width(width), _height(height), _bytes(std::size_t(width) * std::size_t(height) * 4) {}

Color Bitmap::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= _width || y >= _height) throw OutOfRangeError("There is no such pixel.");
    // Rows are stored from the top, y counts from the bottom: in a picture 10 high, y = 0 is row
    // 9.
    const std::uint8_t* pixel = Row(_height - 1 - y) + x * 4;
    return {pixel[0] / 255.f, pixel[1] / 255.f, pixel[2] / 255.f, pixel[3] / 255.f};
}

void Bitmap::SavePng(const std::filesystem::path& file) const {
    // The surface only borrows the bytes, so freeing it leaves the bitmap intact.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(
        const_cast<std::uint8_t*>(_bytes.data()), _width, _height, 32, _width * 4, SDL_PIXELFORMAT_RGBA32);
    const bool isSaved = surface && IMG_SavePNG(surface, file.c_str()) == 0;
    SDL_FreeSurface(surface);
    if (!isSaved) throw Error("The picture " + file.string() + " cannot be written: " + SDL_GetError());
}

}  // namespace ombrik
