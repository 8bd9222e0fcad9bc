#pragma once

#include <vector>

#include "platform/data/Geometry.h"
#include "platform/draw/Bitmap.h"

namespace ombrik {

// How something moves, in one picture: frames beside each other, in half their size.
class FilmStrip {
public:
    explicit FilmStrip(const Rect& part) : _part(part) {}  // of the screen

    void Add(const Bitmap& frame);
    bool IsEmpty() const { return _frames.empty(); }
    Bitmap Picture() const;  // of at least one frame

private:
    Rect _part;
    std::vector<Bitmap> _frames;
};

}  // namespace ombrik
