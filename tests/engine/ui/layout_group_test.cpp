/*
 * Puts children of known sizes into layout groups and compares the edges they end up with. Most
 * tests run a frame and let the group notice what changed; marking or rebuilding by hand is used
 * where that matters. Edges are measured from the parent's upper left corner, so the expected
 * numbers can be added up from padding, sizes and spacing.
 */
#include "engine/ui/layout_group.h"

#include "support/interface_test.h"

namespace engine {
namespace {

using testing::ElementsAre;

// Likes to be so large; the height follows from the width, as with a text.
class Words : public Graphic {
  COMPONENT(Words, Graphic)
 public:
  float letters = 0;
  glm::vec2 PreferredSize() const override {
    // The width has to be set before the height is asked for: 60 letters want 600, which at a
    // width of 400 makes two lines, 40 high.
    return {letters * 10, std::ceil(letters * 10 / Host().Rectangle()->Width()) * 20};
  }
  void Draw(Painter&) override {}
};
REGISTER_COMPONENT(Words);

class LayoutTest : public InterfaceTest {
 protected:
  // Distances of the edges from the parent's upper left corner: left, top, right, bottom.
  static std::array<float, 4> Edges(const Object& child) {
    auto parent = child.Parent()->Rectangle()->LocalBox();
    // Positions grow upwards and boxes lie around the pivot. Adding both gives the true edges for
    // any pivot, and subtracting from the parent's top turns them downwards.
    auto place = child.Rectangle()->LocalPosition();
    auto box = child.Rectangle()->LocalBox();
    return {place.x + box.min.x - parent.min.x, parent.max.y - place.y - box.max.y,
            place.x + box.max.x - parent.min.x, parent.max.y - place.y - box.min.y};
  }
  Object& Child(glm::vec2 size) { return Element("child", &box, {0, 0}, size); }
  Object& box = Element("box", canvas, {0, 0}, {500, 400});
};

TEST_F(LayoutTest, AColumnFollowsWhatHappensToItsChildren) {
  auto& column = box.Add<VerticalLayoutGroup>();
  column.padding = {.left = 10, .top = 20, .bottom = 5};
  column.spacing = 8;
  column.fitHeight = true;
  auto &a = Child({100, 50}), &b = Child({60, 30}), &c = Child({80, 40});
  // An odd pivot, to show that the column places edges and not pivots.
  b.Rectangle()->pivot = {1, 0};
  Loop::Frame();
  EXPECT_THAT(Edges(a), ElementsAre(10, 20, 110, 70));
  // The top is 20 of padding, 50 of the first child and 8 of spacing.
  EXPECT_THAT(Edges(b), ElementsAre(10, 78, 70, 108));
  EXPECT_EQ(box.Rectangle()->Height(), 20 + 50 + 8 + 30 + 8 + 40 + 5);

  a.Destroy();
  Loop::Frame();
  EXPECT_THAT(Edges(b), ElementsAre(10, 20, 70, 50));
  b.SetActive(false);
  Loop::Frame();
  EXPECT_THAT(Edges(c), ElementsAre(10, 20, 90, 60));

  c.Rectangle()->anchoredPosition.x += 33;  // an animation may move it
  Loop::Frame();
  // Moving a child does not make the group arrange it anew; the shift of 33 stays until the child
  // is marked.
  EXPECT_THAT(Edges(c), ElementsAre(43, 20, 123, 60));
  LayoutGroup::Mark(c);
  Loop::Frame();
  EXPECT_THAT(Edges(c), ElementsAre(10, 20, 90, 60));
}

TEST_F(LayoutTest, ARowSharesItsRoomAndTextsWrapToTheWidthTheyGet) {
  auto& row = box.Add<HorizontalLayoutGroup>();
  row.childWidth = ChildSize::Fill;
  row.childHeight = ChildSize::Preferred;
  row.align = {0, 0.5f};
  auto& text = Child({0, 0});
  text.Add<Words>().letters = 30;
  auto& fixed = Child({0, 0});
  fixed.Add<LayoutElement>().width = 100;
  fixed.Get<LayoutElement>()->height = 200;
  Loop::Frame();
  // The children want 300 and 100 of 500, and each gets half of the 100 left over. At 350 wide the
  // text needs one line, 20 high, centred in 400.
  EXPECT_THAT(Edges(text), ElementsAre(0, 190, 350, 210));
  EXPECT_THAT(Edges(fixed), ElementsAre(350, 100, 500, 300));
  text.Get<Words>()->letters = 60;
  Loop::Frame();
  // Now 600 and 100 are wanted. Nothing is shrunk, so the text runs out of the box.
  EXPECT_THAT(Edges(text), ElementsAre(0, 190, 600, 210)) << "more than there is room";
}

TEST_F(LayoutTest, AGridBreaksItsRowsAndNestedGroupsFitAtOnce) {
  box.Add<VerticalLayoutGroup>().fitHeight = true;
  auto& icons = Child({500, 0});
  auto& grid = icons.Add<GridLayoutGroup>();
  grid.cellSize = {120, 100};
  grid.spacing = {10, 10};
  grid.fitHeight = true;
  auto& below = Child({100, 30});
  std::vector<Object*> cells;
  for (int i = 0; i < 5; ++i) cells.push_back(&Element("cell", &icons));
  // One call and no frame: the grid's height must be known before the column can place what lies
  // below it.
  LayoutGroup::RebuildNow(box);
  EXPECT_THAT(Edges(*cells[2]), ElementsAre(260, 0, 380, 100));
  // Four cells would need 510 of the 500, so the fourth starts a new row at 100 + 10.
  EXPECT_THAT(Edges(*cells[3]), ElementsAre(0, 110, 120, 210));
  EXPECT_THAT(Edges(below), ElementsAre(0, 210, 100, 240));
  EXPECT_EQ(box.Rectangle()->Height(), 240);
}

TEST_F(LayoutTest, LinesBreakWhereTheWidthEnds) {
  auto& lines = box.Add<FlowLayoutGroup>();
  lines.spacing = {20, 10};
  lines.align = {1, 1};
  lines.fitHeight = true;
  auto &a = Child({300, 50}), &b = Child({180, 30}), &c = Child({200, 40});
  Loop::Frame();
  EXPECT_THAT(Edges(a), ElementsAre(0, 0, 300, 50));
  // 300 + 20 + 180 fill the 500 exactly and still share a line. The lower child is centred in the
  // line's 50, from 10 to 40.
  EXPECT_THAT(Edges(b), ElementsAre(320, 10, 500, 40));
  // The rest of the second line is empty, and the alignment pushes its child to the right edge.
  EXPECT_THAT(Edges(c), ElementsAre(300, 60, 500, 100));
  EXPECT_EQ(box.Rectangle()->Height(), 100);
  lines.maxHeight = 70;
  Loop::Frame();
  EXPECT_EQ(box.Rectangle()->Height(), 70);
}

}  // namespace
}  // namespace engine
