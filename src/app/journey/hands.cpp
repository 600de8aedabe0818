/*
 * Plays touches and keys by posting events to Input and letting frames or unscaled seconds pass,
 * so that the game sees a gesture unfold. Taps, holds and double taps share LiftAfterAsync for
 * their end, while a Stick keeps its press until it is released or destroyed.
 */
#include "app/journey/hands.h"

#include "app/journey/screen_reader.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/input/double_tap.h"
#include "engine/input/input.h"

namespace Korvane::Hands {

using Kind = InputEvent::Kind;

namespace {

constexpr double tapSeconds = 0.04;

Task<> LiftAfterAsync(glm::vec2 place, double seconds) {
  co_await Delay(seconds, Clock::Unscaled);
  Input::PostPointer(Kind::PointerUp, place);
  co_await NextFrame();
}

}  // namespace

Task<> TapAsync(glm::vec2 place) { return HoldAsync(place, tapSeconds); }

Task<bool> TryTapAsync(const Component* element) {
  auto place = element ? TouchPlaceOf(element->Host()) : std::nullopt;
  if (place) co_await TapAsync(*place);
  co_return place.has_value();
}

Task<> DoubleTapAsync(glm::vec2 place, double pause) {
  co_await TapAsync(place);
  if (pause > 0) co_await Delay(pause, Clock::Unscaled);
  DoubleTap::PostSecondPress(place);
  co_await LiftAfterAsync(place, tapSeconds);
}

// Not a coroutine itself: the press is posted during the call, and the returned task has only the
// lift left to do.
Task<> HoldAsync(glm::vec2 place, double seconds) {
  Input::PostPointer(Kind::PointerDown, place);
  return LiftAfterAsync(place, seconds);
}

Task<> DragAsync(glm::vec2 place, glm::vec2 way) {
  constexpr int moves = 12;
  Input::PostPointer(Kind::PointerDown, place);
  co_await Frames(3);
  for (int i = 1; i <= moves; ++i) {
    // For a way of 600 pixels up, each of the 12 moves takes the pointer 50 further, one a frame.
    Input::PostPointer(Kind::PointerMove, place + way * (static_cast<float>(i) / moves));
    co_await NextFrame();
  }
  Input::PostPointer(Kind::PointerUp, place + way);
  co_await NextFrame();
}

Task<> PressBackAsync() {
  Input::PostKey(Key::Escape, true);
  Input::PostKey(Key::Escape, false);
  co_await Frames(2);
}

Task<> Stick::PushAsync(glm::vec2 way) {
  auto middle = Screen::Size() * glm::vec2(0.5f, 0.3f);
  // Only a push with the thumb lifted presses first; later ones just move it. On a screen of 1080
  // by 1920 it lands at 540, 576.
  if (!std::exchange(_place, middle + way)) {
    Input::PostPointer(Kind::PointerDown, middle);
    co_await Frames(2);
  }
  Input::PostPointer(Kind::PointerMove, middle + way);
}

void Stick::Release() {
  if (auto place = std::exchange(_place, std::nullopt)) Input::PostPointer(Kind::PointerUp, *place);
}

Task<> SteerAsync(glm::vec2 way, double seconds) {
  Stick stick;
  co_await stick.PushAsync(way);
  co_await Delay(seconds, Clock::Unscaled);
}

}  // namespace Korvane::Hands
