#include "worlds.h"

namespace Korvane {
namespace {

void CheckKindsOfRooms(const SourceTables& tables, Complaints& complaints) {
  auto& stages = tables.at("StageMaster");
  auto &roomId = *stages.Column("RoomId"), &kind = *stages.Column("RoomType");
  for (auto& [name, rooms] : tables) {
    auto *ownId = rooms.Column("RoomId"), *ownKind = rooms.Column("RoomType");
    if (!name.ends_with("RoomMaster") || !ownId || !ownKind) continue;
    std::map<std::string, std::string> kinds;
    for (size_t row = 0; row < rooms.Count(); ++row)
      kinds[rooms.Text(row, *ownId)] = rooms.Text(row, *ownKind);
    for (size_t row = 0; row < stages.Count(); ++row) {
      auto own = kinds.find(stages.Text(row, roomId));
      if (own != kinds.end() && own->second != stages.Text(row, kind))
        complaints.push_back(stages.Place(row, kind.name) +
                             fmt::format("{} has \"{}\" for room {}", name, own->second, own->first));
    }
  }
}

void CheckOrderOfFloors(const SourceTable& worlds, Complaints& complaints) {
  auto &type = *worlds.Column("WorldType"), &opener = *worlds.Column("OpenWorldId");
  std::string before;
  for (size_t row = 0; row < worlds.Count(); ++row) {
    if (worlds.Text(row, type) != "Gloomrift") continue;
    if (worlds.Text(row, opener) != before)
      complaints.push_back(worlds.Place(row, opener.name) +
                           fmt::format("the floors' stage before it in the table is \"{}\"", before));
    before = worlds.Text(row, worlds.KeyColumn());
  }
}

}  // namespace

void CheckWorlds(const SourceTables& tables, Complaints& complaints) {
  CheckKindsOfRooms(tables, complaints);
  CheckOrderOfFloors(tables.at("WorldMaster"), complaints);
}

}  // namespace Korvane
