/*
 * Opens a dropdown by tapping it and checks what its rows, its caption and its subscribers get.
 * The list and the row are templates that stay switched off until a tap opens the list with one
 * row for each option. Taps are aimed at buttons that lie under or beside the open list, to show
 * which of them the list keeps away.
 */
#include "engine/ui/dropdown.h"

#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "engine/ui/label.h"
#include "engine/ui/mask.h"
#include "support/interface_test.h"

namespace engine {
namespace {

using testing::ElementsAre;

class DropdownTest : public InterfaceTest {
 protected:
  DropdownTest() {
    // The list hangs from 50 below the middle of an element 80 high, so it lies outside this mask.
    // Its rows can take a tap just because the open list gets out of it.
    element.Add<RectMask>();
    list.Rectangle()->pivot = {0.5f, 1};
    row.Add<Label>();
    dropdown.options = {"Power", "Level", "Rarity"};
    dropdown.caption = &caption;
    dropdown.list = &list;
    dropdown.item = &row;
    dropdown.Refresh();
    list.SetActive(false);
    row.SetActive(false);
    dropdown.Changes().Subscribe([this](int value) { changes.push_back(value); }).AddTo(dropdown);
  }
  Object& Row(int index) { return *list.Find("row" + std::to_string(index)); }
  std::vector<std::string> RowTexts() const {
    std::vector<std::string> texts;
    for (auto* label : list.GetAllInChildren<Label>()) texts.push_back(label->text);
    return texts;
  }

  Object& element = Element("dropdown", canvas, {0, 0}, {300, 80});
  Dropdown& dropdown = element.Add<Dropdown>();
  Label& caption = Element("caption", &element).Add<Label>();
  Object& list = Element("list", &element, {0, -50}, {300, 240});
  Object& row = Element("row", &list, {0, 0}, {300, 80});
  Object& below = Element("below", canvas, {0, -170}, {300, 80});  // later in the tree, where a row appears
  std::vector<int> changes;
};

TEST_F(DropdownTest, ItsListLiesOverEverythingAndATapPicks) {
  int clicksBelow = 0;
  below.Add<Button>().Clicks().Subscribe([&] { ++clicksBelow; });
  EXPECT_EQ(caption.text, "Power");
  Tap(element);
  Loop::Frame();
  EXPECT_THAT(RowTexts(), ElementsAre("Power", "Level", "Rarity"));
  // Rows are 80 high and start at -50, so the second one spans -130 to -210. Its centre, -170, is
  // also that of the button below.
  Tap(CenterOf(below));
  EXPECT_EQ(clicksBelow, 0);
  EXPECT_THAT(changes, ElementsAre(1));
  EXPECT_EQ(caption.text, "Level");
  EXPECT_FALSE(list.ActiveSelf());
  Loop::Frame();
  Tap(below);
  EXPECT_EQ(clicksBelow, 1);
}

TEST_F(DropdownTest, ATapBesideTheListOnlyClosesIt) {
  auto& other = Element("other", canvas, {300, 500});
  int clicks = 0;
  other.Add<Button>().Clicks().Subscribe([&] { ++clicks; });
  Tap(element);
  Tap(other);
  // The closing tap is used up: the button under it gets its click from the next one.
  EXPECT_FALSE(dropdown.IsOpen());
  EXPECT_EQ(clicks, 0);
  Loop::Frame();
  Tap(other);
  EXPECT_EQ(clicks, 1);
  Tap(element);
  Loop::Frame();
  EXPECT_EQ(RowTexts().size(), 3u) << "the rows of the last time are gone";
  EXPECT_TRUE(changes.empty());
}

TEST_F(DropdownTest, ItsListGoesWhereTheInputIsBlocked) {
  Tap(element);
  EventSystem::DropClicks();
  EXPECT_FALSE(dropdown.IsOpen());
}

TEST_F(DropdownTest, CodeSetsItWithOrWithoutTelling) {
  dropdown.SetSilently(2);
  EXPECT_EQ(caption.text, "Rarity");
  dropdown.Set(2);
  dropdown.Set(-5);
  dropdown.Set(99);
  // Setting 2 again changes nothing, -5 is held to 0 and 99 to 2, the last option.
  EXPECT_THAT(changes, ElementsAre(0, 2));
  dropdown.options = {"힘"};
  dropdown.Refresh();
  // The value is still 2, which the single new option does not cover, so the caption is empty
  // until a valid value is set.
  EXPECT_EQ(caption.text, "");
  dropdown.Set(0);
  EXPECT_EQ(caption.text, "힘");
}

}  // namespace
}  // namespace engine
