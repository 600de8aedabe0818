#pragma once

#include "battle/rules/time_effect_manager.h"
#include "data/enums/common_enums.h"
#include "data/packets/battle_packets.h"
#include "data/run/run_raw_data.h"

namespace Korvane {

class BattleEventCollector;
class BattleLogManager;
class DataCharacterHero;
class DataHeroSkill;
class DataWorld;
class DataWorldClearMission;

// A run: all that goes on from room to room.
struct SceneParam {
  std::shared_ptr<DataCharacterHero> DataHero;     // that the player controls
  std::shared_ptr<DataCharacterHero> DataHeroSub;  // the partner, or null
  std::vector<std::shared_ptr<DataHeroSkill>> SelectedHeroSkills;
  std::shared_ptr<Korvane::DataWorld> DataWorld;

  int Soul = 0;
  int BaseSoul = 0;  // of cleared battle rooms
  int Point = 0;     // buys relics
  float Timer = 0;
  int64_t StartTime = 0;     // on the server, in ticks
  float SubTagCooltime = 0;  // carried to the next room
  std::vector<DropInfo> PickItems;
  std::shared_ptr<Korvane::BattleEventCollector> BattleEventCollector;
  std::shared_ptr<BattleLogManager> BattleLog;
  std::shared_ptr<Korvane::DataWorldClearMission> DataWorldClearMission;
  Korvane::TimeEffectTransferData TimeEffectTransferData;

  int RelicShopRefreshCount = 0;
  int ContinueCount = 0;
  std::vector<std::string> RelicShopSkillIds;
  int RelicShopCount = 0;
  E_RoomStartPosition RoomStartPosition = E_RoomStartPosition::Center;
  E_Scene ReturnScene = E_Scene::ScGloomriftMain;
  float DefaultCameraSize = 9.5f;
  float PreviousCameraSize = 0;
  std::vector<SelectSkillBoardPacket> SelectableSkillBoards;
  std::vector<RoomLayoutPacket> RoomLayoutPackets;  // none where the client laid the rooms out
  int FieldDropCount = 0;
  bool IsPractice = false;
};

}  // namespace Korvane
