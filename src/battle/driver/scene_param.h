#pragma once

#include "api/battle/battle_report.h"
#include "battle/time_effects/time_effect_manager.h"
#include "data/enums/common_enums.h"
#include "data/packets/battle_packets.h"
#include "data/run/run_raw_data.h"

namespace Korvane {

class BattleEventCollector;
class BattleLogManager;
class DataHeroSkill;
struct CharacterVoiceIgnoreData;

// A run: all that goes on from room to room. The heroes change places when they were tagged.
struct SceneParam : Api::Battle::RunState {
  SceneParam();

  // For the first room.
  Task<> InitializeAsync(Shared<DataCharacterHero> main, Shared<DataCharacterHero> sub, int world,
                         bool seasonPassEnabled, E_Scene prevScene, bool isPractice);
  // With its maps laid out anew, and the stars that the account has there.
  Task<> EnterWorldAsync(int world);
  // How often the relic shop's offer may be drawn anew in a run.
  static int GrantedRelicShopRefreshes(bool seasonPassEnabled);

  bool CanContinue() const;  // after a defeat
  void UseContinue() { --ContinueCount; }

  std::vector<Shared<DataHeroSkill>> SelectedHeroSkills;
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
  std::shared_ptr<Korvane::CharacterVoiceIgnoreData>
      CharacterVoiceIgnoreData;  // null before the first room ends

  std::vector<std::string> RelicShopSkillIds;
  int RelicShopCount = 0;
  E_RoomStartPosition RoomStartPosition = E_RoomStartPosition::Center;
  E_Scene ReturnScene = E_Scene::ScGloomriftMain;
  float DefaultCameraSize = 9.5f;
  float PreviousCameraSize = 0;
  std::vector<RoomLayoutPacket> RoomLayoutPackets;  // of the world
  bool IsPractice = false;
  int TrialEvent = 0;  // the row of the hero event whose trial it is

  // What the room just won has not done for the run yet.
  bool IsClearUnpaid = false;     // soul and drops are still to come
  bool IsClearUncounted = false;  // relics count it after the choice of new ones

  // ── In the room where a run is taken up that was broken off ──
  bool IsTakenUp = false;
  bool IsRoomEntered = false;  // its door has paid, healed and hurt the party
  bool IsRoomFought = false;   // but it may still owe relics and the way on
  int RoomDamageCount = 0;     // in that fight
  RelicPick Pick;              // that the server has taken note of, and the party has not received
};

}  // namespace Korvane
