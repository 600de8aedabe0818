// What stands in a room: markers become objects and places, creators make their gimmicks, and borders and the
// door close it.

#include <charconv>

#include "battle/characters/go_character_base.h"
#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_door.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/go_goal.h"
#include "battle/gimmicks/go_trap_ground.h"
#include "battle/room/battle_asset_manager.h"
#include "battle/room/battle_bg_mask.h"
#include "battle/stage/stage_background_manager.h"
#include "data/enums/conversions.h"
#include "data/run/data_stage_map.h"
#include "engine/core/text.h"
#include "engine/draw/tilemap.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"

namespace Korvane {

// ── Markers ──

Task<> StageBackgroundManager::ReadMarkers(std::string setName) {
  _fieldObjects = Object::Create("FieldObject", WorldRoot.Get());
  // Goes over a copy of the list, because reading a marker can suspend and the loop must not
  // depend on the member meanwhile.
  for (auto& tilemap : std::vector(_tilemaps)) {
    auto name = tilemap->Host().Name();
    auto* layout = tilemap->Host().Parent();
    for (auto cell : tilemap->Cells()) {
      // A cell's corner plus half a cell is its middle: cell (3, 2, 0) gives (3.5, 2.5, 0). The
      // tilemap's own rotation is applied here, and its parent's transform turns the result into a
      // world position.
      auto place = tilemap->Host().LocalRotation() * (glm::vec3(cell) + glm::vec3(0.5f, 0.5f, 0));
      auto tile = tilemap->GetTile(cell);
      auto sprite = tile->SpriteAt(cell, *tilemap);
      // Names are passed as strings of their own, so they stay valid while ReadMarker is
      // suspended. A tile without a sprite gives an empty name.
      co_await ReadMarker(std::string(tile->Name()), sprite ? std::string(sprite->Name()) : std::string(),
                          layout->ToWorld(place), name == "CommonMarker", setName);
    }
    // Marker maps are hidden once they are read; other tilemaps are read too but stay visible.
    if (name == "Marker" || name == "CommonMarker") tilemap->Host().SetActive(false);
  }
  if (DoorPositions.empty())
    LogError("Door Position Empty! => Check Stage Prefab [{}]", _dataRoom->StagePrefab());
}

// The first word that fits counts.
Task<> StageBackgroundManager::ReadMarker(std::string tileName, std::string spriteName, glm::vec3 position,
                                          bool isCommon, std::string setName) {
  // Words are sought in lower case, so "Trap_A" and "trap_a" mean the same. The order of the tests
  // matters: a name holding both "trap" and "event" becomes a trap.
  auto name = ToLower(tileName);
  auto says = [&name](std::string_view word) { return name.find(word) != name.npos; };
  if (says("water")) {
    co_await PlaceWater(position, spriteName);
  } else if (says("trap")) {
    co_await PlaceTrap(position);
  } else if (says("block")) {
    // Only the exact name "block_1" takes the first prefab; every other block name takes the
    // second.
    auto path = "StageAssets/" + setName + (name == "block_1" ? "/Block_1" : "/Block_2");
    if (!co_await Place(path, position)) LogError("Block prefab not found");
  } else if (says("goal")) {
    co_await PlaceGoal(position);
  } else if (says("mon_")) {
    AddMonsterPosition(tileName, position);
  } else if (says("treasure")) {
    RelicPositions.push_back(position);
  } else if (name == "door") {
    // Unlike the others, this name must match in full, and it counts only on the CommonMarker map.
    // CreateBorders makes nothing without such a position.
    if (isCommon) DoorPositions.push_back(position);
  } else if (says("event")) {
    // One position is kept, so the last event marker read wins. The two hero markers below work
    // the same way.
    _eventPosition = position;
  } else if (says("hero_main")) {
    StartPositionMain = position;
    IsCustomStartPosition = true;
  } else if (says("hero_sub")) {
    StartPositionSub = position;
    _hasSubMarker = true;
  }
}

void StageBackgroundManager::AddMonsterPosition(const std::string& tileName, glm::vec3 position) {
  // The number is what follows the last underscore: "Mon_12" gives 12. "Mon_" and "Mon_3a" are
  // logged as invalid, since the whole rest must be digits.
  std::string_view digits = std::string_view(tileName).substr(tileName.rfind('_') + 1);
  int number = 0;
  auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
  // When two markers bear the same number, the first keeps its place and the second is only
  // logged.
  if (error != std::errc() || end != digits.data() + digits.size())
    LogError("invalid mon position {}", tileName);
  else if (!MonsterPositions.try_emplace(number, position).second)
    LogError("monster position maker must count 1 : {}", number);
}

// Null when the template can't be loaded; the callers decide what that means. Objects go under
// _fieldObjects, which ReadMarkers creates before it reads the first tile.
Task<Ptr<Object>> StageBackgroundManager::Place(std::string path, glm::vec3 position) {
  auto original = co_await AssetServices::Loader->LoadAsync<Template>(path);
  if (!original) co_return nullptr;
  co_return InstantiateAt(*original, position, {1, 0, 0, 0}, _fieldObjects.Get());
}

Task<> StageBackgroundManager::PlaceWater(glm::vec3 position, std::string spriteName) {
  auto box = co_await Place("Prefabs/FieldObject/InvisibleBox", position);
  std::string effect = _dataRoom->BackgroundMaster->WaterEffect;
  // The invisible box stands even where the room's background has no water effect.
  if (!box || effect.empty()) co_return;
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Effect/BG/" + effect);
  // The box is looked at again because it may have gone while the effect was loading.
  if (!original || !box) co_return;
  auto* mask = InstantiateAt(*original, position, {1, 0, 0, 0}, box.Get()).Get<BattleBGMask>();
  // Without a sprite name, or with "C3" in it, the water gets no mask. Others load one named after
  // the sprite: "Shore_1" would use "Shore_1_Mask".
  bool hasShore = !spriteName.empty() && spriteName.find("C3") == spriteName.npos;
  if (mask && hasShore)
    mask->InitializeAsync(_dataRoom->BackgroundMaster->AssetName, spriteName + "_Mask").Forget();
}

Task<> StageBackgroundManager::PlaceTrap(glm::vec3 position) {
  auto object = co_await Place("Prefabs/FieldObject/TrapGroundSpike", position);
  auto* trap = object ? object->Get<GoTrapGround>() : nullptr;
  if (!trap) co_return;
  trap->Initialize(*_dataStageMap->GimmickDamageTable, 0.1f);
  trap->Activate();
}

Task<> StageBackgroundManager::PlaceGoal(glm::vec3 position) {
  auto object = co_await Place("Prefabs/FieldObject/Goal", position);
  if (!object) co_return;
  Goal = object->GetOrAdd<GoGoal>();
  Goal->Initialize();
}

// ── Gimmicks ──

Task<StageBackgroundManager::Creators> StageBackgroundManager::CreateGimmicks(
    E_RoomStartPosition roomStartDir) {
  // Returns the creators that made something. They stay in the room so that FinishGimmicks can
  // call them again; one that refused is destroyed here.
  auto found = WorldRoot->GetAllInChildren<GimmickCreatorBase>();
  Creators creators(found.begin(), found.end()), used;
  for (auto& creator : creators) {
    // A creator may be gone by its turn, since each earlier one could suspend the loop.
    if (!creator) continue;
    try {
      if (co_await CreateGimmick(creator, roomStartDir))
        used.push_back(creator);
      else if (creator)
        creator->Host().Destroy();
    } catch (...) {
      // The room can be played without it.
      ReportError(std::current_exception(), "gimmick");
    }
  }
  co_return used;
}

Task<bool> StageBackgroundManager::CreateGimmick(Ptr<GimmickCreatorBase> creator,
                                                 E_RoomStartPosition roomStartDir) {
  auto cell = GetTilePosition(creator->Host().Position());
  // A room begun from its centre doesn't ask the creator about the direction. In others it can
  // refuse the side the heroes come from.
  bool isRefused =
      roomStartDir != E_RoomStartPosition::Center && !creator->IsCreate(ConvertDirection4(roomStartDir));
  if (isRefused || !_dataRoom->IsCreateGimmick(cell)) co_return false;
  auto gimmick = co_await creator->CreateGimmick(_tilemaps.at(0));
  // The creator is checked after the wait because Initialize reads it.
  if (!gimmick || !creator) co_return false;
  gimmick->Initialize(*creator, cell);
  gimmick->SetGroup(creator->GroupId);
  _gimmicks.push_back(gimmick);
  // The state is taken after the group is set. Both lists grow together here, so a gimmick and its
  // state share an index.
  _gimmickStates.push_back(gimmick->GetRawData());
  co_return true;
}

Task<> StageBackgroundManager::FinishGimmicks(Creators creators) {
  for (auto& creator : creators) {
    if (!creator) continue;
    try {
      // Runs for one creator after another. A failure is reported, and the creator is still
      // destroyed below like the rest.
      co_await creator->CreateGimmickAfter();
    } catch (...) {
      ReportError(std::current_exception(), "gimmicks");
    }
    if (creator) creator->Host().Destroy();
  }
}

// ── Borders ──

Task<> StageBackgroundManager::CreateBorders() {
  if (DoorPositions.empty()) co_return;
  // A border lies one step outward from the door position of its side.
  auto outermost = [this](E_Direction4 side) { return GetDoorPosition(side) + ConvertWorldVector(side); };
  float topZ = outermost(E_Direction4::Up).z;
  for (auto side : EnumValues<E_Direction4>()) {
    auto piece =
        co_await BattleAssetManager::Instance().GetBackgroundAsync(_dataRoom->GetStageAssetPath(side));
    _borders[static_cast<size_t>(side)] = piece;
    if (!piece) continue;
    auto place = outermost(side);
    bool isAside = side == E_Direction4::Left || side == E_Direction4::Right;
    // The side pieces take their own x but the z of the top: with left at x -6 and top at z 9, the
    // left piece stands at (-6, 0, 9). Top and bottom use their own place.
    piece->SetPosition(isAside ? glm::vec3(place.x, 0, topZ) : place);
    piece->SetLocalAngles({90, 0, 0});
    ApplySpriteAtlasForSpriteRenderer(*piece);
    // Shown last, when place, angle and sprites are set.
    piece->SetActive(true);
  }
  // A room is always left upwards.
  if (auto& top = _borders[static_cast<size_t>(E_Direction4::Up)]) CreateDoor(E_Direction4::Up, *top);
}

void StageBackgroundManager::CreateDoor(E_Direction4 direction, Object& piece) {
  auto neighbours = _dataRoom->GetNeighborRooms(direction);
  // Without a room beyond there is no door. With several, the first decides whether it looks like
  // the way to a boss or to the end.
  if (neighbours.empty()) return;
  auto* object = piece.Find("Door");
  if (!object) {
    LogError("{} : Door not found.", piece.Name());
    return;
  }
  auto& door = object->GetOrAdd<GoDoor>();
  door.Initialize(direction, neighbours[0]->IsBossRoom(), neighbours[0]->IsEndRoom).Forget();
  ApplySpriteAtlasForSpriteRenderer(*object);
  if (auto* blocker = piece.Find("door_blocker"))
    door.ConnectDoorBlocker(*blocker);
  else
    LogWarning("{} : Door blocker not found", piece.Name());
  Doors.emplace_back(door);
}

// Parts of it that lie beyond the room are hidden.
void StageBackgroundManager::CheckWorldTopVisible(const Ptr<Object>& piece) const {
  if (!piece) return;
  float depth = WorldMax.z - WorldMin.z;
  for (auto* visual : piece->GetAllInChildren<WorldVisual>(true)) {
    auto bounds = visual->WorldBounds();
    // A visual deeper than the whole room is left as it is. For a room from z 0 to 10, those of
    // depth 10 or less are shown only when their z lies between -3 and 11.
    if (bounds.Size().z > depth) continue;
    float z = visual->Host().Position().z;
    visual->Host().SetActive(z > WorldMin.z - 3 && z < WorldMax.z + 1);
  }
}

}  // namespace Korvane
