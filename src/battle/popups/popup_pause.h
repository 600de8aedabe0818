#pragma once

#include "battle/hud/relic_lists.h"
#include "framework/presentation/popup/popup_base.h"

namespace Korvane {

class BattleManager;
struct WorldMaster;

// While the battle stands still: what has been reached and what the player has. The looks follow the mode.
class PopupPause : public PopupBase {
  COMPONENT(PopupPause, PopupBase)
  SETTINGS((Ptr<UITypeSetting>, _battleType), (Ptr<RelicListView>, _relicListView), (Ptr<Label>, _name),
           (Ptr<Button>, _exitGameButton),
           // Rooms, soul level and penalties
           (Ptr<Label>, _gloomriftRoomInfo), (Ptr<Label>, _gloomriftSoulLevel),
           (std::vector<Ptr<Label>>, _gloomriftDeathPanaltys, 3), (Ptr<Object>, _gloomriftDeathPanaltysEmpty),
           // The room's goal
           (Ptr<Label>, _storeHouseRemainTime), (Ptr<Label>, _storeHouseEnemyKillCountTitle),
           (Ptr<Label>, _storeHouseEnemyKillCount), (Ptr<Label>, _storeHouseGoalTarget),
           (Ptr<Object>, _storeHouseGoalTargetEmpty),
           // The tower
           (Ptr<Label>, _durirudeAccumTime), (Ptr<Label>, _durirudePoint),
           (std::vector<Ptr<Label>>, _durirudeBonus, 2), (Ptr<Object>, _durirudeBonusEmpty),
           (Ptr<Label>, _waveInfo))
 public:
  // True when the player wants to leave the battle.
  virtual Task<bool> ShowAsync();

 private:
  Task<> FillAsync();
  void ShowMode(BattleManager& battle);
  void ShowTitle(const WorldMaster& world, E_WorldType type);
  void ShowRooms(BattleManager& battle);
  void ShowPenalties(BattleManager& battle);
  void ShowStorehouse(BattleManager& battle);
  void ShowZedizev(BattleManager& battle);
  void ShowInvasion(BattleManager& battle);
  void ShowTime(BattleManager& battle);
  void ShowPoints(BattleManager& battle);
  void ShowGoal(BattleManager& battle, bool isThere);
  void ShowMission(const std::string& key);
};

// With the stars of the world.
class PopupPauseWorldClearMission final : public PopupPause {
  COMPONENT(PopupPauseWorldClearMission, PopupPause)
  SETTINGS((std::vector<Ptr<Object>>, _starObjects, 3), (std::vector<Ptr<Label>>, _missionDescTexts, 3))
 public:
  Task<bool> ShowAsync() override;
};

}  // namespace Korvane
