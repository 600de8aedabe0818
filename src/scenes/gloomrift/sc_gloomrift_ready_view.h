#pragma once

#include "scenes/ready/ready_view_base.h"

namespace Korvane {

// What one of a world's stars is given for.
class ScGloomriftReadyStarView final : public Component {
  COMPONENT(ScGloomriftReadyStarView, Component)
  SETTINGS((Ptr<UITypeSetting>, _star),  // missing, gained
           (Ptr<Label>, _desc))
 public:
  void Initialize(const UserWorldInfoModel& world, size_t index);
};

// A group's worlds as tabs, and all about the selected one.
class ScGloomriftReadyView final : public ReadyViewBase {
  COMPONENT(ScGloomriftReadyView, ReadyViewBase)
  SETTINGS((Ptr<ToggleController>, _stageToggle), (std::vector<Ptr<Object>>, _stageToggleLocks, 3),
           (std::vector<Ptr<ScGloomriftReadyStarView>>, _starViews, 3))
 public:
  using WorldPtr = Shared<UserWorldInfoModel>;

  // The team may be null.
  void Initialize(const Shared<UserTeamModel>& currentTeam, std::vector<WorldPtr> worlds, int selectWorldId);

 private:
  void ChangeTab(int index);

  std::vector<WorldPtr> _worlds;
  int _selected = 0;
};

}  // namespace Korvane
