#pragma once

#include <functional>

#include "common/names/ItemId.h"
#include "platform/core/Ref.h"

namespace ombrik {

class ScriptableLevel;

// What the board has to know of the level that is played on it. The run answers; a board without one has its default
// drawing, and its gears keep their own power.
struct BoardLevel {
    Ref<ScriptableLevel> Level;  // may be null
    int Index = 0;               // its number in the present mode
    double GearPower = 0;        // of the gears that stand there at the start; 0: each keeps its own
    ItemNames GemGear = NoItem;  // stands there to be bought for gems

    static inline std::function<BoardLevel()> OfRun;
    static BoardLevel Present() { return OfRun ? OfRun() : BoardLevel(); }
};

}  // namespace ombrik
