/*
 * Tries out the interface widgets: tabs, toggles, eased values, swipes, followers and indicators.
 * Many are built in a tree that sleeps, so that their parts can be assigned before Object::Awaken
 * puts them under the canvas and they start. Taps and drags come in through the helpers of
 * InterfaceTest, and time passes only when a test turns the loop. Sounds are not played but noted
 * by name in the fixture.
 */
#include "engine/draw/screen.h"
#include "engine/templates/template.h"
#include "framework/presentation/carousel/indicator.h"
#include "framework/presentation/widgets/adjust_position.h"
#include "framework/presentation/widgets/ease_value_view.h"
#include "framework/presentation/widgets/pointer_streams.h"
#include "framework/presentation/widgets/tab_button_controller.h"
#include "framework/presentation/widgets/toggle_controller.h"
#include "framework/upward.h"
#include "support/interface_test.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

class WidgetsTest : public InterfaceTest {
 protected:
  WidgetsTest() {
    // The hook is global and holds this fixture, so the destructor has to replace it before the
    // fixture is gone.
    PlaySoundEffect = [this](const std::string& name) { sounds.push_back(name); };
  }
  ~WidgetsTest() override {
    PlaySoundEffect = [](const std::string&) {};
  }
  std::vector<std::string> sounds;
};

// ── Tabs ──

TEST_F(WidgetsTest, TabButtonsSwitchTheirLooksAndContents) {
  auto tree = Object::CreateAsleep("tabs");
  auto& tabs = tree->Add<TabButtonController>();
  std::vector<Ptr<Object>> marks, contents;
  for (int i = 0; i < 3; ++i) {
    // Puts the tabs at x = -200, 0 and 200, so that each has its own place to be tapped.
    auto& tab = Element("tab" + std::to_string(i), canvas, {i * 200 - 200, 0});
    auto& view = tab.Add<TabButtonView>();
    view._button = &tab.Add<Button>();
    view._actives = {&Element("mark", &tab)};
    view._inactives = {&Element("shade", &tab)};
    marks.push_back(view._actives[0]);
    tabs._buttons.push_back(&view);
  }
  Object::Awaken(std::move(tree), canvas);
  for (int i = 0; i < 3; ++i) {
    contents.push_back(&Element("content", canvas, {0, 500}));
    tabs.AddContent(i, *contents.back());
  }
  std::vector<int> selected;
  // The subscription tells the current index at once, which is the 0 at the start of the expected
  // list.
  tabs.TabIndex().Subscribe([&](int index) { selected.push_back(index); }).AddTo(tabs);
  auto shown = [](const std::vector<Ptr<Object>>& objects) {
    std::vector<bool> active;
    for (auto& object : objects) active.push_back(object->ActiveSelf());
    return active;
  };
  Tap(tabs._buttons[2]->Host());
  Tap(tabs._buttons[2]->Host());
  EXPECT_THAT(selected, ElementsAre(0, 2)) << "the selected one takes no taps";
  EXPECT_THAT(sounds, ElementsAre("Touch"));
  EXPECT_THAT(shown(marks), ElementsAre(false, false, true));
  EXPECT_FALSE(tabs._buttons[2]->_inactives[0]->ActiveSelf());
  EXPECT_THAT(shown(contents), ElementsAre(false, false, true));
  // The fourth tab has neither marks nor a content. Selecting it still hides the contents of the
  // other three.
  auto& late = Element("late", canvas, {400, 0});
  auto& lateTab = late.Add<TabButtonView>();
  lateTab._button = &late.Add<Button>();
  tabs.AddTabButton(lateTab);
  Tap(late);
  EXPECT_EQ(tabs.TabIndex().Value(), 3);
  EXPECT_THAT(shown(contents), ElementsAre(false, false, false));
}

class TestLooks : public Component, public TypeSwitcher {
  COMPONENT(TestLooks, Component)
 public:
  // -1 means that no type has been set yet.
  int look = -1;
  void Active(int id) override { look = id; }
};
REGISTER_COMPONENT(TestLooks);

TEST_F(WidgetsTest, TogglesMadeFromATemplateAreTabs) {
  auto& tabs = canvas->Add<ToggleController>();
  auto& original = Element("original", canvas);
  auto& view = original.Add<ToggleView>();
  view._toggle = &original.Add<Toggle>();
  view._text = &Element("text", &original).Add<Label>();
  view._redDot = &Element("dot", &original);
  // Without a template there is nothing to copy, and the caller gets null.
  EXPECT_EQ(tabs.AddToggle(), nullptr);
  tabs._toggleTemplate = &view;
  std::vector<int> changes;
  tabs.ChangeToggle.Subscribe([&](int index) { changes.push_back(index); }).AddTo(tabs);

  for (auto* name : {"Daily", "Weekly", "All"}) tabs.AddToggle()->Initialize(name);
  // The original serves only as a pattern: it is hidden and not counted among the three.
  EXPECT_FALSE(original.ActiveSelf());
  EXPECT_EQ(tabs.Count(), 3);
  // Each copy has to light its own dot. If the copies still pointed to the original's parts, the
  // dot of toggle 1 would stay dark.
  tabs.SetRedDot(1, true);
  EXPECT_TRUE(tabs._toggles[1]->Host().Find("dot")->ActiveSelf());
  EXPECT_FALSE(tabs._toggles[0]->Host().Find("dot")->ActiveSelf());

  tabs.Toggle(0);
  EXPECT_TRUE(changes.empty()) << "it was selected from the start";
  tabs.Toggle(1);
  // There is no toggle 99. The call is ignored and Weekly stays selected.
  tabs.Toggle(99);
  EXPECT_EQ(tabs.CurrentToggleName(), "Weekly");
  // Moves the index to 2, but the list of changes does not grow.
  tabs.ToggleWithoutNotify(2);
  EXPECT_EQ(tabs.ToggleIndex(), 2);
  EXPECT_THAT(changes, ElementsAre(1));
  // Switched off silently first, so that the next line is a real change and tells 0.
  tabs._toggles[0]->SetSilently(false);
  tabs._toggles[0]->Set(true);
  EXPECT_THAT(changes, ElementsAre(1, 0));
  // One for each change that was told. The silent ones make no sound.
  EXPECT_EQ(sounds.size(), 2u);

  // The first entry is missing on purpose: a type for index 0 goes nowhere, and the looks keep the
  // 3 they got through index 1.
  tabs._toggleTabType = {nullptr, &canvas->Add<TestLooks>()};
  tabs.SetToggleTypeSetting(1, 3);
  tabs.SetToggleTypeSetting(0, 4);
  EXPECT_EQ(canvas->Get<TestLooks>()->look, 3);

  tabs.DestroyToggles();
  // The new toggles count from 0 again. Anything left over from the destroyed ones would show as a
  // second message.
  tabs.AddToggle()->Initialize("New");
  tabs.AddToggle()->Initialize("Newer");
  tabs.Toggle(1);
  EXPECT_THAT(changes, ElementsAre(1, 0, 1)) << "told once";
}

// ── Eased values ──

TEST_F(WidgetsTest, AnEasedNumberRunsToEachNewValueWhileTheGameStandsStill) {
  auto& text = canvas->Add<EaseText>();
  int arrivals = 0;
  text.OnComplete().Subscribe([&] { ++arrivals; }).AddTo(text);
  // The game's time stands still from here on, so the number can only move by unscaled time.
  Time::SetScale(0);
  text.SetValue(100);
  Loop::Run(0.1, 0.01);
  // Halfway after 0.1 seconds, as a run takes 0.2.
  EXPECT_NEAR(text.Value(), 50, 6);
  // Starts from the value reached so far, about 50. The run to 100 is given up and never counts as
  // an arrival.
  text.SetValue(40);
  Loop::Run(0.21, 0.01);
  EXPECT_EQ(text.Value(), 40);
  // The arrival is told by the next frame at the latest, so one more is turned before counting.
  Loop::Frame();
  EXPECT_EQ(arrivals, 1);
  text.SetValue(90);
  Loop::Run(0.1, 0.01);
  // A stop leaves the number where it is and is no arrival, while Complete below jumps to the
  // target and is one.
  text.Stop();
  float stopped = text.Value();
  Loop::Run(0.3);
  EXPECT_EQ(text.Value(), stopped);
  EXPECT_EQ(arrivals, 1);
  text.SetValue(10);
  text.Complete();
  EXPECT_EQ(text.Value(), 10);
  Loop::Frame();
  EXPECT_EQ(arrivals, 2);
}

TEST_F(WidgetsTest, AnEasedTextRoundsHalvesToEven) {
  auto tree = Object::CreateAsleep("text");
  auto& label = tree->Add<Label>();
  auto& text = tree->Add<EaseText>();
  text._textLabel = &label;
  Object::Awaken(std::move(tree), canvas);
  EXPECT_EQ(label.text, "0");
  // 2.5 goes down to 2 and 3.5 up to 4, since the even neighbour wins. A value of -0.4 must not
  // show as "-0".
  for (auto [value, shown] : {std::pair(2.5f, "2"), {3.5f, "4"}, {-2.5f, "-2"}, {-0.4f, "0"}}) {
    text.SetImmediateValue(value);
    EXPECT_EQ(label.text, shown);
  }
}

TEST_F(WidgetsTest, ABarShowsTheShareOfItsMaximum) {
  auto& slider = canvas->Add<Slider>();
  auto& bar = canvas->Add<EaseSlider>();
  std::vector<float> told;
  bar.OnUpdate = [&](float value) { told.push_back(value); };
  bar.Initialize(10, 100, 5);
  // 10 of 100 is a share of 0.1. OnUpdate is told the third argument, here 5, and 0 where it is
  // left out.
  EXPECT_FLOAT_EQ(slider.value, 0.1f);
  bar.SetValue(100);
  // Comes before a frame has passed and does not end the run to 100, so the slider still arrives
  // at 1.
  bar.Initialize(50);
  EXPECT_THAT(told, ElementsAre(5, 0));
  Loop::Run(0.3);
  EXPECT_EQ(slider.value, 1) << "what was under way goes on";
}

TEST_F(WidgetsTest, AGaugeGrowsInsideItsFrame) {
  auto& frame = Element("frame", canvas, {0, 0}, {200, 40});
  auto tree = Object::CreateAsleep("gauge");
  auto& gauge = tree->Add<Gauge>();
  auto& bar = Element("bar", &frame).Add<Image>();
  auto& place = *bar.Host().Rectangle();
  // Anchored and pivoted at the left edge, so the bar grows to the right and its position is the
  // padding.
  place.anchorMin = place.anchorMax = place.pivot = {0, 0.5f};
  place.anchoredPosition = {0, 0};
  gauge._container = frame.Rectangle();
  gauge._bar = &place;
  gauge._paddingX = 4;
  Object::Awaken(std::move(tree), canvas);
  gauge.SetImmediateValue(0.5f);
  // The frame of 200 less 4 on both sides leaves 192. Half of that is 96, and from 4 on the bar
  // ends at 100.
  EXPECT_FLOAT_EQ(place.OffsetMax().x, 100);
  EXPECT_FLOAT_EQ(place.anchoredPosition.x, 4);
  EXPECT_FLOAT_EQ(gauge.FocusTransform().anchoredPosition.x, 100);
  gauge.SetImmediateValue(0);
  EXPECT_FLOAT_EQ(gauge.FocusTransform().anchoredPosition.x, 4);
  // A filled image shows its share by the fill amount instead of its width, and 1.3 is cut to 1.
  bar.type = ImageType::Filled;
  gauge.SetImmediateValue(1.3f);
  EXPECT_EQ(bar.fillAmount, 1);
}

// ── Pointers ──

TEST_F(WidgetsTest, OnlyTheEndOfADragMakesASwipe) {
  auto& area = Element("area", canvas, {0, 0}, {1080, 1920});
  UISwipeEvent swipe;
  swipe.Initialize(area.Add<UIDragEventHandler>());
  std::vector<glm::vec2> swipes;
  auto listening = swipe.OnSwipe().Subscribe([&](glm::vec2 direction) { swipes.push_back(direction); });
  // 900 pixels in 60 steps are 15 a frame, too slow at the end to count.
  Drag({1000, 900}, {100, 900}, 60);
  EXPECT_TRUE(swipes.empty()) << "90 pixels in the last 0.1 seconds";
  // Goes slowly down without letting go, then 360 pixels to the left in six moves. The swipe
  // points left, so the slow part does not count.
  Drag({900, 900}, {900, 800}, 30, false);
  for (int i = 1; i <= 6; ++i) Pointer(Kind::PointerMove, {900 - i * 60, 800});
  Pointer(Kind::PointerUp, {540, 800});
  ASSERT_EQ(swipes.size(), 1u);
  EXPECT_NEAR(swipes[0].x, -1, 0.01f);
  listening.Dispose();
}

TEST_F(WidgetsTest, FollowersStayOnTheScreen) {
  auto& element = Element("marker", canvas, {0, 0}, {200, 100});
  AdjustPositionByScreenSpace adjust(*element.Rectangle());
  auto placed = [&](glm::vec3 at) {
    element.SetPosition(at);
    adjust.UpdatePosition();
    return glm::vec2(element.Position());
  };
  EXPECT_EQ(placed({500, 700, 0}), glm::vec2(500, 700));
  // Half of the marker is 100 by 50 and the screen is 1080 wide, so its centre stops at 980 and
  // 50.
  auto corner = placed({1070, 10, 0});
  EXPECT_NEAR(corner.x, 980, 0.01f);
  EXPECT_NEAR(corner.y, 50, 0.01f);
  // Wider than the screen, the marker cannot fit on both sides. Its right edge is the one kept
  // inside.
  element.Rectangle()->SetWidth(3000);
  EXPECT_NEAR(placed({500, 700, 0}).x, 1080 - 1500, 0.01f);
  element.Rectangle()->SetWidth(200);
  adjust.Auto();
  // A second call must do no harm. From now on the position is corrected by the frame, without a
  // call to UpdatePosition.
  adjust.Auto();
  element.SetPosition({-300, 700, 0});
  Loop::Frame();
  EXPECT_NEAR(element.Position().x, 100, 0.01f);
}

TEST_F(WidgetsTest, FollowersStayInTheirCamerasView) {
  auto& camera = Object::Create("camera").Add<Camera>();
  // The view reaches 5 units up from its middle, so a marker 1 unit high stops with its centre at
  // 4.5.
  camera.size = 5;
  auto tree = Object::CreateAsleep("world");
  tree->Add<Canvas>().space = CanvasSpace::World;
  auto& element = Element("marker", &Object::Awaken(std::move(tree), nullptr), {0, 0}, {1, 1});
  AdjustPositionByCameraViewPort adjust(*element.Rectangle(), camera);
  element.SetPosition({0.5f, 1, 10});
  adjust.UpdatePosition();
  EXPECT_EQ(glm::vec2(element.Position()), glm::vec2(0.5f, 1));
  element.SetPosition({0.5f, 60, 10});
  adjust.UpdatePosition();
  EXPECT_NEAR(element.Position().y, 4.5f, 0.001f);
}

// ── Indicators ──

TEST_F(WidgetsTest, AnIndicatorHasAMarkForEachItem) {
  auto make = [&](const char* name, Object& parent) -> ToggleIndicatorItem& {
    auto& mark = Element(name, &parent);
    auto& item = mark.Add<ToggleIndicatorItem>();
    item._activeView = &Element("on", &mark);
    return item;
  };
  auto tree = Object::CreateAsleep("indicator");
  auto& indicator = tree->Add<ToggleIndicator>();
  tree->Add<Rectangle>();
  indicator._baseTip = &make("tip", *canvas);
  auto& row = Object::Awaken(std::move(tree), canvas);
  // Writes the row as text: X is the selected mark, o another one, and - a hidden one.
  auto states = [&] {
    std::string text;
    for (auto& mark : row.Children())
      text += !mark->ActiveSelf() ? '-' : mark->Find("on")->ActiveSelf() ? 'X' : 'o';
    return text;
  };
  indicator.Initialize(4);
  indicator.SetSelectedIndex(1);
  EXPECT_EQ(states(), "oXoo");
  // Marks that are not needed are hidden and kept, so the row still has four. An index of -1
  // selects none.
  indicator.Initialize(2);
  indicator.SetSelectedIndex(-1);
  EXPECT_EQ(states(), "oo--");
  indicator.Initialize(3);
  indicator.SetSelectedIndex(2);
  EXPECT_EQ(states(), "ooX-");
}

}  // namespace
}  // namespace Tarsel
