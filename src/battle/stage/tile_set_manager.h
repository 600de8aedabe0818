#pragma once

#include "engine/draw/tilemap.h"
#include "framework/framework.h"

namespace Korvane {

// Lays out rooms that are given as a grid of tile numbers, one line for each row, the farthest first.
//
// The table "Tile/TileData" says for each number which tile it is, where that lies, and on which layer it
// goes:
//
//   Ground_1,1,,,,TilemapBaseGround,Tile/Ground/
//
// On the layer "Gimmick" it is not a tile but the template of a gimmick's creator.
struct TileSetManager {
  // Into the layers of "Stage_World_Base", by their names.
  static Task<> PlaceTiles(Ptr<Object> stage, std::string grid);

  static constexpr int DoorMarker = 1024;
};

// A tile that looks like the one of its name in the set of the room.
class KorvaneTile : public Tile {
 public:
  Shared<engine::Sprite> SpriteAt(glm::ivec3 cell, const Tilemap& map) const override;
  Animation AnimationAt(glm::ivec3 cell, const Tilemap& map) const override;
};

}  // namespace Korvane
