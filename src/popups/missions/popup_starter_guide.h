#pragma once

#include "popups/missions/guide_mission_list_view.h"

namespace Korvane {

// A new player's missions, in steps that open one after another.
class PopupStarterGuide final : public PopupBase {
  COMPONENT(PopupStarterGuide, PopupBase)
  SETTINGS((Ptr<ToggleController>, _toggleController), (Ptr<Button>, help),
           (std::vector<Ptr<GuideMissionListView>>, _guideMissionListViews),
           (std::vector<Ptr<ToggleView>>, _toggleViews))
 public:
  // Where the player wants to go: a scene, a popup, or neither.
  struct Target {
    E_Scene Scene = E_Scene::Invalid;
    std::string PopupName;
  };
  Task<Target> ShowAsync();

 private:
  int StepCount() const { return static_cast<int>(_guideMissionListViews.size()); }
  // The index of the first step that isn't done with; StepCount() after the last.
  int WorkingStep() const;
  void ShowSteps();
  void SelectStep(int index);
  Task<> GetReward(MissionListViewData mission);

  int _curIndex = 0;
  Target _target;
};

class PopupStarterGuideUnlock final : public PopupBase {
  COMPONENT(PopupStarterGuideUnlock, PopupBase)
  SETTINGS((Ptr<Label>, _openTitleText))
 public:
  // Steps are counted from 1.
  Task<> ShowAsync(int step);
};

}  // namespace Korvane
