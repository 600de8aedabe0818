/*
 * Turns the words of a journey into touches, keys and text. Steps that touch an element first go
 * through AimAsync, which yields a place once the element stands still; steering and keys merely
 * wait until input is free. "press" and "let go" belong together and share the place of the other
 * hand, so that further steps can run between them.
 */
#include "app/journey/hands.h"
#include "app/journey/screen_reader.h"
#include "app/journey/step.h"
#include "engine/draw/screen.h"
#include "engine/input/input.h"

namespace Korvane {
namespace {

// Of the step's element, once it has stood there for some frames: what moves is hard to hit.
Task<glm::vec2> AimAsync(Step step) {
  auto& element = step.Word(1);
  glm::vec2 place(0);
  int stillFrames = 0;
  co_await step.WaitFor([&] {
    std::optional<glm::vec2> found;
    if (IsInputFree()) found = element == "screen" ? Screen::Size() * 0.5f : FindOnScreen(element);
    // An element first seen at (100, 200) is far from the initial (0, 0) and counts 0; three more
    // checks at the same place reach 3. If it vanishes or input is blocked, the count starts over.
    stillFrames = found && glm::distance(*found, place) < 1 ? stillFrames + 1 : 0;
    place = found.value_or(place);
    return stillFrames >= 3;
  });
  co_return place;
}

Task<> Tap(Step step) { co_await Hands::TapAsync(co_await AimAsync(step)); }
Task<> TapTwice(Step step) {
  co_await Hands::DoubleTapAsync(co_await AimAsync(step), step.words.size() > 2 ? step.Number(2) : 0);
}
Task<> Hold(Step step) { co_await Hands::HoldAsync(co_await AimAsync(step), step.Number(2)); }

// Where the other hand presses.
glm::vec2 otherHand;
constexpr int otherFinger = 1;

Task<> PressMeanwhile(Step step) {
  otherHand = co_await AimAsync(step);
  // The release in LetGo carries the same finger number and place, or the press wouldn't be
  // matched.
  Input::PostPointer(InputEvent::Kind::PointerDown, otherHand, otherFinger);
  // Lets a frame pass with the finger down before the next step acts.
  co_await NextFrame();
}
void LetGo(const Step&) { Input::PostPointer(InputEvent::Kind::PointerUp, otherHand, otherFinger); }

Task<> Drag(Step step) {
  co_await Hands::DragAsync(co_await AimAsync(step), {step.Number(2), step.Number(3)});
}

Task<> Steer(Step step) {
  co_await step.WaitFor(&IsInputFree);
  co_await Hands::SteerAsync({step.Number(1), step.Number(2)}, step.Number(3));
}

Task<> PressBack(Step step) {
  co_await step.WaitFor(&IsInputFree);
  co_await Hands::PressBackAsync();
}

Task<> HoldKey(Step step) {
  auto key = ParseEnum<Key>(step.Word(1));
  co_await step.WaitFor(&IsInputFree);
  Input::PostKey(key, true);
  // Unscaled, so the key is held for real seconds even where game time is slowed or stopped.
  co_await Delay(step.Number(2), Clock::Unscaled);
  Input::PostKey(key, false);
}

// Posted at once, without the wait for free input that the key steps have.
void TypeText(const Step& step) { Input::Post({.kind = InputEvent::Kind::Text, .text = step.Word(1)}); }
void ComposeText(const Step& step) {
  Input::Post({.kind = InputEvent::Kind::Composition, .text = step.Word(1)});
}

[[maybe_unused]] const bool handSteps = AddSteps({
    {"tap ELEMENT", &Tap},
    {"doubletap ELEMENT", &TapTwice},
    {"doubletap ELEMENT NUMBER", &TapTwice},
    {"hold ELEMENT NUMBER", &Hold},
    {"press ELEMENT", &PressMeanwhile},
    {"let go", AtOnce(&LetGo)},
    {"drag ELEMENT NUMBER NUMBER", &Drag},
    {"steer NUMBER NUMBER NUMBER", &Steer},
    {"key back", &PressBack},
    {"key W|A|S|D|Space|Shift NUMBER", &HoldKey},
    {"type TEXT", AtOnce(&TypeText)},
    {"compose TEXT", AtOnce(&ComposeText)},
});

}  // namespace
}  // namespace Korvane
