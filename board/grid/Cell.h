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
};

template <>
struct JsonForm<Cell> {
    static Cell Read(const Json& json);
    static Json Write(const Cell& value);
};

}  // namespace ombrik
