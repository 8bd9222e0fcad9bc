#pragma once

#include <vector>

namespace ombrik {

struct GridPosition {
    int X = 0, Y = 0;
    bool operator==(const GridPosition&) const = default;
};

// A rectangular grid of cells, some of them blocked. Steps go to the four cells beside one.
class GridGraph {
public:
    GridGraph(int width, int height);

    void AddWall(GridPosition position);  // without effect outside the grid
    bool InBounds(GridPosition position) const;
    bool Passable(GridPosition position) const;  // also true outside
    // The free cells beside that one: left, up, right, down.
    std::vector<GridPosition> Neighbours(GridPosition position) const;

    int Width() const { return _width; }
    int Height() const { return _height; }
    int IndexOf(GridPosition position) const { return position.Y * _width + position.X; }

private:
    int _width;
    int _height;
    std::vector<bool> _walls;
};

// Finds a way through a grid, always going on from the cell that lies nearest to the goal. That is quick, but
// the way need not be the shortest one.
class AStar {
public:
    // Without the start and with the goal; empty when there is no way, or none is needed. The start may be a
    // wall.
    static std::vector<GridPosition> Search(const GridGraph& graph, GridPosition start, GridPosition goal);
    // Steps between two cells when nothing is in the way.
    static int Heuristic(GridPosition a, GridPosition b);
};

}  // namespace ombrik
