/*
 * Reads and writes a cell as a JSON array, column first: [3, 1] is column 3, row 1. Any length but
 * two raises a JsonError.
 */
#include "board/grid/Cell.h"

#include "platform/data/Json.h"

namespace ombrik {

Cell JsonForm<Cell>::Read(const Json& json) {
    const Json::Array& numbers = json.AsArray();
    if (numbers.size() != 2) throw JsonError("A cell has two numbers: [column, row].");
    return {static_cast<int>(numbers[0].AsInteger()), static_cast<int>(numbers[1].AsInteger())};
}

Json JsonForm<Cell>::Write(const Cell& value) { return Json::Array{value.X, value.Y}; }

}  // namespace ombrik
