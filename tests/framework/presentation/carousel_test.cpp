/*
 * Drives a carousel of strings by taps, drags and direct calls, and reads back which cells are in
 * view, which buttons are shown and which items were announced. The fixture holds the strip and
 * its buttons; a test calls Make before it hands over items, since Make wires the fields and
 * subscribes the recorders. Announcements pile up in two lists, so tests clear them before the
 * step they judge.
 */
#include "framework/presentation/carousel/carousel.h"

#include "support/interface_test.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

class TestCell : public CarouselCell<std::string> {
  COMPONENT(TestCell, CarouselCell<std::string>)
 public:
  std::string shown;
  void UpdateContent(const std::string& data) override { shown = data; }
};
REGISTER_COMPONENT(TestCell);

class WordCarousel : public Carousel<std::string, TestCell> {
  COMPONENT(WordCarousel, Carousel<std::string, TestCell>)
 public:
  CarouselContext<std::string>& Shared() { return Context(); }
};
REGISTER_COMPONENT(WordCarousel);

class CarouselTest : public InterfaceTest {
 protected:
  void Make(bool loop = false) {
    carousel._loop = loop;
    auto& cell = Element("cell", &strip, {20, 30}, {400, 200});
    cell.Rectangle()->anchorMin = cell.Rectangle()->anchorMax = {0, 1};
    carousel._cellBase = &cell.Add<TestCell>();
    carousel._prevCellButton = &previous;
    carousel._nextCellButton = &next;
    carousel._emptyMessage = &empty;
    carousel.Initialize();
    // The second call must change nothing: were the buttons wired twice, one tap on next would
    // step from a past b.
    carousel.Initialize();
    carousel.OnSelected().Subscribe([this](auto& item) { selected.push_back(item); }).AddTo(carousel);
    // Presses go into the same list as selections, so that their order can be compared; the prefix
    // tells them apart.
    carousel.OnPressed()
        .Subscribe([this](auto& item) { selected.push_back("pressed " + item); })
        .AddTo(carousel);
    carousel.OnValueChanged().Subscribe([this](auto& item) { passed.push_back(item); }).AddTo(carousel);
  }
  // What is seen from left to right.
  std::vector<std::string> Seen() {
    // The map sorts by x, whatever order the children are in. The limit of 399 is just under the
    // cell width of 400, so a neighbour one full width away is left out.
    std::map<float, std::string> seen;
    for (auto* cell : strip.GetAllInChildren<TestCell>())
      if (std::abs(cell->Host().Position().x - carousel._cellBase->Host().Position().x) < 399)
        seen[cell->Host().Position().x] = cell->shown;
    std::vector<std::string> texts;
    for (auto& [x, text] : seen) texts.push_back(text);
    return texts;
  }
  std::string Buttons() {
    return std::string(previous.Host().ActiveSelf() ? "<" : "-") + (next.Host().ActiveSelf() ? ">" : "-");
  }

  Object& strip = Element("strip", canvas, {0, 0}, {400, 200});
  Button& previous = Element("previous", canvas, {-400, 0}).Add<Button>();
  Button& next = Element("next", canvas, {400, 0}).Add<Button>();
  Object& empty = Element("empty", canvas, {0, 500});
  WordCarousel& carousel = strip.Add<WordCarousel>();
  std::vector<std::string> selected, passed;
};

TEST_F(CarouselTest, ItStepsThroughItsItemsAndStopsAtTheEnds) {
  Make();
  carousel.UpdateData({"a", "b", "c"}, 0, true);
  EXPECT_THAT(Seen(), ElementsAre("a"));
  EXPECT_EQ(Buttons(), "->");
  Tap(next.Host());
  Loop::Run(0.2);
  EXPECT_THAT(Seen(), ElementsAre("a", "b"));
  Loop::Run(0.3);
  EXPECT_THAT(Seen(), ElementsAre("b"));
  EXPECT_EQ(Buttons(), "<>");
  EXPECT_EQ(carousel.SelectedData(), "b");
  EXPECT_EQ(carousel.SelectedCellObject()->shown, "b");
  EXPECT_EQ(CenterOf(carousel.SelectedCellObject()->Host()), CenterOf(carousel._cellBase->Host()));
  // An index past the end is held to the last item: 99 of three items leads to index 2, c.
  carousel.Select(99);
  Loop::Run(0.5);
  EXPECT_THAT(Seen(), ElementsAre("c"));
  EXPECT_EQ(Buttons(), "<-");
  selected.clear();
  carousel.SelectNextCell();
  // Each also accepts an empty list, so c may be announced again but need not be.
  EXPECT_THAT(selected, testing::Each("c"));
  carousel.IsShowPrevButton = false;
  carousel.Select(1);
  EXPECT_EQ(Buttons(), "->");
}

TEST_F(CarouselTest, NewItemsAreAnnouncedAtTheSamePlaceToo) {
  Make();
  carousel.UpdateData({"a", "b", "c"}, 1, true);
  selected.clear();
  carousel.UpdateData({"x", "y"}, 1, true);
  // The set drops repeats: y may be announced more than once, but nothing else may, and it must
  // come although the index is still 1.
  EXPECT_THAT(std::set(selected.begin(), selected.end()), ElementsAre("y"));
  EXPECT_THAT(Seen(), ElementsAre("y"));
  EXPECT_EQ(Buttons(), "<-");
  carousel.UpdateData({}, 0, true);
  EXPECT_TRUE(empty.ActiveSelf());
  EXPECT_TRUE(Seen().empty());
  EXPECT_EQ(Buttons(), "--");
  selected.clear();
  carousel.SelectNextCell();
  Drag(CenterOf(strip), CenterOf(strip) - glm::vec2(300, 0));
  Loop::Run(1);
  EXPECT_TRUE(selected.empty());
}

TEST_F(CarouselTest, OldItemsDoNotComeBackIntoSight) {
  Make();
  carousel._cellInterval = 1;
  carousel.UpdateData({"a", "b"}, 0, true);
  for (int index : {1, 0}) {
    carousel.Select(index);
    Loop::Run(0.5);
  }
  carousel.UpdateData({"x", "y"}, 0, true);
  carousel.Select(1);
  Loop::Run(0.5);
  EXPECT_THAT(Seen(), ElementsAre("y"));
}

TEST_F(CarouselTest, ADragTellsWhereItLeads) {
  Make();
  carousel.UpdateData({"a", "b", "c", "d", "e"}, 2, true);
  auto from = CenterOf(strip);
  passed.clear();
  Drag(from, from - glm::vec2(180, 0), 10, false);
  // 180 is less than half of the cell width of 400, so c is still nearest to the middle; at 230 it
  // is d. The finger stays down in between.
  EXPECT_THAT(passed, testing::Each("c"));
  Pointer(Kind::PointerMove, from - glm::vec2(230, 0));
  EXPECT_EQ(passed.back(), "d");
  Loop::Run(1);
  Pointer(Kind::PointerUp, from - glm::vec2(230, 0));
  Loop::Run(1);
  EXPECT_EQ(carousel.SelectedData(), "d");
  EXPECT_THAT(Seen(), ElementsAre("d"));
}

TEST_F(CarouselTest, ALoopHasNoEnds) {
  Make(true);
  carousel.UpdateData({"a", "b", "c"}, 0, true);
  carousel.SelectPrevCell();
  Loop::Run(0.2);
  EXPECT_THAT(Seen(), ElementsAre("c", "a"));
  Loop::Run(0.4);
  EXPECT_EQ(carousel.SelectedData(), "c");
  // Wrapped round or held to the last, 5 of three items is index 2 either way, so c stays
  // selected.
  carousel.Select(5);
  EXPECT_EQ(carousel.SelectedData(), "c");
  EXPECT_EQ(Buttons(), "<>");
}

TEST_F(CarouselTest, APressedCellIsSelectedFirst) {
  Make();
  carousel.UpdateData({"a", "b"}, 0, true);
  auto* cell = carousel.SelectedCellObject();
  carousel.Select(1);
  selected.clear();
  // The cell was fetched while a was selected and still shows a, though b is selected by now; its
  // press must select a before it is reported.
  carousel.Shared().OnPressedCell(*cell);
  ASSERT_FALSE(selected.empty());
  EXPECT_EQ(selected.front(), "a");
  EXPECT_EQ(selected.back(), "pressed a");
}

}  // namespace
}  // namespace Tarsel
