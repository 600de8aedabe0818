#pragma once

#include "ui/kit/popup_kit.h"
#include "userdata/missions/mission_model.h"

namespace Korvane {

using MissionList = std::vector<Shared<MissionModel>>;

// What a row shows of a mission.
struct MissionListViewData {
  MissionListViewData() = default;
  explicit MissionListViewData(const MissionModel& mission);

  int missionId = 0;
  std::string description;
  int currentCount = 0, maxCount = 0;
  bool isMoveButtonOn = false;
  MissionStateType state{};
  E_Scene moveToTarget = E_Scene::Invalid;
  std::string popupToTarget;  // empty for none
  std::vector<Reward> rewardItems;
  MissionType missionType{};
};

class MissionSlider final : public Component {
  COMPONENT(MissionSlider, Component)
  SETTINGS((Ptr<Slider>, _slider), (Ptr<Label>, _pregressText))
 public:
  void UpdateValues(int currentValue, int maxValue);
};

class MissionListViewItem final : public Component {
  COMPONENT(MissionListViewItem, Component)
  SETTINGS((Ptr<Label>, _textDescription),
           (Ptr<UITypeSetting>, _typeSetting),  // under way, with a place to go, to be claimed, claimed
           (Ptr<UIButton>, _rewardButton), (Ptr<Button>, _moveToButton), (Ptr<MissionSlider>, _missionSlider),
           (Ptr<Label>, _rewardKarma), (Ptr<Label>, _rewardSPExp), (Ptr<RewardIconView>, _firstReward))
 public:
  void UpdateData(const MissionListViewData& data);
};

// Missions as rows. What their buttons do is up to its owner, who subscribes once.
class MissionListView final : public ScrollList {
  COMPONENT(MissionListView, ScrollList)
 public:
  Subject<MissionListViewData> OnClickReward, OnClickMoveTo;

  // In the given order, from the top. Missions that the tables lack are left out.
  void Initialize(const MissionList& models);
  void RemoveMissionItem(int missionId);

 private:
  void ShowMissions();
  std::vector<MissionListViewData> _missions;
};

}  // namespace Korvane
