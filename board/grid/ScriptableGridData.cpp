/*
 * Turns an authored drawing of a board into the grid of pegs and gears as soon as the asset is
 * loaded, and gives access to the words that all boards share.
 */
#include "board/grid/ScriptableGridData.h"

#include "board/grid/BoardText.h"
#include "common/names/ItemNames.h"
#include "items/definitions/ScriptableGear.h"
#include "platform/content/Assets.h"
#include "platform/core/Log.h"
#include "platform/data/Describe.h"
#include "platform/data/Format.h"
#include "platform/scene/SceneObject.h"

namespace ombrik {

DESCRIBE(PegGears, PegObject, GearObject, PegInformation, GearInformation, ScriptableGear, Gear, LockType,
         MergeTier)
DESCRIBE(BoardCells, Cells)
DESCRIBE(ScriptableGridData, _board, _cells)

const CellWords& BoardCells::Shared() { return Assets::Load<BoardCells>("board/Cells")->Cells; }

// A mistake only empties its cell; the rest of the board stays.
void ScriptableGridData::OnLoaded() {
    std::vector<std::string> problems;
    AllPegGears = BoardText::ReadCells(_board, _cells, problems);
    // Has to be set before the loop, since each message starts with it to name the faulty board.
    Source = Path();
    for (const std::string& problem : problems) Log::Error(Format("{0}, {1}", Source, problem), this);
}

}  // namespace ombrik
