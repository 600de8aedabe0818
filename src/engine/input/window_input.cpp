/*
 * Translates SDL's events into events for Input. A static initialiser registers Hear with Screen
 * and ShowKeyboard with the loop. Hear sorts events by type: presses and releases of mouse and
 * fingers meet in HearPointer, which picks out double taps, while keys pass through HearKey and
 * typed text is posted directly. The other way round, ShowKeyboard reads from Input whether and
 * where text is wanted, and tells SDL.
 */
#include <SDL.h>

#include <glm/geometric.hpp>

#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/input/double_tap.h"
#include "engine/input/input.h"

// Brings what the window hears to Input.
namespace engine {
namespace {

using Kind = InputEvent::Kind;

// Several codes may share one Key, and Input can't tell them apart afterwards. A code without a
// Key gives None, which HearKey doesn't post.
Key KeyOf(SDL_Keycode code) {
  switch (code) {
    case SDLK_ESCAPE:
    // The back button of Android.
    case SDLK_AC_BACK:
      return Key::Escape;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Return;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_w:
      return Key::W;
    case SDLK_a:
      return Key::A;
    case SDLK_s:
      return Key::S;
    case SDLK_d:
      return Key::D;
    case SDLK_SPACE:
      return Key::Space;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_f:
      return Key::F;
    case SDLK_p:
      return Key::P;
    case SDLK_q:
      return Key::Q;
    case SDLK_r:
      return Key::R;
    case SDLK_LCTRL:
      return Key::Control;
    case SDLK_1:
      return Key::Digit1;
    case SDLK_2:
      return Key::Digit2;
    case SDLK_3:
      return Key::Digit3;
    case SDLK_4:
      return Key::Digit4;
    case SDLK_LSHIFT:
    case SDLK_RSHIFT:
      return Key::Shift;
    default:
      return Key::None;
  }
}

// Letters count by their places, as on an American keyboard: there a hand looks for W A S D.
SDL_Keycode PlacedCode(const SDL_Keysym& key) {
  // Both the scancodes and the key codes of the letters run from A to Z without gaps, so the
  // distance from A carries over. On a French keyboard the key that types Z lies where W is
  // expected: its distance is 22, which gives SDLK_w.
  bool isLetterKey = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
  return isLetterKey ? SDLK_a + (key.scancode - SDL_SCANCODE_A) : key.sym;
}

// On a keyboard of another script, which types its letter even with Ctrl.
bool IsForeignV(const SDL_Keysym& key) { return key.scancode == SDL_SCANCODE_V && key.sym > 0x7F; }

// Goes by the letter that the key types, not by its place as PlacedCode does, so that the shortcut
// follows the keyboard's own layout. Only a key that types no Latin letter is judged by its place.
bool IsPaste(const SDL_Keysym& key) {
  return ((key.sym == SDLK_v || IsForeignV(key)) && (key.mod & KMOD_CTRL)) ||
         (key.sym == SDLK_INSERT && (key.mod & KMOD_SHIFT));
}

void Paste(const SDL_Keysym& key) {
  SDL_Event letter;
  // The same press may have queued the key's own letter as text. It is taken out of SDL's queue
  // here, or it would be typed next to the pasted text.
  if (IsForeignV(key)) SDL_PeepEvents(&letter, 1, SDL_GETEVENT, SDL_TEXTINPUT, SDL_TEXTINPUT);
  // SDL allocates this text, and it has to go back through SDL_free.
  std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
  Input::Post({.kind = Kind::Text, .text = text.get()});
}

void HearKey(const SDL_KeyboardEvent& event) {
  bool isDown = event.type == SDL_KEYDOWN;
  // A paste ends here and posts no key. While no field is being edited the same keys count as
  // ordinary ones.
  if (isDown && Input::TextWanted() && IsPaste(event.keysym)) return Paste(event.keysym);
  if (auto key = KeyOf(PlacedCode(event.keysym)); key != Key::None) Input::PostKey(key, isDown);
}

// The system's numbers of the fingers on the screen; ours are their places in this list, so that the first
// one is finger 0.
std::vector<std::optional<SDL_FingerID>>& Fingers() {
  static std::vector<std::optional<SDL_FingerID>> fingers;
  return fingers;
}

// Looks for the finger's own place, then for one that was given up, and only then adds a new one.
// If fingers 0 and 1 are down and 0 lifts, the next finger becomes 0 while the other remains 1.
int FingerOf(SDL_FingerID id) {
  auto& fingers = Fingers();
  auto place = std::ranges::find(fingers, std::optional(id));
  if (place == fingers.end()) place = std::ranges::find(fingers, std::optional<SDL_FingerID>());
  // Adding may move the list's storage, so `place` has to be replaced by the iterator that comes
  // back.
  if (place == fingers.end()) place = fingers.emplace(place);
  *place = id;
  return static_cast<int>(place - fingers.begin());
}

// `time` is in milliseconds.
void HearPointer(Kind kind, glm::vec2 position, int finger, Uint32 time) {
  constexpr Uint32 longestPause = 250;  // milliseconds from a release to the second press of a double tap
  constexpr float farthest = 0.04f;     // between the two, of the design's width
  static Uint32 releasedAt = 0;
  static glm::vec2 releasePlace{0};
  // The width of an upright 9:16 design that fits the screen. At 1920 by 1080 that is 607.5, so
  // the two taps may lie about 24 pixels apart; at 1080 by 1920 it is 1080, which allows about 43.
  float width = std::min(Screen::Size().x, Screen::Size().y * 9 / 16);
  // One record serves all fingers, so the second tap may come from another finger than the first.
  // A cancelled touch isn't recorded and can't start a double tap.
  if (kind == Kind::PointerUp) {
    releasedAt = time;
    releasePlace = position;
  }
  // The difference of unsigned times stays right even when the millisecond counter wraps around to
  // zero.
  bool isSecondPress = kind == Kind::PointerDown && time - releasedAt <= longestPause &&
                       glm::distance(position, releasePlace) <= farthest * width;
  if (isSecondPress)
    DoubleTap::PostSecondPress(position, finger);
  else
    Input::PostPointer(kind, position, finger);
}

void HearFinger(const SDL_TouchFingerEvent& event, Kind kind) {
  int finger = FingerOf(event.fingerId);
  // SDL gives a finger's place as shares of the window from 0 to 1, with y downwards. On a screen
  // of 1000 by 2000, (0.25, 0.25) becomes (250, 1500).
  HearPointer(kind, glm::vec2(event.x, 1 - event.y) * Screen::Size(), finger, event.timestamp);
  // Only after the release has been posted under this number may another finger take it.
  if (kind == Kind::PointerUp) Fingers()[static_cast<size_t>(finger)].reset();
}

// Touches also come as those of a mouse, which are left out.
void HearButton(const SDL_MouseButtonEvent& event, Kind kind) {
  // The mouse is posted as finger 0, so a touch that came in both ways would be pressed twice.
  if (event.which == SDL_TOUCH_MOUSEID || event.button != SDL_BUTTON_LEFT) return;
  HearPointer(kind, Screen::FromWindow({event.x, event.y}), 0, event.timestamp);
}

// A window in the background, or minimised, isn't told when a button or finger is lifted.
void LiftAll() {
  Input::CancelTouches();
  // The releases may never be heard, and without this the old fingers would keep their places, so
  // the next touch would not be finger 0.
  Fingers().clear();
}

void Hear(const SDL_Event& event) {
  switch (event.type) {
    case SDL_WINDOWEVENT:
      if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) LiftAll();
      return;
    case SDL_MOUSEBUTTONDOWN:
      return HearButton(event.button, Kind::PointerDown);
    case SDL_MOUSEBUTTONUP:
      return HearButton(event.button, Kind::PointerUp);
    case SDL_MOUSEMOTION:
      if (event.motion.which != SDL_TOUCH_MOUSEID)
        Input::PostPointer(Kind::PointerMove, Screen::FromWindow({event.motion.x, event.motion.y}));
      return;
    case SDL_MOUSEWHEEL:
      return Input::Post({.kind = Kind::Wheel,
                          .position = Screen::FromWindow({event.wheel.mouseX, event.wheel.mouseY}),
                          .amount = {event.wheel.preciseX, event.wheel.preciseY}});
    case SDL_FINGERDOWN:
      return HearFinger(event.tfinger, Kind::PointerDown);
    case SDL_FINGERMOTION:
      return HearFinger(event.tfinger, Kind::PointerMove);
    case SDL_FINGERUP:
      return HearFinger(event.tfinger, Kind::PointerUp);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return HearKey(event.key);
    case SDL_TEXTINPUT:
      return Input::Post({.kind = Kind::Text, .text = event.text.text});
    case SDL_TEXTEDITING:
      return Input::Post({.kind = Kind::Composition, .text = event.edit.text});
    case SDL_TEXTEDITING_EXT:  // a longer one
      // The event gets its own copy of the text, so SDL's can be freed afterwards. For this longer
      // kind that is up to the receiver.
      Input::Post({.kind = Kind::Composition, .text = event.editExt.text});
      return SDL_free(event.editExt.text);
    default:
      return;
  }
}

// An input method shows its proposals below the field.
void TellTextPlace() {
  // The last rectangle passed on, so that SDL hears only of changes.
  static SDL_Rect told{};
  auto* window = SDL_GetKeyboardFocus();
  if (!window) return;
  glm::ivec2 size;
  SDL_GetWindowSize(window, &size.x, &size.y);
  // From screen pixels to the window's own units, which differ on dense displays: a window 400
  // wide with 800 pixels gives 0.5.
  auto scale = glm::vec2(size) / Screen::Size();
  auto [lowerLeft, upperRight] = Input::TextPlace();
  glm::ivec2 from(lowerLeft * scale), to(upperRight * scale);
  // SDL counts y from the top. In a window 800 high, a field from 100 to 160 above the lower edge
  // starts at 800 - 160 = 640 and is 60 high.
  SDL_Rect place{from.x, size.y - to.y, to.x - from.x, to.y - from.y};
  if (SDL_RectEquals(&place, &told)) return;
  told = place;
  SDL_SetTextInputRect(&place);
}

void ShowKeyboard() {
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  // Starts or stops text input only when SDL's state differs from what Input wants.
  if ((SDL_IsTextInputActive() == SDL_TRUE) != Input::TextWanted())
    Input::TextWanted() ? SDL_StartTextInput() : SDL_StopTextInput();
  if (Input::TextWanted()) TellTextPlace();
}

// The constant exists for the sake of its initialiser, which runs as the program starts. The hint
// makes SDL send SDL_TEXTEDITING_EXT for a composition too long for the ordinary event.
[[maybe_unused]] const bool started = [] {
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  Screen::ListenToEvents(Hear);
  return Loop::AddStation(Phase::Late, ShowKeyboard);
}();

}  // namespace
}  // namespace engine
