/*
 * Takes a picture of each tab that LookAtEveryTabAsync opens, named by the step's word and the
 * tab's number, as in NAME-1.png. Overlaps are printed as misfits rather than noted as faults.
 */
#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/every_tab.h"
#include "app/journey/steps/eye_steps.h"
#include "app/journey/steps/overlap_steps.h"
#include "engine/core/loop.h"
#include "engine/core/text.h"

namespace Korvane {
namespace {

Task<> PictureTabAsync(Step step, int number) {
  auto picture = fmt::format("{}-{}.png", step.Word(3), number);
  co_await TakePictureAsync(step, picture);
  for (auto& overlap : OverlapsOnScreen())
    fmt::print("misfit {}: {}\n", picture, ReplaceAll(overlap, "\n", " "));
}

Task<> PictureEveryTabAsync(Step step) {
  constexpr double secondsToMoveIn = 1.5, secondsForToast = 0.2;
  // A popup that is shown but isn't waiting counts as a toast, which might be gone after the
  // longer delay.
  bool isToast = !WaitingPopup() && !PopupsOnScreen().empty();
  co_await Delay(isToast ? secondsForToast : secondsToMoveIn, Clock::Unscaled);
  co_await LookAtEveryTabAsync(secondsToMoveIn, [step](int number) { return PictureTabAsync(step, number); });
}

[[maybe_unused]] const bool gallerySteps = AddSteps({{"picture every tab NAME", &PictureEveryTabAsync}});

}  // namespace
}  // namespace Korvane
