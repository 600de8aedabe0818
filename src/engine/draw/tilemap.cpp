/*
 * Keeps tiles in a sparse map of cells and draws them. Tiles come from JSON files, whose class
 * picks a maker registered by name and whose rules pick a sprite by the eight neighbours. SetTile
 * works out the sprite and animation of the changed cell and of neighbours with rules, and stores
 * them in the cells, so that Draw needs no rules.
 */
#include "engine/draw/tilemap.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/painter.h"
#include "engine/reflect/json.h"

namespace engine {

REGISTER_COMPONENT(Tilemap);

namespace {

struct TileFile {
  FIELDS((std::string, Class), (AssetLink<engine::Sprite>, Sprite), (std::vector<Tile::Rule>, Rules))
};

using TileMakers = std::map<std::string, std::shared_ptr<Tile> (*)()>;
// Made on first use, so that classes can register while the program starts, in whatever order its
// files are initialised.
TileMakers& Makers() {
  static TileMakers makers;
  return makers;
}

AssetRef DecodeTile(std::string_view bytes, const std::string& path) {
  auto file = FromJson<TileFile>(bytes);
  auto maker = Makers().find(file.Class);
  // An empty class means a plain Tile; an unknown one is logged and becomes a plain Tile as well.
  if (maker == Makers().end() && !file.Class.empty())
    LogError("{}: there is no tile class {}", path, file.Class);
  auto tile = maker == Makers().end() ? std::make_shared<Tile>() : maker->second();
  tile->Sprite = std::move(file.Sprite);
  tile->Rules = std::move(file.Rules);
  return tile;
}

[[maybe_unused]] const bool tilemapRegistered =
    RegisterAssetDecoder(AssetKind::Tile, ".tile.json", &DecodeTile);

constexpr std::pair<std::string_view, glm::ivec3> directions[] = {
    {"N", {0, 1, 0}},  {"NE", {1, 1, 0}},   {"E", {1, 0, 0}},  {"SE", {1, -1, 0}},
    {"S", {0, -1, 0}}, {"SW", {-1, -1, 0}}, {"W", {-1, 0, 0}}, {"NW", {-1, 1, 0}}};

// Whether the neighbours named are, or are not, the same tile.
bool AreSame(std::string_view names, bool same, glm::ivec3 cell, const Tilemap& map) {
  // Takes names apart at spaces, so "N E" asks about two neighbours and an empty list is
  // fulfilled. Tiles are compared by pointer, and an empty cell counts as different. A name that
  // is no direction has no effect.
  while (!names.empty()) {
    auto name = names.substr(0, names.find(' '));
    names.remove_prefix(std::min(names.size(), name.size() + 1));
    for (auto& [direction, step] : directions)
      if (direction == name && (map.GetTile(cell + step) == map.GetTile(cell)) != same) return false;
  }
  return true;
}

}  // namespace

bool RegisterTileClass(std::string name, std::shared_ptr<Tile> (*make)()) {
  Makers()[std::move(name)] = make;
  return true;
}

Shared<Sprite> Tile::SpriteAt(glm::ivec3 cell, const Tilemap& map) const {
  // The first rule that fits wins, so their order matters; one without any names fits everywhere.
  for (auto& rule : Rules)
    if (AreSame(rule.With, true, cell, map) && AreSame(rule.Without, false, cell, map)) return rule.Sprite;
  return Sprite;
}

void Tilemap::SetTile(glm::ivec3 cell, std::shared_ptr<Tile> tile) {
  if (tile) {
    // Equal corners mean that no cell was set yet. _high lies one past the last cell: after (2, 3,
    // 0) and (5, 1, 0) the box runs from (2, 1, 0) to (6, 4, 1). Removing a tile doesn't shrink
    // it.
    bool isFirst = _low == _high;
    _low = isFirst ? cell : glm::min(_low, cell);
    _high = isFirst ? cell + 1 : glm::max(_high, cell + 1);
    _cells[cell].tile = std::move(tile);
  } else {
    _cells.erase(cell);
  }
  // Does nothing for a cell just emptied, but the neighbours' rules must look again in that case
  // too.
  Refresh(cell);
  for (auto& [direction, step] : directions)
    if (auto neighbour = GetTile(cell + step); neighbour && !neighbour->Rules.empty()) Refresh(cell + step);
}

std::shared_ptr<Tile> Tilemap::GetTile(glm::ivec3 cell) const {
  auto found = _cells.find(cell);
  return found == _cells.end() ? nullptr : found->second.tile;
}

Shared<Sprite> Tilemap::GetSprite(glm::ivec3 cell) const {
  auto found = _cells.find(cell);
  return found == _cells.end() ? nullptr : found->second.sprite;
}

void Tilemap::Refresh(glm::ivec3 cell) {
  auto found = _cells.find(cell);
  if (found == _cells.end()) return;
  auto tile = found->second.tile;
  found->second.sprite = tile->SpriteAt(cell, *this);
  found->second.animation = tile->AnimationAt(cell, *this);
}

std::vector<glm::ivec3> Tilemap::Cells() const {
  std::vector<glm::ivec3> cells;
  for (auto& [cell, content] : _cells) cells.push_back(cell);
  return cells;
}

// A corner belongs to its cell, however it was rounded on the way.
glm::ivec3 Tilemap::WorldToCell(glm::vec3 place) const { return glm::floor(Host().ToLocal(place) + 1e-4f); }

void Tilemap::Draw(Painter& painter) {
  auto tint = color * Tint();
  auto middle = glm::vec2(_low + _high) / 2.0f;
  for (auto& [cell, content] : _cells) {
    auto* sprite = content.sprite.get();
    // Frames take the place of the sprite. With a speed of 4 and three frames, 2.5 seconds give 10
    // % 3, the second frame.
    if (auto& frames = content.animation.Frames; !frames.empty())
      sprite = frames[static_cast<size_t>(Time::Now() * content.animation.Speed) % frames.size()].get();
    if (!sprite) continue;
    auto away = (glm::vec2(cell) + 0.5f - middle) / glm::vec2(Size());
    float light = (cell.x + cell.y) & 1 ? 1 - chequer : 1;
    // The factor 2 makes the blend complete where away is 0.5 on both axes: 2 * (0.25 + 0.25) = 1.
    // With 0.5 on one axis and 0 on the other it is half done.
    auto shade = Lerp(Color::white, edgeColor, 2 * glm::dot(away, away)) * Color{light, light, light};
    painter.Draw(*sprite, {glm::vec2(cell), glm::vec2(cell) + 1.0f}, tint * shade);
  }
}

}  // namespace engine
