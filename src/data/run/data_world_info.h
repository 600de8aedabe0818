#pragma once

#include "data/enums/common_enums.h"
#include "master/world_masters.h"

namespace Korvane {

// The mode that a world belongs to. An unknown one counts as a main floor, with an error.
E_WorldType GetWorldType(int worldId);

// How a world is shown. One that the tables don't know has no texts, and no pictures.
struct DataWorldInfo {
  explicit DataWorldInfo(int worldId);
  explicit DataWorldInfo(Row<WorldMaster> master) : WorldId(master->World), Master(std::move(master)) {}

  std::string Name() const;
  std::string Desc() const;
  // Sprites of the atlas "Atlas_WorldImg".
  std::string Icon() const;
  std::string IconBg() const;
  // The relics that the world adds to a run.
  std::vector<std::string> AddRelics() const;

  int WorldId;
  Row<WorldMaster> Master;
};

}  // namespace Korvane
