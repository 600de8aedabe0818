/*
 * Checks a tilemap's cells, their places in the world, and the sprites that tiles choose by their
 * neighbours. The fixture lays the map flat and shifts it, so cell coordinates and world
 * coordinates differ in every test.
 */
#include "engine/draw/tilemap.h"

#include "engine_test.h"

namespace engine {
namespace {

class TilemapTest : public EngineTest {
 protected:
  TilemapTest() : map(Object::Create("Ground").Add<Tilemap>()) {
    // The quarter turn sends the cells' y along the world's z, and the shift adds 10 to x.
    map.Host().SetAngles({90, 0, 0});
    map.Host().SetPosition({10, 0, 0});
  }
  Tilemap& map;
};

TEST_F(TilemapTest, LiesOnTheGround) {
  EXPECT_EQ(map.Size(), glm::ivec3(0));
  auto tile = std::make_shared<Tile>();
  map.SetTile({-3, -12, 0}, tile);
  map.SetTile({2, -1, 0}, tile);
  EXPECT_EQ(map.Origin(), glm::ivec3(-3, -12, 0));
  // Both ends count: from -3 to 2 are 6 columns, from -12 to -1 are 12 rows.
  EXPECT_EQ(map.Size(), glm::ivec3(6, 12, 1));
  EXPECT_NEAR(glm::distance(map.CellToWorld({2, -1, 0}), glm::vec3(12, 0, -1)), 0, 1e-4f);
  EXPECT_EQ(map.WorldToCell({12.5f, 0, -0.5f}), glm::ivec3(2, -1, 0));
  // A cell's place lies right on its border, where the slightest rounding error would give the
  // neighbour.
  for (int y = -12; y < 12; ++y) EXPECT_EQ(map.WorldToCell(map.CellToWorld({7, y, 0})), glm::ivec3(7, y, 0));
  map.SetTile({2, -1, 0}, nullptr);
  EXPECT_EQ(map.Cells().size(), 1u);
}

TEST_F(TilemapTest, NeighboursDecide) {
  auto tile = std::make_shared<Tile>();
  auto plain = Sprite::StandIn("Plain"), edge = Sprite::StandIn("Edge");
  tile->Sprite = plain;
  // Needs a tile to the east and none to the west or north, so in a row of three only the first
  // fits.
  tile->Rules.push_back({.With = "E", .Without = "W N", .Sprite = edge});
  for (int x = 0; x < 3; ++x) map.SetTile({x, 0, 0}, tile);
  EXPECT_EQ(map.GetSprite({0, 0, 0}), edge);
  EXPECT_EQ(map.GetSprite({1, 0, 0}), plain);
  map.SetTile({0, 0, 0}, nullptr);
  // With its western neighbour gone this cell fits the rule, though it wasn't set again.
  EXPECT_EQ(map.GetSprite({1, 0, 0}), edge);
}

}  // namespace
}  // namespace engine
