#pragma once

#include <string>
#include <vector>

#include "board/grid/Grid.h"
#include "board/grid/LockType.h"
#include "common/names/ItemId.h"
#include "platform/content/Asset.h"
#include "platform/data/OrderedMap.h"

namespace ombrik {

class SceneObject;
class ScriptableGear;

// What stands on one cell of a board at its beginning.
struct PegGears {
    DESCRIBED_RECORD(PegGears)
    Ref<SceneObject> PegObject;                  // none: there is no peg
    Ref<SceneObject> GearObject;                 // a template
    std::string PegInformation;                  // for pegs that take a text of their own
    std::string GearInformation;                 // and gears
    Ref<ombrik::ScriptableGear> ScriptableGear;  // makes the gear instead of its template
    ItemNames Gear = NoItem;                     // a gear by its id, besides the object
    ombrik::LockType LockType{};
    int MergeTier = 1;
    std::string PegWord, PieceWord;  // how the drawing calls what it has here besides gears
};

// Cells by the words that stand for them in drawings of boards.
using CellWords = OrderedMap<std::string, PegGears>;

class BoardCells : public Asset {
    DESCRIBED_CLASS(BoardCells, Asset)

public:
    CellWords Cells;

    static const CellWords& Shared();  // those that all boards know
};

// A board as it is authored: a drawing (see BoardText.h), and the words that only this one uses.
//
//     {"type": "ScriptableGridData", "board": [". . ProductionOne Caveman . -", ". Spinner . . . F"],
//      "cells": {"F": {"pegObject": "board/FrostyPeg", "pegInformation": "2"}}}
class ScriptableGridData : public Asset {
    DESCRIBED_CLASS(ScriptableGridData, Asset)

public:
    Grid<PegGears> AllPegGears;
    std::string Source;  // where it was drawn, for messages about it
    const CellWords& OwnWords() const { return _cells; }

protected:
    void OnLoaded() override;

private:
    std::vector<std::string> _board;
    CellWords _cells;
};

}  // namespace ombrik
