#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "board/grid/ScriptableGridData.h"

namespace ombrik {

class GearGridController;

// Boards as drawings: for levels, tests, bug reports and players without a screen. A line is a row, a word a cell:
//
//     .   .        ProductionOne  Caveman     .   -
//     .   Spinner  ProductionTwo  Caveman*2   .   F
//
// "." is a free peg and "-" none. A gear is its name in ItemNames without "Gear"; "*2" is its merge tier, and then follows
// how it is locked: "!" for a time, "#" for good, "^" frozen like a picture. Other words stand for what BoardCells or the
// board's own asset say, and "Frosty+Caveman" puts a gear onto one of them. What a gear does to itself isn't written: a spinner is always locked.
class BoardText {
public:
    // Raises a FormatError that names row and cell.
    static Ref<ScriptableGridData> Read(std::string_view drawing);
    // Reading that gives the same board again.
    static std::string Write(const GearGridController& board);
    // Replaces the whole board. What is wrong is left out, with a line in the log that names the source, row and cell.
    static void Place(GearGridController& board, std::string_view drawing,
                      std::string_view source = "the drawing");

    // Leaves out what is wrong, and says why.
    static Grid<PegGears> ReadCells(const std::vector<std::string>& rows, const CellWords& ownWords,
                                    std::vector<std::string>& problems);
};

}  // namespace ombrik
