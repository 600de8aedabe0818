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

namespace Korvane {

REGISTER_COMPONENT(PopupPause);
REGISTER_COMPONENT(PopupPauseWorldClearMission);

Task<bool> PopupPause::ShowAsync() {
  auto battle = BattleManager::Instance();
  if (battle->IsGameOver || battle->IsInTransition) co_return false;
  auto block = HoldInput();
  co_await FillAsync();
  block.Release();
  CloseOn(_exitGameButton, Confirmed);
  co_return co_await ShowAndWaitAsync() == Confirmed;
}

Task<> PopupPause::FillAsync() {
  auto battle = BattleManager::Instance();
  auto type = battle->DataWorld->WorldType;
  if (type != E_WorldType::Storehouse && type != E_WorldType::Zedizev)
    co_await _relicListView->InitializeAsync(battle->PlayerManager->SelectSkills());
  ShowMode(*battle);
  if (battle->PlayerManager->SelectSkills().empty()) _relicListView->Host().SetActive(false);
}

void PopupPause::ShowMode(BattleManager& battle) {
  auto type = battle.DataWorld->WorldType;
  ShowTitle(*battle.DataWorld->Master, type);
  switch (type) {
    case E_WorldType::Storehouse:
      _battleType->Active(1);
      ShowStorehouse(battle);
      break;
    case E_WorldType::Durirude:
      _battleType->Active(2);
      ShowTime(battle);
      ShowPoints(battle);
      break;
    case E_WorldType::Zedizev:
      _battleType->Active(3);
      ShowTime(battle);
      ShowZedizev(battle);
      break;
    case E_WorldType::Invasion:
      _battleType->Active(4);
      ShowInvasion(battle);
      break;
    default:
      _battleType->Active(type == E_WorldType::Gloomrift ? 0 : 5);
      if (type == E_WorldType::Gloomrift)
        _gloomriftSoulLevel->text = std::to_string(battle.GetCurrentLevel());
      ShowRooms(battle);
      ShowPenalties(battle);
      break;
  }
}

void PopupPause::ShowTitle(const WorldMaster& world, E_WorldType type) {
  auto name = Localize::Get(world.NameKey);
  if (type == E_WorldType::Gloomrift)
    _name->text = Localize::Get("UI_LOBBY_WORLD_INFO_FLOOR", {world.identifier}) + " " + name;
  else if (type == E_WorldType::Durirude)
    _name->text = Localize::Get("UI_DURIRUDE_TXT_SCENETITLE") + " " + name;
  else
    _name->text = name + " " + Localize::Get(world.SubDescKey);
}

void PopupPause::ShowRooms(BattleManager& battle) {
  auto& world = *battle.DataWorld;
  auto way = RoomWay::Of(*battle.DataMap, battle.SceneParam()->RoomLayoutPackets);
  int before = world.GetPreviousStagesRoomCount();
  if (battle.DataMap != world.CurrentMap)  // beside a portal, which leads to the world's current map
    before -= static_cast<int>(battle.DataMap->Rooms().size());
  _gloomriftRoomInfo->text =
      Localize::Get("UI_MINIMAP_PROGRESS", {way.Current + before + 1, world.GetTotalRoomCount()});
}

void PopupPause::ShowPenalties(BattleManager& battle) {
  auto& penalties = battle.DataWorld->StagePenalties();
  for (size_t i = 0; i < _gloomriftDeathPanaltys.size(); ++i) {
    bool isShown = i < penalties.size() && penalties[i]->PenaltyCountEventType == E_StageEventType::DeathCall;
    _gloomriftDeathPanaltys[i]->Host().SetActive(isShown);
    if (isShown)
      _gloomriftDeathPanaltys[i]->text =
          Localize::Get(penalties[i]->Master->DescKey,
                        {penalties[i]->RemainCountByRoomClear, penalties[i]->ToldStrength()});
  }
  _gloomriftDeathPanaltysEmpty->SetActive(penalties.empty());
}

// ── Goals ──

void PopupPause::ShowMission(const std::string& key) {
  _storeHouseGoalTarget->text = key.empty() ? "" : Localize::Get(key);
  _storeHouseGoalTargetEmpty->SetActive(key.empty());
}

void PopupPause::ShowGoal(BattleManager& battle, bool isThere) {
  for (auto& part : {_storeHouseEnemyKillCountTitle, _storeHouseEnemyKillCount})
    part->Host().SetActive(isThere);
  if (!isThere) return;
  auto target = battle.GetTargetInfo();
  _storeHouseEnemyKillCountTitle->text = target.Title;
  _storeHouseEnemyKillCount->text = target.Progress;
}

void PopupPause::ShowStorehouse(BattleManager& battle) {
  auto* master = dynamic_cast<const RoomMasterStorehouse*>(battle.DataMap->CurrentRoom->Master.get());
  if (!master) return;
  _storeHouseRemainTime->text = ClockText(battle.GetTargetInfo().RemainTime);
  ShowGoal(battle, true);
  ShowMission(master->Master->InfoMissionDes);
}

void PopupPause::ShowZedizev(BattleManager& battle) {
  auto* master = dynamic_cast<const RoomMasterZedizev*>(battle.DataMap->CurrentRoom->Master.get());
  bool hasGoal = master && master->ClearConditionType != E_BattleClearConditionType::Default;
  ShowGoal(battle, hasGoal);
  ShowMission(hasGoal ? std::string(master->Master->InfoMissionDes) : "");
}

void PopupPause::ShowInvasion(BattleManager& battle) {
  auto* room = dynamic_cast<DataStageRoomInvasion*>(battle.DataMap->CurrentRoom.get());
  auto* master = room ? dynamic_cast<const RoomMasterInvasion*>(room->Master.get()) : nullptr;
  if (!master) return;
  _waveInfo->text = fmt::format("{}/{}", room->WaveStepCount(), room->TotalWaveStepCount());
  ShowGoal(battle, false);
  ShowMission(master->Master->InfoMissionDes);
}

// ── The tower ──

void PopupPause::ShowTime(BattleManager& battle) { _durirudeAccumTime->text = ClockText(battle.Timer()); }

void PopupPause::ShowPoints(BattleManager& battle) {
  _durirudePoint->text = Localize::Get("UI_BATTLE_PAUSE_TXT_POINT_VALUE", {battle.Point()});
  auto texts = DurirudeBonus::OfBattle().Texts();
  _durirudeBonusEmpty->SetActive(texts.empty());
  for (size_t i = 0; i < _durirudeBonus.size(); ++i) {
    _durirudeBonus[i]->Host().SetActive(i < texts.size());
    if (i < texts.size()) _durirudeBonus[i]->text = texts[i];
  }
}

// ── Worlds with stars ──

Task<bool> PopupPauseWorldClearMission::ShowAsync() {
  if (auto& missions = BattleManager::Instance()->SceneParam()->DataWorldClearMission) {
    auto& all = missions->Missions;
    for (size_t i = 0; i < std::min({all.size(), _starObjects.size(), _missionDescTexts.size()}); ++i) {
      _starObjects[i]->SetActive(all[i].BaseStar);
      _missionDescTexts[i]->text = all[i].MissionText();
    }
  }
  return Super::ShowAsync();
}

}  // namespace Korvane
