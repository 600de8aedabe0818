/*
 * Gives journeys their eyes: steps that wait for something to be there or gone, print a
 * description of the screen, or save a picture of it. IsThere answers for one kind of thing at a
 * time, and Expect asks it again until the answer is the wanted one. TakePictureAsync also reports
 * faults it finds in what is shown.
 */
#include "app/journey/steps/eye_steps.h"

#include "app/journey/journey.h"
#include "app/journey/screen_reader.h"
#include "app/journey/steps/overlap_steps.h"
#include "core/analytics/outside_services.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"

namespace Korvane {
namespace {

bool AnyHolds(const std::vector<std::string>& texts, std::string_view part) {
  return std::ranges::any_of(texts, [&](auto& text) { return text.find(part) != text.npos; });
}

Task<> Expect(Step step) {
  bool isWanted = step.Word(1) != "no";
  // A "no" shifts the kind from word 1 to word 2, while the thing looked for stays last.
  const auto &kind = step.Word(isWanted ? 1 : 2), &what = step.words.back();
  co_await step.WaitFor([&] { return IsThere(kind, what) == isWanted; });
}

// The element has to be there, also for a text that must not.
Task<> ExpectTextIn(Step step) {
  bool isWanted = step.Word(1) != "no";
  // In "expect no text Full in Bag" the text is word 3, without the "no" it is word 2.
  auto& part = step.Word(isWanted ? 2 : 3);
  co_await step.WaitFor([&] {
    auto elements = ElementsOnScreen(step.words.back());
    auto shows = [&](auto* element) { return AnyHolds(TextsIn(*element), part); };
    return !elements.empty() && std::ranges::any_of(elements, shows) == isWanted;
  });
}

void Look(const Step& step) { fmt::print("line {}:\n{}\n", step.line, DescribeScreen()); }

[[maybe_unused]] const bool eyeSteps = AddSteps({
    {"expect scene|popup|text|element|event WHAT", &Expect},
    {"expect no scene|popup|text|element|event WHAT", &Expect},
    {"expect text TEXT in ELEMENT", &ExpectTextIn},
    {"expect no text TEXT in ELEMENT", &ExpectTextIn},
    {"picture FILE", [](Step step) { return TakePictureAsync(step, step.Word(1)); }},
    {"look", AtOnce(&Look)},
});

}  // namespace

Task<> TakePictureAsync(Step step, std::string file) {
  // Nothing is awaited after this, so the picture and the faults noted below come from the same
  // frame.
  co_await EndOfFrame();
  Screen::SavePng(step.journey->PictureFolder() + "/" + file);
  for (auto& text : TextsOnScreen())
    if (IsUnfinished(text)) step.journey->NoteFault(fmt::format("a label shows \"{}\"", text));
  for (auto& mark : MarksCutOff()) step.journey->NoteFault(mark);
}

bool IsThere(std::string_view kind, const std::string& what) {
  if (kind == "scene") return IsScene(what);
  if (kind == "popup") return IsPopupShown(what);
  if (kind == "element") return !ElementsOnScreen(what).empty();
  // An event has to match by its whole name, whereas a text below matches by a part.
  if (kind == "event") return std::ranges::count(OutsideServices::Sent(), what, &TrackedEvent::name) > 0;
  return AnyHolds(TextsOnScreen(), what);
}

}  // namespace Korvane
