// The borders and obstacles of rooms, for which there are no models. Those of a set go by its colours.

#include "engine/core/text.h"
#include "engine/figures/block.h"
#include "engine/figures/prop.h"
#include "engine/physics/collider.h"
#include "engine/templates/plain.h"

namespace Korvane {
namespace {

using namespace engine;

struct SetLook {
  std::string_view Name;
  Color Wall, Top;
  PropKind Growth;  // on the walls
  Color GrowthColor;
};
const SetLook looks[] = {
    {"Grove", {0.40f, 0.52f, 0.32f}, {0.33f, 0.55f, 0.30f}, PropKind::Bush, {0.42f, 0.68f, 0.36f}},
    {"Mill", {0.50f, 0.40f, 0.30f}, {0.44f, 0.46f, 0.34f}, PropKind::Barrel, {0.66f, 0.46f, 0.30f}},
    {"Dunes", {0.80f, 0.64f, 0.42f}, {0.88f, 0.74f, 0.50f}, PropKind::Rock, {0.84f, 0.66f, 0.44f}},
    {"Foundry", {0.34f, 0.30f, 0.34f}, {0.42f, 0.36f, 0.38f}, PropKind::Barrel, {0.70f, 0.38f, 0.28f}},
    {"Well", {0.28f, 0.34f, 0.50f}, {0.34f, 0.42f, 0.60f}, PropKind::Rock, {0.44f, 0.56f, 0.78f}},
    {"Tower", {0.52f, 0.46f, 0.60f}, {0.62f, 0.56f, 0.70f}, PropKind::Rock, {0.70f, 0.64f, 0.80f}},
    {"Store", {0.50f, 0.36f, 0.26f}, {0.58f, 0.44f, 0.32f}, PropKind::Crate, {0.78f, 0.58f, 0.36f}}};

const SetLook& LookOf(std::string_view set) {
  auto found = std::ranges::find(looks, set, &SetLook::Name);
  return found == std::end(looks) ? looks[0] : *found;
}

Object& Add(Object& parent, std::string name, glm::vec3 place) {
  auto& part = Object::Create(std::move(name), &parent);
  part.SetLocalPosition(place);
  return part;
}

void MakeSolid(Object& object, Layer layer, Tag tag, glm::vec3 center, glm::vec3 size) {
  object.SetLayer(layer);
  object.SetTag(tag);
  auto& collider = object.GetOrAdd<BoxCollider>();
  collider.center = center;
  collider.size = size;
}

Keep<Object> MakeObstacle(const SetLook& look, bool isTall) {
  auto top = Object::CreateAsleep(isTall ? "Block_2" : "Block_1");
  MakeSolid(*top, Layer::Obstacle, Tag::Obstacle, {0, 0.75f, 0}, {0.96f, 1.5f, 0.96f});
  Add(*top, "Shadow", {}).Add<BlobShadow>().radius = 0.62f;
  if (isTall) {
    auto& pillar = Add(*top, "Pillar", {}).Add<Block>();
    pillar.size = {0.86f, 1.5f, 0.86f};
    pillar.color = Lerp(look.Top, Color::white, 0.25f);
  } else {
    auto& thing = Add(*top, "Thing", {}).Add<Prop>();
    thing.kind = look.Growth;
    thing.color = look.GrowthColor;
    thing.Host().SetLocalScale(1.25f);
  }
  return top;
}

// A stretch of a wall, seen below all that moves in the room.
void AddWall(Object& parent, const SetLook& look, glm::vec3 place, glm::vec3 size, bool isBefore) {
  auto& wall = Add(parent, "Wall", place).Add<Block>();
  wall.size = size;
  wall.color = look.Wall;
  wall.sortingOrder = isBefore ? 0 : -60;
  auto& cover = Add(wall.Host(), "Cover", {0, size.y, 0}).Add<Block>();
  cover.shape = BlockShape::Plate;
  cover.size = {size.x, 0.02f, size.z};
  cover.color = look.Top;
  cover.sortingOrder = wall.sortingOrder + 1;
}

void AddGrowth(Object& parent, const SetLook& look, glm::vec3 place, int number) {
  auto& thing = Add(parent, "Growth", place).Add<Prop>();
  thing.kind = look.Growth;
  thing.color = look.GrowthColor;
  thing.sortingOrder = -50;
  thing.Host().SetLocalScale(0.9f + 0.25f * static_cast<float>(number % 3));
}

constexpr float gap = 2;      // of a door
constexpr float width = 14;   // on either side of it
constexpr float depth = 8;    // of what is seen beyond the room
constexpr float length = 44;  // of the sides

// The upper and lower ends, with their middle at the piece's place. They begin half a cell beyond it.
void MakeEnd(Object& body, const SetLook& look, bool isTop, bool hasDoor) {
  float height = isTop ? 1.4f : 0.35f, outwards = isTop ? 1 : -1;
  float z = outwards * (0.5f + depth / 2), start = hasDoor ? gap / 2 : 0;
  for (float side : {-1.0f, 1.0f}) {
    glm::vec3 middle{side * (start + width / 2), 0, z};
    AddWall(body, look, middle, {width, height, depth}, !isTop);
    MakeSolid(Add(body, "Solid", middle), isTop ? Layer::Wall : Layer::WallBottom, Tag::Wall, {0, 1.5f, 0},
              {width, 3, depth});
    for (int i = 0; isTop && i < 5; ++i)
      AddGrowth(
          body, look,
          {side * (1.8f + 2.3f * static_cast<float>(i)), height, 1.2f + 0.8f * static_cast<float>(i % 2)}, i);
  }
}

// The left and right sides, from the room's upper end downwards. In stretches: those beyond the room are
// hidden.
void MakeSide(Object& body, const SetLook& look, bool isLeft) {
  constexpr float stretch = 2, height = 0.9f;
  float x = (isLeft ? -1.0f : 1.0f) * (0.5f + depth / 2);
  for (int i = 0; i < static_cast<int>(length / stretch); ++i) {
    float z = 0.5f - stretch * (static_cast<float>(i) + 0.5f);
    AddWall(body, look, {x, 0, z}, {depth, height, stretch}, false);
    if (i % 2 == 0) AddGrowth(body, look, {x + (isLeft ? 1 : -1) * (depth / 2 - 0.8f), height, z}, i / 2);
  }
  MakeSolid(Add(body, "Solid", {x, 0, 0.5f - length / 2}), Layer::Wall, Tag::Wall, {0, 1.5f, 0},
            {depth, 3, length});
}

// An arch, the door below it and what keeps it shut.
void AddDoor(Object& body, const SetLook& look) {
  for (float side : {-1.0f, 1.0f}) {
    auto& post = Add(body, "Post", {side * (gap / 2 + 0.1f), 0, 0.7f}).Add<Block>();
    post.size = {0.4f, 1.9f, 0.4f};
    post.color = look.Top;
    post.sortingOrder = -40;
  }
  auto& beam = Add(body, "Beam", {0, 1.9f, 0.7f}).Add<Block>();
  beam.size = {gap + 0.9f, 0.3f, 0.5f};
  beam.color = look.Wall;
  beam.sortingOrder = -39;
  auto& way = Add(body, "Way", {0, 0, 0.5f + depth / 2}).Add<Block>();
  way.shape = BlockShape::Plate;
  way.size = {gap, 0.02f, depth};
  way.color = look.Wall;
  way.sortingOrder = -900;

  if (auto door = LoadTemplate("Prefabs/StageDoor")) {
    auto& object = Instantiate(*door, &body);
    object.SetName("Door");
    object.SetLocalPosition({0, 0, 0.9f});
  }
  auto& blocker = Add(body, "door_blocker", {0, 0, 0.7f});
  MakeSolid(blocker, Layer::Wall, Tag::Wall, {0, 1, 0}, {gap, 2, 0.4f});
  for (int i = 0; i < 5; ++i) {
    auto& bar = Add(blocker, "Bar", {-0.8f + 0.4f * static_cast<float>(i), 0, 0}).Add<Block>();
    bar.shape = BlockShape::Cylinder;
    bar.size = {0.12f, 1.7f, 0.12f};
    bar.color = {0.45f, 0.42f, 0.5f, 1};
    bar.sortingOrder = -38;
  }
}

// "StageAssets/Grove/TopWithDoor"
Keep<Object> MakePiece(const std::string& path) {
  auto parts = Split(path, '/');
  if (parts.size() < 3) return nullptr;
  auto& look = LookOf(parts[1]);
  std::string_view name = parts[2];
  if (name.starts_with("Block_")) return MakeObstacle(look, name == "Block_2");
  auto top = Object::CreateAsleep(std::string(name));
  // Pieces lie on their backs.
  auto& body = Add(*top, "Body", {});
  body.SetLocalAngles({-90, 0, 0});
  bool hasDoor = name.ends_with("WithDoor");
  if (name.starts_with("Side"))
    MakeSide(body, look, name.starts_with("SideLeft"));
  else
    MakeEnd(body, look, name.starts_with("Top"), hasDoor && name.starts_with("Top"));
  if (hasDoor && name.starts_with("Top")) AddDoor(body, look);
  return top;
}

[[maybe_unused]] const bool plainStageRegistered = RegisterPlainFolder("StageAssets/", &MakePiece);

}  // namespace
}  // namespace Korvane
