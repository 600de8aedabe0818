/*
 * Holds what rooms of all types share: the row of the room from the table of its mode, its
 * background, its seed, its progress and its links to neighbours. The constructor picks the table
 * by world type, Initialize then sets up background, seed and flags, and Note and Recall carry the
 * progress to and from a save. Links are weak pointers, so rooms don't keep one another alive.
 * Which neighbour lies in which direction follows from the sequence numbers, and that also decides
 * which sides of the stage get a door.
 */
#include "data/run/data_stage_room_base.h"

#include "data/enums/constants.h"
#include "data/run/seeds.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

// From the table of a mode; its first row with that id.
template <class TRoom, auto Column>
std::shared_ptr<const RoomMasterBase> Find(int roomId) {
  using Table = std::remove_const_t<typename decltype(TRoom::Master)::element_type>;
  // The table type is derived from the Master member of TRoom. The id column is passed separately
  // because its name differs between tables, RoomId in some and RoomID in another.
  return std::make_shared<TRoom>(Table::template First<Column>(roomId));
}

std::shared_ptr<const RoomMasterBase> FindRoom(E_WorldType worldType, int roomId) {
  switch (worldType) {
    case E_WorldType::Gloomrift:
    case E_WorldType::BattleExperience:
      return Find<RoomMasterGloomrift, &GloomriftRoomMaster::RoomId>(roomId);
    case E_WorldType::Storehouse:
      return Find<RoomMasterStorehouse, &StorehouseRoomMaster::RoomId>(roomId);
    case E_WorldType::Durirude:
      return Find<RoomMasterDurirude, &DurirudeRoomMaster::RoomId>(roomId);
    case E_WorldType::Zedizev:
      return Find<RoomMasterZedizev, &ZedizevRoomMaster::RoomId>(roomId);
    case E_WorldType::Tutorial:
      return Find<RoomMasterTutorial, &TutorialRoomMaster::RoomId>(roomId);
    case E_WorldType::Invasion:
      return Find<RoomMasterInvasion, &InvasionRoomMaster::RoomID>(roomId);
    default:
      // The constructor calls this, so a room of any other world type can't be created at all.
      throw FormatError(fmt::format("worlds of type {} have no rooms", EnumName(worldType)));
  }
}

}  // namespace

// Members are initialised in the order of their declaration. WorldType must come before Master,
// which uses it, and StageMaster last, since it empties the parameter that both others read.
DataStageRoomBase::DataStageRoomBase(Row<Korvane::StageMaster> stageMaster)
    : WorldType(RequireEnum<E_WorldType>(stageMaster->WorldType)),
      Master(FindRoom(WorldType, stageMaster->RoomId)),
      StageMaster(std::move(stageMaster)) {}

void DataStageRoomBase::Initialize(const NullableString& backgroundKey, bool isStartRoom, bool isEndRoom) {
  BackgroundMaster = StageBattleBackgroundMaster::GetOrDefault(backgroundKey);
  if (!BackgroundMaster) {
    LogError("BackgroundKey not found : {}", backgroundKey);
    auto backgrounds = StageBattleBackgroundMaster::GetList();
    // Falls back to the first background; BackgroundMaster stays null only if the table is empty,
    // and GetStageAssetPath needs it.
    if (!backgrounds.empty()) BackgroundMaster = backgrounds.front();
  }
  // Each new room gets its own seed; for a saved room, Recall puts the old one back afterwards.
  _randomSeed = NewSeed();
  IsStartRoom = isStartRoom;
  IsEndRoom = isEndRoom;
  RoomType = Master->RoomType;
}

void DataStageRoomBase::Note(DataStageRoomRawData& raw) const {
  raw.RoomType = static_cast<int>(RoomType);
  raw.RoomId = RoomId();
  raw.IsOpened = IsOpened;
  raw.IsComplete = IsComplete;
  raw.RandomSeed = _randomSeed;
}

void DataStageRoomBase::Recall(const DataStageRoomRawData& raw) {
  IsOpened = raw.IsOpened;
  IsComplete = raw.IsComplete;
  _randomSeed = raw.RandomSeed;
  // An id of 0 in the save keeps the row found by the constructor. RoomType is not restored from
  // the save but stays as Initialize set it.
  if (raw.RoomId > 0) Master = FindRoom(WorldType, raw.RoomId);
}

bool DataStageRoomBase::IsBattleRoom() const {
  // A tutorial room doesn't count, although DataStageMap builds it around a battle room.
  return RoomType == E_RoomType::Battle || RoomType == E_RoomType::Boss || RoomType == E_RoomType::Invasion;
}

DataStageRoomBase::RoomList DataStageRoomBase::GetNeighborRooms(E_Direction4 direction) const {
  for (auto& connected : _connectedRooms) {
    auto room = connected.lock();
    if (!room) continue;
    // Up leads to higher numbers: from room 2, the neighbour 3 gives 1 step and lies Up, while 1
    // gives -1 and lies Down. Left and right have no neighbours, so the result holds one room at
    // most.
    int steps = room->StageMaster->Sequence - StageMaster->Sequence;
    if ((direction == E_Direction4::Up && steps > 0) || (direction == E_Direction4::Down && steps < 0))
      return {room};
  }
  return {};
}

std::string DataStageRoomBase::GetStageAssetPath(E_Direction4 side) const {
  // The order must match the numeric values of E_Direction4, because `side` is used as the index.
  static constexpr std::array sides{Const::STAGE_ASSET_TOP_NAME, Const::STAGE_ASSET_BOTTOM_NAME,
                                    Const::STAGE_ASSET_SIDE_LEFT_NAME, Const::STAGE_ASSET_SIDE_RIGHT_NAME};
  return fmt::format("{}{}/{}{}", Path::RES_BATTLE_STAGE_ASSETS, BackgroundMaster->AssetName,
                     sides.at(static_cast<size_t>(side)), GetNeighborRooms(side).empty() ? "" : "WithDoor");
}

bool DataStageRoomBase::IsCreateGimmick(glm::ivec3 cell) const {
  // A cell without a saved gimmick counts as new and gets one; a saved one is created only while
  // it is visible.
  auto saved = std::ranges::find_if(_gimmicks, [&](auto& gimmick) { return gimmick->Position == cell; });
  return saved == _gimmicks.end() || (*saved)->IsVisible;
}

std::pair<int, int> DataStageRoomBase::GetStageTileDimensions(const std::string& name) {
  // "Stage12x20" becomes "12x20" and gives (12, 20). A name that doesn't split into two parts
  // gives (0, 0), and a part that doesn't start with a number makes stoi throw.
  auto sides = Split(ReplaceAll(ReplaceAll(name, "TilemapBase", ""), "Stage", ""), 'x');
  if (sides.size() != 2) return {};
  return {std::stoi(sides[0]), std::stoi(sides[1])};
}

std::string DataStageRoomBase::GetDimensionString(int size, bool allowCombinedResource) {
  // Sizes that share a resource get a common name: 10 and 11 both give "_10_11", while 12, or 10
  // without allowCombinedResource, gives just its own number.
  for (auto [small, large] : {std::pair(10, 11), {25, 26}, {36, 50}})
    if (allowCombinedResource && (size == small || size == large)) return fmt::format("_{}_{}", small, large);
  return fmt::format("_{}", size);
}

}  // namespace Korvane
