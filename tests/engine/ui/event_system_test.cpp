/*
 * Sends touches at small trees of elements and compares the exact order of the calls they cause.
 * Ears and buttons write into one shared list, so presses, drags and clicks can be compared with
 * one another. Each check takes the list and leaves it empty for the next step. The cases cover
 * which object gets a press, a drag or a click, what takes a touch away again, and handlers that
 * change the tree under the finger.
 */
#include "engine/ui/event_system.h"

#include "engine/input/double_tap.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas_group.h"
#include "support/interface_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Shared by all tests of this file, as the components have no way to the fixture; its constructor
// empties the list.
std::vector<std::string> calls;

// Writes down what it hears.
class PressEar : public Component, public PressHandler {
  COMPONENT(PressEar, Component)
 public:
  void Say(std::string what) { calls.push_back(Host().Name() + " " + what); }
  void OnPointerDown(const PointerEvent&) override { Say("down"); }
  void OnPointerUp(const PointerEvent& event) override { Say(event.cancelled ? "cancelled" : "up"); }
};
REGISTER_COMPONENT(PressEar);

// An object with this takes drags as well as presses. One with a plain PressEar leaves the drag to
// a parent.
class Ear : public PressEar, public DragHandler {
  COMPONENT(Ear, PressEar)
 public:
  void OnBeginDrag(const PointerEvent& event) override { Say(fmt::format("begin {}", event.delta.x)); }
  void OnDrag(const PointerEvent& event) override { Say(fmt::format("drag {}", event.delta.x)); }
  void OnEndDrag(const PointerEvent&) override { Say("end"); }
};
REGISTER_COMPONENT(Ear);

class EventSystemTest : public InterfaceTest {
 protected:
  EventSystemTest() { calls.clear(); }
  // The exchange hands the list over and leaves an empty one, so a check sees what came since the
  // last.
  static std::vector<std::string> Calls() { return std::exchange(calls, {}); }
  static Button& ButtonOn(Object& element) {
    auto& button = element.Add<Button>();
    button.Clicks().Subscribe([&element] { calls.push_back(element.Name() + " click"); }).AddTo(button);
    return button;
  }
};

TEST_F(EventSystemTest, ATapOnAChildReachesTheNearestHandlerAndReportsUpBeforeClick) {
  auto& outer = Element("outer", canvas, {0, 0}, {400, 400});
  outer.Add<Ear>();
  auto& inner = Element("inner", &outer, {0, 0}, {200, 200});
  ButtonOn(inner);
  auto& icon = Element("icon", &inner);
  Tap(icon);
  // Press and click look for their handlers separately: the button takes no presses, so the press
  // climbs on to outer while the click stays with inner.
  EXPECT_THAT(Calls(), ElementsAre("outer down", "outer up", "inner click"));
}

TEST_F(EventSystemTest, ADragStartsAtTenPixelsAndGivesNoClick) {
  auto& area = Element("area", canvas);
  area.Add<Ear>();
  ButtonOn(area);
  auto center = CenterOf(area);
  Drag(center, center + glm::vec2(9, 0), 1);
  EXPECT_THAT(Calls(), ElementsAre("area down", "area up", "area click"));
  Drag(center, center + glm::vec2(10, 0), 2);
  // Two steps of 5 pixels: the first is too short, the second reaches 10. The begin carries the
  // whole way so far, the drag the last step alone. The press is kept until the release, since the
  // same object handles both.
  EXPECT_THAT(Calls(), ElementsAre("area down", "area begin 10", "area drag 5", "area up", "area end"));
}

TEST_F(EventSystemTest, ADragOfTheListTakesThePressFromItsRow) {
  auto& list = Element("list", canvas, {0, 0}, {400, 400});
  list.Add<Ear>();
  auto& row = Element("row", &list);
  ButtonOn(row);
  row.Add<PressEar>();
  auto center = CenterOf(row);
  Drag(center, center + glm::vec2(50, 0), 1);
  // Here the drag belongs to another object than the press, so the row gets its up before the list
  // begins, and no click follows.
  EXPECT_THAT(Calls(), ElementsAre("row down", "row up", "list begin 50", "list drag 50", "list end"));
}

TEST_F(EventSystemTest, AReleaseElsewhereGivesNoClick) {
  auto& button = Element("button", canvas);
  ButtonOn(button);
  Pointer(Kind::PointerDown, CenterOf(button));
  Pointer(Kind::PointerUp, {5, 5});
  EXPECT_THAT(Calls(), IsEmpty());
}

TEST_F(EventSystemTest, ATouchThatTheSystemTakesAwayIsNoTap) {
  auto& button = Element("button", canvas);
  ButtonOn(button);
  button.Add<PressEar>();
  Pointer(Kind::PointerDown, CenterOf(button));
  Input::CancelTouches();
  Loop::Frame();
  EXPECT_THAT(Calls(), ElementsAre("button down", "button cancelled"));
}

TEST_F(EventSystemTest, WhatLiesAboveOrIsSwitchedOffKeepsTouchesAway) {
  auto& button = Element("button", canvas);
  auto& control = ButtonOn(button);
  // It comes later in the tree and so lies above the button. Without any handler of its own it
  // still stops the touch.
  auto& cover = Element("cover", canvas, {0, 0}, {500, 500});
  Tap(button);
  EXPECT_THAT(Calls(), IsEmpty());

  cover.Add<CanvasGroup>().blocksRaycasts = false;
  Tap(button);
  EXPECT_THAT(Calls(), ElementsAre("button click"));

  control.interactable = false;
  Tap(button);
  EXPECT_THAT(Calls(), IsEmpty());
  control.Click();
  EXPECT_THAT(Calls(), ElementsAre("button click")) << "code may always click";
}

TEST_F(EventSystemTest, SwitchedOffItLetsGoOfTheFingerAndTakesNoNewOne) {
  auto& area = Element("area", canvas);
  area.Add<Ear>();
  auto& system = Object::Create("events").Add<EventSystem>();
  auto center = CenterOf(area);
  Drag(center, center + glm::vec2(20, 0), 1, false);
  // Drops the calls of the drag so far, so the next check shows just what switching off causes.
  Calls();
  system.SetEnabled(false);
  Loop::Frame();
  EXPECT_THAT(Calls(), ElementsAre("area cancelled", "area end"));
  // This finger was already let go, so its release must not end the press a second time.
  Pointer(Kind::PointerUp, center);
  Tap(center);
  EXPECT_THAT(Calls(), IsEmpty());
  system.Host().DestroyNow();
  Tap(center);
  EXPECT_THAT(Calls(), ElementsAre("area down", "area up")) << "without one, touches work";
}

TEST_F(EventSystemTest, ADoubleTapDoesNotClickWhatItsFirstHalfOpened) {
  auto& plus = Element("plus", canvas);
  ButtonOn(plus);
  auto tapAgain = [&] {
    // Plays the second half of a double tap; the first half is the tap before it.
    DoubleTap::PostSecondPress(CenterOf(plus));
    Loop::Frame();
    Pointer(Kind::PointerUp, CenterOf(plus));
  };
  Tap(plus);
  tapAgain();
  EXPECT_THAT(Calls(), ElementsAre("plus click", "plus click"));
  // Appears over plus after the first tap, so the second press finds something new there. Neither
  // of the two gets a click.
  ButtonOn(Element("buy", canvas));
  Loop::Frame();
  tapAgain();
  EXPECT_THAT(Calls(), IsEmpty());
  tapAgain();  // who taps on and on means it
  EXPECT_THAT(Calls(), ElementsAre("buy click"));

  // As the stick of a fight.
  Element("stick", canvas).Add<PressEar>();
  Tap(plus);
  ButtonOn(Element("pay", canvas));
  tapAgain();
  // The one pair comes from the first tap. Then pay has appeared over the stick, so the second
  // half gives it no click.
  EXPECT_THAT(Calls(), ElementsAre("stick down", "stick up"));

  Element("field", canvas, {60, 0}, {10, 10}).Add<PressEar>();
  Tap(CenterOf(plus) + glm::vec2(60, 0));
  tapAgain();
  // Here pay was there before the first tap, which hit the field 60 pixels beside it. The second
  // press is therefore meant for pay and clicks it.
  EXPECT_THAT(Calls(), ElementsAre("field down", "field up", "pay click")) << "he had missed it";
}

TEST_F(EventSystemTest, AHandlerMayDestroyItsScreen) {
  auto& window = Element("window", canvas, {0, 0}, {400, 400});
  auto& close = Element("close", &window);
  auto& button = ButtonOn(close);
  // Subscribed after the one that writes, so the click is noted before the button goes with its
  // window, in the middle of its own click.
  button.Clicks().Subscribe([&window] { window.DestroyNow(); });
  Tap(close);
  EXPECT_THAT(Calls(), ElementsAre("close click"));
  EXPECT_EQ(canvas->ChildCount(), 0);
}

TEST_F(EventSystemTest, ATemplateBindsAClickToAnOperation) {
  auto& button = Element("button", canvas);
  auto& other = Element("other", canvas, {300, 0});
  other.Add<Ear>();
  auto& toggled = other.Add<Button>();
  toggled.Clicks().Subscribe([] { calls.push_back("clicked"); }).AddTo(toggled);
  button.Add<Button>().onClick = {{&other, "Click"}, {&other, "Unknown"}};
  Tap(button);
  // The operation runs the other button's click without a touch, so the ear on the same object
  // hears no press. The unknown name is logged and does not stop the tap.
  EXPECT_THAT(Calls(), ElementsAre("clicked"));
  EXPECT_TRUE(Logged("other has no operation \"Unknown\""));
}

}  // namespace
}  // namespace engine
