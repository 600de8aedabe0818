#include <set>

#include "app/journey/hands.h"
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/eye_steps.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"
#include "framework/presentation/widgets/tab_button_controller.h"
#include "framework/presentation/widgets/toggle_controller.h"

namespace Korvane {
namespace {

bool IsUnselectedTab(Object& control) {
  if (auto* toggle = control.Get<Toggle>()) return control.GetInParents<ToggleController>() && !toggle->isOn;
  auto* bar = control.Get<TabButtonView>() ? control.GetInParents<TabButtonController>() : nullptr;
  return bar && bar->Host().GetAllInChildren<TabButtonView>().front() != control.Get<TabButtonView>();
}

// What is wrong with the way in which its text lies in its box; empty for nothing.
std::string_view MisfitOf(const Label& label) {
  constexpr float slack = 4, smallestShare = 0.6f;  // pixels; of the size that the layout asks for
  auto box = label.Host().Rectangle()->Size();
  float largest = 0;
  for (auto& letter : label.Letters()) {
    if (letter.code == U' ') continue;
    if (letter.code == U'…' && label.text.find("…") == label.text.npos) return "is cut";
    bool isBeside = box.x > 0 && (letter.place.x < -slack || letter.place.x > box.x);
    bool isBeyond = box.y > 0 && (letter.place.y > 0 || letter.place.y < -box.y - slack);
    if (isBeside || isBeyond) return "runs over";
    largest = std::max(largest, letter.size);
  }
  return largest > 0 && largest < label.fontSize * smallestShare ? "is tiny" : "";
}

void TellMisfits(const Object& screen, std::string_view picture) {
  for (auto* label : screen.GetAllInChildren<Label>())
    if (auto texts = TextsIn(label->Host()); !texts.empty() && label->Host().Rectangle())
      if (auto misfit = MisfitOf(*label); !misfit.empty())
        fmt::print("misfit {}: \"{}\" {}\n", picture, ReplaceAll(texts.front(), "\n", " "), misfit);
}

// Tabs that only another tab brings up are found too. A tab that leads away from the screen is the last.
Task<> PictureEveryTabAsync(Step step) {
  constexpr double secondsToMoveIn = 1.5;
  constexpr int mostPictures = 10;
  Ptr<Object> scene = SceneOnScreen();
  auto* popup = WaitingPopup();
  std::set<int> seen;
  for (int number = 1; number <= mostPictures; ++number) {
    co_await Delay(secondsToMoveIn, Clock::Unscaled);
    if (number > 1 && (SceneOnScreen() != scene.Get() || WaitingPopup() != popup)) break;
    auto picture = fmt::format("{}-{}.png", step.Word(3), number);
    co_await TakePictureAsync(step, picture);
    TellMisfits(WaitingPopup() ? WaitingPopup()->Host() : *SceneOnScreen(), picture);
    auto controls = ControlsOnScreen();
    auto tab = std::ranges::find_if(controls, [&](auto* control) {
      return IsUnselectedTab(*control) && seen.insert(control->Id()).second;
    });
    if (tab == controls.end()) break;
    co_await Hands::TapAsync(*TouchPlaceOf(**tab));
  }
}

[[maybe_unused]] const bool gallerySteps = AddSteps({{"picture every tab NAME", &PictureEveryTabAsync}});

}  // namespace
}  // namespace Korvane
