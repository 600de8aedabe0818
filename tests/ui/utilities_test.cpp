/*
 * Checks the small parts that screens are built from: countdowns, the amount picker, sliders,
 * nested lists, effects, animations, images and cameras. Make builds a part asleep, lets the test
 * set its fields and then wakes it, because many parts read their fields on awakening. After that
 * the tests run frames or send pointer events and read the results. Clock, screen size and input
 * blocks are shared between tests, so whoever changes them has to put them back.
 */
#include "engine/draw/screen.h"
#include "framework/presentation/input/input_block_controller.h"
#include "framework/presentation/widgets/pointer_streams.h"
#include "support/interface_test.h"
#include "ui/animation/animation_controller.h"
#include "ui/animation/simple_perlin_noise_animator.h"
#include "ui/animation/ui_animation_event_bridge.h"
#include "ui/image/flicker_image.h"
#include "ui/image/gaussian_blur.h"
#include "ui/image/number_image.h"
#include "ui/lists/fix_scroll_rect.h"
#include "ui/utility/camera_fitters.h"
#include "ui/utility/multiple_buy_view.h"
#include "ui/utility/remain_timer.h"
#include "ui/utility/ui_fx_controller.h"
#include "ui/utility/ui_slider.h"
#include "ui/utility/ui_timer.h"

namespace Korvane {
namespace {

using testing::ElementsAre;

class UtilitiesTest : public InterfaceTest {
 protected:
  // An object that comes to life when its settings are made.
  template <class T>
  T& Make(const std::function<void(T&, Object&)>& prepare = {}) {
    auto tree = Object::CreateAsleep("part");
    tree->Add<Rectangle>();
    auto& part = tree->Add<T>();
    if (prepare) prepare(part, *tree);
    // Only the ownership of the tree moves to the canvas; the object stays where it is, so the
    // reference to its part remains valid.
    Object::Awaken(std::move(tree), canvas);
    return part;
  }
};

// ── Count-downs ──

class RemainTimerTest : public UtilitiesTest {
 protected:
  RemainTimerTest() {
    Time::SetRealClock([this] { return now; });
    ServerTime::SetNow(DateTime::Of(2024, 5, 1).Ticks);
  }
  // The clock reads a member of this fixture and has to go with it.
  ~RemainTimerTest() override { Time::SetRealClock(nullptr); }
  // Moves the real clock and the frames together, ten steps a second. A test that adds to now
  // alone plays a device that was asleep.
  void Pass(int seconds) {
    for (int i = 0; i < seconds * 10; ++i) {
      now += 0.1;
      Loop::Frame(0.1);
    }
  }
  void Set(double seconds) {
    timer.Set(ServerTime::NowDateTime().AddSeconds(seconds),
              [this](TimeSpan left) { told.push_back(static_cast<int>(std::lround(left.TotalSeconds()))); });
  }
  double now = 1000;
  RemainTimer& timer = canvas->Add<RemainTimer>();
  std::vector<int> told;
};

TEST_F(RemainTimerTest, ItTellsTheTimeLeftEachSecondOrEachWholeMinute) {
  int completions = 0;
  timer.OnComplete().Subscribe([&] { ++completions; }).AddTo(timer);
  // With hours left it tells the whole minutes only: 7220 at the start, 7200 after 20 seconds and
  // 7140 after 80. The next would come after 140, beyond the 90 that pass. The extra 0.05 keeps
  // the steps away from the exact second.
  Set(2 * 3600 + 20.05);
  Pass(90);
  EXPECT_THAT(told, ElementsAre(7220, 7200, 7140));
  told.clear();
  Set(3.05);
  Pass(3);
  EXPECT_THAT(told, ElementsAre(3, 2, 1, 0));
  // The 0 is told with 0.05 seconds still left, so the end itself comes a step later.
  EXPECT_EQ(completions, 0);
  Pass(1);
  EXPECT_EQ(completions, 1);
  told.clear();
  // An end that has already passed completes at once, inside Set, tells no time and doesn't
  // complete again later.
  Set(-5);
  EXPECT_EQ(completions, 2);
  Pass(3);
  EXPECT_TRUE(told.empty());
  EXPECT_EQ(completions, 2);
}

TEST_F(RemainTimerTest, WhoOnlyWaitsForTheEndHearsItAfterTheDeviceWasPutAway) {
  int completions = 0;
  timer.OnComplete().Subscribe([&] { ++completions; }).AddTo(timer);
  timer.Set(ServerTime::NowDateTime().AddSeconds(3630));
  Pass(5);
  // 3605 of the 3630 seconds are gone now. 20 more leave 5, and the last 7 go past the end.
  now += 3600;  // no frames meanwhile
  Pass(20);
  EXPECT_EQ(completions, 0);
  Pass(7);
  EXPECT_GT(completions, 0);
}

// ── Picking how many ──

class MultipleBuyTest : public UtilitiesTest {
 protected:
  MultipleBuyTest() {
    view._count = &count;
    view._slider = &slider;
    // The buttons stand apart because the tests tap by position. The view is awake already, so its
    // fields have to be set before Initialize is called.
    for (auto [button, x] :
         {std::pair(&view._min, -400), {&view._minus, -200}, {&view._plus, 200}, {&view._max, 400}})
      *button = &Element("button", canvas, {x, 0}).Add<Button>();
    view.OnChange().Subscribe([this](int value) { bought.push_back(value); }).AddTo(view);
  }
  MultipleBuyView& view = Make<MultipleBuyView>();
  Label& count = Element("count", canvas, {0, 400}).Add<Label>();
  Slider& slider = Element("slider", canvas, {0, 200}, {500, 40}).Add<Slider>();
  std::vector<int> bought;
};

TEST_F(MultipleBuyTest, ATapStepsAndAHoldRuns) {
  view.Initialize(10, "", false, 3);
  EXPECT_EQ(count.text, "(+3)");
  Tap(view._plus->Host());
  Tap(view._minus->Host());
  Tap(view._minus->Host());
  // The first 3 comes from Initialize, which reports the amount it starts with.
  EXPECT_THAT(bought, ElementsAre(3, 4, 3, 2));
  EXPECT_EQ(slider.value, 2);
  auto plus = CenterOf(view._plus->Host());
  Pointer(Kind::PointerDown, plus);
  // A hold starts to run after 0.2 seconds and then steps each 0.07. Three and a half steps make
  // three, from 2 to 5, and the half keeps the check away from a step. Letting go still counts as
  // the tap and gives 6.
  Loop::Run(0.2 + 3.5 * 0.07, 0.01);
  EXPECT_EQ(bought.back(), 5);
  Pointer(Kind::PointerUp, plus);
  EXPECT_EQ(bought.back(), 6);
  Loop::Run(2);
  EXPECT_EQ(bought.back(), 6);
  Tap(view._max->Host());
  Tap(view._plus->Host());
  EXPECT_EQ(bought.back(), 10);
  Tap(view._min->Host());
  EXPECT_EQ(bought.back(), 0);
  // One unit from the left end of a slider 500 wide, which is still 0. The middle below is half of
  // 10.
  Tap(CenterOf(slider.Host()) - glm::vec2(249, 0));
  EXPECT_EQ(bought.back(), 0) << "it stands there already";
  Tap(slider.Host());
  EXPECT_EQ(bought.back(), 5);
}

TEST_F(MultipleBuyTest, EachSetUpReplacesTheLast) {
  view.Initialize(10, "", true);
  view.Initialize(3, "", true);
  // Initialize reports an amount itself, so the list is emptied before the taps. A button still
  // bound to the first set-up would report twice or go up to 10.
  bought.clear();
  Tap(view._max->Host());
  Tap(view._minus->Host());
  EXPECT_THAT(bought, ElementsAre(3, 2));
  view.Initialize(0, "", true);
  bought.clear();
  Tap(view._plus->Host());
  Tap(view._min->Host());
  EXPECT_TRUE(bought.empty());
  EXPECT_EQ(count.text, "(+0)") << "what can't be had isn't offered";
}

TEST_F(UtilitiesTest, AStopwatchShowsHundredths) {
  auto &seconds = Element("s", canvas).Add<Label>(), &hundredths = Element("h", canvas).Add<Label>();
  auto& timer = Make<UITimer>([&](UITimer& made, Object&) {
    made._timerSecondText = &seconds;
    made._timerMilliSecondText = &hundredths;
  });
  timer.StartTimer();
  // 0.0625 is a power of two, so 56 such steps add up to exactly 3.5 and the hundredths can't fall
  // to 49.
  Loop::Run(3.5, 0.0625);
  EXPECT_EQ(seconds.text + ":" + hundredths.text, "03:50");
  timer.StopTimer();
  Loop::Run(1);
  timer.RestartTimer();
  Loop::Frame(0.05);
  // The second that passed while it was stopped isn't counted; 3.5 + 1 would show "04".
  EXPECT_EQ(seconds.text, "03");
}

// ── Parts of templates ──

TEST_F(UtilitiesTest, ASliderWritesItsValue) {
  auto &plain = Element("a", canvas).Add<Label>(), &percent = Element("b", canvas).Add<Label>();
  auto& slider = canvas->Add<Slider>();
  for (auto* label : {&plain, &percent})
    Make<UISlider>([&](UISlider& made, Object&) {
      made._slider = &slider;
      made._text = label;
      made._isTextPercentage = label == &percent;
    });
  // One slider serves both texts: 0.456 is rounded to one decimal or, as 45.6 percent, to a whole
  // number.
  slider.Set(0.456f);
  EXPECT_EQ(plain.text, "0.5");
  EXPECT_EQ(percent.text, "46%");
}

TEST_F(UtilitiesTest, AClipsInputBlockEndsWithIt) {
  auto& block = Make<UIInputBlock>();
  block.CallOperation("Block");
  block.CallOperation("Block");
  // Blocks are counted, so one of the two is still held. Destroying the part has to give it back,
  // or input would stay blocked for everyone.
  block.CallOperation("Release");
  EXPECT_TRUE(InputBlockController::IsBlocking());
  block.Host().DestroyNow();
  EXPECT_FALSE(InputBlockController::IsBlocking());
}

TEST_F(UtilitiesTest, AnInnerListPassesOnDragsThatSuitTheOuterOne) {
  auto& outer = Element("outer", canvas, {0, 0}, {600, 600});
  auto& scroll = outer.Add<ScrollView>();
  scroll.horizontal = true;
  // The content is just as large as its view and could not be dragged away within limits.
  scroll.limit = ScrollLimit::None;
  scroll.content = Element("content", &outer, {0, 0}, {600, 600}).Rectangle();
  auto& inner = Element("inner", &scroll.content->Host(), {0, 0}, {300, 300}).Add<FixScrollRect>();
  inner._mainScroll = &scroll;
  inner._isApplyHorizontalAxis = true;
  auto from = CenterOf(inner.Host());
  // Mostly vertical, so it is kept from the outer list, which moves sideways.
  Drag(from, from + glm::vec2(30, 200), 5, false);
  EXPECT_EQ(scroll.content->anchoredPosition, glm::vec2(0, 0));
  Pointer(Kind::PointerUp, from);
  Drag(from, from + glm::vec2(200, 30), 5, false);
  EXPECT_GT(scroll.content->anchoredPosition.x, 100);

  // A second finger leaves again, and the first goes on.
  Pointer(Kind::PointerDown, from, 1);
  Pointer(Kind::PointerMove, from + glm::vec2(50, 0), 1);
  Pointer(Kind::PointerUp, from + glm::vec2(50, 0), 1);
  float before = scroll.content->anchoredPosition.x;
  Pointer(Kind::PointerMove, from + glm::vec2(300, 30));
  // The first finger goes from 200 to 300, which adds 100. The 50 of the second finger must not
  // count, nor may its release end the drag.
  EXPECT_NEAR(scroll.content->anchoredPosition.x, before + 100, 1);
  Pointer(Kind::PointerUp, from);
}

TEST_F(UtilitiesTest, EffectsReachTheirStrengths) {
  auto& effect = Element("glow", canvas).Add<GlowEffect>();
  effect.strength = 0;
  auto& controller = Make<UIFXController>([&](UIFXController& made, Object&) {
    made._duration = 0.5f;
    made._awakeOn = true;
    // Each entry pairs a final strength with its effect. _useAll below puts _allFinalVal in the
    // place of these strengths.
    made._listFilter = {{0.8f, &effect}};
  });
  Loop::Run(0.6, 0.02);
  EXPECT_FLOAT_EQ(effect.strength, 0.8f);
  controller._useAll = true;
  controller._allFinalVal = 0.3f;
  controller.UIFXForward();
  Loop::Run(0.6, 0.02);
  EXPECT_FLOAT_EQ(effect.strength, 0.3f);
  controller.UIFXBackward();
  Loop::Run(0.24, 0.02);
  // After 0.24 of 0.5 seconds about half of the 0.3 is left.
  EXPECT_NEAR(effect.strength, 0.15f, 0.02f);
  Loop::Run(0.4, 0.02);
  EXPECT_FLOAT_EQ(effect.strength, 0);
}

// ── Animations ──

TEST_F(UtilitiesTest, AFloatingObjectComesBackToItsPlace) {
  auto& part = Make<SimplePerlinNoiseAnimator>(
      [](SimplePerlinNoiseAnimator&, Object& object) { object.SetLocalPosition({100, 50, 0}); });
  glm::vec3 rest{100, 50, 0};
  float farthest = 0;
  for (int i = 0; i < 100; ++i) {
    Loop::Frame(0.02);
    farthest = std::max(farthest, glm::distance(part.Host().LocalPosition(), rest));
  }
  EXPECT_GT(farthest, 0.05f);
  EXPECT_LT(farthest, 0.8f);
  // Played again while it is away from its place. The drifted position must not be taken for the
  // new rest, or the object would wander off a little with each start.
  part.Play();
  Loop::Frame();
  part.Host().SetActive(false);
  EXPECT_EQ(part.Host().LocalPosition(), rest);
}

TEST_F(UtilitiesTest, ASliderMovesThroughASummonAndGoesOnAtItsEnd) {
  auto graph = std::make_shared<AnimatorGraph>();
  auto& animator = Element("interface", canvas).Add<Animator>();
  auto& slider = Element("slider", canvas).Add<Slider>();
  auto& sparks = Element("sparks", canvas);
  auto& controller = Make<AnimationController>([&](AnimationController& made, Object&) {
    made.uiAnimation = &animator;
    made.slider = &slider;
    made.vfx2 = &sparks;
    made.controlAnimationName = "Control";
    made.rarity = 3;
  });
  EXPECT_EQ(animator.GetInt("Rarity"), 3);
  EXPECT_FALSE(sparks.ActiveSelf());
  Loop::Frame();
  Loop::Frame();
  slider.Set(0.5f);
  Loop::Frame();
  Loop::Frame();
  EXPECT_TRUE(sparks.ActiveSelf());
  // The slider's value is the place within the control animation, so half the slider is half the
  // clip.
  EXPECT_NEAR(animator.CurrentState().NormalizedTime, 0.5f, 0.01f);
  controller.OnceMore();
  EXPECT_TRUE(animator.GetBool("ShowOnce"));
  // The flag is up only for a moment, so that the animator shows the summon once and not again.
  Loop::Run(0.15);
  EXPECT_FALSE(animator.GetBool("ShowOnce"));
}

// ── Images ──

TEST_F(UtilitiesTest, NumbersAreShownInPictures) {
  std::vector<AssetLink<Sprite>> digits;
  // The sprites are empty; they are told apart by identity alone.
  for (int i = 0; i < 10; ++i) digits.emplace_back(std::make_shared<Sprite>());
  // Shows a value with the given number of places and reads the pictures back as text, with '-'
  // for a picture that shows no digit.
  auto shown = [&](NumberImage::NumberType type, size_t integers, size_t decimals, float value) {
    auto& image = Make<NumberImage>([&](NumberImage& made, Object&) {
      made._type = type;
      made._numbers = digits;
      for (size_t i = 0; i < integers; ++i) made._integers.emplace_back(Element("i", canvas).Add<Image>());
      for (size_t i = 0; i < decimals; ++i) made._decimals.emplace_back(Element("d", canvas).Add<Image>());
    });
    image.SetImmediateValue(value);
    std::string text;
    auto write = [&](const std::vector<Ptr<Image>>& images) {
      // The images are listed from the lowest place up, so they are read backwards.
      for (auto part = images.rbegin(); part != images.rend(); ++part) {
        auto found =
            std::ranges::find_if(digits, [&](auto& digit) { return digit.Get() == (*part)->sprite.Get(); });
        text += found == digits.end() ? '-' : static_cast<char>('0' + (found - digits.begin()));
      }
    };
    write(image._integers);
    text += '.';
    write(image._decimals);
    return text;
  };
  using Type = NumberImage::NumberType;
  // Missing places are filled with zeros, places too many are cut off at the front, and a negative
  // number shows no digits. Decimals are cut and not rounded, so 3.257 gives 3.25; yet 1.9f, which
  // lies just below 1.9, must not become 1.8. 125 seconds are 2 minutes and 5.
  EXPECT_EQ(shown(Type::INT, 3, 0, 42), "042.");
  EXPECT_EQ(shown(Type::INT, 3, 0, 12345), "345.");
  EXPECT_EQ(shown(Type::INT, 2, 0, -5), "--.");
  EXPECT_EQ(shown(Type::FLOAT, 1, 2, 3.14159f), "3.14");
  EXPECT_EQ(shown(Type::FLOAT, 1, 1, 1.9f), "1.9");
  EXPECT_EQ(shown(Type::TIME, 2, 2, 125), "02.05");
  EXPECT_EQ(shown(Type::SECONDS, 1, 2, 3.257f), "3.25");
}

TEST_F(UtilitiesTest, AClockBlinksBeforeItsEnd) {
  auto& image = Element("buff", canvas).Add<Image>();
  auto& clock = Make<FlickerImage>([&](FlickerImage& made, Object&) { made._image = &image; });
  int ends = 0;
  clock.OnComplete().Subscribe([&] { ++ends; }).AddTo(clock);
  clock.Set(10, 2);
  // Blinking begins two seconds before the end, at 8: nothing is to be seen at 7.9, but it is at
  // 8.2.
  Loop::Run(7.9, 0.05);
  EXPECT_EQ(image.color.a, 1);
  Loop::Run(0.3, 0.05);
  EXPECT_LT(image.color.a, 1);
  Loop::Run(2, 0.05);
  EXPECT_EQ(ends, 1);
  clock.Set(5, 1);
  EXPECT_EQ(image.color.a, 1);
  Loop::Run(4.5, 0.05);
  EXPECT_EQ(ends, 1);
  Loop::Run(0.7, 0.05);
  EXPECT_EQ(ends, 2) << "a clock used again starts from nothing";
  clock.Set(10, 2);
  Loop::Run(3, 0.05);
  // Set again after three seconds it runs its full ten from here, and the clock that was replaced
  // doesn't add an end of its own.
  clock.Set(10, 2);
  Loop::Run(10.2, 0.05);
  EXPECT_EQ(ends, 3) << "a refresh doesn't add the time that has passed";
}

TEST_F(UtilitiesTest, ABlurredPictureIsHalfAsLargeAndSoft) {
  auto picture = std::make_shared<Texture>(41, 20);
  for (int y = 0; y < 20; ++y)
    for (int x = 0; x < 41; ++x)
      picture->Row(y)[x] = x < 20 ? Texture::Pixel{255, 255, 255, 255} : Texture::Pixel{0, 0, 0, 255};
  auto& image = Element("image", canvas).Add<RawImage>();
  image.texture = picture;
  auto& blur = Make<GaussianBlur>([&](GaussianBlur& made, Object&) { made._renderer = &image; });
  EXPECT_NEAR(blur.Weights()[0], 0.252313f, 1e-5f);
  EXPECT_NEAR(blur.Weights()[4], 0.010285f, 1e-5f);
  blur.Blur();
  // Halving drops the odd column: 41 becomes 20.
  ASSERT_EQ(image.texture->Width(), 20);
  ASSERT_EQ(image.texture->Height(), 10);
  EXPECT_NEAR(image.texture->At(0, 5).r, 1, 0.01f);
  // Column 10 is the first dark one and has white on its left only. With weights that add up to 1
  // over both sides, that is (1 - 0.252313) / 2, about 0.37.
  EXPECT_NEAR(image.texture->At(10, 5).r, 0.37f, 0.03f);
  EXPECT_NEAR(image.texture->At(19, 5).r, 0, 0.01f);
}

TEST_F(UtilitiesTest, ACameraMovesOnScreensOfAnotherShape) {
  // Gives the camera's x after the part woke on a screen of this size. The size is put back at
  // once, as the move is made on awakening.
  auto place = [&](glm::ivec2 screen) {
    Screen::SetSize(screen);
    auto& camera = Object::Create("camera").Add<Camera>();
    Make<CameraResolution>([&](CameraResolution& made, Object&) {
      made._camera = &camera;
      made._resolutionOffsets = {{14, {1, 0, 0}}, {19, {2, 0, 0}}};
    });
    Screen::SetSize({1080, 1920});
    return camera.Host().Position().x;
  };
  // As height times 9 by width the screens are 16, 12, 15 and 23.3. The first is the usual shape
  // and 12 lies below both entries, so neither moves the camera; 15 takes the offset of 14, and
  // 23.3 that of 19.
  EXPECT_EQ(place({1080, 1920}), 0);
  EXPECT_EQ(place({1536, 2048}), 0);
  EXPECT_EQ(place({1080, 1800}), 1);
  EXPECT_EQ(place({1080, 2800}), 2);
}

}  // namespace
}  // namespace Korvane
