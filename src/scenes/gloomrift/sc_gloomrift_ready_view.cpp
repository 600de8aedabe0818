/*
 * Prepares the tabs for one group of worlds and shows the world behind the chosen tab. Initialize
 * stores the worlds, finds the starting tab and fits the toggles and locks to the list. ChangeTab
 * then either refuses a locked world or shows its name, details and stars.
 */
#include "scenes/gloomrift/sc_gloomrift_ready_view.h"

#include "popups/gloomrift/floor_name.h"

namespace Korvane {

REGISTER_COMPONENT(ScGloomriftReadyStarView);
REGISTER_COMPONENT(ScGloomriftReadyView);

void ScGloomriftReadyStarView::Initialize(const UserWorldInfoModel& world, size_t index) {
  // An index past the end of GainStars counts as missing.
  Ui::Look(_star, index < world.GainStars.size() && world.GainStars[index] ? 1 : 0);
  auto stars = WorldClearMissionMaster::First<&WorldClearMissionMaster::MissionGroup>(
      world.Master()->ClearMissionGroup);
  if (!stars) return;
  Ui::Localized(_desc, index == 0   ? stars->MissionListText1
                       : index == 1 ? stars->MissionListText2
                                    : stars->MissionListText3);
}

void ScGloomriftReadyView::Initialize(const Shared<UserTeamModel>& currentTeam, std::vector<WorldPtr> worlds,
                                      int selectWorldId) {
  _worlds = std::move(worlds);
  auto selected = std::ranges::find(_worlds, selectWorldId, [](auto& world) { return world->WorldId; });
  // A world that is not in the list falls back to the first tab.
  _selected = selected == _worlds.end() ? 0 : static_cast<int>(selected - _worlds.begin());
  InitializePanel(E_Scene::ScGloomriftReady, currentTeam);

  // The locks must grow first: each new tab is found as the Toggle above its lock.
  Ui::GrowSlots(_stageToggleLocks, _worlds.size());
  // Only tabs the controller lacks are added. With 3 toggles and 5 worlds, i is 3 and 4, numbered
  // "4" and "5".
  for (int i = _stageToggle->Count(); i < static_cast<int>(_worlds.size()); ++i) {
    auto& tab = *_stageToggleLocks[static_cast<size_t>(i)]->GetInParents<Toggle>(true);
    if (auto* number = tab.Host().GetInChildren<Label>(true)) number->text = std::to_string(i + 1);
    _stageToggle->AddToggle(tab);
  }
  for (int i = static_cast<int>(_worlds.size()); i < _stageToggle->Count(); ++i) _stageToggle->HideToggle(i);
  Ui::FillSlots(_stageToggleLocks, _worlds,
                [](Object& lock, auto& world) { Ui::Show(lock, !world->IsPreviousClear); });
  Ui::Tabs(_stageToggle, _selected, [this](int tab) { ChangeTab(tab); });
}

void ScGloomriftReadyView::ChangeTab(int index) {
  auto& world = *_worlds.at(index);
  // The selected tab passes even if locked.
  if (index != _selected && !world.IsPreviousClear) {
    _stageToggle->ToggleWithoutNotify(_selected);
    return Ui::Toast("UI_STAGE_NO_ENTER");
  }
  _selected = index;
  Ui::Text(_title, FloorNameOf(*world.Master()));
  ShowWorld(world.Master());
  for (size_t i = 0; i < _starViews.size(); ++i) _starViews[i]->Initialize(world, i);
}

}  // namespace Korvane
