#pragma once

#include <map>
#include <set>
#include <vector>

#include "board/grid/Cell.h"
#include "platform/core/Ref.h"

namespace ombrik {

class GearPeg;
class SceneObject;

// How something spreads over cells that hang together: wave by wave, from neighbour to neighbour.
class ChainWaves {
public:
    // For each cell the number of the wave that reaches it, from 0 on.
    static std::map<Cell, int> Spread(const std::vector<Cell>& origins, const std::set<Cell>& cells);

    ChainWaves(Cell origin, const std::set<Cell>& cells);
    int Last() const { return static_cast<int>(_waves.size()) - 1; }
    const std::vector<Cell>& At(int wave) const { return _waves.at(static_cast<std::size_t>(wave)); }

    // The effect where a wave arrives. A peg without a gear shows none.
    static void PlayBurst(const Ref<GearPeg>& peg, const Ref<SceneObject>& vfxTemplate,
                          const Ref<SceneObject>& container, float popScale, float popUpSeconds,
                          float popDownSeconds);

private:
    std::vector<std::vector<Cell>> _waves;
};

}  // namespace ombrik
