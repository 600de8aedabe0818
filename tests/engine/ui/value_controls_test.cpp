/*
 * Taps and drags toggles and a slider, sets them by code as well, and compares what they tell with
 * what they show. Silent setters change the state and what is drawn but reach no subscriber. A
 * group adds a rule across several toggles, so setting one may switch another off.
 */
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"
#include "support/interface_test.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(InterfaceTest, AToggleTellsOnlyRealChangesUnlessAskedForItsState) {
  auto& element = Element("toggle", canvas);
  auto& toggle = element.Add<Toggle>();
  auto& mark = Element("mark", &element);
  toggle.checkMark = &mark;
  std::vector<bool> changes, values;
  toggle.Changes().Subscribe([&](bool on) { changes.push_back(on); }).AddTo(toggle);
  toggle.Values().Subscribe([&](bool on) { values.push_back(on); }).AddTo(toggle);
  Tap(element);
  EXPECT_TRUE(mark.ActiveSelf());
  toggle.Set(true);
  toggle.SetSilently(false);
  EXPECT_FALSE(mark.ActiveSelf());
  toggle.Set(true);
  Tap(element);
  EXPECT_THAT(changes, ElementsAre(true, true, false));
  // Values starts with the state at the time of subscribing, hence the extra false. The silent
  // switch off appears in neither list, yet makes the next Set a real change.
  EXPECT_THAT(values, ElementsAre(false, true, true, false));
}

TEST_F(InterfaceTest, AGroupKeepsOneToggleOn) {
  auto& group = canvas->Add<ToggleGroup>();
  std::vector<std::string> told;
  auto make = [&](std::string name, glm::vec2 center) -> Toggle& {
    // Built asleep, so the toggle has its group by the time it awakens.
    auto tree = Object::CreateAsleep(name);
    auto& toggle = tree->Add<Toggle>();
    tree->Add<TouchArea>();
    toggle.group = &group;
    auto& element = Object::Awaken(std::move(tree), canvas);
    element.Rectangle()->anchoredPosition = center;
    toggle.Changes()
        .Subscribe([&told, name](bool on) { told.push_back(name + (on ? " on" : " off")); })
        .AddTo(toggle);
    return toggle;
  };
  auto &a = make("a", {0, 0}), &b = make("b", {200, 0});
  a.SetSilently(true);
  Tap(a.Host());
  EXPECT_THAT(told, IsEmpty()) << "the last one stays on";
  Tap(b.Host());
  // The old one reports before the new one.
  EXPECT_THAT(told, ElementsAre("a off", "b on"));
  EXPECT_EQ(group.On(), &b);
  a.SetSilently(true);
  // The group's rule holds for silent changes too.
  EXPECT_FALSE(b.isOn);
  group.allowNone = true;
  Tap(a.Host());
  EXPECT_EQ(group.On(), nullptr);
}

TEST_F(InterfaceTest, ASliderFollowsTheFingerInWholeSteps) {
  auto& element = Element("slider", canvas, {0, 0}, {200, 50});
  auto& fill = Element("fill", &element);
  auto& slider = element.Add<Slider>();
  slider.fill = fill.Rectangle();
  slider.wholeNumbers = true;
  slider.SetRange(0, 10);
  std::vector<float> changes;
  slider.Changes().Subscribe([&](float value) { changes.push_back(value); }).AddTo(slider);
  auto left = CenterOf(element) - glm::vec2(100, 0);
  Drag(left + glm::vec2(52, 0), left + glm::vec2(112, 0), 3);
  // A step is 20 pixels wide. The press at 52 is 2.6 and rounds to 3; then 72, 92 and 112 give
  // 3.6, 4.6 and 5.6, so 4, 5 and 6.
  EXPECT_THAT(changes, ElementsAre(3, 4, 5, 6));
  EXPECT_FLOAT_EQ(fill.Rectangle()->anchorMax.x, 0.6f);
  slider.Set(99);
  slider.SetSilently(2.5f);
  // Whole numbers hold for code as well: 2.5 becomes 3, untold.
  EXPECT_THAT(slider.value, 3);
  slider.interactable = false;
  Tap(left);
  // The 10 is 99 held to the range; the tap at the left end, worth 0, is refused.
  EXPECT_THAT(changes, ElementsAre(3, 4, 5, 6, 10));
}

}  // namespace
}  // namespace engine
