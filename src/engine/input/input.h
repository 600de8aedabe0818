#pragma once

#include <string>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/reflect/enums.h"

namespace engine {

ENUM(Key, None, Escape, Return, Backspace, Delete, Left, Right, Home, End, W, A, S, D, Space, Shift, Up, Down,
     F, P, Q, R, Control, Digit1, Digit2, Digit3, Digit4);

// One thing that happened on the device. Positions are screen pixels, y upwards.
struct InputEvent {
  enum class Kind {
    PointerDown,
    PointerMove,
    PointerUp,
    PointerCancel,  // the system took the touch away
    Wheel,          // `position` is the pointer's, `amount` the turn in notches
    KeyDown,
    KeyUp,
    Text,         // typed characters
    Composition,  // characters that an input method has not settled yet; empty when done
  };
  Kind kind;
  int finger = 0;  // the mouse is finger 0
  glm::vec2 position{0};
  glm::vec2 amount{0};
  Key key = Key::None;
  std::string text{};
};

// A finger on the screen.
struct Touch {
  enum class Phase { Began, Moved, Stationary, Ended, Cancelled };
  int finger = 0;
  Phase phase = Phase::Began;
  glm::vec2 position{0};
  glm::vec2 delta{0};  // since the last frame
};

// What the player does, as it stands in this frame. The window, tests and journeys feed one queue; each
// frame takes what came since the last one. A press and its release never share a frame, however quick
// they were: the release waits for the next.
class Input {
 public:
  static void Post(InputEvent event);
  static void PostPointer(InputEvent::Kind kind, glm::vec2 position, int finger = 0) {
    Post({.kind = kind, .finger = finger, .position = position});
  }
  static void PostKey(Key key, bool down) {
    Post({.kind = down ? InputEvent::Kind::KeyDown : InputEvent::Kind::KeyUp, .key = key});
  }
  // The system takes every finger away, as when the game is left.
  static void CancelTouches();
  // Whether everything posted has been taken.
  static bool Settled();

  // Of finger 0, also while it does not press.
  static glm::vec2 PointerPosition();
  // The fingers that touch the screen or left it in this frame, in order of arrival.
  static const std::vector<Touch>& Touches();
  static glm::vec2 Wheel();

  static bool Held(Key key);
  static bool Pressed(Key key);   // went down in this frame
  static bool Released(Key key);  // went up in this frame
  // Somebody has acted on it: until it goes down again it reads as neither held nor pressed.
  static void Use(Key key);

  // All that was taken in this frame, in order.
  static const std::vector<InputEvent>& Events();
  // An input field is being edited: the window shows a keyboard and listens for text.
  static bool TextWanted();
  static void SetTextWanted(bool wanted);
  // Where the field is on the screen: its lower left and upper right.
  static std::pair<glm::vec2, glm::vec2> TextPlace();
  static void SetTextPlace(glm::vec2 lowerLeft, glm::vec2 upperRight);

  // Takes this frame's events; the event system calls it.
  static void BeginFrame();
  // Lifts every finger and key, and forgets what was posted.
  static void Reset();
};

}  // namespace engine
