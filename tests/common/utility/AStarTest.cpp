/*
 * Searches small grids with AStar for shortest ways, detours and goals that can't be reached.
 */
#include "common/spare/AStar.h"

#include <gmock/gmock.h>

namespace ombrik {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(AStarTest, GoesAroundWallsAndGivesUpWithoutAWay) {
    GridGraph grid(3, 3);
    // The path leaves out the start and ends with the goal, so a search from a cell to itself is
    // empty.
    EXPECT_THAT(AStar::Search(grid, {0, 0}, {2, 2}),
                ElementsAre(GridPosition{0, 1}, GridPosition{0, 2}, GridPosition{1, 2}, GridPosition{2, 2}));
    EXPECT_THAT(AStar::Search(grid, {1, 1}, {1, 1}), IsEmpty());

    // A wall on the start doesn't stop the search, and one outside the 3 by 3 grid is accepted.
    grid.AddWall({0, 0});
    grid.AddWall({0, 1});
    grid.AddWall({1, 1});
    grid.AddWall({7, 7});
    EXPECT_THAT(AStar::Search(grid, {0, 0}, {0, 2}),
                ElementsAre(GridPosition{1, 0}, GridPosition{2, 0}, GridPosition{2, 1}, GridPosition{2, 2},
                            GridPosition{1, 2}, GridPosition{0, 2}));
    // This closes the only way left.
    grid.AddWall({1, 2});
    EXPECT_THAT(AStar::Search(grid, {0, 0}, {0, 2}), IsEmpty());
}

}  // namespace
}  // namespace ombrik
