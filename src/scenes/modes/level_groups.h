#pragma once

#include "data/enums/server_enums.h"
#include "master/world_masters.h"
#include "userdata/device/user_game_save_data.h"

namespace Korvane {

// The worlds of one group in a side mode: its levels, of which the first few are open.
struct LevelGroup {
  using Levels = std::vector<Row<WorldMaster>>;

  // The groups of a mode, and their levels, in the order of the table. None is empty.
  static std::vector<Levels> AllOf(WorldType mode);

  explicit LevelGroup(Levels masters, bool isFirstLevelFree = false);
  virtual ~LevelGroup() = default;

  bool IsOpen() const { return OpenCount > 0; }
  int GroupId() const { return Masters.front()->GroupId; }
  const Row<WorldMaster>& Selected() const { return Masters[static_cast<size_t>(CurrentSelectLevel)]; }
  // The nearest of the open levels, from 0.
  void Select(int level);
  // The level above the selected one is the last that is open, and waits to be cleared.
  bool IsNextLevelNew() const;
  // Keeps the group and its level on the device, for the battle's result and the way back from it.
  virtual void Remember() const {}

  Levels Masters;
  int OpenCount = 0;
  int CurrentSelectLevel = 0;
};

// A boss dungeon, at the level that was last chosen in it.
struct ZedizevData final : LevelGroup {
  explicit ZedizevData(Levels masters);
  // Null where none was opened yet.
  static Shared<ZedizevData> LastOpened();
  void Remember() const override;
  // With its place in the list, from 0.
  void RememberProgress(int place) const;
};

// A material dungeon, at the level that was last chosen in it.
struct MaterialData final : LevelGroup {
  MaterialData(Levels masters, Korvane::MaterialType type);
  // Both are null where the tables lack the dungeon.
  static Shared<MaterialData> Of(Korvane::MaterialType type);
  static Shared<MaterialData> LastOpened();
  // When today's entries end.
  static DateTime ResetTime();
  void Remember() const override;

  Korvane::MaterialType MaterialType;
};

// A step of the invasion, at its last open level.
struct InvasionData final : LevelGroup {
  explicit InvasionData(Levels masters) : LevelGroup(std::move(masters)) { Select(OpenCount - 1); }
};

}  // namespace Korvane
