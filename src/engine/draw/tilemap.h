#pragma once

#include "engine/assets/asset_link.h"
#include "engine/draw/sprite.h"
#include "engine/draw/visual.h"

namespace engine {

class Tilemap;

// What a cell of a tile map shows. Its file (NAME.tile.json) reads
//
//   {"Sprite": "Ground/Grass", "Class": "WaterTile",
//    "Rules": [{"With": "N E", "Without": "S", "Sprite": "Ground/GrassCorner"}]}
//
// The first rule that fits its neighbours counts: those with the same tile, and those without.
struct Tile : Asset {
  static constexpr AssetKind Kind = AssetKind::Tile;

  struct Rule {
    FIELDS((std::string, With), (std::string, Without), (AssetLink<engine::Sprite>, Sprite))
  };
  AssetLink<engine::Sprite> Sprite;
  std::vector<Rule> Rules;

  // What it shows in a cell; asked when the cell is set and, of a tile with rules, when one beside it is.
  virtual Shared<engine::Sprite> SpriteAt(glm::ivec3 cell, const Tilemap& map) const;
  struct Animation {
    std::vector<Shared<engine::Sprite>> Frames;
    float Speed = 4;  // frames a second
  };
  // Without frames it stands still.
  virtual Animation AnimationAt(glm::ivec3 cell, const Tilemap& map) const { return {}; }
};

// For tiles of the game's own, by the class that their files name.
bool RegisterTileClass(std::string name, std::shared_ptr<Tile> (*make)());

// Tiles in square cells, one unit wide, in its object's x-y plane. Turned by 90 degrees about x they lie on
// the ground, and y leads forwards.
class Tilemap : public WorldVisual {
  COMPONENT(Tilemap, WorldVisual)
  SETTINGS((Color, color), (Color, edgeColor),  // multiplies more and more from the middle to the corners
           (float, chequer))                    // by so much every other cell is darker

 public:
  Tilemap() { sortingOrder = -1000; }

  void SetTile(glm::ivec3 cell, std::shared_ptr<Tile> tile);  // null clears it
  std::shared_ptr<Tile> GetTile(glm::ivec3 cell) const;
  Shared<Sprite> GetSprite(glm::ivec3 cell) const;

  // The box around all cells ever set: its least cell, and how many there are each way.
  glm::ivec3 Origin() const { return _low; }
  glm::ivec3 Size() const { return _high - _low; }
  // In order of rows, from the origin.
  std::vector<glm::ivec3> Cells() const;

  // Of a cell's lower left corner.
  glm::vec3 CellToWorld(glm::ivec3 cell) const { return Host().ToWorld(glm::vec3(cell)); }
  glm::ivec3 WorldToCell(glm::vec3 place) const;

  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override { return {glm::vec3(_low), glm::vec3(_high)}; }

 private:
  void Refresh(glm::ivec3 cell);

  struct Cell {
    std::shared_ptr<Tile> tile;
    Shared<Sprite> sprite;
    Tile::Animation animation;
  };
  struct RowOrder {
    bool operator()(glm::ivec3 a, glm::ivec3 b) const {
      return std::tie(a.z, a.y, a.x) < std::tie(b.z, b.y, b.x);
    }
  };
  std::map<glm::ivec3, Cell, RowOrder> _cells;
  glm::ivec3 _low{0}, _high{0};
};

}  // namespace engine
