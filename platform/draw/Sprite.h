#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/content/Asset.h"
#include "platform/data/Geometry.h"

namespace ombrik {

class Bitmap;

// What stays of a sprite's edges when it is stretched, in its own pixels.
struct SpriteBorder {
    float Left = 0, Bottom = 0, Right = 0, Top = 0;
    bool operator==(const SpriteBorder&) const = default;
};

// A picture of the game: an SVG file below assets/art, "icons/Coin" for assets/art/icons/Coin.svg. It is
// drawn sharp at whatever size it is needed. Attributes of the file's <svg> element say the rest, all
// optional:
//
//     <svg width="128" height="128" data-pixels-per-unit="100" data-pivot="0.5 0" data-border="20 20 20 20">
//
// with the left, bottom, right and top border.
class Sprite : public Asset {
    DESCRIBED_CLASS(Sprite, Asset)

public:
    // Raises an Error that names the file when it is no picture.
    static std::unique_ptr<Sprite> FromFile(const std::string& file);
    static std::unique_ptr<Sprite> FromSvg(std::string svg);

    Vec2 Size() const { return _size; }  // in pixels, as drawn by its author
    float PixelsPerUnit() const { return _pixelsPerUnit; }
    Vec2 Pivot() const { return _pivot; }  // (0, 0) is the bottom left corner, (1, 1) the top right one
    const SpriteBorder& Border() const { return _border; }
    bool HasBorder() const { return !(_border == SpriteBorder()); }
    // The place it takes in the world when its object stands at the origin.
    Rect Bounds() const;

    // The picture at a size in pixels.
    Bitmap Rasterize(int width, int height) const;

private:
    Vec2 _size{0, 0};
    Vec2 _pivot{0.5f, 0.5f};
    float _pixelsPerUnit = 100;
    SpriteBorder _border;
    std::string _svg;
};

// The pictures that <sprite=n> shows in a text, by number. Texts without one of their own use "fonts/Icons".
class SpriteSheet : public Asset {
    DESCRIBED_CLASS(SpriteSheet, Asset)

public:
    std::vector<Ref<Sprite>> Sprites;
};

}  // namespace ombrik
