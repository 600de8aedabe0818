/*
 * Declares the mission popup, which is built around a table of tabs. Each entry ties a mission
 * type and repeat type to the list and reward track that show them, and the toggle's index picks
 * the current one. Claiming, drawing and badges all go by that entry, so a new tab needs an entry
 * here along with its toggle and page.
 */
#pragma once

#include "common/navigation/game_popups.h"
#include "popups/missions/mission_list_view.h"
#include "popups/missions/popup_mission_reward_view.h"

namespace Korvane {

// Daily missions, weekly missions and achievements.
class PopupMissionCommon final : public PopupBase, public IPopupMissionCommon {
  COMPONENT(PopupMissionCommon, PopupBase)
  SETTINGS((Ptr<Label>, _currentKarma), (Ptr<Label>, _remainingChangeKarma), (Ptr<Button>, _karma),
           (Ptr<MissionListView>, _dailyListView), (Ptr<PopupMissionRewardView>, _dailyMissionRewardView),
           (Ptr<MissionListView>, _weeklyListView), (Ptr<PopupMissionRewardView>, _weeklyMissionRewardView),
           (Ptr<MissionListView>, _achievementListView), (Ptr<ToggleController>, _toggle),
           (std::vector<Ptr<Object>>, _pages), (Ptr<UIButton>, _getAllButton),
           (Ptr<Label>, _remainingDailyTime), (Ptr<Label>, _remainingWeeklyTime), (Ptr<Button>, _infoButton))
 public:
  // Gives the scene a mission leads to, or Invalid if the player chose none or the karma data
  // couldn't be read.
  Task<E_Scene> ShowAsync(std::shared_ptr<UserDataModel> userDataModel) override;

 private:
  // Its place among the tabs is the target id of its missions.
  struct Tab {
    MissionType type;
    // Selects the reward track and the badge keys, while `type` selects the missions.
    E_MissionRepeatType repeat;
    Ptr<MissionListView> list;
    Ptr<PopupMissionRewardView> track;  // null for the achievements
  };
  // BindTabs must have filled _tabs, and _toggle must still exist; at() throws for an index
  // without a tab.
  const Tab& CurrentTab() const { return _tabs.at(static_cast<size_t>(_toggle->ToggleIndex())); }
  std::vector<int> ClaimableIds() const;

  void BindTabs();
  void ShowTimes();
  void UpdateList();
  void SetRedDot();

  Task<> GetReward(MissionListViewData mission);
  Task<> GetAllRewards();
  Task<> GetBoxReward(uint8_t step);
  Task<> MoveTo(MissionListViewData mission);
  Task<> OpenKarmaShop();
  Task<> ReadAnewAsync();

  // Must not be null, as UpdateList reads the karma from it.
  std::shared_ptr<UserDataModel> _user;
  std::vector<Tab> _tabs;
  DateTime _karmaChange;
  E_Scene _target = E_Scene::Invalid;
};

}  // namespace Korvane
