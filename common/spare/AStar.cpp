/*
 * Searches a grid greedily: the frontier yields the cell with the smallest heuristic distance to
 * the goal, and the steps already taken don't count. Each cell remembers the cell it was first
 * reached from, which also marks it as visited. The search ends when the goal has such an origin
 * or the frontier is empty, and the path is then read backwards from the goal.
 */
#include "common/spare/AStar.h"

#include <algorithm>
#include <cstdlib>
#include <optional>
#include <queue>
#include <tuple>

#include "platform/core/Error.h"

namespace ombrik {

GridGraph::GridGraph(int width, int height)
    : _width(width), _height(height), _walls(static_cast<std::size_t>(width) * height) {}

void GridGraph::AddWall(GridPosition position) {
    // IndexOf doesn't check its argument: in a grid 5 wide, (5, 0) would give index 5, which is
    // the cell (0, 1).
    if (InBounds(position)) _walls[IndexOf(position)] = true;
}

bool GridGraph::InBounds(GridPosition position) const {
    return position.X >= 0 && position.X < _width && position.Y >= 0 && position.Y < _height;
}

bool GridGraph::Passable(GridPosition position) const {
    return !InBounds(position) || !_walls[IndexOf(position)];
}

std::vector<GridPosition> GridGraph::Neighbours(GridPosition position) const {
    std::vector<GridPosition> neighbours;
    for (const GridPosition step :
         {GridPosition{-1, 0}, GridPosition{0, 1}, GridPosition{1, 0}, GridPosition{0, -1}}) {
        const GridPosition neighbour{position.X + step.X, position.Y + step.Y};
        // Passable is true outside the grid, so InBounds has to be asked as well.
        if (InBounds(neighbour) && Passable(neighbour)) neighbours.push_back(neighbour);
    }
    return neighbours;
}

std::vector<GridPosition> AStar::Search(const GridGraph& graph, GridPosition start, GridPosition goal) {
    if (!graph.InBounds(start) || !graph.InBounds(goal)) {
        throw OutOfRangeError("A path search needs a start and a goal inside the grid.");
    }

    // Among equally near cells the one found first comes first.
    using Entry = std::tuple<int, int, GridPosition>;
    // A priority_queue yields its largest element, so the comparison is reversed to get the
    // smallest distance and then the lowest running number.
    const auto isLater = [](const Entry& a, const Entry& b) {
        return std::tie(std::get<0>(a), std::get<1>(a)) > std::tie(std::get<0>(b), std::get<1>(b));
    };
    std::priority_queue<Entry, std::vector<Entry>, decltype(isLater)> frontier(isLater);
    std::vector<std::optional<GridPosition>> cameFrom(static_cast<std::size_t>(graph.Width()) *
                                                      graph.Height());
    int found = 0;
    frontier.emplace(0, found, start);
    // The start is its own origin, so it isn't entered again. If it is also the goal, the loop
    // doesn't run and the path stays empty.
    cameFrom[graph.IndexOf(start)] = start;

    while (!frontier.empty() && !cameFrom[graph.IndexOf(goal)]) {
        const GridPosition cell = std::get<2>(frontier.top());
        frontier.pop();
        for (const GridPosition neighbour : graph.Neighbours(cell)) {
            auto& origin = cameFrom[graph.IndexOf(neighbour)];
            if (origin) continue;
            origin = cell;
            // From (1, 0) to a goal at (3, 2) the priority is 2 + 2 = 4.
            frontier.emplace(Heuristic(neighbour, goal), ++found, neighbour);
        }
    }

    std::vector<GridPosition> path;
    if (!cameFrom[graph.IndexOf(goal)]) return path;
    // From (0, 0) to (2, 0) this collects (2, 0) and (1, 0), which the reversal puts in walking
    // order.
    for (GridPosition cell = goal; cell != start; cell = *cameFrom[graph.IndexOf(cell)]) path.push_back(cell);
    std::ranges::reverse(path);
    return path;
}

int AStar::Heuristic(GridPosition a, GridPosition b) { return std::abs(a.X - b.X) + std::abs(a.Y - b.Y); }

}  // namespace ombrik
