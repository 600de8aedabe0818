/*
 * Builds the world of one room and then answers questions about it. CreateAsync runs a fixed
 * chain: sprites, the stage, markers, gimmicks and borders, then the measuring of the ground, on
 * which the scenery and the start places depend. Later queries for places combine the measured
 * bounds with the door positions, the first tilemap and the navigation grid called Default.
 * Opening the gates depends on their keys, and sprite lookups use the atlases loaded at the start.
 */
#include "battle/stage/stage_background_manager.h"

#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/stage/room_area.h"
#include "battle/stage/room_scenery.h"
#include "battle/stage/tile_set_manager.h"
#include "data/enums/conversions.h"
#include "data/run/data_stage_map.h"
#include "engine/core/random.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/draw/tilemap.h"
#include "engine/navigation/navigation_grid.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

StageBackgroundManager::~StageBackgroundManager() = default;

Task<> StageBackgroundManager::CreateAsync(Shared<DataStageMap> dataStageMap,
                                           Shared<DataStageRoomBase> dataRoom,
                                           E_RoomStartPosition enterDirection) {
  _dataStageMap = std::move(dataStageMap);
  _dataRoom = std::move(dataRoom);
  std::string setName = _dataRoom->BackgroundMaster->AssetName;
  co_await LoadAtlases(setName);
  WorldRoot = co_await CreateStage(_dataRoom->StagePrefab());
  if (!WorldRoot) throw MissingObject("Prefab not found : " + std::string(_dataRoom->StagePrefab()));
  // The first of these turns cells into places and back, so they are gathered before the room is
  // measured.
  for (auto* tilemap : WorldRoot->GetAllInChildren<Tilemap>(true)) _tilemaps.emplace_back(tilemap);
  co_await ReadMarkers(setName);
  auto creators = co_await CreateGimmicks(enterDirection);
  co_await CreateBorders();
  if (!MeasureRoom()) throw MissingObject("no ground to walk on in " + std::string(_dataRoom->StagePrefab()));
  for (auto side : {E_Direction4::Left, E_Direction4::Right})
    CheckWorldTopVisible(_borders[static_cast<size_t>(side)]);
  if (auto* scenery = WorldRoot->GetInChildren<RoomScenery>())
    scenery->Surround(SetLook::Of(setName), {WorldMin, WorldMax}, !Doors.empty());
  if (!IsCustomStartPosition) StartPositionMain = GetStartPosition(enterDirection);
  // The second place is kept only with both a custom start and a sub marker. Otherwise it lies one
  // unit beside the main one, across the way in: with the main one at (-5, 0, 2), entering from
  // the left or right gives (-5, 0, 3), any other start (-4, 0, 2).
  if (!IsCustomStartPosition || !_hasSubMarker) {
    bool isFromSide =
        enterDirection == E_RoomStartPosition::Left || enterDirection == E_RoomStartPosition::Right;
    StartPositionSub = StartPositionMain + (isFromSide ? glm::vec3(0, 0, 1) : glm::vec3(1, 0, 0));
  }
  co_await FinishGimmicks(creators);
}

Task<> StageBackgroundManager::LoadAtlases(std::string setName) {
  auto loader = AssetServices::Loader;
  auto folder = "StageAssets/" + setName;
  EmptyTileSprite = co_await loader->LoadAsync<Sprite>("EmptyTile");
  TileSpriteAtlas = co_await loader->LoadAsync<Atlas>(folder + "/Tile");
  _objectSpriteAtlas = co_await loader->LoadAsync<Atlas>(folder + "/Sprites");
}

Task<Ptr<Object>> StageBackgroundManager::CreateStage(std::string stageName) {
  auto loader = AssetServices::Loader;
  // Tile data decides the way: with it the shared base is filled with tiles, without it the stage
  // has a template under its own name. A missing template gives null, which CreateAsync turns into
  // an exception.
  auto grid = co_await loader->LoadBytesAsync("Tile/" + stageName);
  auto original = co_await loader->LoadAsync<Template>("Stage/" + (grid ? "Stage_World_Base" : stageName));
  if (!original) co_return nullptr;
  auto& stage = InstantiateAt(*original, {0.5f, 0, 0});
  if (grid) co_await TileSetManager::PlaceTiles(stage, *grid);
  co_return stage;
}

bool StageBackgroundManager::MeasureRoom() {
  // Tags last only until the next scan, so the areas are marked after it.
  NavigationGrid::ScanAll();
  for (auto* area : WorldRoot->GetAllInChildren<RoomArea>()) area->Tag();
  auto* graph = NavigationGrid::Find("Default");
  if (!graph || _tilemaps.empty()) return false;
  // Starts the wrong way round, so that low stays above high if no cell belongs to the room.
  glm::vec3 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (auto& cell : graph->Cells()) {
    if (cell.tag != RoomArea::TagOfRoom) continue;
    // Blocked cells count for the size as well, or an obstacle at the edge would shrink the room;
    // only walkable ones give tiles.
    low = glm::min(low, cell.position);
    high = glm::max(high, cell.position);
    if (!cell.walkable) continue;
    auto tile = GetTilePosition(cell.position);
    if (std::ranges::find(WalkableTilePositions, tile) == WalkableTilePositions.end())
      WalkableTilePositions.push_back(tile);
  }
  if (low.x > high.x) return false;
  // From the middles of the outer cells to their edges: with cells of 0.5, a lowest middle of 0.25
  // gives 0.
  float half = graph->cellSize * 0.5f;
  WorldMin = {low.x - half, 0, low.z - half};
  WorldMax = {high.x + half, 0, high.z + half};
  WorldCorner = {{{WorldMin.x, 0, WorldMax.z}, WorldMin, WorldMax, {WorldMax.x, 0, WorldMin.z}}};
  WorldBound = {WorldMin + glm::vec3(0, -1, 0), WorldMax + glm::vec3(0, 100, 0)};
  constexpr glm::vec3 around{7.5f, 0, 7.5f};
  WorldBoundForMissile = {WorldBound.min - around, WorldBound.max + around};
  return true;
}

void StageBackgroundManager::CleanUpForSceneMove() {
  for (auto side : EnumValues<E_Direction4>()) {
    // Emptied before the return, so a second call cannot give the same piece back twice.
    auto piece = std::exchange(_borders[static_cast<size_t>(side)], nullptr);
    if (piece) BattleAssetManager::Instance().ReturnBackground(*piece);
  }
}

void StageBackgroundManager::ClearAll() {
  // Leaves the list empty, after which GetWorldPosition and GetTilePosition throw.
  for (auto& tilemap : std::exchange(_tilemaps, {}))
    if (tilemap) tilemap->Host().Destroy();
}

// ── Places ──

glm::vec3 StageBackgroundManager::GetStartPosition(E_RoomStartPosition start) const {
  if (start == E_RoomStartPosition::Center || DoorPositions.empty()) return GetStageCenterPosition();
  return GetDoorPosition(ConvertDirection4(start));
}

glm::vec3 StageBackgroundManager::GetDoorPosition(E_Direction4 exit) const {
  if (DoorPositions.empty()) return {};
  auto outwards = ConvertWorldVector(exit);
  // The door farthest along the exit's direction, then a step back into the room. With outwards as
  // (1, 0, 0) and doors at x -6 and 6, the result has x 5.
  auto outermost =
      std::ranges::max_element(DoorPositions, {}, [&](auto& door) { return glm::dot(door, outwards); });
  return *outermost - outwards;
}

glm::vec3 StageBackgroundManager::GetStageCenterPosition() const {
  auto* graph = NavigationGrid::Find("Default");
  auto middle = GetAbsoluteCenterPosition();
  auto* cell = graph ? graph->NearestWalkable({0, middle.y, middle.z}) : nullptr;
  return (cell ? cell->position : middle) - glm::vec3(0.5f, 0, 0);
}

glm::vec3 StageBackgroundManager::GetEventPosition() {
  // Found once and kept, so the first call must wait until the room is measured. The search starts
  // at three fifths of the room's depth: z from -5 to 5 gives 1.
  if (!_eventPosition) {
    auto place = WorldMin + (WorldMax - WorldMin) * 0.6f;
    auto* graph = NavigationGrid::Find("Default");
    auto* cell = graph ? graph->NearestWalkable({0, place.y, place.z}) : nullptr;
    _eventPosition = cell ? cell->position : place;
  }
  return *_eventPosition;
}

glm::vec3 StageBackgroundManager::GetRandomWorldPosition() const {
  float x = Random::Range(WorldMin.x, WorldMax.x);
  return {x, 0, Random::Range(WorldMin.z, WorldMax.z)};
}

glm::vec3 StageBackgroundManager::GetWorldPosition(glm::ivec3 cell) const {
  return _tilemaps.at(0)->CellToWorld(cell);
}

glm::ivec3 StageBackgroundManager::GetTilePosition(glm::vec3 position) const {
  return _tilemaps.at(0)->WorldToCell(position);
}

bool StageBackgroundManager::ExistTargetGimmicks() const {
  return std::ranges::any_of(_gimmicks, [](auto& gimmick) { return gimmick && gimmick->CanBeTargeted(); });
}

// ── Doors ──

void StageBackgroundManager::GateOpen() {
  // Without any keys this holds too, and the doors open at once.
  if (!std::ranges::all_of(_customGateOpenFlag, [](auto& flag) { return flag.second; })) return;
  for (auto& door : Doors)
    if (door) door->OpenAsync().Forget();
}

void StageBackgroundManager::GateOpen(const std::string& key) {
  SetCustomGateOpen(key, true);
  GateOpen();
}

void StageBackgroundManager::GateClose() {
  // The keys keep their state, so a later GateOpen can open the doors again.
  for (auto& door : Doors)
    if (door) door->CloseAsync().Forget();
}

// ── Looks ──

void StageBackgroundManager::ApplySpriteAtlasForSpriteRenderer(Object& object) const {
  if (!_objectSpriteAtlas || _objectSpriteAtlas->StandsIn) return;
  // Sprites are swapped by name; one that the set does not have stays as it is.
  for (auto* renderer : object.GetAllInChildren<SpriteRenderer>(true))
    if (renderer->sprite)
      if (auto sprite = _objectSpriteAtlas->Find(renderer->sprite->Name())) renderer->sprite = sprite;
}

void StageBackgroundManager::ApplySpriteAtlasForSpriteRenderer(Object& object, const Shared<Sprite>& sprite) {
  if (!sprite) return;
  for (auto* renderer : object.GetAllInChildren<SpriteRenderer>())
    if (renderer->sprite) renderer->sprite = sprite;
}

std::vector<Shared<Sprite>> StageBackgroundManager::GetAnimationSprites(const std::string& name) {
  // An empty result is kept as well, even one from before the atlas was loaded, so names are to be
  // asked for only after LoadAtlases.
  auto [found, isNew] = _cacheAnimationSprites.try_emplace(name);
  auto& frames = found->second;
  // One that stands in would find a sprite for every number.
  if (!isNew || !TileSpriteAtlas || TileSpriteAtlas->StandsIn) return frames;
  // Frames are numbered from 1 and end at the first gap: with 1, 2 and 4 there, two are returned.
  while (auto frame = TileSpriteAtlas->Find(fmt::format("{}_Ani_{}", name, frames.size() + 1))) {
    LogTrace("Animation tile sprite added : {}", frame->Name());
    frames.push_back(frame);
  }
  return frames;
}

}  // namespace Korvane
