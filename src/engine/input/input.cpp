/*
 * Turns a queue of posted events into a state that holds still for a frame. Post only appends;
 * BeginFrame clears what lasts one frame, then passes events from the front of the queue to Take
 * until MustWait holds one back. Whatever is behind that one waits too, so events keep their
 * order. The getters read the one shared State and see posted events only after the next
 * BeginFrame.
 */
#include "engine/input/input.h"

#include <bitset>
#include <deque>

namespace engine {
namespace {

using Kind = InputEvent::Kind;
using Keys = std::bitset<32>;

struct State {
  std::deque<InputEvent> queue;
  std::vector<InputEvent> frame;
  std::vector<Touch> touches;
  glm::vec2 pointer{0};
  glm::vec2 wheel{0};
  Keys down;  // on the keyboard, whatever has been used
  Keys held, pressed, released;
  bool textWanted = false;
  std::pair<glm::vec2, glm::vec2> textPlace;
};

State& Current() {
  static State state;
  return state;
}

// The key's value is its place in the bitset, so Key must not grow beyond 32 values.
size_t BitOf(Key key) { return static_cast<size_t>(key); }

// The pointer holds only until the list of touches changes.
Touch* FindTouch(int finger) {
  for (auto& touch : Current().touches)
    if (touch.finger == finger) return &touch;
  return nullptr;
}

bool HasLeft(const Touch& touch) {
  return touch.phase == Touch::Phase::Ended || touch.phase == Touch::Phase::Cancelled;
}

// A finger or key comes or goes only once a frame, and a finger moves on only after the frame in which it came
// down, so that whoever looks once a frame misses nothing and knows where a quick flick began.
bool MustWait(const InputEvent& event) {
  switch (event.kind) {
    case Kind::PointerMove: {
      auto* touch = FindTouch(event.finger);
      return touch && touch->phase == Touch::Phase::Began;
    }
    case Kind::PointerDown:
    case Kind::PointerUp:
    case Kind::PointerCancel: {
      // For two quick taps posted together, the first frame takes the press, the second its
      // release, and the third the next press, once BeginFrame has removed the finished touch.
      auto* touch = FindTouch(event.finger);
      return touch && (touch->phase == Touch::Phase::Began || HasLeft(*touch));
    }
    case Kind::KeyDown:
      return Current().released[BitOf(event.key)];
    case Kind::KeyUp:
      return Current().pressed[BitOf(event.key)];
    default:
      return false;
  }
}

void MoveTouch(Touch& touch, glm::vec2 position) {
  touch.delta += position - touch.position;
  touch.position = position;
  // A touch that has just begun stays Began. One that moves away and back within a frame stays
  // Moved, though its delta is zero again.
  if (touch.phase == Touch::Phase::Stationary && touch.delta != glm::vec2(0))
    touch.phase = Touch::Phase::Moved;
}

void Take(const InputEvent& event) {
  auto& state = Current();
  // Relies on the order of Kind: the pointer kinds come first and Wheel is the last of them.
  bool isPointer = event.kind <= Kind::Wheel;
  if (isPointer && event.finger == 0) state.pointer = event.position;
  auto* touch = isPointer ? FindTouch(event.finger) : nullptr;
  switch (event.kind) {
    case Kind::PointerDown:
      // A second press of a finger that is already down is ignored.
      if (!touch) state.touches.push_back({.finger = event.finger, .position = event.position});
      break;
    case Kind::PointerMove:
      if (touch && !HasLeft(*touch)) MoveTouch(*touch, event.position);
      break;
    case Kind::PointerUp:
    case Kind::PointerCancel:
      if (!touch) break;
      MoveTouch(*touch, event.position);
      touch->phase = event.kind == Kind::PointerUp ? Touch::Phase::Ended : Touch::Phase::Cancelled;
      break;
    case Kind::Wheel:
      state.wheel += event.amount;
      break;
    case Kind::KeyDown:
      if (state.down[BitOf(event.key)]) break;  // it only repeats, for whoever types
      state.down.set(BitOf(event.key));
      state.held.set(BitOf(event.key));
      state.pressed.set(BitOf(event.key));
      break;
    case Kind::KeyUp:
      // A key that was used, or that never went down here, is not held and so does not read as
      // released.
      if (state.held[BitOf(event.key)]) state.released.set(BitOf(event.key));
      state.down.reset(BitOf(event.key));
      state.held.reset(BitOf(event.key));
      break;
    default:
      break;
  }
}

}  // namespace

void Input::Post(InputEvent event) { Current().queue.push_back(std::move(event)); }
void Input::CancelTouches() {
  auto& state = Current();
  for (auto& touch : state.touches) PostPointer(Kind::PointerCancel, touch.position, touch.finger);
  // Presses still in the queue have no touch yet, so each gets a cancel of its own behind it. The
  // count is taken beforehand because the loop appends to the queue it walks. A cancel that finds
  // no touch does nothing in Take.
  for (size_t i = 0, posted = state.queue.size(); i < posted; ++i)
    if (auto& event = state.queue[i]; event.kind == Kind::PointerDown)
      PostPointer(Kind::PointerCancel, event.position, event.finger);
}
bool Input::Settled() { return Current().queue.empty(); }

glm::vec2 Input::PointerPosition() { return Current().pointer; }
const std::vector<Touch>& Input::Touches() { return Current().touches; }
glm::vec2 Input::Wheel() { return Current().wheel; }
bool Input::Held(Key key) { return Current().held[BitOf(key)]; }
bool Input::Pressed(Key key) { return Current().pressed[BitOf(key)]; }
bool Input::Released(Key key) { return Current().released[BitOf(key)]; }
// Leaves the key in `down`, so that its repeats are not taken for new presses.
void Input::Use(Key key) {
  Current().held.reset(BitOf(key));
  Current().pressed.reset(BitOf(key));
}
const std::vector<InputEvent>& Input::Events() { return Current().frame; }
bool Input::TextWanted() { return Current().textWanted; }
void Input::SetTextWanted(bool wanted) { Current().textWanted = wanted; }
std::pair<glm::vec2, glm::vec2> Input::TextPlace() { return Current().textPlace; }
void Input::SetTextPlace(glm::vec2 lowerLeft, glm::vec2 upperRight) {
  Current().textPlace = {lowerLeft, upperRight};
}

void Input::BeginFrame() {
  auto& state = Current();
  state.frame.clear();
  state.wheel = glm::vec2(0);
  state.pressed.reset();
  state.released.reset();
  // Touches that ended in the last frame go only now, so that they could be seen for one whole
  // frame.
  std::erase_if(state.touches, HasLeft);
  for (auto& touch : state.touches) {
    touch.phase = Touch::Phase::Stationary;
    touch.delta = glm::vec2(0);
  }
  // Stops at the first event that has to wait. When press, move and release are posted at once,
  // this frame takes the press and the next one takes both the move and the release.
  while (!state.queue.empty() && !MustWait(state.queue.front())) {
    state.frame.push_back(std::move(state.queue.front()));
    state.queue.pop_front();
    Take(state.frame.back());
  }
}

// Also forgets whether text is wanted, and where.
void Input::Reset() { Current() = State(); }

}  // namespace engine
