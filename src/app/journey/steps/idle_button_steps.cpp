/*
 * Taps the controls of a screen one after the other. "try" prints those on which nothing happens,
 * judged by comparing the looks of the screen's objects before and after; "disturb" intrudes while
 * the game is still answering. Both reopen the screen from home when a tap may have led away, and
 * both keep a set of tried paths that outlasts the reopening, which is what brings them to an end.
 */
#include <map>
#include <set>

#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/bad_moments.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "ui/buttons/ui_button.h"
#include "ui/icons/icon_view_base.h"

namespace Korvane {
namespace {

// What each object looks like, by its id.
using Sight = std::map<int, std::string>;

// The place of an object isn't part of its look, so something that merely moves counts as
// unchanged.
void LookAt(const Object& tree, Sight& sight) {
  std::string look(tree.ActiveSelf() ? "shown" : "hidden");
  if (auto* label = tree.Get<Label>()) look += label->text;
  if (auto* toggle = tree.Get<Toggle>()) look += toggle->isOn ? " on" : " off";
  if (auto* slider = tree.Get<Slider>()) look += fmt::format(" {}", slider->value);
  if (auto* image = tree.Get<Image>()) look += fmt::format(" {} {}", image->color.r, image->color.a);
  sight[tree.Id()] = std::move(look);
  // A hidden object is recorded but its children aren't, so hiding a panel also makes them vanish
  // from the sight.
  if (tree.ActiveSelf())
    for (int i = 0; i < tree.ChildCount(); ++i) LookAt(tree.Child(i), sight);
}

Sight LookAtScreen() {
  Sight sight;
  if (auto* scene = SceneOnScreen()) LookAt(*scene, sight);
  for (auto* popup : PopupsOnScreen()) LookAt(*popup, sight);
  return sight;
}

// New, altered and vanished objects all count: from {1: shown, 2: shown on} to {2: shown off, 3:
// shown} gives 1, 2 and 3.
std::set<int> ChangesBetween(const Sight& before, const Sight& after) {
  std::set<int> changes;
  for (auto& [id, look] : after)
    if (auto old = before.find(id); old == before.end() || old->second != look) changes.insert(id);
  for (auto& [id, look] : before)
    if (!after.contains(id)) changes.insert(id);
  return changes;
}

// The rows of a list have the same.
std::string PathWithoutNumbers(const Object& control) {
  auto path = PathOf(control);
  // "Row12/Buy" and "Row3/Buy" both become "Row/Buy", so one row is tapped for the whole list.
  std::erase_if(path, [](char letter) { return letter >= '0' && letter <= '9'; });
  return path;
}

// A picture of something, a choice that is made already, and what is grey promise nothing.
bool PromisesSomething(const Object& control) {
  auto* button = control.GetInParents<UIButton>();
  auto* toggle = control.Get<Toggle>();
  return !control.GetInParents<IconViewBase>() && !(toggle && toggle->isOn) &&
         !(button && button->GetButtonType() == E_ButtonType::Disable);
}

Object* UntriedControl(std::set<std::string>& tried, bool (*isWanted)(const Object&)) {
  // Just the front screen's controls qualify. The insertion comes last in the condition, so a
  // control that isn't wanted now isn't marked as tried and may have its turn later.
  auto* screen = ScreenInFront();
  if (!screen) return nullptr;
  for (auto* control : ControlsOnScreen())
    if (control->IsWithin(*screen) && isWanted(*control) && tried.insert(PathWithoutNumbers(*control)).second)
      return control;
  return nullptr;
}

// True when something but what moves by itself has changed.
Task<bool> AnswersTapAsync(glm::vec2 place) {
  // Two looks a second apart show what changes without a tap; those ids are ignored afterwards, or
  // an animation would pass for an answer.
  auto first = LookAtScreen();
  co_await Delay(1, Clock::Unscaled);
  auto before = LookAtScreen();
  auto restless = ChangesBetween(first, before);
  co_await Hands::TapAsync(place);
  // An answer may take up to about a second, and the first change ends the wait.
  for (int look = 0; look < 5; ++look) {
    co_await Delay(0.2, Clock::Unscaled);
    for (int id : ChangesBetween(before, LookAtScreen()))
      if (!restless.contains(id)) co_return true;
  }
  // A game that is busy has answered too, even if nothing looks different yet.
  co_return !IsAtRest();
}

// False where one of the taps so far has bought what it showed.
Task<bool> OpenFromHomeAsync(Step step, std::string screen, bool isTapped) {
  co_await PlayLineAsync(step, "home");
  try {
    co_await PlayLineAsync(step, "open " + screen);
  } catch (const MissingObject&) {
    // Before the first tap a missing object means that the screen can't be opened at all, which
    // must fail the step.
    if (!isTapped) throw;
    co_return false;
  }
  co_await SettleAsync(step);
  co_return true;
}

// Opens the screen anew whenever a tap has led on.
Task<> TryEveryButton(Step step) {
  // From the fourth word to the end of the line, so that a SAMPLE is passed on to "open" as well.
  auto screen = step.text.substr(step.text.find(step.Word(3)));
  std::set<std::string> tried;
  for (bool isDone = false; !isDone;) {
    if (!co_await OpenFromHomeAsync(step, screen, !tried.empty())) break;
    while (true) {
      Ptr<Object> control = UntriedControl(tried, &PromisesSomething);
      isDone = !control;
      if (isDone) break;
      // Taken before the tap, which may destroy the control.
      auto name = control->Parent()->Name() + "/" + control->Name();
      // An answer leaves the inner loop with isDone still false, so the screen is opened anew;
      // after an idle tap the next control is tried at once.
      if (co_await AnswersTapAsync(*TouchPlaceOf(*control))) break;
      fmt::print("idle {}: nothing happens on a tap on {}\n", screen, name);
    }
  }
}

// While the game does what a tap asked for, however far it has come with it.
Task<> DisturbEveryButton(Step step) {
  constexpr int longestFrames = 60;
  auto screen = step.text.substr(step.text.find(step.Word(3)));
  std::set<std::string> tried;
  while (co_await OpenFromHomeAsync(step, screen, !tried.empty())) {
    // Here grey controls, pictures and choices already made are tapped too.
    auto* control = UntriedControl(tried, [](const Object&) { return true; });
    if (!control) break;
    fmt::print("{}/{}, ", control->Parent()->Name(), control->Name());
    co_await Hands::TapAsync(*TouchPlaceOf(*control));
    // A random wait lets the intrusion fall on different stages of the answer.
    co_await Frames(Random::Range(0, longestFrames));
    co_await IntrudeAsync(step);
  }
}

[[maybe_unused]] const bool idleButtonSteps = AddSteps({
    {"try every button SCREEN", &TryEveryButton, 600},
    {"try every button SCREEN SAMPLE", &TryEveryButton, 600},
    {"disturb every button SCREEN", &DisturbEveryButton, 600},
    {"disturb every button SCREEN SAMPLE", &DisturbEveryButton, 600},
});

}  // namespace
}  // namespace Korvane
