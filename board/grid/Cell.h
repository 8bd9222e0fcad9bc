#pragma once

#include <compare>

#include "platform/data/Described.h"

namespace ombrik {

class Json;
template <class T>
struct JsonForm;

// A place on the board, or the way from one to another: the column grows to the right, the row downwards. [x, y] in
// content.
struct Cell {
    int X = 0;
    int Y = 0;

    Cell operator+(Cell other) const { return {X + other.X, Y + other.Y}; }
    auto operator<=>(const Cell&) const = default;

    static const Cell Above, Below, Left, Right;
    static const Cell Sides[4];
};
inline constexpr Cell Cell::Above{0, -1}, Cell::Below{0, 1}, Cell::Left{-1, 0}, Cell::Right{1, 0};
// The opposite of a side differs from it in the last bit.
inline constexpr Cell Cell::Sides[4] = {Above, Below, Left, Right};

template <>
struct JsonForm<Cell> {
    static Cell Read(const Json& json);
    static Json Write(const Cell& value);
};

}  // namespace ombrik
