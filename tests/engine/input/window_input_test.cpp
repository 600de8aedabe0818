/*
 * Pushes SDL events into a window and checks what comes out of Input after a frame or two.
 * Fingers, mouse and keys become the engine's own touches and keys, with positions scaled from the
 * window to the screen and counted from below. The fixture opens the window before a test and puts
 * the shared screen size and input state back afterwards.
 */
#include <SDL.h>

#include "engine/draw/screen.h"
#include "engine/io/device.h"
#include "support/interface_test.h"

namespace engine {
namespace {

class WindowInputTest : public InterfaceTest {
 protected:
  WindowInputTest() {
    // Has to be set before the window opens; SDL's dummy driver needs no display.
    SDL_setenv("SDL_VIDEODRIVER", "dummy", 1);
    Screen::OpenWindow("test", {540, 960});
    // Opening the window may queue events of its own, which must not reach the test.
    SDL_FlushEvents(SDL_FIRSTEVENT, SDL_LASTEVENT);
    Input::Reset();
  }
  ~WindowInputTest() override {
    Screen::CloseWindow();
    Screen::SetSize({1080, 1920});
    Input::Reset();
  }
  static void Push(SDL_Event event) { SDL_PushEvent(&event); }
  static void PushFinger(SDL_EventType type, SDL_FingerID id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    Push(event);
  }
  static void Frames() {
    Loop::Frame();
    Loop::Frame();
  }
};

TEST_F(WindowInputTest, FingersCountFromTheFirstThatIsDown) {
  PushFinger(SDL_FINGERDOWN, 4711, 0.5f, 0.25f);
  PushFinger(SDL_FINGERDOWN, 4712, 0, 0);
  SDL_Event alsoAsMouse{.type = SDL_MOUSEBUTTONDOWN};
  // SDL marks a mouse event made from a touch with this id; were it heard, the finger would count
  // twice.
  alsoAsMouse.button.which = SDL_TOUCH_MOUSEID;
  alsoAsMouse.button.button = SDL_BUTTON_LEFT;
  Push(alsoAsMouse);
  Frames();
  ASSERT_EQ(Input::Touches().size(), 2u);
  EXPECT_EQ(Input::Touches()[0].finger, 0);
  EXPECT_EQ(Input::Touches()[0].position, Screen::Size() * glm::vec2(0.5f, 0.75f)) << "counted from below";
  EXPECT_EQ(Input::Touches()[1].finger, 1);
  EXPECT_EQ(Input::PointerPosition(), Input::Touches()[0].position) << "the mouse isn't heard";
  PushFinger(SDL_FINGERUP, 4711, 0.5f, 0.25f);
  Frames();
  Frames();
  PushFinger(SDL_FINGERDOWN, 99, 0, 0);
  Frames();
  ASSERT_EQ(Input::Touches().size(), 2u);
  // Number 0 is free again once 4711 is lifted, so the new finger takes it, listed behind finger
  // 1.
  EXPECT_EQ(Input::Touches()[1].finger, 0);
}

TEST_F(WindowInputTest, NothingStaysPressedInAWindowThatIsLeft) {
  SDL_Event button{.type = SDL_MOUSEBUTTONDOWN};
  button.button.button = SDL_BUTTON_LEFT;
  SDL_Event left{.type = SDL_WINDOWEVENT};
  left.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
  // Once the press is seen before the focus goes, once both wait in SDL's queue together.
  for (bool isPressedBefore : {true, false}) {
    Push(button);
    if (isPressedBefore) Frames();
    EXPECT_EQ(Input::Touches().size(), isPressedBefore ? 1u : 0u);
    Push(left);
    Frames();
    Frames();
    EXPECT_TRUE(Input::Touches().empty()) << isPressedBefore;
  }
}

TEST_F(WindowInputTest, TheMouseAndTheKeysArrive) {
  SDL_Event button{.type = SDL_MOUSEBUTTONDOWN};
  button.button.button = SDL_BUTTON_LEFT;
  // 270 of 540 is 0.5 across; 240 of 960 from the top is 0.75 from below.
  button.button.x = 270;
  button.button.y = 240;
  Push(button);
  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.keysym.sym = SDLK_AC_BACK;
  Push(key);
  // W is told by its place, the scancode, though the key types z here; the paste shortcut in the
  // next test likewise.
  key.key.keysym = {.scancode = SDL_SCANCODE_W, .sym = SDLK_z};  // of a French keyboard
  Push(key);
  Frames();
  EXPECT_EQ(Input::PointerPosition(), Screen::Size() * glm::vec2(0.5f, 0.75f));
  EXPECT_EQ(Input::Touches().size(), 1u);
  EXPECT_TRUE(Input::Held(Key::Escape));
  EXPECT_TRUE(Input::Held(Key::W));
  Input::SetTextWanted(true);
  Loop::Frame();
  EXPECT_TRUE(SDL_IsTextInputActive());
  Input::SetTextWanted(false);
  Loop::Frame();
  EXPECT_FALSE(SDL_IsTextInputActive());
}

TEST_F(WindowInputTest, WhatIsCopiedIsThereForOtherProgramsAndForATextField) {
  Device::SetClipboard("1024");
  char* text = SDL_GetClipboardText();
  EXPECT_STREQ(text, "1024");
  SDL_free(text);
  SDL_Event paste{.type = SDL_KEYDOWN};
  paste.key.keysym = {.scancode = SDL_SCANCODE_V, .sym = 0x43C, .mod = KMOD_LCTRL};  // of a Russian keyboard
  Input::SetTextWanted(true);
  Push(paste);
  Loop::Frame();
  Input::SetTextWanted(false);
  ASSERT_EQ(Input::Events().size(), 1u);
  EXPECT_EQ(Input::Events()[0].text, "1024");
}

}  // namespace
}  // namespace engine
