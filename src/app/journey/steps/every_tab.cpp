/*
 * Walks through the tabs of the present screen by tapping them and calls back for those that open.
 * TabOf tells whether a control is a tab and whether it is selected, NextTab picks the next to
 * tap, and the loop ends when none is left, the screen changes or the limit is reached. The set of
 * seen ids is what keeps a tab from being tapped twice.
 */
#include "app/journey/steps/every_tab.h"

#include <set>

#include "app/journey/hands.h"
#include "app/journey/screen_reader.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "framework/presentation/widgets/tab_button_controller.h"
#include "framework/presentation/widgets/toggle_controller.h"

namespace Korvane {
namespace {

enum class Tab { None, Selected, Unselected };

Tab TabOf(Object& control) {
  // A narrower bar is the choice of a setting.
  constexpr float narrowestBar = 0.6f;  // of the screen
  // The parent stands for the bar: on a screen 720 wide, one narrower than 432 is no tab bar.
  auto* row = control.Parent()->Rectangle().Get();
  if (!row || row->Width() < narrowestBar * Screen::Size().x) return Tab::None;
  bool isSelected = false;
  if (auto* toggle = control.Get<Toggle>(); toggle && control.GetInParents<ToggleController>()) {
    isSelected = toggle->isOn;
  } else if (auto* bar = control.GetInParents<TabButtonController>(); bar && control.Get<TabButtonView>()) {
    isSelected =
        &bar->Host().GetAllInChildren<TabButtonView>().at(bar->TabIndex().Value())->Host() == &control;
  } else {
    return Tab::None;
  }
  return isSelected ? Tab::Selected : Tab::Unselected;
}

// One that hasn't been shown or tried; those of the lowest bar first, which the tabs above may take away.
Object* NextTab(std::set<int>& seen) {
  Object* next = nullptr;
  for (auto* control : ControlsOnScreen()) {
    auto tab = TabOf(*control);
    // The tab that was open from the start is noted too, or it would be tapped once another is
    // selected.
    if (tab == Tab::Selected) seen.insert(control->Id());
    if (tab == Tab::Unselected && !seen.contains(control->Id()) &&
        (!next || next->Parent() != control->Parent()))
      next = control;
  }
  if (next) seen.insert(next->Id());
  return next;
}

}  // namespace

Task<> LookAtEveryTabAsync(double secondsToMoveIn, std::function<Task<>(int number)> look) {
  constexpr int mostTabs = 12;
  Ptr<Object> scene = SceneOnScreen();
  Ptr popup = WaitingPopup();
  std::set<int> seen;
  bool isNew = true;
  for (int number = 1; number <= mostTabs;) {
    if (isNew) co_await look(number++);
    Ptr<Object> tab = NextTab(seen);
    if (!tab) break;
    co_await Hands::TapAsync(*TouchPlaceOf(*tab));
    co_await Delay(secondsToMoveIn, Clock::Unscaled);
    if (SceneOnScreen() != scene.Get() || WaitingPopup() != popup.Get()) break;
    // A locked tab stays unselected: no look follows and the number isn't used up, but it remains
    // in `seen`, so the loop moves on.
    isNew = tab && TabOf(*tab) == Tab::Selected;
  }
}

}  // namespace Korvane
