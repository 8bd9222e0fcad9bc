/*
 * Answers from a coarse raster of a picture whether it covers a place.
 */
#include "battlefield/effects/PictureShape.h"

namespace ombrik {

namespace {

constexpr int Detail = 64;

}  // namespace

PictureShape::PictureShape(const Sprite& picture)
    : _area(picture.Bounds()), _bitmap(picture.Rasterize(Detail, Detail)) {}

bool PictureShape::Has(Vec2 place) const {
    const float x = (place.X - _area.X) / _area.Width * Detail,
                y = (place.Y - _area.Y) / _area.Height * Detail;
    // Checked before the cast, which would turn -0.5 into the valid column 0.
    if (x < 0 || y < 0 || x >= Detail || y >= Detail) return false;
    return _bitmap.At(static_cast<int>(x), static_cast<int>(y)).A > 0.5f;
}

}  // namespace ombrik
