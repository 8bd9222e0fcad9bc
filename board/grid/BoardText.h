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
// "." is a free peg, "-" none. A gear is its name in ItemNames without "Gear", then its tier, "*2", and its
// lock: "!" for a time, "#" for good, "^" for a lesson. A lock by the gear itself isn't written. Other words
// are those of BoardCells or of the board's own asset; "Frosty+Caveman" puts a gear onto one of them.
class BoardText {
public:
    // Raises a FormatError that names row and cell.
    static Ref<ScriptableGridData> Read(std::string_view drawing);
    // Reading that gives the same board again.
    static std::string Write(const GearGridController& board) { return Write(board, true); }
    // Only its pegs and pieces, with the gears that these hold.
    static std::string WritePegs(const GearGridController& board) { return Write(board, false); }
    // Replaces the whole board. What is wrong is left out, with a line in the log that names the source, row and cell.
    static void Place(GearGridController& board, std::string_view drawing,
                      std::string_view source = "the drawing", const CellWords& ownWords = {});

    // How the drawing calls what stands in a cell, without its tier and lock. Empty for none.
    static std::string WordOf(const PegGears& cell);
    // Whether something that the board's first drawing calls by one of these words was opened, moved or sold since. One that
    // can't be moved may also have joined a chain.
    static bool IsDecided(GearGridController& board, const std::vector<std::string>& words);

    // Leaves out what is wrong, and says why.
    static Grid<PegGears> ReadCells(const std::vector<std::string>& rows, const CellWords& ownWords,
                                    std::vector<std::string>& problems);

private:
    static std::string Write(const GearGridController& board, bool withGears);
};

}  // namespace ombrik
