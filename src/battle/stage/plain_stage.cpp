// The borders and obstacles of rooms, for which there are no models. RoomScenery shows the walls.

#include "battle/stage/room_scenery.h"
#include "engine/core/text.h"
#include "engine/figures/block.h"
#include "engine/figures/figure_colors.h"
#include "engine/physics/collider.h"
#include "engine/templates/plain.h"

namespace Korvane {
namespace {

using namespace engine;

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

// All stones of a stack are sorted by its foot, or the upper ones would cover whoever stands in front.
Block& AddStone(Object& parent, glm::vec3 place, glm::vec3 size, Color color,
                BlockShape shape = BlockShape::Box) {
  auto& stone = Add(parent, "Stone", {place.x, 0, place.z}).Add<Block>();
  stone.lift = place.y;
  stone.shape = shape;
  stone.size = size;
  stone.color = color;
  stone.rimWidth = 0.045f;
  return stone;
}

// Both are of the walls' stone, unlike what can be broken.
Keep<Object> MakeObstacle(const SetLook& look, bool isTall) {
  auto top = Object::CreateAsleep(isTall ? "Block_2" : "Block_1");
  MakeSolid(*top, Layer::Obstacle, Tag::Obstacle, {0, 0.75f, 0}, {0.96f, 1.5f, 0.96f});
  Add(*top, "Shadow", {0.16f, 0, -0.22f}).Add<BlobShadow>().radius = 0.72f;
  if (isTall) {
    AddStone(*top, {}, {1, 0.4f, 1}, Dim(look.Stone, 0.85f), BlockShape::Cylinder);
    AddStone(*top, {0, 0.4f, 0}, {0.78f, 2.4f, 0.78f}, Dim(look.Stone, 1.08f), BlockShape::Cylinder);
    AddStone(*top, {0, 2.8f, 0}, {0.46f, 0.02f, 0.46f}, Dim(look.Stone, 0.88f), BlockShape::Cylinder)
        .rimWidth = 0;
  } else {
    AddStone(*top, {}, {0.9f, 1, 0.9f}, look.Stone);
    AddStone(*top, {0, 1, 0}, {0.6f, 0.02f, 0.6f}, Dim(look.Stone, 0.86f), BlockShape::Plate).rimWidth = 0;
  }
  return top;
}

constexpr float gap = RoomScenery::DoorWidth;
constexpr float width = 14;   // on either side of a door
constexpr float depth = 8;    // of what is solid beyond the room
constexpr float length = 44;  // of the sides

// The upper and lower ends, with their middle at the piece's place. They begin half a cell beyond it.
void MakeEnd(Object& body, bool isTop, bool hasDoor) {
  float z = (isTop ? 1.0f : -1.0f) * (0.5f + depth / 2), start = hasDoor ? gap / 2 : 0;
  for (float side : {-1.0f, 1.0f})
    MakeSolid(Add(body, "Solid", {side * (start + width / 2), 0, z}), isTop ? Layer::Wall : Layer::WallBottom,
              Tag::Wall, {0, 1.5f, 0}, {width, 3, depth});
}

// The left and right sides, from the room's upper end downwards.
void MakeSide(Object& body, bool isLeft) {
  float x = (isLeft ? -1.0f : 1.0f) * (0.5f + depth / 2);
  MakeSolid(Add(body, "Solid", {x, 0, 0.5f - length / 2}), Layer::Wall, Tag::Wall, {0, 1.5f, 0},
            {depth, 3, length});
}

// An arch, the door below it and what keeps it shut.
void AddDoor(Object& body, const SetLook& look) {
  constexpr float height = 4.2f;
  for (float side : {-1.0f, 1.0f})
    AddStone(body, {side * (gap / 2 + 0.22f), 0, 0.7f}, {0.5f, height, 0.6f}, Dim(look.Stone, 1.15f))
        .sortingOrder = -40;
  AddStone(body, {0, height, 0.7f}, {gap + 1.4f, 0.7f, 0.7f}, Dim(look.Stone, 1.08f)).sortingOrder = -37;

  if (auto door = LoadTemplate("Prefabs/StageDoor")) {
    auto& object = Instantiate(*door, &body);
    object.SetName("Door");
    object.SetLocalPosition({0, 0, 0.9f});
  }
  auto& blocker = Add(body, "door_blocker", {0, 0, 0.7f});
  MakeSolid(blocker, Layer::Wall, Tag::Wall, {0, 1, 0}, {gap, 2, 0.4f});
  constexpr Color iron{0.72f, 0.74f, 0.82f};
  for (float x : {-0.72f, -0.36f, 0.0f, 0.36f, 0.72f})
    AddStone(blocker, {x, 0, -0.1f}, {0.1f, height, 0.1f}, iron).sortingOrder = -39;
  AddStone(blocker, {0, 1.5f, -0.15f}, {gap, 0.1f, 0.1f}, iron).sortingOrder = -38;
}

// "StageAssets/Grove/TopWithDoor"
Keep<Object> MakePiece(const std::string& path) {
  auto parts = Split(path, '/');
  if (parts.size() < 3) return nullptr;
  auto& look = SetLook::Of(parts[1]);
  std::string_view name = parts[2];
  if (name.starts_with("Block_")) return MakeObstacle(look, name == "Block_2");
  auto top = Object::CreateAsleep(std::string(name));
  // Pieces lie on their backs.
  auto& body = Add(*top, "Body", {});
  body.SetLocalAngles({-90, 0, 0});
  bool hasDoor = name.ends_with("WithDoor");
  if (name.starts_with("Side"))
    MakeSide(body, name.starts_with("SideLeft"));
  else
    MakeEnd(body, name.starts_with("Top"), hasDoor && name.starts_with("Top"));
  if (hasDoor && name.starts_with("Top")) AddDoor(body, look);
  return top;
}

[[maybe_unused]] const bool plainStageRegistered = RegisterPlainFolder("StageAssets/", &MakePiece);

}  // namespace
}  // namespace Korvane
