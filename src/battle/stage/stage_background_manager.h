#pragma once

#include <map>
#include <optional>

#include "data/enums/game_enums.h"
#include "engine/core/bounds.h"
#include "engine/draw/sprite.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace engine {
class Tilemap;
}

namespace Korvane {

class DataStageMap;
class DataStageRoomBase;
class GimmickCreatorBase;
class GoDoor;
class GoGimmickBase;
class GoGoal;
struct GimmickStateRawData;

// The world of one room: its ground, its borders and what stands in it.
class StageBackgroundManager : public std::enable_shared_from_this<StageBackgroundManager> {
 public:
  ~StageBackgroundManager();

  // `enterDirection` is the side from which the heroes come in.
  Task<> CreateAsync(Shared<DataStageMap> dataStageMap, Shared<DataStageRoomBase> dataRoom,
                     E_RoomStartPosition enterDirection);
  // Gives back what the next room can use.
  void CleanUpForSceneMove();
  void ClearAll();

  // ── Places ──
  glm::vec3 GetStartPosition(E_RoomStartPosition start) const;
  glm::vec3 GetDoorPosition(E_Direction4 exit) const;  // just inside
  glm::vec3 GetStageCenterPosition() const;            // where one can stand
  glm::vec3 GetAbsoluteCenterPosition() const { return (WorldMin + WorldMax) * 0.5f; }
  glm::vec3 GetEventPosition();
  glm::vec3 GetRandomWorldPosition() const;
  glm::vec3 GetWorldPosition(glm::ivec3 cell) const;  // of its corner
  glm::ivec3 GetTilePosition(glm::vec3 position) const;

  glm::vec3 StartPositionMain{0}, StartPositionSub{0};
  bool IsCustomStartPosition = false;
  std::map<int, glm::vec3> MonsterPositions;  // by the number of their place, from 1
  std::vector<glm::vec3> RelicPositions, DoorPositions;
  std::vector<glm::ivec3> WalkableTilePositions;
  // The ground: lower left and upper right.
  glm::vec3 WorldMin{0}, WorldMax{0};
  std::array<glm::vec3, 4> WorldCorner{};  // upper left, lower left, upper right, lower right
  Bounds WorldBound, WorldBoundForMissile;

  // ── What stands there ──
  Ptr<Object> WorldRoot;
  std::vector<Ptr<GoDoor>> Doors;
  Ptr<GoGoal> Goal;  // null in most rooms
  const std::vector<Ptr<GoGimmickBase>>& Gimmicks() const { return _gimmicks; }
  // Also of those that are gone by now.
  using States = std::vector<std::shared_ptr<const GimmickStateRawData>>;
  const States& GimmickStates() const { return _gimmickStates; }
  // One is there that the player must destroy.
  bool ExistTargetGimmicks() const;

  // ── Doors ──
  // They stay shut as long as one of the keys is not open.
  void SetCustomGateOpen(const std::string& key, bool open) { _customGateOpenFlag[key] = open; }
  void GateOpen();
  void GateOpen(const std::string& key);
  void GateClose();

  // ── Looks ──
  Shared<Atlas> TileSpriteAtlas;
  Shared<Sprite> EmptyTileSprite;
  // The object gets the sprites of this room's set.
  void ApplySpriteAtlasForSpriteRenderer(Object& object) const;
  static void ApplySpriteAtlasForSpriteRenderer(Object& object, const Shared<engine::Sprite>& sprite);
  std::vector<Shared<Sprite>> GetAnimationSprites(const std::string& name);

 private:
  friend class BattleTest;

  Task<> LoadAtlases(std::string setName);
  Task<Ptr<Object>> CreateStage(std::string stageName);
  // What markers stand for.
  Task<> ReadMarkers(std::string setName);
  Task<> ReadMarker(std::string name, std::string spriteName, glm::vec3 position, bool isCommon,
                    std::string setName);
  void AddMonsterPosition(const std::string& tileName, glm::vec3 position);
  Task<Ptr<Object>> Place(std::string path, glm::vec3 position);
  Task<> PlaceWater(glm::vec3 position, std::string spriteName);
  Task<> PlaceTrap(glm::vec3 position);
  Task<> PlaceGoal(glm::vec3 position);

  using Creators = std::vector<Ptr<GimmickCreatorBase>>;
  Task<Creators> CreateGimmicks(E_RoomStartPosition roomStartDir);
  Task<bool> CreateGimmick(Ptr<GimmickCreatorBase> creator, E_RoomStartPosition roomStartDir);
  Task<> FinishGimmicks(Creators creators);
  Task<> CreateBorders();
  void CreateDoor(E_Direction4 direction, Object& piece);
  void CheckWorldTopVisible(const Ptr<Object>& piece) const;
  bool MeasureRoom();

  Shared<DataStageMap> _dataStageMap;
  Shared<DataStageRoomBase> _dataRoom;
  std::array<Ptr<Object>, 4> _borders;  // by the side of the room
  Ptr<Object> _fieldObjects;
  Shared<Atlas> _objectSpriteAtlas;
  std::vector<Ptr<GoGimmickBase>> _gimmicks;
  States _gimmickStates;
  std::map<std::string, std::vector<Shared<Sprite>>> _cacheAnimationSprites;
  std::vector<Ptr<Tilemap>> _tilemaps;
  std::optional<glm::vec3> _eventPosition;
  bool _hasSubMarker = false;
  std::map<std::string, bool> _customGateOpenFlag;
};

}  // namespace Korvane
