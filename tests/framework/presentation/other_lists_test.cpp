/*
 * Checks rows that appear one after the other once their delay is over, and rows that fold open at
 * a tap. The first part makes its rows by hand and runs the loop in small steps to see whose turn
 * has come. The second part builds a whole list in a scroll view, records which rows come into
 * sight and leave it, and follows their heights and the scroll position as they open and close.
 */
#include "framework/presentation/list/list_item_view_animation.h"
#include "framework/presentation/list/toggle_slide_list.h"
#include "support/interface_test.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

// ── Rows that appear one after the other ──

class ShowRow : public ListItemViewAnimation<int> {
  COMPONENT(ShowRow, ListItemViewAnimation<int>)
 public:
  void UpdateData(const int&) override {}
};
REGISTER_COMPONENT(ShowRow);

class ListShowTest : public InterfaceTest {
 protected:
  ShowRow& Row(int id) {
    auto& row = Element("row", canvas).Add<ShowRow>();
    row.ID = id;
    // Turns are counted from this first index: 5 has no extra wait, 6 comes after it and 8 later
    // still.
    row.OnUpdated(5);
    return row;
  }
};

TEST_F(ListShowTest, RowsShowAPartWhenTheirTurnHasCome) {
  std::vector<ShowRow*> rows;
  for (int id : {5, 6, 8, 3}) {
    auto& row = Row(id);
    row._startDelayTime = 0.25f;
    row._tweenObject = &Element("part", &row.Host());
    row._tweenObject->SetActive(false);
    row.OnPlayAnimation();
    rows.push_back(&row);
  }
  auto shown = [&] {
    std::vector<bool> states;
    for (auto* row : rows) states.push_back(row->IsActiveAndStartAnimation());
    return states;
  };
  Loop::Run(0.24, 0.01);
  EXPECT_THAT(shown(), ElementsAre(false, false, false, false));
  Loop::Run(0.04, 0.01);
  // 0.28 is past the start delay of 0.25. Row 5 is the first, and 3 lies before it, so neither
  // waits any longer.
  EXPECT_THAT(shown(), ElementsAre(true, false, false, true));
  Loop::Run(0.1, 0.01);
  EXPECT_THAT(shown(), ElementsAre(true, true, false, true));
  // Row 8 goes while it still waits for its turn, and its pending show must end without a log
  // line. The list keeps a raw pointer to it, so shown must not be called after this.
  rows[2]->Host().DestroyNow();
  Loop::Run(0.3, 0.01);
  EXPECT_THAT(LogLines(), testing::IsEmpty());
}

TEST_F(ListShowTest, AClipTakesTheRowsContentAndGivesItBack) {
  auto& row = Row(6);
  auto& content = Element("content", &row.Host(), {30, 0});
  auto& original = Element("clip", canvas).Add<AnimationClipPlayer>();
  Element("root", &original.Host());
  auto clip = std::make_shared<Clip>();
  clip->Length = 0.2f;
  original._animationClip = clip;
  row._animationTemplate = &original;
  row._startDelayTime = 0.1f;
  row.OnPlayAnimation();
  EXPECT_FALSE(content.ActiveInTree());
  Loop::Run(0.05, 0.01);
  // The second call comes while the first still waits; together they must play once and leave no
  // second copy of the clip behind.
  row.OnPlayAnimation();  // filled again
  Loop::Run(0.12, 0.01);
  EXPECT_TRUE(content.ActiveInTree());
  // While the clip plays, the content hangs under another parent. Afterwards it must be back with
  // its old position, as the row's only child.
  EXPECT_NE(content.Parent(), &row.Host());
  Loop::Run(0.4, 0.01);
  EXPECT_EQ(content.Parent(), &row.Host());
  EXPECT_EQ(content.Rectangle()->anchoredPosition, glm::vec2(30, 0));
  EXPECT_EQ(row.Host().ChildCount(), 1);
}

// ── Rows that fold open ──

class FoldRow : public ToggleSlideListItemView<int> {
  COMPONENT(FoldRow, ToggleSlideListItemView<int>)
 public:
  void UpdateData(const int&) override {}
  Task<> OnOpened() override {
    ++opened;
    return Task<>::FromResult();
  }
  int opened = 0;
};
REGISTER_COMPONENT(FoldRow);

class FoldList : public ToggleSlideListView<FoldRow, int> {
  COMPONENT(FoldList, ToggleSlideListView<FoldRow, int>)
 public:
  std::vector<std::string> seen;
  // The caller must make sure that the row exists; the index is not checked.
  FoldRow& RowAt(size_t index) { return *_rows[index].view; }

 protected:
  void OnSwitchView(FoldRow& row, bool enter) override {
    seen.push_back((enter ? "+" : "-") + std::to_string(row.ID));
  }
};
REGISTER_COMPONENT(FoldList);

class FoldListTest : public InterfaceTest {
 protected:
  FoldListTest() {
    auto& scroll = viewport.Add<ScrollView>();
    content.anchorMin = content.anchorMax = content.pivot = {0.5f, 1};
    content.anchoredPosition = {0, 0};
    auto& column = content.Host().Add<VerticalLayoutGroup>();
    column.fitHeight = true;
    column.spacing = 10;
    scroll.content = &content;

    // The row is built asleep and awakened at the end, when its button and its extension are
    // already in place.
    auto tree = Object::CreateAsleep("row");
    tree->Add<Rectangle>();
    auto& row = tree->Add<FoldRow>();
    auto add = [&](const char* name, Object& parent, float height) -> Object& {
      auto child = Object::CreateAsleep(name);
      child->Add<TouchArea>();
      child->GetOrAdd<Rectangle>().sizeDelta = {400, height};
      // Taken before the move below, after which child no longer holds the object.
      auto* added = child.Get();
      parent.AddAsleep(std::move(child));
      return *added;
    };
    row._button = &add("head", *tree, 100).Add<Button>();
    row._extendLayoutGroup = &add("extension", *tree, 0).Add<VerticalLayoutGroup>();
    row._extendLayoutGroup->spacing = 10;
    for (float height : {140.0f, 60.0f, 130.0f}) add("part", row._extendLayoutGroup->Host(), height);
    row._extendLayoutGroup->Host().Child(1).SetActive(false);
    list._viewPort = viewport.Rectangle();
    list._content = &column;
    list._scrollRect = &scroll;
    list._listItem = &row;
    Object::Awaken(std::move(tree), canvas);
    list.Initialize();
  }
  Object& viewport = Element("viewport", canvas, {0, 0}, {400, 500});
  Rectangle& content = *Element("content", &viewport, {0, 0}, {400, 100}).Rectangle();
  FoldList& list = viewport.Add<FoldList>();
};

TEST_F(FoldListTest, ItTellsWhichRowsComeIntoSight) {
  list.SetList({1, 2, 3, 4, 5, 6, 7});
  EXPECT_TRUE(list.seen.empty());
  Loop::Frame();
  Loop::Frame();
  // Rows of 100 with gaps of 10 start at 0, 110, 220, 330 and 440, so five reach into the view of
  // 500; the sixth would start at 550.
  EXPECT_THAT(list.seen, ElementsAre("+0", "+1", "+2", "+3", "+4"));
  list.seen.clear();
  content.anchoredPosition.y = 100;
  Loop::Frame();
  // The view now runs from 100 to 600: row 0 ends exactly at 100 and counts as gone, and row 5 has
  // come in.
  EXPECT_THAT(list.seen, ElementsAre("-0", "+5"));
}

TEST_F(FoldListTest, ATapOpensARowAndScrollsItIntoSight) {
  list.SetList({1, 2, 3, 4});
  Loop::Frame();
  auto& last = list.RowAt(3);
  EXPECT_EQ(last.RectTransform().Height(), 100);
  Tap(last._button->Host());
  Loop::Run(0.1);
  EXPECT_GT(last.RectTransform().Height(), 100);
  Loop::Run(0.3);
  EXPECT_EQ(last.RectTransform().Height(), 290);
  EXPECT_EQ(last.opened, 1);
  // Three closed rows with their gaps take 330 and the open one 290. Those 620 are 120 more than
  // the view, so the content moves by that much to show the row's end.
  EXPECT_NEAR(content.anchoredPosition.y, 3 * 110 + 290 - 500, 0.5f);
  auto& first = list.RowAt(0);
  first.ToggleAnimationAsync().Forget();
  Loop::Run(0.1);
  // The second toggle comes while the row is still opening and must turn it back instead of
  // waiting or being lost.
  first.ToggleAnimationAsync().Forget();
  Loop::Run(0.5);
  EXPECT_EQ(first.RectTransform().Height(), 100) << "turned round on the way";
  EXPECT_FALSE(first._extendLayoutGroup->Host().ActiveSelf());
  // Opening and closing another row leaves this one open.
  EXPECT_TRUE(last.IsOpend());
}

}  // namespace
}  // namespace Tarsel
