#pragma once

#include "popups/missions/mission_list_view.h"

namespace Korvane {

ENUM(E_MissionState, Progress, Complete, ReceivedReward, NotOpen);

struct GuideMissionListViewData : MissionListViewData {
  int listIndex = 0;  // from 1
  E_MissionState curState{};
  std::string progress;
};

class GuideMissionListViewItem final : public Component {
  COMPONENT(GuideMissionListViewItem, Component)
  SETTINGS((Ptr<Label>, _textIndex), (Ptr<Label>, _textDescription), (Ptr<Label>, _textCount),
           (Ptr<UITypeSetting>, _typeSetting),  // by E_MissionState
           (Ptr<UIButton>, _rewardButton), (Ptr<Button>, _moveToButton), (Ptr<RewardIconView>, _firstReward))
 public:
  void UpdateData(const GuideMissionListViewData& data);
};

// One step of the starter guide: missions that open one after another, and a last one that pays for the step.
class GuideMissionListView final : public Component {
  COMPONENT(GuideMissionListView, Component)
  SETTINGS((Ptr<ScrollList>, _list), (Ptr<Label>, _lastStepText), (Ptr<UIButton>, _lastGetRewardBtn),
           (Ptr<UITypeSetting>, _lastGetRewardTypeSetting),  // not claimed, claimed
           (Ptr<RewardIconView>, _stepReward))               // copied for each
 public:
  Subject<MissionListViewData> OnClickReward, OnClickMoveTo, OnClickStepReward;

  // The last of the missions is the step's own. The tab shows the step's name and how far it has come.
  void Initialize(int groupNo, MissionList models, ToggleView& toggleView);
  // Takes a mission's row out of the list; the others keep their numbers and states.
  void RemoveMissionItem(int missionId);

 private:
  void ShowMissions(const MissionList& missions);
  void ShowRows(int startIndex);
  void ShowStepReward(const MissionModel& last, bool isReached);

  std::vector<GuideMissionListViewData> _shownMissions;
};

}  // namespace Korvane
