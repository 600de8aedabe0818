/*
 * Builds a room's tile layers from a text grid and gives its tiles the look of the current room.
 * PlaceTiles reads the tile table into a map by number, then goes through the grid cell by cell,
 * placing tiles or instantiating gimmicks, and ends with the door markers and the outline of the
 * area. KorvaneTile works later, when tiles are drawn: it looks up sprites and animation frames by
 * name in the background manager of the running battle.
 */
#include "battle/stage/tile_set_manager.h"

#include <charconv>

#include "battle/room/battle_manager.h"
#include "battle/stage/room_area.h"
#include "battle/stage/stage_background_manager.h"
#include "battle/stage/stage_manager.h"
#include "engine/core/text.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

namespace {

// Only the side effect of the initializer matters: it registers the class before tiles of that
// name are asked for.
[[maybe_unused]] const bool tileSetManagerRegistered =
    RegisterTileClass("KorvaneTile", [] { return std::shared_ptr<Tile>(std::make_shared<KorvaneTile>()); });

std::optional<int> ReadInt(std::string_view text) {
  int number = 0;
  auto* end = text.data() + text.size();
  // The whole text has to be a number: "12" is read, "12a" is not. Empty text needs its own check,
  // since there the parser stops at the end, too.
  if (std::from_chars(text.data(), end, number).ptr != end || text.empty()) return std::nullopt;
  return number;
}

struct TileKind {
  std::string Path, Layer;
};
using TileKinds = std::map<int, TileKind>;

TileKinds ReadTable(std::string_view text) {
  TileKinds kinds;
  for (auto line : Split(text, '\n')) {
    auto fields = Split(line, ',');
    // The sample line from the header gives number 1 the path "Tile/Ground/Ground_1" and the layer
    // "TilemapBaseGround". Lines with fewer than seven fields, or without a number in the second,
    // are skipped. If a number appears twice, the later line wins.
    auto id = fields.size() >= 7 ? ReadInt(Trim(fields[1])) : std::nullopt;
    if (id.value_or(0) != 0)  // in a grid 0 stands for no tile
      kinds[*id] = {std::string(Trim(fields[6])) + std::string(Trim(fields[0])),
                    std::string(Trim(fields[5]))};
  }
  return kinds;
}

std::vector<std::vector<int>> ReadGrid(std::string_view text) {
  std::vector<std::vector<int>> rows;
  for (auto line : Split(text, '\n')) {
    // Blank lines, such as the one after a final line break, don't count as rows. An unreadable
    // cell becomes 0 instead of being dropped, so the cells after it keep their columns.
    if (Trim(line).empty()) continue;
    auto& row = rows.emplace_back();
    for (auto cell : Split(line, ',')) row.push_back(ReadInt(Trim(cell)).value_or(0));
  }
  return rows;
}

// The parts of a stage, by their names.
struct Layers {
  explicit Layers(const Object& stage) : _stage(stage) {}
  Tilemap* Find(std::string_view name) const {
    auto* layer = _stage.Find(name);
    return layer ? layer->Get<Tilemap>() : nullptr;
  }
  void SetTile(std::string_view layer, glm::ivec3 cell, std::shared_ptr<Tile> tile) const {
    if (auto* map = tile ? Find(layer) : nullptr) map->SetTile(cell, std::move(tile));
  }

 private:
  // Only a reference is kept, so the stage has to stay alive until PlaceTiles is done, including
  // while it waits for assets.
  const Object& _stage;
};

Task<Shared<Tile>> GetTileByID(int id, const TileKinds& kinds) {
  auto kind = kinds.find(id);
  if (kind == kinds.end()) return Task<Shared<Tile>>::FromResult(nullptr);
  if (!kind->second.Layer.ends_with("Marker"))
    return AssetServices::Loader->LoadAsync<Tile>(kind->second.Path);
  // Of markers only the name is needed.
  auto marker = std::make_shared<Tile>();
  marker->SetPath(kind->second.Path);
  return Task<Shared<Tile>>::FromResult(marker);
}

}  // namespace

// The grid is taken by value because it is read only after the first wait, when the caller's
// string may be gone.
Task<> TileSetManager::PlaceTiles(Ptr<Object> stage, std::string grid) {
  auto loader = AssetServices::Loader;
  auto table = co_await loader->LoadBytesAsync("Tile/TileData");
  if (!table) throw MissingObject("there is no table of tiles");
  auto kinds = ReadTable(*table);
  auto rows = ReadGrid(grid);
  int depth = static_cast<int>(rows.size()), width = depth > 0 ? static_cast<int>(rows[0].size()) : 0;
  Layers layers(*stage);
  constexpr std::string_view ground = "TilemapBaseGround";
  // The map is ordered, so this becomes the ground tile with the lowest number. If the table has
  // none it stays null, and SetTile ignores it.
  std::shared_ptr<Tile> plainGround;
  for (auto& [id, kind] : kinds)
    if (!plainGround && kind.Layer == ground) plainGround = co_await GetTileByID(id, kinds);

  // Columns are centred on 0: a width of 5 runs from -2 to 2, a width of 6 from -2 to 3. Rows run
  // from -1 for the first line down to -depth for the last.
  int left = -((width - 1) / 2);
  for (int y = 0; y < depth; ++y) {
    auto& row = rows[static_cast<size_t>(y)];
    for (int x = 0; x < static_cast<int>(row.size()); ++x) {
      auto kind = kinds.find(row[static_cast<size_t>(x)]);
      if (kind == kinds.end()) continue;
      glm::ivec3 cell{left + x, -1 - y, 0};
      auto& layer = kind->second.Layer;
      // There is ground below everything.
      if (layer != ground) layers.SetTile(ground, cell, plainGround);
      if (layer == "Gimmick") {
        auto creator = co_await loader->LoadAsync<Template>(kind->second.Path);
        if (!creator) {  // the room can be played without it
          LogError("no template {}", kind->second.Path);
          continue;
        }
        auto& object = Instantiate(*creator, stage->Find("GimmickRoot"));
        // Half a cell is added to reach the centre: cell (2, -3) puts the gimmick at (2.5, -2.5).
        object.SetLocalPosition(glm::vec3(cell) + glm::vec3(0.5f, 0.5f, 0));
      } else {
        layers.SetTile(layer, cell, co_await GetTileByID(kind->first, kinds));
      }
    }
  }

  auto door = co_await GetTileByID(DoorMarker, kinds);
  // With a width of 5 and a depth of 7 the doors go to (0, -1), (0, -7), (-2, -4) and (2, -4), one
  // in the middle of each side. If the table lacks the door's number, the tile is null and no
  // marker is set.
  int middle = -((depth + 1) / 2);
  for (glm::ivec3 cell : {glm::ivec3(0, -1, 0), {0, -depth, 0}, {left, middle, 0}, {width / 2, middle, 0}})
    layers.SetTile("CommonMarker", cell, door);

  auto* area = stage->GetInChildren<RoomArea>();
  if (!area) throw MissingObject("the stage has no area");
  // A cell reaches from its own number to the next, hence the extra 1 on the right. A width of 5
  // and a depth of 7 cover x from -2 to 3 and z from -7 to 0.
  auto right = static_cast<float>(width / 2), far = static_cast<float>(depth);
  area->points = {{right + 1, 0, -far}, {right + 1, 0, 0}, {left, 0, 0}, {left, 0, -far}};
}

Shared<engine::Sprite> KorvaneTile::SpriteAt(glm::ivec3 cell, const Tilemap& map) const {
  auto sprite = Tile::SpriteAt(cell, map);
  auto battle = BattleManager::Instance();
  // Outside a battle there is no room to take a look from, so the tile keeps its own sprite.
  if (!sprite || !battle || !battle->Stage) return sprite;
  auto& room = *battle->Stage->BackgroundManager;
  if (!room.TileSpriteAtlas) {
    LogError("Atlas is null");
    return sprite;
  }
  if (auto found = room.TileSpriteAtlas->Find(sprite->Name())) return found;
  LogWarning("{} not found :{}", room.TileSpriteAtlas->Name(), sprite->Name());
  return room.EmptyTileSprite;
}

Tile::Animation KorvaneTile::AnimationAt(glm::ivec3 cell, const Tilemap& map) const {
  // The frames are looked up by the name of the tile's own sprite, not of the one that SpriteAt
  // put in its place.
  auto sprite = Tile::SpriteAt(cell, map);
  auto battle = BattleManager::Instance();
  if (!sprite || !battle || !battle->Stage) return {};
  return {.Frames = battle->Stage->BackgroundManager->GetAnimationSprites(std::string(sprite->Name()))};
}

}  // namespace Korvane
