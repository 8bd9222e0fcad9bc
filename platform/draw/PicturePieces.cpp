/*
 * Splits a picture into convex pieces and trims them. PiecesOf builds the pieces from the cuts
 * along both sides; CutToFill then cuts by a corner's Place and Shift by its Uv. Each cut
 * interpolates both, so what remains still shows the right part of the picture. A piece that is
 * cut away entirely stays in the list without corners.
 */
#include "platform/draw/PicturePieces.h"

#include <algorithm>
#include <cmath>

namespace ombrik {

void CutToFill(PicturePieces& pieces, FillShape shape, float amount) {
    amount = std::clamp(amount, 0.f, 1.f);
    const auto cutAll = [&](auto measure) {
        for (PicturePiece& piece : pieces) piece.Cut(measure);
    };
    switch (shape) {
        case FillShape::Whole:
            return;
        case FillShape::FromLeft:
            return cutAll([=](const PictureCorner& c) { return amount - c.Place.X; });
        case FillShape::FromRight:
            // An amount of 0.3 keeps the places from 0.7 to 1.
            return cutAll([=](const PictureCorner& c) { return c.Place.X - (1 - amount); });
        case FillShape::FromBottom:
            return cutAll([=](const PictureCorner& c) { return amount - c.Place.Y; });
        case FillShape::FromTop:
            return cutAll([=](const PictureCorner& c) { return c.Place.Y - (1 - amount); });
        case FillShape::Clockwise:
        case FillShape::CounterClockwise:
            break;
    }
    // A sweep is the part of its first half before the hand, or the whole first half and that part of the
    // second one.
    if (amount == 1) return;
    const float side = shape == FillShape::Clockwise ? 1 : -1;
    const float angle = amount * 2 * 3.14159265f;
    // The hand turns in parts of the area, not in its units: an eighth of a clockwise turn points
    // at the top right corner, however long and narrow the area is.
    const Vec2 hand{side * std::sin(angle), std::cos(angle)};
    const auto fromMiddle = [](const PictureCorner& corner) { return corner.Place - Vec2{0.5f, 0.5f}; };
    const auto inFirstHalf = [=](const PictureCorner& corner) { return side * fromMiddle(corner).X; };
    const auto inSecondHalf = [=](const PictureCorner& corner) { return -side * fromMiddle(corner).X; };
    const auto beforeHand = [=](const PictureCorner& corner) {
        const Vec2 place = fromMiddle(corner);
        // Positive on the side that the hand has already passed. A quarter turn clockwise gives
        // the hand (1, 0) and the measure place.Y, which leaves the upper right quarter once the
        // first half is cut out.
        return side * (place.Y * hand.X - place.X * hand.Y);
    };
    PicturePieces swept;
    // One cut keeps half a plane, and a sweep of more than half a turn is not convex. Such a sweep
    // therefore becomes two pieces for each one given.
    for (const PicturePiece& piece : pieces) {
        PicturePiece first = piece;
        first.Cut(inFirstHalf);
        if (amount <= 0.5f) first.Cut(beforeHand);
        swept.push_back(first);
        if (amount <= 0.5f) continue;
        PicturePiece second = piece;
        second.Cut(inSecondHalf);
        second.Cut(beforeHand);
        swept.push_back(second);
    }
    pieces = std::move(swept);
}

void Shift(PicturePieces& pieces, Vec2 offset) {
    // Only the fraction counts: -0.25 moves the picture as 0.75 does.
    offset = {offset.X - std::floor(offset.X), offset.Y - std::floor(offset.Y)};
    if (offset == Vec2{0, 0}) return;
    PicturePieces shifted;
    for (const PicturePiece& piece : pieces) {
        // Coordinates from 0 to 1 reach less than 2 after the shift, so two copies for each
        // direction are enough. An offset of 0.25 in X leaves 0.25 to 1 of the first copy and 0 to
        // 0.25 of the second.
        for (int column = 0; column < 2; ++column) {
            for (int row = 0; row < 2; ++row) {
                PicturePiece part = piece;
                const Vec2 by = offset - Vec2{float(column), float(row)};
                for (PictureCorner& corner : part.Corners()) corner.Uv = corner.Uv + by;
                part.Cut([](const PictureCorner& corner) { return corner.Uv.X; });
                part.Cut([](const PictureCorner& corner) { return 1 - corner.Uv.X; });
                part.Cut([](const PictureCorner& corner) { return corner.Uv.Y; });
                part.Cut([](const PictureCorner& corner) { return 1 - corner.Uv.Y; });
                shifted.push_back(part);
            }
        }
    }
    pieces = std::move(shifted);
}

PictureCuts::PictureCuts(float start, float end, float pictureLength, float areaLength) {
    // Borders that do not fit are squeezed.
    const float squeeze = std::min(1.f, areaLength / std::max(start + end, 1e-6f));
    const float placeStart = start * squeeze / areaLength, placeEnd = end * squeeze / areaLength;
    Places = {0, placeStart, 1 - placeEnd, 1};
    Uvs = {0, start / pictureLength, 1 - end / pictureLength, 1};
    Count = 3;
}

PictureCuts PictureCuts::Widened(float margin) const {
    PictureCuts wide = *this;
    const auto last = std::size_t(Count);
    // Reads the cuts as they were, not `wide`, so a plain picture, whose two ends belong to the
    // same part, grows evenly. A border of no length has no slope of its own and gets 1.
    const auto slope = [&](std::size_t i) {
        const float length = Uvs[i + 1] - Uvs[i];
        return length > 0 ? (Places[i + 1] - Places[i]) / length : 1;
    };
    wide.Places[0] -= margin * slope(0);
    wide.Uvs[0] -= margin;
    wide.Places[last] += margin * slope(last - 1);
    wide.Uvs[last] += margin;
    return wide;
}

PicturePieces PiecesOf(const PictureCuts& columns, const PictureCuts& rows) {
    PicturePieces pieces;
    const auto rect = [](const std::array<float, 4>& x, std::size_t column, const std::array<float, 4>& y,
                         std::size_t row) {
        return Rect{x[column], y[row], x[column + 1] - x[column], y[row + 1] - y[row]};
    };
    // Count is the number of parts, one less than the cuts that bound them.
    for (std::size_t column = 0; column < std::size_t(columns.Count); ++column) {
        for (std::size_t row = 0; row < std::size_t(rows.Count); ++row) {
            pieces.emplace_back(rect(columns.Places, column, rows.Places, row),
                                rect(columns.Uvs, column, rows.Uvs, row));
        }
    }
    return pieces;
}

}  // namespace ombrik
