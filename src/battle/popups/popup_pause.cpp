/*
 * Fills the pause screen from the running battle and waits until the player closes it. FillAsync
 * loads the relic list, then ShowMode picks the look and the blocks for the world's type. These
 * read BattleManager's state and write it to the labels; the popup keeps no copy of it. In worlds
 * with stars the derived popup writes its missions first and then takes the same path.
 */
#include "battle/popups/popup_pause.h"

#include "battle/driver/scene_param.h"
#include "battle/hud/stage_info_views.h"
#include "battle/party/player_manager.h"
#include "battle/popups/popup_battle_result.h"
#include "battle/room/battle_manager.h"
#include "common/localization/localize.h"
#include "common/presenter/scopes.h"
#include "common/sound/sound_extension.h"
#include "data/run/data_stage_room_battle.h"
#include "data/run/data_stage_room_invasion.h"
#include "data/run/data_world.h"
#include "data/run/world_clear_mission.h"
#include "ui/kit/parts.h"

namespace Korvane {

REGISTER_COMPONENT(PopupPause);
REGISTER_COMPONENT(PopupPauseWorldClearMission);

// False also stands for a popup that didn't open because of the first check; the caller can't tell
// this from a player who goes on.
Task<bool> PopupPause::ShowAsync() {
  auto battle = BattleManager::Instance();
  if (battle->IsGameOver || battle->IsInTransition) co_return false;
  // Held while the relics load. It must be released before the wait, or it would last until this
  // coroutine ends and the exit button couldn't be tapped.
  auto block = HoldInput();
  co_await FillAsync();
  block.Release();
  CloseOn(_exitGameButton, Confirmed);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<> PopupPause::FillAsync() {
  auto battle = BattleManager::Instance();
  auto type = battle->DataWorld->WorldType;
  if (_relicListView && type != E_WorldType::Storehouse && type != E_WorldType::Zedizev)
    co_await _relicListView->InitializeAsync(battle->PlayerManager->SelectSkills());
  ShowMode(*battle);
  if (battle->PlayerManager->SelectSkills().empty()) Ui::Hide(_relicListView);
}

// _battleType takes 0 for Gloomrift, 1 to 4 for the cases below in their order, and 5 for a type
// without a case.
void PopupPause::ShowMode(BattleManager& battle) {
  auto type = battle.DataWorld->WorldType;
  ShowTitle(*battle.DataWorld->Master, type);
  switch (type) {
    case E_WorldType::Storehouse:
      Ui::Look(_battleType, 1);
      ShowStorehouse(battle);
      break;
    case E_WorldType::Durirude:
      Ui::Look(_battleType, 2);
      ShowTime(battle);
      ShowPoints(battle);
      break;
    case E_WorldType::Zedizev:
      Ui::Look(_battleType, 3);
      ShowTime(battle);
      ShowZedizev(battle);
      break;
    case E_WorldType::Invasion:
      Ui::Look(_battleType, 4);
      ShowInvasion(battle);
      break;
    default:
      Ui::Look(_battleType, type == E_WorldType::Gloomrift ? 0 : 5);
      if (type == E_WorldType::Gloomrift) Ui::Text(_gloomriftSoulLevel, battle.GetCurrentLevel());
      ShowRooms(battle);
      ShowPenalties(battle);
      break;
  }
}

// The name comes last in Gloomrift, after the floor number from identifier, and in Durirude, after
// the scene title. Elsewhere it comes first, before the text of SubDescKey.
void PopupPause::ShowTitle(const WorldMaster& world, E_WorldType type) {
  auto name = Localize::Get(world.NameKey);
  if (type == E_WorldType::Gloomrift)
    Ui::Text(_name, Localize::Get("UI_LOBBY_WORLD_INFO_FLOOR", {world.identifier}) + " " + name);
  else if (type == E_WorldType::Durirude)
    Ui::Text(_name, Localize::Get("UI_DURIRUDE_TXT_SCENETITLE") + " " + name);
  else
    Ui::Text(_name, name + " " + Localize::Get(world.SubDescKey));
}

// Counts through all stages: with 10 rooms in earlier stages and way.Current at 2, the text says 2
// + 10 + 1 = 13. If the map being played isn't the world's current one, its rooms are already in
// that count: when it has those 10 itself, before drops to 0 and the text says 3.
void PopupPause::ShowRooms(BattleManager& battle) {
  auto& world = *battle.DataWorld;
  auto way = RoomWay::Of(*battle.DataMap, battle.SceneParam()->RoomLayoutPackets);
  int before = world.GetPreviousStagesRoomCount();
  if (battle.DataMap != world.CurrentMap)  // beside a portal, which leads to the world's current map
    before -= static_cast<int>(battle.DataMap->Rooms().size());
  Ui::Localized(_gloomriftRoomInfo, "UI_MINIMAP_PROGRESS",
                {way.Current + before + 1, world.GetTotalRoomCount()});
}

void PopupPause::ShowPenalties(BattleManager& battle) {
  auto& penalties = battle.DataWorld->StagePenalties();
  // A penalty other than DeathCall still takes its slot; the line is hidden and gets no text.
  Ui::FillSlots(_gloomriftDeathPanaltys, penalties, [](Label& line, auto& penalty) {
    bool isShown = penalty->PenaltyCountEventType == E_StageEventType::DeathCall;
    Ui::Show(line, isShown);
    if (!isShown) return;
    line.text =
        Localize::Get(penalty->Master->DescKey, {penalty->RemainCountByRoomClear, penalty->ToldStrength()});
  });
  Ui::Show(_gloomriftDeathPanaltysEmpty, penalties.empty());
}

// ── Goals ──

void PopupPause::ShowMission(const std::string& key) {
  // An empty key means no mission: the text is wiped and the placeholder shown.
  Ui::Text(_storeHouseGoalTarget, key.empty() ? "" : Localize::Get(key));
  Ui::Show(_storeHouseGoalTargetEmpty, key.empty());
}

void PopupPause::ShowGoal(BattleManager& battle, bool isThere) {
  for (auto& part : {_storeHouseEnemyKillCountTitle, _storeHouseEnemyKillCount}) Ui::Show(part, isThere);
  if (!isThere) return;
  auto target = battle.GetTargetInfo();
  Ui::Text(_storeHouseEnemyKillCountTitle, target.Title);
  Ui::Text(_storeHouseEnemyKillCount, target.Progress);
}

void PopupPause::ShowStorehouse(BattleManager& battle) {
  auto* master = dynamic_cast<const RoomMasterStorehouse*>(battle.DataMap->CurrentRoom->Master.get());
  if (!master) return;
  Ui::Text(_storeHouseRemainTime, ClockText(battle.GetTargetInfo().RemainTime));
  ShowGoal(battle, true);
  ShowMission(master->Master->InfoMissionDes);
}

void PopupPause::ShowZedizev(BattleManager& battle) {
  auto* master = dynamic_cast<const RoomMasterZedizev*>(battle.DataMap->CurrentRoom->Master.get());
  // hasGoal implies a master that isn't null, so the last line may read its mission. A failed cast
  // doesn't end the method here: it hides the goal and leaves the mission empty.
  bool hasGoal = master && master->ClearConditionType != E_BattleClearConditionType::Default;
  ShowGoal(battle, hasGoal);
  ShowMission(hasGoal ? std::string(master->Master->InfoMissionDes) : "");
}

void PopupPause::ShowInvasion(BattleManager& battle) {
  auto* room = dynamic_cast<DataStageRoomInvasion*>(battle.DataMap->CurrentRoom.get());
  // A failed room cast makes master null too, so the one check below covers both.
  auto* master = room ? dynamic_cast<const RoomMasterInvasion*>(room->Master.get()) : nullptr;
  if (!master) return;
  Ui::Text(_waveInfo, fmt::format("{}/{}", room->WaveStepCount(), room->TotalWaveStepCount()));
  ShowGoal(battle, false);
  ShowMission(master->Master->InfoMissionDes);
}

// ── The tower ──

void PopupPause::ShowTime(BattleManager& battle) { Ui::Text(_durirudeAccumTime, ClockText(battle.Timer())); }

void PopupPause::ShowPoints(BattleManager& battle) {
  Ui::Localized(_durirudePoint, "UI_BATTLE_PAUSE_TXT_POINT_VALUE", {battle.Point()});
  auto texts = DurirudeBonus::OfBattle().Texts();
  Ui::Show(_durirudeBonusEmpty, texts.empty());
  Ui::FillSlots(_durirudeBonus, texts, [](Label& line, const std::string& text) { line.text = text; });
}

// ── Worlds with stars ──

Task<bool> PopupPauseWorldClearMission::ShowAsync() {
  // Runs before the checks in Super::ShowAsync, so stars and texts are written even if the popup
  // then stays closed. Without mission data they are left as they are.
  if (auto& missions = BattleManager::Instance()->SceneParam()->DataWorldClearMission) {
    auto& all = missions->Missions;
    Ui::FillSlots(_starObjects, all, [](Object& star, auto& mission) { Ui::Show(star, mission.BaseStar); });
    Ui::FillSlots(_missionDescTexts, all, [](Label& line, auto& it) { line.text = it.MissionText(); });
  }
  return Super::ShowAsync();
}

}  // namespace Korvane
