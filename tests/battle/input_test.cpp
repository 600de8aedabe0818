/*
 * Drives the touch and keyboard controllers with made-up input and looks at what they publish.
 * Touches land on a handler that fills the screen, the controller turns them into steering,
 * releases, dashes and double taps, and the fixture's subscriptions keep the results for the tests
 * to compare. Pointers carry a number, 0 unless given, so two fingers can be down at once. Input,
 * screen size and time scale are shared by all tests, so what a test changes has to be put back.
 */
#include "battle/input/keyboard_controller.h"
#include "battle/input/touch_controller.h"
#include "engine/draw/screen.h"
#include "engine/ui/button.h"
#include "engine_test.h"
#include "framework/presentation/widgets/pointer_streams.h"
#include "support/interface_test.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

struct TouchTest : InterfaceTest {
  TouchTest() {
    Screen::SetSize({1080, 1920});
    // Covers the whole screen; buttons that tests add later lie over it and catch their touches
    // first.
    area = &Element("Area", canvas, {0, 0}, {1080, 1920}).Add<EventTriggerHandler>();
    stick.SetDependencyUI({area});
    // Keeps the last report only, so a test reads where the stick stood after its latest move.
    stick.OnInput.Subscribe([this](auto& info) { input = info; });
    stick.OnRelease.Subscribe([this] { ++releases; });
    stick.OnDash.Subscribe([this](auto& info) { dashes.push_back(info.Direction); });
    stick.OnDoubleTouch.Subscribe([this] { ++doubles; });
    stick.Start();
  }
  ~TouchTest() override {
    Input::Reset();                 // some leave a finger down
    Screen::SetSize({1080, 1920});  // other tests look at the picture
  }
  EventTriggerHandler* area;
  TouchController stick{{1080, 1920}, 200, std::make_shared<InputTouch>()};
  InputInfo input;
  int releases = 0, doubles = 0;
  std::vector<glm::vec2> dashes;
};

TEST_F(TouchTest, SteersFromWhereTheFingerWentDown) {
  // The stick's reach is 200, so 100 up from the start gives 100 / 200 = 0.5. The last argument
  // keeps the finger down.
  Drag({300, 300}, {300, 400}, 30, false);
  EXPECT_FLOAT_EQ(input.Power, 0.5f);
  EXPECT_EQ(input.Direction, glm::vec2(0, 1));
  // 600 away is three times the reach, yet the power stops at 1.
  Pointer(Kind::PointerMove, {900, 300});
  EXPECT_FLOAT_EQ(input.Power, 1);
  stick.Direction4Only(true);
  // 31 aside and 30 up: the larger part wins, and the direction becomes purely sideways.
  Pointer(Kind::PointerMove, {331, 330});
  EXPECT_EQ(input.Direction, glm::vec2(1, 0));
  EXPECT_EQ(releases, 0);
  Pointer(Kind::PointerUp, {331, 330});
  EXPECT_EQ(releases, 1);
  EXPECT_TRUE(dashes.empty());
}

TEST_F(TouchTest, TheMouseSteersAsAFingerDoes) {
  TouchController mouse{{1080, 1920}, 200, std::make_shared<InputMouse>()};
  mouse.SetDependencyUI({area});
  InputInfo steered;
  int lifts = 0;
  mouse.OnInput.Subscribe([&](auto& info) { steered = info; });
  mouse.OnRelease.Subscribe([&] { ++lifts; });
  mouse.Start();
  Drag({300, 300}, {300, 400}, 30);
  EXPECT_FLOAT_EQ(steered.Power, 0.5f);
  EXPECT_EQ(steered.Direction, glm::vec2(0, 1));
  EXPECT_EQ(lifts, 1);
}

TEST_F(TouchTest, OnlyTheFingerThatSteersCounts) {
  // The other thumb taps beside a button.
  Drag({300, 300}, {300, 400}, 30, false);
  // A second finger down must neither restart the stick nor, when it lifts, count as the release.
  Pointer(Kind::PointerDown, {900, 900}, 1);
  EXPECT_EQ(input.Direction, glm::vec2(0, 1));
  Pointer(Kind::PointerUp, {900, 900}, 1);
  Pointer(Kind::PointerMove, {200, 300});
  EXPECT_EQ(input.Direction, glm::vec2(-1, 0));
  EXPECT_EQ(releases, 0);
  Pointer(Kind::PointerUp, {200, 300});
  EXPECT_EQ(releases, 1);

  // It is on a button already when this one comes down.
  auto& button = Element("Button", canvas, {0, 0}, {100, 100});
  Pointer(Kind::PointerDown, CenterOf(button));
  // Finger 1 becomes the steering one although finger 0 was down before it, because finger 0 began
  // on the button. It hasn't moved yet, hence no power below.
  Pointer(Kind::PointerDown, {300, 300}, 1);
  Pointer(Kind::PointerUp, CenterOf(button));
  Loop::Frame();
  EXPECT_EQ(input.Power, 0);
  Pointer(Kind::PointerMove, {300, 500}, 1);
  EXPECT_EQ(input.Direction, glm::vec2(0, 1));
  Pointer(Kind::PointerUp, {300, 500}, 1);
  EXPECT_EQ(releases, 2);
}

TEST_F(TouchTest, AQuickFlickIsADash) {
  // 160 in 10 frames is a dash; the two drags further down miss it by length or by time alone.
  Drag({300, 300}, {460, 300}, 10);
  EXPECT_THAT(dashes, ElementsAre(glm::vec2(1, 0)));
  Drag({300, 300}, {440, 300}, 10);  // too short
  Drag({300, 300}, {460, 300}, 22);  // too slow
  EXPECT_EQ(dashes.size(), 1u);
}

TEST_F(TouchTest, AFlickWithinOneFrameIsADash) {
  // Posted without a frame between them, so the controller gets press, move and lift together and
  // must not lose the way between them.
  Input::PostPointer(Kind::PointerDown, {300, 300});
  Input::PostPointer(Kind::PointerMove, {460, 300});
  Input::PostPointer(Kind::PointerUp, {460, 300});
  Loop::Frame();
  Loop::Frame();
  EXPECT_THAT(dashes, ElementsAre(glm::vec2(1, 0)));
}

TEST_F(TouchTest, AWindowMadeSmallerNeedsShorterWays) {
  Screen::SetSize({540, 960});
  // At half the screen size 70 counts as 140, too short, and 80 as 160, enough. Likewise 50 counts
  // as 100 and gives half power.
  Drag({300, 300}, {370, 300}, 10);
  EXPECT_TRUE(dashes.empty());
  Drag({300, 300}, {380, 300}, 10);
  EXPECT_EQ(dashes.size(), 1u);
  Drag({300, 300}, {300, 350}, 30, false);
  EXPECT_FLOAT_EQ(input.Power, 0.5f);
}

TEST_F(TouchTest, TwoTapsInARowAreOne) {
  Tap({300, 300});
  // The first two taps are too far apart to pair; the third follows the second after 0.15 seconds
  // and does.
  Loop::Run(0.3);
  Tap({300, 300});
  Loop::Run(0.15);
  Tap({300, 300});
  EXPECT_EQ(doubles, 0);
  // The pair is reported with a delay, not at the tap that completes it.
  Loop::Run(0.3);
  EXPECT_EQ(doubles, 1);
}

TEST_F(TouchTest, TheTapThatEndsAPauseIsNoneOfTheFight) {
  auto& resume = Element("Continue", canvas);
  auto place = CenterOf(resume);
  // The click handler holds this by reference, so each half of the test can set its own way to
  // resume.
  std::function<void()> goOn;
  resume.Add<Button>().Clicks().Subscribe([&] {
    // Hides the button, so the second tap at the same place reaches the area beneath it. Had the
    // first tap counted as well, the two would make a pair.
    resume.SetActive(false);
    goOn();
  });
  auto tapTwice = [&] {
    resume.SetActive(true);
    Tap(place);
    Loop::Run(0.1);
    Tap(place);
    Loop::Run(0.3);
  };
  stick.Stop();
  goOn = [this] { stick.Start(); };
  tapTwice();
  EXPECT_EQ(doubles, 0);

  Time::SetScale(0);  // while a relic is chosen
  goOn = [] { Time::SetScale(1); };
  tapTwice();
  EXPECT_EQ(doubles, 0);
}

TEST_F(TouchTest, IgnoresTouchesElsewhere) {
  auto& button = Element("Button", canvas, {0, 0}, {100, 100});
  // Where the finger went down decides, not where it is dragged to.
  Drag(CenterOf(button), {900, 900}, 10, false);
  EXPECT_EQ(input.Power, 0);
}

TEST(KeyboardControllerTest, WalksAndDashes) {
  Input::Reset();
  KeyboardController keys;
  std::vector<glm::vec2> steps, dashes;
  int releases = 0;
  keys.OnInput.Subscribe([&](auto& info) { steps.push_back(info.Direction); });
  keys.OnDash.Subscribe([&](auto& info) { dashes.push_back(info.Direction); });
  keys.OnRelease.Subscribe([&] { ++releases; });
  keys.Start();
  auto press = [](Key key, bool down) {
    Input::PostKey(key, down);
    Loop::Frame();
  };
  press(Key::W, true);
  press(Key::D, true);
  EXPECT_NEAR(steps.back().x, 0.707f, 0.001f);
  // With W and D both still held, the diagonal gives way to straight up.
  keys.Direction4Only(true);
  Loop::Frame();
  EXPECT_EQ(steps.back(), glm::vec2(0, 1));
  auto count = steps.size();
  // Both keys are let go during the dash. No step is reported for that, and the release waits
  // until the dash is over.
  press(Key::Shift, true);
  press(Key::W, false);
  press(Key::D, false);
  EXPECT_EQ(dashes.size(), 1u);
  EXPECT_EQ(steps.size(), count);
  EXPECT_EQ(releases, 0);
  Loop::Run(0.3);
  EXPECT_EQ(releases, 1);
  keys.Stop();
  Input::Reset();
}

}  // namespace
}  // namespace Korvane
