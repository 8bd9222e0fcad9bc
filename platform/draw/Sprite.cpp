#include "platform/draw/Sprite.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <sstream>

#include "platform/content/Assets.h"
#include "platform/data/Describe.h"
#include "platform/draw/Bitmap.h"

namespace ombrik {

DESCRIBE(Sprite)
DESCRIBE(SpriteSheet, Sprites)

static const Assets::Kind kind("Sprite", "art", ".svg", Sprite::FromFile);

namespace {

// The numbers of an attribute of the <svg> element; what the file leaves out keeps its value.
template <std::size_t Count>
void ReadNumbers(std::string_view tag, const std::string& attribute, std::array<float*, Count> numbers) {
    const auto begin = tag.find(" " + attribute + "=\"");
    if (begin == std::string_view::npos) return;
    const auto valueBegin = begin + attribute.size() + 3;
    std::istringstream stream(std::string(tag.substr(valueBegin, tag.find('"', valueBegin) - valueBegin)));
    stream.imbue(std::locale::classic());
    for (float* number : numbers) {
        if (!(stream >> *number)) throw FormatError("the attribute " + attribute + " has too few numbers");
    }
}

// Repeats the last of so many columns and rows until the end.
void ExtendEdges(Bitmap& image, int columns, int rows) {
    columns = std::clamp(columns, 1, image.Width());
    rows = std::clamp(rows, 1, image.Height());
    for (int y = 0; y < rows; ++y) {
        std::uint8_t* const end = image.Row(y) + columns * 4;
        for (int x = columns; x < image.Width(); ++x) std::copy_n(end - 4, 4, image.Row(y) + x * 4);
    }
    for (int y = rows; y < image.Height(); ++y)
        std::copy_n(image.Row(rows - 1), std::size_t(image.Width()) * 4, image.Row(y));
}

}  // namespace

std::unique_ptr<Sprite> Sprite::FromFile(const std::string& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw NotFoundError("The picture " + file + " cannot be read.");
    std::ostringstream svg;
    svg << stream.rdbuf();
    try {
        if (svg.view().rfind("</svg>") == std::string_view::npos) throw FormatError("it ends too early");
        return FromSvg(svg.str());
    } catch (const Error& error) {
        throw Error(file + " is no picture: " + error.what());
    }
}

std::unique_ptr<Sprite> Sprite::FromSvg(std::string svg) {
    auto sprite = std::make_unique<Sprite>();
    const auto begin = svg.find("<svg");
    if (begin == std::string::npos) throw FormatError("it has no <svg> element");
    std::string tag = svg.substr(begin, svg.find('>', begin) - begin);
    for (char& character : tag) {
        if (character == '\n' || character == '\t' || character == ',') character = ' ';
    }
    ReadNumbers<2>(tag, "data-pivot", {&sprite->_pivot.X, &sprite->_pivot.Y});
    ReadNumbers<1>(tag, "data-pixels-per-unit", {&sprite->_pixelsPerUnit});
    SpriteBorder& border = sprite->_border;
    ReadNumbers<4>(tag, "data-border", {&border.Left, &border.Bottom, &border.Right, &border.Top});
    if (!(sprite->_pixelsPerUnit > 0)) throw FormatError("its pixels per unit must be above 0");

    float left = 0, top = 0;
    ReadNumbers<4>(tag, "viewBox", {&left, &top, &sprite->_size.X, &sprite->_size.Y});
    ReadNumbers<1>(tag, "width", {&sprite->_size.X});
    ReadNumbers<1>(tag, "height", {&sprite->_size.Y});
    if (!(sprite->_size.X > 0 && sprite->_size.Y > 0)) throw FormatError("it has no width and height");
    sprite->_svg = std::move(svg);  // drawn when somebody sees it: to read all paths takes most of a start
    return sprite;
}

Rect Sprite::Bounds() const {
    const Vec2 size = _size / _pixelsPerUnit;
    return {-_pivot.X * size.X, -_pivot.Y * size.Y, size.X, size.Y};
}

Bitmap Sprite::Rasterize(int width, int height) const {
    if (_svg.empty()) return {width, height};
    // Pictures without fine lines can do with fewer pixels: data-detail="0.5" makes half as many each way.
    float detail = 1;
    ReadNumbers<1>(std::string_view(_svg).substr(0, _svg.find('>', _svg.find("<svg"))), "data-detail",
                   {&detail});
    width = std::max(1, int(float(width) * std::clamp(detail, 0.01f, 1.0f)));
    height = std::max(1, int(float(height) * std::clamp(detail, 0.01f, 1.0f)));
    Bitmap image(width, height);
    SDL_RWops* source = SDL_RWFromConstMem(_svg.data(), int(_svg.size()));
    SDL_Surface* surface = IMG_LoadSizedSVG_RW(source, width, height);
    SDL_RWclose(source);
    if (!surface) throw Error(SDL_GetError());
    // Large pictures take most of a start, so there is no copy in between.
    SDL_ConvertPixels(std::min(width, surface->w), std::min(height, surface->h), surface->format->format,
                      surface->pixels, surface->pitch, SDL_PIXELFORMAT_RGBA32, image.Row(0), width * 4);
    SDL_FreeSurface(surface);
    // It keeps its shape and so may end a few pixels too early. Scenery stands side by side, and would have gaps.
    if (detail < 1) {
        const float scale = std::min(float(width) / _size.X, float(height) / _size.Y);
        ExtendEdges(image, int(_size.X * scale + 0.01f), int(_size.Y * scale + 0.01f));
    }
    return image;
}

}  // namespace ombrik
