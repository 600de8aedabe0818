#pragma once

#include "engine/draw/tilemap.h"
#include "engine/figures/prop.h"
#include "framework/framework.h"

namespace Korvane {

// The colours of a set of backgrounds, and what grows outside its rooms.
struct SetLook {
  std::string_view Name;
  Color Stone;    // of walls and obstacles; it stands out from the floor
  Color Outside;  // dark
  Color Lamp;
  Color Dusk;  // multiplies the floor, away from its middle
  struct Growth {
    PropKind Kind;
    engine::Color Color;
  };
  Growth Large, Small;

  // The first set's for an unknown name.
  static const SetLook& Of(std::string_view set);
};

// What is seen around a room without art: walls with their shadows and lamps, and the dark land outside. It
// is a flat picture on the ground, below all that moves.
class RoomScenery final : public WorldVisual {
  COMPONENT(RoomScenery, WorldVisual)
  SETTINGS((Ptr<Tilemap>, _floor))
 public:
  static constexpr float DoorWidth = 2;

  RoomScenery() { sortingOrder = -950; }
  // The door is in the middle of the far wall.
  void Surround(const SetLook& look, Bounds room, bool hasDoor);
  void Draw(Painter& painter) override;

 private:
  struct Piece {
    const Sprite* sprite;  // null for a plain area
    Box box;               // x, and z as y
    Color color;
  };
  void AddStones(Box wall, glm::vec2 stone, Color color);
  void AddShadows(Box floor);
  void AddWalls(const SetLook& look, Box floor);
  void AddLamp(const SetLook& look, glm::vec2 place);
  void Plant(const SetLook& look, Box floor, bool hasDoor);

  std::vector<Piece> _pieces;  // in the order of drawing
  size_t _groundPieces = 0;    // so many of them lie below the growth
  Solids _growth;
};

}  // namespace Korvane
