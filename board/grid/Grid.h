#pragma once

#include <vector>

#include "board/grid/Cell.h"
#include "platform/core/Error.h"

namespace ombrik {

// A table of cells.
template <class T>
class Grid {
public:
    Grid() = default;
    Grid(int columns, int rows)
        : _columns(columns),
          _rows(rows),
          _cells(static_cast<std::size_t>(columns) * static_cast<std::size_t>(rows)) {}

    int Columns() const { return _columns; }
    int Rows() const { return _rows; }
    bool Contains(Cell cell) const {
        return cell.X >= 0 && cell.Y >= 0 && cell.X < _columns && cell.Y < _rows;
    }

    // Raises an OutOfRangeError for a cell outside.
    T& operator[](Cell cell) {
        if (!Contains(cell)) throw OutOfRangeError("There is no such cell on the board.");
        return _cells[static_cast<std::size_t>(cell.X) * static_cast<std::size_t>(_rows) +
                      static_cast<std::size_t>(cell.Y)];
    }
    const T& operator[](Cell cell) const { return const_cast<Grid&>(*this)[cell]; }

    // All of them, column by column from top to bottom.
    auto begin() const { return _cells.begin(); }
    auto end() const { return _cells.end(); }

private:
    int _columns = 0;
    int _rows = 0;
    std::vector<T> _cells;
};

}  // namespace ombrik
