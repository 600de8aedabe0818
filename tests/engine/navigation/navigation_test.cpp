/*
 * Checks path finding on a grid of cells and movement along a path. A grid is set up asleep, and a
 * scan after the walls are placed marks the cells they block. A path can be had at once or by
 * request, which is answered in the next frame. PathInterpolator and SmoothPath work on plain
 * lists of points and need no grid.
 */
#include "engine/navigation/navigation_grid.h"

#include "engine/navigation/path_interpolator.h"
#include "engine/physics/physics.h"
#include "engine_test.h"

namespace engine {
namespace {

struct NavigationTest : EngineTest {
  // Ten by ten units around the middle of the world.
  NavigationGrid& AddGrid(bool diagonals = true) {
    // Asleep until its fields are set, so that the grid wakes with the right size and obstacles.
    auto object = Object::CreateAsleep("Paths");
    auto& grid = object->Add<NavigationGrid>();
    grid.cells = {10, 10};
    grid.cellSize = 1;
    grid.diagonals = diagonals;
    grid.obstacles = {Layer::Wall};
    Object::Awaken(object, nullptr);
    return grid;
  }
  // From the left edge to x = 3, across the middle.
  static void AddWall() {
    auto& wall = Object::Create("Wall");
    wall.SetLayer(Layer::Wall);
    // 8 wide around x = -1 is -5 to 3, which leaves a gap from 3 to 5.
    wall.SetPosition({-1, 0, 0.5f});
    wall.Add<BoxCollider>().size = {8, 2, 0.2f};
  }
};

TEST_F(NavigationTest, GoesAroundWalls) {
  auto& grid = AddGrid();
  AddWall();
  grid.Scan();
  glm::vec3 from{-4.2f, 0, -2.4f}, to{-4.4f, 0, 3.3f};
  auto path = grid.FindPath(from, to);
  ASSERT_GT(path.size(), 10u);
  EXPECT_EQ(path.front(), from);
  EXPECT_EQ(path.back(), to);
  for (size_t i = 1; i < path.size(); ++i) {
    EXPECT_TRUE(grid.CellAt(path[i])->walkable);
    // A diagonal step is 1.41 and a path's end lies up to 0.71 from its cell's centre, together
    // 2.12.
    EXPECT_LT(glm::distance(path[i - 1], path[i]), 2.2f);
  }
}

TEST_F(NavigationTest, FindsNoWayWhereThereIsNone) {
  auto& grid = AddGrid();
  EXPECT_LT(grid.FindPath({0.1f, 0, 0.1f}, {0.8f, 0, 0.8f}).size(), 2u);  // here already
  AddWall();
  auto& rest = Object::Create("Wall");
  rest.SetLayer(Layer::Wall);
  // Reaches from 3 to 5 and so closes the gap.
  rest.SetPosition({4, 0, 0.5f});
  rest.Add<BoxCollider>().size = {2, 2, 0.2f};
  grid.Scan();
  EXPECT_TRUE(grid.FindPath({0, 0, -3}, {0, 0, 3}).empty());
}

TEST_F(NavigationTest, WalksStraightWithoutDiagonals) {
  auto& grid = AddGrid(false);
  auto path = grid.FindPath({-3.5f, 0, -3.5f}, {2.5f, 0, 2.5f});
  // Six steps along x and six along z, 12 in all, join 13 points.
  ASSERT_EQ(path.size(), 13u);
  for (size_t i = 1; i < path.size(); ++i) EXPECT_FLOAT_EQ(glm::distance(path[i - 1], path[i]), 1);
}

TEST_F(NavigationTest, FindsTheNearestCellOfAnArea) {
  auto& grid = AddGrid();
  AddWall();
  grid.Scan();
  std::vector<glm::vec3> area{{0, 0, 0}, {0, 0, 5}, {5, 0, 5}, {5, 0, 0}};
  grid.TagArea(area, 1);
  glm::vec3 inWall{0.5f, 0, 0.4f};
  EXPECT_FALSE(grid.Nearest(inWall)->walkable);
  // 0.9 away along z, against 1.1 for the cell at 1.5, which is the nearest one in the tagged
  // area.
  EXPECT_EQ(grid.NearestWalkable(inWall)->position, glm::vec3(0.5f, 0, -0.5f));
  EXPECT_EQ(grid.NearestWalkable(inWall, 1)->position, glm::vec3(0.5f, 0, 1.5f));
  EXPECT_EQ(grid.NearestWalkable({0.5f, 0, -2.5f}, 1)->position, glm::vec3(0.5f, 0, 1.5f));
  EXPECT_EQ(grid.NearestWalkable({-90, 0, 80}, 1)->position, glm::vec3(0.5f, 0, 4.5f));
}

TEST_F(NavigationTest, AnswersRequestsInTheirTurn) {
  auto& grid = AddGrid();
  int found = 0;
  auto calledOff = grid.RequestPath({-4, 0, 0}, {4, 0, 0}, [&](auto) { found += 100; });
  grid.RequestPath({-4, 0, 0}, {4, 0, 0}, [&](auto path) { found += path.size() > 1; });
  grid.RequestPath({-4, 0, 0}, {4, 0, 0}, [&](auto) { found *= 2; });
  calledOff.Dispose();
  EXPECT_EQ(found, 0);
  Loop::Frame();
  // The answers run in order: 0 + 1, then times 2. The other order would give 1, and the request
  // that was called off would add 100.
  EXPECT_EQ(found, 2);
}

TEST_F(NavigationTest, FollowsAPath) {
  PathInterpolator way({{0, 0, 0}, {4, 0, 0}, {4, 0, 4}});
  // 4 units lead to the corner and 1 beyond it, of 8 in all.
  way.MoveTo(5);
  EXPECT_EQ(way.Position(), glm::vec3(4, 0, 1));
  EXPECT_EQ(way.Direction(), glm::vec3(0, 0, 1));
  EXPECT_FLOAT_EQ(way.RemainingDistance(), 3);
  way.MoveToClosest({2, 0, -1});
  EXPECT_EQ(way.Position(), glm::vec3(2, 0, 0));
  way.MoveTo(99);
  EXPECT_EQ(way.Position(), glm::vec3(4, 0, 4));

  auto smooth = SmoothPath({{0, 0, 0}, {4, 0, 0}, {4, 0, 4}}, 0.5f);
  // 8 units in steps of 0.5 are 16 steps and 17 points; number 8, halfway, is the one at the
  // corner.
  EXPECT_EQ(smooth.size(), 17u);
  EXPECT_EQ(smooth.front(), glm::vec3(0));
  EXPECT_LT(smooth[8].x, 4);  // the corner is cut
  EXPECT_GT(smooth[8].z, 0);
}

}  // namespace
}  // namespace engine
