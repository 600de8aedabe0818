/*
 * Sorts the worlds of a mode into groups of levels, works out how many of a group are open, and
 * keeps the player's choice on the device. A group is built from one of the lists that AllOf
 * gives. The base constructor counts the open levels first, and the boss and material dungeons
 * then restore their saved level through Select, which needs that count. What Remember writes is
 * read back by LastOpened and by those constructors.
 */
#include "scenes/modes/level_groups.h"

#include "framework/data/config/server_time.h"
#include "userdata/account/user_data_model.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {
namespace {

// Group 7 and "OpenCount" give "7_OpenCount", so the dungeons don't overwrite one another's
// records.
std::string DungeonKey(const LevelGroup& group, std::string_view what) {
  return fmt::format("{}_{}", group.GroupId(), what);
}

}  // namespace

auto LevelGroup::AllOf(WorldType mode) -> std::vector<Levels> {
  std::vector<Levels> groups;
  for (auto& world : WorldMaster::Where<&WorldMaster::WorldType>(EnumName(mode))) {
    // The rows of a group need not be neighbours in the table. A new list gets its first row in
    // the same statement, so levels[0] exists for the next search.
    auto group = std::ranges::find(groups, world->GroupId, [](auto& levels) { return levels[0]->GroupId; });
    (group == groups.end() ? groups.emplace_back() : *group).push_back(world);
  }
  return groups;
}

LevelGroup::LevelGroup(Levels masters, bool isFirstLevelFree) : Masters(std::move(masters)) {
  auto isClosed = [](auto& level) { return !UserWorldInfoUseCase().IsClear(level->OpenWorldId); };
  // Counting stops at the first closed level, even if a later one has its gate cleared. With the
  // gates of levels 0 to 2 cleared and that of 3 not, OpenCount is 3. A free first level is
  // skipped without a look at its gate, which needs a list that isn't empty.
  auto closed = std::find_if(Masters.begin() + (isFirstLevelFree ? 1 : 0), Masters.end(), isClosed);
  OpenCount = static_cast<int>(closed - Masters.begin());
}

// With three open levels a wish for 7 gives 2. With none open the result is 0, so Selected still
// has a row to return.
void LevelGroup::Select(int level) { CurrentSelectLevel = std::clamp(level, 0, std::max(OpenCount - 1, 0)); }

bool LevelGroup::IsNextLevelNew() const {
  // With five open levels and 3 selected, 3 + 2 is 5, and the level above has index 4, the last
  // open one. A match means at least two are open, so the index below is valid.
  return CurrentSelectLevel + 2 == OpenCount &&
         !UserWorldInfoUseCase().IsClear(Masters[static_cast<size_t>(OpenCount) - 1]->World);
}

// ── Boss dungeons ──

ZedizevData::ZedizevData(Levels masters) : LevelGroup(std::move(masters)) {
  Select(UserGameSaveData::Instance().GetAbadonData(DungeonKey(*this, "CurrentSelectLevel")));
}

Shared<ZedizevData> ZedizevData::LastOpened() {
  for (auto& levels : AllOf(WorldType::Zedizev))
    if (levels[0]->GroupId == UserGameSaveData::Instance().PrevAbadonWorldIndex)
      return std::make_shared<ZedizevData>(levels);
  return nullptr;
}

void ZedizevData::Remember() const {
  auto& choices = UserGameSaveData::Instance();
  // Takes the group's id, which LastOpened compares, and not a place in the list.
  choices.PrevAbadonWorldIndex = GroupId();
  choices.SetAbadonsData(DungeonKey(*this, "OpenCount"), OpenCount);
  choices.SetAbadonsData(DungeonKey(*this, "CurrentSelectLevel"), CurrentSelectLevel);
}

void ZedizevData::RememberProgress(int place) const {
  auto& choices = UserGameSaveData::Instance();
  choices.SetAbadonsData(DungeonKey(*this, "WorldGroupId"), GroupId());
  choices.SetAbadonsData(DungeonKey(*this, "WorldIndex"), place);
  choices.SetAbadonsData(DungeonKey(*this, "OpenCount"), OpenCount);
}

// ── Material dungeons ──

MaterialData::MaterialData(Levels masters, Korvane::MaterialType type)
    : LevelGroup(std::move(masters), true), MaterialType(type) {
  Select(UserGameSaveData::Instance().GetMaterialsData(type));
}

Shared<MaterialData> MaterialData::Of(Korvane::MaterialType type) {
  auto groups = AllOf(WorldType::Storehouse);
  // The type's value is the place of its group, so the table must list the groups in the order of
  // the enum.
  auto place = static_cast<size_t>(type);
  return place < groups.size() ? std::make_shared<MaterialData>(groups[place], type) : nullptr;
}

Shared<MaterialData> MaterialData::LastOpened() {
  int saved = UserGameSaveData::Instance().PrevMaterialsType;
  // A saved number that names no type falls back to Gold.
  bool isKnown = !EnumInfoOf<Korvane::MaterialType>().NameOf(saved).empty();
  return Of(isKnown ? static_cast<Korvane::MaterialType>(saved) : Korvane::MaterialType::Gold);
}

DateTime MaterialData::ResetTime() {
  constexpr double clocksDiffer = 60;
  auto user = UserDataUseCase().GetModel();
  if (!user) return DateTime();
  // If the user's time is 23:59:40 and the reset 00:00:00, they are 20 seconds apart and the reset
  // is taken. Ten minutes apart, the user's time stands.
  auto told = user->WorldChallengeInitRemainDateTime(), reset = ServerTime::ResetAfter(told);
  // By a clock that is a little behind the server's the lobby would have to begin the new day twice.
  return reset < told.AddSeconds(clocksDiffer) ? reset : told;
}

void MaterialData::Remember() const {
  auto& choices = UserGameSaveData::Instance();
  choices.PrevMaterialsType = static_cast<int>(MaterialType);
  choices.PrevMaterialsOpenCount = OpenCount;
  choices.SetMaterialsData(MaterialType, CurrentSelectLevel);
}

}  // namespace Korvane
