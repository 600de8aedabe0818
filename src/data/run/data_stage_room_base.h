#pragma once

#include "data/enums/common_enums.h"
#include "data/run/room_master.h"
#include "data/run/room_raw_data.h"
#include "master/world_masters.h"

namespace Korvane {

// Whether a gimmick still stands, so that it isn't built again when the player comes back. The gimmick keeps
// it up to date.
struct GimmickStateRawData {
  FIELDS((bool, IsVisible, true), (glm::ivec3, Position, 0))  // its cell
};

// One room of a stage map. It outlives the scenes in which it is played, and holds nothing of theirs.
class DataStageRoomBase {
 public:
  using RoomList = std::vector<Shared<DataStageRoomBase>>;

  // Throws for a row whose room the tables of its mode don't know.
  explicit DataStageRoomBase(Row<Korvane::StageMaster> stageMaster);
  virtual ~DataStageRoomBase() = default;
  DataStageRoomBase(const DataStageRoomBase&) = delete;

  // Must be called once, after making it.
  void Initialize(const NullableString& backgroundKey, bool isStartRoom, bool isEndRoom);

  void Enter() { IsOpened = true; }
  void Complete() { IsComplete = true; }

  int RoomId() const { return Master->RoomId; }
  const std::string& StagePrefab() const { return Master->StagePrefab; }
  int RandomSeed() const { return _randomSeed; }
  bool IsSpecialRoom() const { return RoomType == E_RoomType::Special; }
  bool IsBattleRoom() const;
  virtual bool IsBossRoom() const { return RoomType == E_RoomType::Boss; }

  // The next room is up, the one before is down; nothing lies to the sides.
  RoomList GetNeighborRooms(E_Direction4 direction) const;
  void SetConnectedRooms(const RoomList& rooms) { _connectedRooms = {rooms.begin(), rooms.end()}; }
  // The background on one side, with a door where there is a room behind it.
  std::string GetStageAssetPath(E_Direction4 side) const;

  void SaveGimmickState(std::vector<std::shared_ptr<const GimmickStateRawData>> gimmicks) {
    _gimmicks = std::move(gimmicks);
  }
  // Whether the gimmick of that cell is to be built.
  bool IsCreateGimmick(glm::ivec3 cell) const;

  // What it needs to be as it is now, as the JSON of a record of room_raw_data.h, and back. Load throws for a
  // text that can't be read or names a missing room or stage.
  virtual std::string CreateRawData() const = 0;
  virtual void Load(std::string_view json, int deathcallId) = 0;

  // "TilemapBaseStage20x30" → 20, 30. Zeros for a name of another form; throws for sides that are no numbers.
  static std::pair<int, int> GetStageTileDimensions(const std::string& name);
  // "_11", or "_10_11" where neighbouring sizes may share their art.
  static std::string GetDimensionString(int size, bool allowCombinedResource);

  E_RoomType RoomType{};
  E_WorldType WorldType{};
  std::shared_ptr<const RoomMasterBase> Master;
  Row<Korvane::StageMaster> StageMaster;
  Row<StageBattleBackgroundMaster> BackgroundMaster;
  bool IsStartRoom = false;
  bool IsEndRoom = false;
  bool IsOpened = false;    // the player has been here
  bool IsComplete = false;  // the player has cleared it

 protected:
  // The part of that record which all kinds have.
  void Note(DataStageRoomRawData& raw) const;
  void Recall(const DataStageRoomRawData& raw);

  int _randomSeed = 0;

 private:
  std::vector<std::weak_ptr<DataStageRoomBase>> _connectedRooms;
  std::vector<std::shared_ptr<const GimmickStateRawData>> _gimmicks;
};

}  // namespace Korvane
