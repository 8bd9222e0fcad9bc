#pragma once

#include "platform/draw/Bitmap.h"
#include "platform/draw/Sprite.h"

namespace ombrik {

// Of all lines in pictures.
constexpr Color InkColor{0.169f, 0.102f, 0.247f, 1};

// Which places of the world a picture covers when it stands at the origin: for lines that shall not leave it.
class PictureShape {
public:
    explicit PictureShape(const Sprite& picture);

    const Rect& Area() const { return _area; }
    bool Has(Vec2 place) const;

private:
    Rect _area;
    Bitmap _bitmap;
};

}  // namespace ombrik
