/*
 * Paints the surroundings of a room as one flat picture. Surround rebuilds it from a look and the
 * room's bounds: the dark land, plants, shadows, stone walls, the door's opening and lamps. The
 * flat parts go into one list in drawing order, the plants into a store of their own. Draw paints
 * the list up to a marked count, then the plants, then the rest, so walls cover the plants they
 * overlap.
 */
#include "battle/stage/room_scenery.h"

#include <random>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/screen.h"
#include "engine/figures/figure_colors.h"

namespace Korvane {

REGISTER_COMPONENT(RoomScenery);

namespace {

constexpr Color Rgb(int hex) {
  auto part = [hex](int shift) { return static_cast<float>(hex >> shift & 255) / 255; };
  return {part(16), part(8), part(0)};
}

// The values follow the order of SetLook's fields. Of falls back on the first entry, so moving it
// changes the look of unknown sets.
constexpr SetLook setLooks[] = {{"Grove",
                                 Rgb(0xC4C8B4),
                                 Rgb(0x10281E),
                                 Rgb(0xFFE07A),
                                 Rgb(0x78A89A),
                                 {PropKind::Tree, Rgb(0x2E7448)},
                                 {PropKind::Bush, Rgb(0x3A7A3C)}},
                                {"Mill",
                                 Rgb(0x9CBCC0),
                                 Rgb(0x0E2632),
                                 Rgb(0x8AF0E0),
                                 Rgb(0x7098B0),
                                 {PropKind::Reeds, Rgb(0x5A9A62)},
                                 {PropKind::Rock, Rgb(0x3E6474)}},
                                {"Dunes",
                                 Rgb(0xC8744E),
                                 Rgb(0x42261E),
                                 Rgb(0xFFD08A),
                                 Rgb(0xD09080),
                                 {PropKind::Cactus, Rgb(0x4A7A4A)},
                                 {PropKind::Crystal, Rgb(0x4AA0B0)}},
                                {"Foundry",
                                 Rgb(0xB8806A),
                                 Rgb(0x1A1014),
                                 Rgb(0xFF8A30),
                                 Rgb(0xC07868),
                                 {PropKind::Chimney, Rgb(0xFF8A30)},
                                 {PropKind::Rock, Rgb(0x4A3438)}},
                                {"Well",
                                 Rgb(0xB0BCEC),
                                 Rgb(0x0C0C28),
                                 Rgb(0x8AD8FF),
                                 Rgb(0x7468C0),
                                 {PropKind::Crystal, Rgb(0x5A48B8)},
                                 {PropKind::Crystal, Rgb(0x3884B8)}},
                                {"Tower",
                                 Rgb(0xEAD8A8),
                                 Rgb(0x1E2448),
                                 Rgb(0xFFF0C0),
                                 Rgb(0x9088C8),
                                 {PropKind::Bush, Rgb(0x48548C)},
                                 {PropKind::Bush, Rgb(0x384274)}},
                                {"Store",
                                 Rgb(0xB8B0B8),
                                 Rgb(0x20160F),
                                 Rgb(0xFFC060),
                                 Rgb(0xA08070),
                                 {PropKind::Crate, Rgb(0x664830)},
                                 {PropKind::Barrel, Rgb(0x664830)}}};

// In units of the ground: the top of a wall, and the faces of the far and the near one.
constexpr float wallTop = 0.62f, farFace = 1.3f, nearFace = 0.8f;
constexpr float beyondSight = 40;

const Sprite* Sign(std::string_view name) { return FindBuiltinSprite(name).get(); }

// The walls' outer edges.
Box AroundWalls(Box floor) {
  // A floor from (0, 0) to (10, 8) gives (-0.62, -1.42) to (10.62, 9.92): the faces add only to
  // the near and far sides.
  return {floor.min - glm::vec2(wallTop, wallTop + nearFace),
          floor.max + glm::vec2(wallTop, wallTop + farFace)};
}

}  // namespace

const SetLook& SetLook::Of(std::string_view set) {
  auto found = std::ranges::find(setLooks, set, &SetLook::Name);
  return found == std::end(setLooks) ? setLooks[0] : *found;
}

void RoomScenery::Surround(const SetLook& look, Bounds room, bool hasDoor) {
  Box floor{{room.min.x, room.min.z}, {room.max.x, room.max.z}},
      all{floor.min - beyondSight, floor.max + beyondSight};
  if (_floor) _floor->edgeColor = look.Dusk;
  // Four strips that leave the floor open. The side ones have only the floor's height, so no two
  // overlap.
  _pieces = {{nullptr, {all.min, {all.max.x, floor.min.y}}, look.Outside},
             {nullptr, {{all.min.x, floor.max.y}, all.max}, look.Outside},
             {nullptr, {{all.min.x, floor.min.y}, {floor.min.x, floor.max.y}}, look.Outside},
             {nullptr, {{floor.max.x, floor.min.y}, {all.max.x, floor.max.y}}, look.Outside}};
  // Taken before anything else is added: whatever joins the list later is drawn over the plants.
  _groundPieces = _pieces.size();
  Plant(look, floor, hasDoor);
  AddShadows(floor);
  AddWalls(look, floor);
  float middle = floor.Center().x;
  if (hasDoor)
    _pieces.push_back(
        {nullptr,
         {{middle - DoorWidth / 2, floor.max.y}, {middle + DoorWidth / 2, floor.max.y + farFace + wallTop}},
         Dim(look.Outside, 0.5f)});
  // Testing the right edge is enough, as the pairs lie evenly about the middle. In a room 10 wide,
  // 5 + 5 < 10 fails and drops the outer pair, while the inner one stays.
  for (float x : {-5.0f, -2.4f, 2.4f, 5.0f})
    if (middle + std::abs(x) < floor.max.x) AddLamp(look, {middle + x, floor.max.y + farFace * 0.6f});
}

// Rows of stones with dark joints, each row shifted against the last.
void RoomScenery::AddStones(Box wall, glm::vec2 stone, Color color) {
  constexpr float joint = 0.03f;
  _pieces.push_back({nullptr, {wall.min - joint, wall.max + joint}, Dim(color, 0.36f)});
  // Stones are stretched so that a whole number fits. A wall of 10 by 1.3 with stones of 0.9 by
  // 0.43 gets 11 by 3, each about 0.91 by 0.43. Without the minimum of one, a narrow wall would
  // divide by zero.
  glm::ivec2 count = glm::max(glm::round(wall.Size() / stone), 1.0f);
  stone = wall.Size() / glm::vec2(count);
  for (int row = 0; row < count.y; ++row) {
    // Odd rows start half a stone early and need one more to reach the end; clamping to the wall
    // then halves both outer ones. A single column is not shifted.
    int shifted = count.x > 1 ? row % 2 : 0;
    for (int column = 0; column < count.x + shifted; ++column) {
      auto corner = wall.min + stone * glm::vec2(column - 0.5 * shifted, row);
      Box box{glm::max(corner, wall.min) + joint, glm::min(corner + stone, wall.max) - joint};
      // The remainder runs from 0 to 4, so the shade goes from 1 down to 0.84 in a fixed pattern:
      // column 2 of row 1 has 11 % 5 = 1 and gets 0.96.
      _pieces.push_back(
          {nullptr, box, Dim(color, 1 - 0.04f * static_cast<float>((column * column + row * 7) % 5))});
    }
  }
}

// The light comes from the far left.
void RoomScenery::AddShadows(Box floor) {
  constexpr Color shadow{0.02f, 0, 0.1f, 0.2f};
  for (float reach : {0.3f, 0.75f}) {
    _pieces.push_back({nullptr, {{floor.min.x, floor.max.y - reach}, floor.max}, shadow});
    // Ends where the band along the far wall begins, or the corner would be darkened twice in one
    // pass.
    _pieces.push_back({nullptr, {floor.min, {floor.min.x + reach * 0.6f, floor.max.y - reach}}, shadow});
  }
  _pieces.push_back({nullptr, {{floor.max.x - 0.14f, floor.min.y}, floor.max}, shadow});
}

void RoomScenery::AddWalls(const SetLook& look, Box floor) {
  auto outer = AroundWalls(floor);
  float farEdge = floor.max.y + farFace, nearEdge = floor.min.y - wallTop;
  // Each call lays a dark ground 0.03 beyond its wall, so later walls cover the edges of earlier
  // ones. The tops therefore follow the faces.
  AddStones({{floor.min.x, floor.max.y}, {floor.max.x, farEdge}}, {0.9f, 0.43f}, Dim(look.Stone, 0.62f));
  AddStones({outer.min, {outer.max.x, nearEdge}}, {0.9f, 0.4f}, Lerp(look.Outside, look.Stone, 0.32f));
  AddStones({{outer.min.x, floor.min.y}, {floor.min.x, farEdge}}, {wallTop, 1}, look.Stone);
  AddStones({{floor.max.x, floor.min.y}, {outer.max.x, farEdge}}, {wallTop, 1}, look.Stone);
  AddStones({{outer.min.x, farEdge}, outer.max}, {1, wallTop}, look.Stone);
  AddStones({{outer.min.x, nearEdge}, {outer.max.x, floor.min.y}}, {1, wallTop}, look.Stone);
}

void RoomScenery::AddLamp(const SetLook& look, glm::vec2 place) {
  auto add = [&](std::string_view sign, glm::vec2 middle, glm::vec2 half, Color color) {
    _pieces.push_back({Sign(sign), {middle - half, middle + half}, color});
  };
  add("Glow", place - glm::vec2(0, 0.4f), {1.5f, 1.7f}, look.Lamp.WithAlpha(0.45f));
  add("White", place - glm::vec2(0, 0.3f), {0.12f, 0.17f}, figureDark);
  add("Flame", place + glm::vec2(0, 0.1f), {0.33f, 0.36f}, look.Lamp);
}

// By dice of its own: rooms of one size look alike.
void RoomScenery::Plant(const SetLook& look, Box floor, bool hasDoor) {
  constexpr float apart = 1.75f;
  // The seed is the floor's area without its fraction: 10 by 8 gives 80. Each place takes as many
  // throws as its tests reach, so a changed test or order alters the plants after it.
  std::minstd_rand dice(static_cast<unsigned>(floor.Size().x * floor.Size().y));
  auto chance = [&] { return static_cast<float>(dice() % 1000) / 1000; };
  auto walls = AroundWalls(floor);
  // One column on each side, and as many more as a wide window shows.
  constexpr float seenHeight = 23;
  // In a 16:9 window about 40.9 units are seen. With walls 11.24 wide, (40.9 - 11.24) / 3.5 rounds
  // up to 9, less one is 8, so 14 units are added on each side. A narrow window adds none.
  float seen = seenHeight * Screen::Size().x / std::max(Screen::Size().y, 1.0f);
  float beside = apart * std::max(0.0f, std::ceil((seen - walls.Size().x) / (2 * apart)) - 1);
  _growth.Clear();
  for (float z = walls.min.y - 3 * apart; z < walls.max.y + 3 * apart; z += apart)
    for (float x = walls.min.x - 0.7f - beside; x < walls.max.x + apart + beside; x += apart) {
      glm::vec2 place{x + (chance() - 0.5f) * 0.9f, z + (chance() - 0.5f) * 0.9f};
      bool isInside = place.x > walls.min.x - 0.3f && place.x < walls.max.x + 0.3f &&
                      place.y > walls.min.y - 1.2f && place.y < walls.max.y;
      bool isOnWay = hasDoor && place.y > floor.max.y && std::abs(place.x - floor.Center().x) < DoorWidth;
      if (isInside || isOnWay || chance() < 0.25f) continue;
      bool isLarge = chance() < 0.6f;
      auto& growth = isLarge ? look.Large : look.Small;
      // Counted before the prop is added, so that Transform moves only its solids and not the
      // plants already placed.
      auto count = _growth.Count();
      AddProp(_growth, growth.Kind, Dim(growth.Color, 0.75f + 0.3f * chance()));
      // glm applies the last factor first: a plant is scaled at its foot, leaned 38 degrees
      // towards the far side, then moved to its place.
      auto lying =
          glm::rotate(glm::translate(glm::mat4(1), {place.x, 0, place.y}), glm::radians(38.0f), {1, 0, 0});
      _growth.Transform(glm::scale(lying, glm::vec3((isLarge ? 1.7f : 1.1f) + 0.4f * chance())), count);
    }
}

void RoomScenery::Draw(Painter& painter) {
  auto draw = [&](std::span<const Piece> pieces) {
    // Turns the boxes' y into the world's z. It is set on each call, since the growth in between
    // is drawn without this turn.
    painter.SetPlace(glm::rotate(glm::mat4(1), glm::half_pi<float>(), {1, 0, 0}));
    for (auto& [sprite, box, color] : pieces)
      if (sprite)
        painter.Draw(*sprite, box, color);
      else
        painter.Fill(box, color);
  };
  draw(std::span(_pieces).first(_groundPieces));
  painter.SetPlace(glm::mat4(1));
  _growth.Draw(painter, {.tint = {0.72f, 0.72f, 0.8f}, .rimWidth = 0});
  draw(std::span(_pieces).subspan(_groundPieces));
}

}  // namespace Korvane
