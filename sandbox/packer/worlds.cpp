/*
 * Checks what a single row can't show about worlds and their rooms: that tables agree on the kind
 * of a room, that floors open one after the other under numbers of their own, and that a stage
 * announces who leads its last room. CheckWorlds runs the four checks, which only read the tables
 * and don't depend on each other's order. The tables fetched with at() and the columns used
 * without a test have to exist, so a renamed one must be changed here too.
 */
#include "worlds.h"

#include "engine/core/text.h"

namespace Korvane {
namespace {

void CheckKindsOfRooms(const SourceTables& tables, Complaints& complaints) {
  auto& stages = tables.at("StageMaster");
  auto &roomId = *stages.Column("RoomId"), &kind = *stages.Column("RoomType");
  for (auto& [name, rooms] : tables) {
    auto *ownId = rooms.Column("RoomId"), *ownKind = rooms.Column("RoomType");
    if (!name.ends_with("RoomMaster") || !ownId || !ownKind) continue;
    std::map<std::string, std::string> kinds;
    // Where a room stands in several rows of a table, the kind in the last of them counts.
    for (size_t row = 0; row < rooms.Count(); ++row)
      kinds[rooms.Text(row, *ownId)] = rooms.Text(row, *ownKind);
    for (size_t row = 0; row < stages.Count(); ++row) {
      auto own = kinds.find(stages.Text(row, roomId));
      auto text = stages.Text(row, kind);
      // A stage may leave the kind empty, and a room that isn't in this table is left to the
      // others.
      if (own != kinds.end() && !text.empty() && own->second != text)
        complaints.push_back(stages.Place(row, kind.name) +
                             fmt::format("{} has \"{}\" for room {}", name, own->second, own->first));
    }
  }
}

void CheckOrderOfFloors(const SourceTable& worlds, Complaints& complaints) {
  auto &type = *worlds.Column("WorldType"), &opener = *worlds.Column("OpenWorldId");
  // Empty at first, so the first Gloomrift row must have no opener. With the keys 501, 502 and
  // 503, the openers have to be empty, 501 and 502; rows of other types in between don't matter.
  std::string before;
  for (size_t row = 0; row < worlds.Count(); ++row) {
    if (worlds.Text(row, type) != "Gloomrift") continue;
    if (worlds.Text(row, opener) != before)
      complaints.push_back(worlds.Place(row, opener.name) +
                           fmt::format("the floors' stage before it in the table is \"{}\"", before));
    // Moves on after a complaint too, so that one wrong opener isn't told again at the next row.
    before = worlds.Text(row, worlds.KeyColumn());
  }
}

// A stage or floor that is "like" another would keep the number by which players know that one.
void CheckNumbers(const SourceTable& worlds, Complaints& complaints) {
  auto &type = *worlds.Column("WorldType"), &group = *worlds.Column("GroupId"),
       &index = *worlds.Column("Index"), &difficulty = *worlds.Column("Difficulty"),
       &floor = *worlds.Column("identifier");
  std::set<std::pair<std::string, std::string>> stages, floors;
  std::set<std::string> groups;
  for (size_t row = 0; row < worlds.Count(); ++row) {
    if (worlds.Text(row, type) != "Gloomrift") continue;
    auto own = worlds.Text(row, group);
    if (!stages.emplace(own, worlds.Text(row, index)).second)
      complaints.push_back(worlds.Place(row, index.name) +
                           fmt::format("another stage of group {} has this number", own));
    // Only the first row of a group enters floors. Its other stages, having the same difficulty
    // and floor number, would otherwise collide with their own floor.
    if (groups.insert(own).second &&
        !floors.emplace(worlds.Text(row, difficulty), worlds.Text(row, floor)).second)
      complaints.push_back(worlds.Place(row, floor.name) + "another floor has this number");
  }
}

// The last rooms of each world, whose alternatives have the same place.
std::map<std::string, std::set<std::string>> LastRooms(const SourceTable& stages) {
  auto &world = *stages.Column("WorldId"), &map = *stages.Column("StageId"),
       &place = *stages.Column("Sequence"), &room = *stages.Column("RoomId");
  std::map<std::string, std::pair<double, double>> last;
  std::map<std::string, std::set<std::string>> rooms;
  for (size_t row = 0; row < stages.Count(); ++row) {
    auto id = stages.Text(row, world);
    std::pair here(stages.Number(row, map), stages.Number(row, place));
    // Places compare by StageId and then by Sequence, so (2, 1) comes after (1, 5). A later place
    // drops the rooms gathered so far; this has to be tested before last moves up, or nothing
    // would ever be greater.
    if (here > last[id]) rooms[id].clear();
    last[id] = std::max(last[id], here);
    if (here == last[id]) rooms[id].insert(stages.Text(row, room));
  }
  return rooms;
}

// A floor's stage announces who leads its last room, perhaps among others.
void CheckChiefs(const SourceTables& tables, Complaints& complaints) {
  auto &worlds = tables.at("WorldMaster"), &rooms = tables.at("GloomriftRoomMaster");
  auto &type = *worlds.Column("WorldType"), &boss = *worlds.Column("DisplayBoss");
  auto lastRooms = LastRooms(tables.at("StageMaster"));
  for (size_t row = 0; row < worlds.Count(); ++row) {
    auto names = Split(worlds.Text(row, boss), ';');
    if (worlds.Text(row, type) != "Gloomrift" || names.empty()) continue;
    // A world without rows in StageMaster gets an empty set here and so no complaint.
    auto& last = lastRooms[worlds.Text(row, worlds.KeyColumn())];
    for (size_t room = 0; room < rooms.Count(); ++room) {
      auto chief = rooms.Text(room, *rooms.Column("Monster1"));
      // The name has to match one of the announced ones exactly: with "Gorm;Vela" either may lead
      // the room.
      if (!chief.empty() && last.contains(rooms.Text(room, *rooms.Column("RoomId"))) &&
          std::ranges::count(names, chief) == 0)
        complaints.push_back(worlds.Place(row, boss.name) + fmt::format("\"{}\" leads the last room", chief));
    }
  }
}

}  // namespace

void CheckWorlds(const SourceTables& tables, Complaints& complaints) {
  CheckKindsOfRooms(tables, complaints);
  CheckOrderOfFloors(tables.at("WorldMaster"), complaints);
  CheckNumbers(tables.at("WorldMaster"), complaints);
  CheckChiefs(tables, complaints);
}

}  // namespace Korvane
