#pragma once

#include <array>
#include <span>
#include <vector>

#include "platform/draw/Painter.h"

namespace ombrik {

// A corner has its place in the area that is filled and in the picture, both from (0, 0) to (1, 1).
struct PictureCorner {
    Vec2 Place;
    Vec2 Uv;
};

// A convex piece of a picture on its way to the screen.
class PicturePiece {
public:
    PicturePiece() = default;
    PicturePiece(const Rect& place, const Rect& uv) : _count(4) {
        const auto corner = [&](float x, float y) {
            return PictureCorner{{place.X + x * place.Width, place.Y + y * place.Height},
                                 {uv.X + x * uv.Width, uv.Y + y * uv.Height}};
        };
        _corners = {corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)};
    }

    std::span<PictureCorner> Corners() { return {_corners.data(), std::size_t(_count)}; }

    // Cuts off the part for which `measure` is negative. It must be linear.
    template <class Measure>
    void Cut(Measure measure) {
        PicturePiece rest;
        for (int i = 0; i < _count; ++i) {
            const PictureCorner& from = _corners[std::size_t(i)];
            const PictureCorner& to = _corners[std::size_t((i + 1) % _count)];
            const float a = measure(from), b = measure(to);
            if (a >= 0) rest.Add(from);
            if ((a >= 0) != (b >= 0)) {
                const float part = a / (a - b);
                rest.Add({Lerp(from.Place, to.Place, part), Lerp(from.Uv, to.Uv, part)});
            }
        }
        *this = rest;
    }

private:
    void Add(const PictureCorner& corner) {
        if (_count < int(_corners.size())) _corners[std::size_t(_count++)] = corner;
    }

    std::array<PictureCorner, 16> _corners;  // each cut adds one at most
    int _count = 0;
};

using PicturePieces = std::vector<PicturePiece>;

// Where a picture is cut along one side, in parts of the area and of the picture: not at all for a plain one,
// beside its borders for one that is stretched.
struct PictureCuts {
    std::array<float, 4> Places{0, 1};
    std::array<float, 4> Uvs{0, 1};
    int Count = 1;

    PictureCuts() = default;
    PictureCuts(float start, float end, float pictureLength, float areaLength);
    // With room for a margin around the picture, which grows as its outermost parts do.
    PictureCuts Widened(float margin) const;
};

PicturePieces PiecesOf(const PictureCuts& columns, const PictureCuts& rows);
// Leaves the part that the fill shows.
void CutToFill(PicturePieces& pieces, FillShape shape, float amount);
// Moves the picture; what leaves it on one side comes in on the other.
void Shift(PicturePieces& pieces, Vec2 offset);

}  // namespace ombrik
