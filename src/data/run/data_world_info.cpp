/*
 * Turns a world's table row into its mode and into the texts, sprite names and relics to show for
 * it. The constructor only logs an unknown id, so each getter checks Master itself.
 */
#include "data/run/data_world_info.h"

#include "framework/upward.h"

namespace Korvane {

E_WorldType GetWorldType(int worldId) {
  E_WorldType type{};
  auto world = WorldMaster::Get(worldId);
  // An unreadable mode is logged and leaves type at its zero value.
  if (world && !ReadEnum(world->WorldType, type)) LogError("World type invalid {}", world->WorldType);
  return type;
}

DataWorldInfo::DataWorldInfo(int worldId) : WorldId(worldId), Master(WorldMaster::GetOrDefault(worldId)) {
  if (!Master) LogError("not found world id : {}", worldId);
}

std::string DataWorldInfo::Name() const { return Master ? LocalizeText(Master->NameKey) : ""; }
std::string DataWorldInfo::Desc() const { return Master ? LocalizeText(Master->DescKey) : ""; }

std::string DataWorldInfo::Icon() const {
  // The identifier is padded to two digits: 3 with difficulty 2 gives Img_World03_2.
  return Master ? fmt::format("Img_World{:02}_{}", Master->identifier, Master->Difficulty) : "";
}
std::string DataWorldInfo::IconBg() const {
  return Master ? fmt::format("World_MapBg{:02}_{}", Master->identifier, Master->Difficulty) : "";
}

std::vector<std::string> DataWorldInfo::AddRelics() const {
  std::vector<std::string> relics;
  if (Master) relics = {Master->AddRelic1, Master->AddRelic2, Master->AddRelic3, Master->AddRelic4};
  std::erase(relics, "");
  return relics;
}

}  // namespace Korvane
