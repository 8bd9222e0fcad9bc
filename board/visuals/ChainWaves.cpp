/*
 * Turns a set of cells into numbered waves by a breadth-first search that starts at given cells
 * and steps from side to side. The constructor groups the result by wave, so that callers can play
 * one wave after another through PlayBurst.
 */
#include "board/visuals/ChainWaves.h"

#include "board/gear/GearController.h"
#include "board/grid/GearPeg.h"
#include "board/modules/GearVisualModule.h"
#include "common/pooling/ResourceManager.h"
#include "platform/motion/Particles.h"

namespace ombrik {

// Origins count as reached even if the set lacks them; cells that no path reaches are missing from
// the result. In a row A, B, C with origin A the waves are 0, 1, 2.
std::map<Cell, int> ChainWaves::Spread(const std::vector<Cell>& origins, const std::set<Cell>& cells) {
    std::map<Cell, int> reached;
    std::vector<Cell> queue = origins;
    for (const Cell origin : origins) reached[origin] = 0;
    for (std::size_t i = 0; i < queue.size(); ++i) {
        const Cell cell = queue[i];
        for (const Cell offset : Cell::Sides) {
            const Cell next = cell + offset;
            if (cells.contains(next) && reached.try_emplace(next, reached[cell] + 1).second)
                queue.push_back(next);
        }
    }
    return reached;
}

ChainWaves::ChainWaves(Cell origin, const std::set<Cell>& cells) {
    for (const auto& [cell, wave] : Spread({origin}, cells)) {
        const auto index = static_cast<std::size_t>(wave);
        // The map is ordered by cell, not by wave, so a high wave may come first.
        if (_waves.size() <= index) _waves.resize(index + 1);
        _waves[index].push_back(cell);
    }
}

void ChainWaves::PlayBurst(const Ref<GearPeg>& peg, const Ref<SceneObject>& vfxTemplate,
                           const Ref<SceneObject>& container, float popScale, float popUpSeconds,
                           float popDownSeconds) {
    const auto gear = peg ? peg->GearDisplay() : nullptr;
    if (!gear || !vfxTemplate) return;
    if (const auto burst = ResourceManager::SpawnFromPool(vfxTemplate, peg->RestingPosition(), container)) {
        for (const auto& system : burst->GetComponentsInChildren<ParticleSystem>()) system->Play(false);
    }
    gear->VisualModule().PlayConnectPop(popScale, popUpSeconds, popDownSeconds);
}

}  // namespace ombrik
