/*
 * Fills lists with numbers and checks which rows are in view, where they stand and which calls
 * they get as the content scrolls, grows or is filled again. Make wires a viewport, its content
 * and a template row into a list and initializes it. Seen then works out from the rectangles, not
 * from the list's own account, which records are in view. Rows write their callbacks into one
 * shared record, which reaches them as the context given to Initialize and takes lines only while
 * it is switched on.
 */
#include "framework/presentation/list/list_view.h"

#include "engine/input/double_tap.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "support/allocations.h"
#include "support/interface_test.h"

namespace Tarsel {
namespace {

using testing::ElementsAre;

struct Calls {
  std::vector<std::string> lines;
  bool on = false;
};

class TestRow : public ListItemViewBase<int, Calls*> {
  COMPONENT(TestRow, ListItemViewBase<int, Calls*>)
 public:
  int shown = -1;
  void UpdateData(const int& data) override {
    shown = data;
    Note("data");
  }
  void OnCreated(const int& data, int index) override {
    shown = data;
    Note("created");
  }
  void OnUpdated(int first) override { Note("updated from " + std::to_string(first)); }
  void OnPlayAnimation() override { Note("play"); }

 private:
  void Note(const std::string& what) {
    // Without a context there is nowhere to write, and while recording is off the calls of the
    // setup stay out of what a test compares.
    if (Context && Context->on) Context->lines.push_back(what + " " + std::to_string(shown));
  }
};
REGISTER_COMPONENT(TestRow);

class TestList : public VerticalListView<TestRow, int, Calls*> {
  COMPONENT(TestList, VerticalListView<TestRow, int, Calls*>)
 public:
  using RecyclingList::LastListElement;
  const std::vector<Ptr<TestRow>>& Rows() const { return _listItemViewList; }
};
REGISTER_COMPONENT(TestList);

class TestStrip : public HorizontalListView<TestRow, int, Calls*> {
  COMPONENT(TestStrip, HorizontalListView<TestRow, int, Calls*>)
 public:
  const std::vector<Ptr<TestRow>>& Rows() const { return _listItemViewList; }
};
REGISTER_COMPONENT(TestStrip);

// Each value equals its index, so the data a row shows also tells its place in the list.
std::vector<int> Numbers(int count) {
  std::vector<int> numbers(static_cast<size_t>(count));
  std::iota(numbers.begin(), numbers.end(), 0);
  return numbers;
}

class ListViewTest : public InterfaceTest {
 protected:
  template <class List>
  List& Make(glm::vec2 viewSize, glm::vec2 rowSize, float spacing) {
    viewport.Rectangle()->SetSize(viewSize);
    // With anchors and pivot at the top left, anchoredPosition is the scroll offset: y grows as a
    // list moves up, x falls as a strip moves left.
    content.anchorMin = content.anchorMax = content.pivot = {0, 1};
    content.anchoredPosition = {0, 0};
    row.Host().Rectangle()->SetSize(rowSize);
    auto& list = viewport.Add<List>();
    list._viewPort = viewport.Rectangle();
    list._contentRectTransform = &content;
    list._scrollRect = &scroll;
    list._listItem = &row;
    list._spacing = {spacing, spacing};
    scroll.content = &content;
    list.Initialize(&calls);
    return list;
  }
  // The data of the rows that lie at least partly in the viewport, in order of their places.
  template <class List>
  std::vector<int> Seen(const List& list) {
    auto view = viewport.Rectangle()->LocalBox();
    // Keyed by ID, so the result follows the order of places however the pool of rows is arranged.
    std::map<int, std::pair<int, bool>> seen;
    for (auto& shownRow : list.Rows()) {
      if (!shownRow->Host().ActiveInTree()) continue;
      auto box = shownRow->Host().Rectangle()->LocalBox();
      auto low = glm::vec2(viewport.ToLocal(shownRow->Host().ToWorld({box.min, 0})));
      auto high = glm::vec2(viewport.ToLocal(shownRow->Host().ToWorld({box.max, 0})));
      // A row that merely touches the edge does not count, so a view of 1000 holds ten rows of 100
      // and not an eleventh.
      if (low.x < view.max.x && high.x > view.min.x && low.y < view.max.y && high.y > view.min.y) {
        EXPECT_EQ(shownRow->Host().Name(), std::to_string(shownRow->ID));
        seen[shownRow->ID] = {shownRow->shown, true};
      }
    }
    std::vector<int> data;
    for (auto& [id, entry] : seen) data.push_back(entry.first);
    return data;
  }
  static std::vector<int> Range(int from, int to) {
    std::vector<int> range;
    for (int i = from; i < to; ++i) range.push_back(i);
    return range;
  }

  Object& viewport = Element("viewport", canvas);
  ScrollView& scroll = viewport.Add<ScrollView>();
  Rectangle& content = *Element("content", &viewport).Rectangle();
  TestRow& row = Element("row", &content.Host()).Add<TestRow>();
  Calls calls;
};

TEST_F(ListViewTest, AListThatGrowsWithTheWindowIsFull) {
  auto& list = Make<TestList>({100, 200}, {100, 50}, 0);
  list.SetList(Numbers(30));
  calls.on = true;
  for (glm::vec2 size : {glm::vec2(100, 600), glm::vec2(200, 300), glm::vec2(100, 200)}) {
    viewport.Rectangle()->SetSize(size);
    Loop::Frame();
    // 5000 is the area of one row of 100 by 50: the first size shows 12 in one column, the second
    // 12 in two columns, the third 4.
    EXPECT_EQ(Seen(list), Range(0, static_cast<int>(size.x * size.y / 5000)));
  }
  auto played = std::ranges::count_if(calls.lines, [](auto& line) { return line.starts_with("play"); });
  // The ten fit a pool of two lines more than the view holds: 6 rows before recording began, 14 at
  // a height of 600, then 16 in two columns of 8 lines, so 8 + 2. The smaller view at the end
  // needs none.
  EXPECT_EQ(played, 10) << "only new rows come in";
}

TEST_F(ListViewTest, TenThousandRowsScrollWithAFewObjectsAndWithoutAllocating) {
  auto& list = Make<TestList>({400, 1000}, {400, 90}, 10);
  Allocations filling;
  list.SetList(Numbers(10'000));
  // Filling has to allocate wherever allocations are counted at all; this shows that the zero
  // expected below means something there.
  EXPECT_EQ(filling.Count() > 0, Allocations::AreCounted);
  // A row of 90 and its gap of 10 take 100, so ten fill the view of 1000 and two more wait outside
  // it.
  EXPECT_EQ(list.GetListItemCount(), 12);
  EXPECT_EQ(Seen(list), Range(0, 10));
  int objects = Living::Count();
  scroll.SetVelocity({0, 3000});
  // Some scrolling comes before the count starts, so that what is allocated only on first use is
  // not counted.
  Loop::Run(0.1);
  Allocations allocations;
  // 200 steps of 37 make 7400, or 74 rows. The velocity can add to that, so the top row is worked
  // out below from where the content really stands.
  for (int frame = 0; frame < 200; ++frame) {
    content.anchoredPosition.y += 37;
    Loop::Frame();
  }
  EXPECT_EQ(allocations.Count(), 0);
  EXPECT_EQ(Living::Count(), objects);
  int top = static_cast<int>(content.anchoredPosition.y / 100);
  EXPECT_GT(top, 70);
  EXPECT_EQ(Seen(list).front(), top);
  scroll.SetVerticalPosition(0);
  Loop::Frame();
  EXPECT_EQ(Seen(list).back(), 9999);
  EXPECT_EQ(list.GetListItemCount(), 12);
}

TEST_F(ListViewTest, RowsHearWhatHappensInOrder) {
  auto& list = Make<TestList>({400, 100}, {400, 100}, 0);
  calls.on = true;
  list.SetList({7, 8});
  // Each stage runs through the rows before the next begins, so both rows have their data by the
  // time the first OnUpdated comes.
  EXPECT_THAT(calls.lines, ElementsAre("created 7", "created 8", "data 7", "data 8", "updated from 0 7",
                                       "updated from 0 8", "play 7", "play 8"));
  calls.lines.clear();
  list.SetList({9});
  // One record is left, yet the pool still holds the row of 8: it gets no data but is told to
  // play, with its old number.
  EXPECT_THAT(calls.lines, ElementsAre("data 9", "updated from 0 9", "play 9", "play 8"));
  calls.lines.clear();
  list.SetList({1}, 0, false);
  // With false as the third argument the row is created anew, and the old row of 8 is not heard
  // any more.
  EXPECT_THAT(calls.lines, ElementsAre("created 1", "data 1", "updated from 0 1", "play 1"));
  list.SetList(Numbers(50));
  list.Initialize(&calls);
  calls.lines.clear();
  // At 130 the view of 100 reaches over records 1 and 2. Record 0 is out of sight, so its row is
  // free to take record 3.
  content.anchoredPosition.y = 130;
  Loop::Frame();
  EXPECT_THAT(calls.lines, ElementsAre("data 3")) << "only the one that comes into reach, and once";
}

TEST_F(ListViewTest, AFingerThatRestsOnARowWhileAnotherScrollsClicksNoOtherRow) {
  auto& list = Make<TestList>({400, 400}, {400, 100}, 0);
  list.SetList(Numbers(50));
  std::vector<int> clicked;
  // The lambda reads shown at the moment of the click, so a click on a reused row would tell its
  // new record.
  for (auto& row : list.Rows())
    row->Host().Add<Button>().Clicks().Subscribe([&, row = row.Get()] { clicked.push_back(row->shown); });
  auto resting = CenterOf(list.Rows()[1]->Host()), low = CenterOf(list.Rows()[3]->Host());
  Pointer(Kind::PointerDown, resting, 1);
  auto rowsMade = static_cast<float>(list.GetListItemCount());
  // Each drag covers half the height of the pool, so two of them turn it round once. With six rows
  // that is 2 * 300, and the row under the resting finger shows 7 instead of 1.
  auto high = low + glm::vec2(0, rowsMade * 50);
  for (int i = 0; i < 2; ++i) {
    Drag(low, high, 10, false);
    Loop::Run(1);  // it stops before it leaves
    Pointer(Kind::PointerUp, high);
  }
  EXPECT_NEAR(content.anchoredPosition.y, rowsMade * 100, 20) << "the same object is under the finger again";
  Pointer(Kind::PointerUp, resting, 1);
  EXPECT_THAT(clicked, testing::IsEmpty());
}

TEST_F(ListViewTest, ATapMeantForARowDoesNotReachTheOneThatHasTakenItsPlace) {
  auto& list = Make<TestList>({400, 1000}, {400, 100}, 0);
  list.SetList({1, 2, 3, 4});
  std::vector<int> claimed;
  auto& first = *list.Rows()[0];
  // Claiming takes the first record away while its click is still being handled, so the same row
  // then stands in the same place with 2.
  first.Host().Add<Button>().Clicks().Subscribe([&] {
    claimed.push_back(first.shown);
    list.SetList({2, 3, 4});
  });
  auto place = CenterOf(first.Host());
  auto tapAgain = [&] {
    DoubleTap::PostSecondPress(place);
    Loop::Frame();
    Pointer(Kind::PointerUp, place);
  };
  Tap(place);
  tapAgain();
  EXPECT_THAT(claimed, ElementsAre(1));
  tapAgain();  // who taps on and on means it
  EXPECT_THAT(claimed, ElementsAre(1, 2));

  Pointer(Kind::PointerDown, place);
  // The press was meant for 2, but by the release the row shows 3, so no click may come of it.
  list.SetList({3, 4});  // a reply has come
  Pointer(Kind::PointerUp, place);
  EXPECT_THAT(claimed, ElementsAre(1, 2));
}

TEST_F(ListViewTest, AGridFillsLineByLine) {
  auto& list = Make<TestList>({1000, 1000}, {180, 180}, 20);
  list.SetList(Numbers(12));
  // Five rows of 180 with four gaps of 20 need 980 of the 1000, so twelve records take three
  // lines; the last line has no gap below it.
  EXPECT_EQ(content.Size(), glm::vec2(1000, 2 * 200 + 180)) << "up to the last row";
  auto& eighth = *list.Rows()[7];
  EXPECT_EQ(eighth.Place().anchoredPosition, glm::vec2(400 + 90, -200 - 90));
  list.SetList(Numbers(500), 123);
  // Five lines of five are in view and two more lines are spare, which makes 35.
  EXPECT_EQ(list.GetListItemCount(), 35);
  Loop::Frame();
  EXPECT_THAT(Seen(list), testing::Contains(123));
  EXPECT_EQ(Seen(list).size(), 25u);
}

TEST_F(ListViewTest, ItScrollsToARecordAndRedrawsWhereItStands) {
  auto& list = Make<TestList>({400, 1000}, {400, 100}, 0);
  list.SetList(Numbers(100));
  list.UpdateSelection(42, {.Mode = ScrollSnapMode::TopLeft});
  EXPECT_EQ(Seen(list), Range(42, 52));
  list.UpdateSelection(45);
  EXPECT_EQ(Seen(list), Range(42, 52)) << "it is seen already";
  // Without a mode the list moves no further than it must: 52 is the first record below the view,
  // so one row is enough.
  list.UpdateSelection(52);
  EXPECT_EQ(Seen(list), Range(43, 53));
  // A record above the view becomes the first one seen.
  list.UpdateSelection(10);
  EXPECT_EQ(Seen(list), Range(10, 20));
  list.UpdateSelection(99, {.Mode = ScrollSnapMode::TopLeft});
  Loop::Frame();
  EXPECT_EQ(Seen(list).back(), 99);
  EXPECT_EQ(Seen(list).size(), 10u) << "there is no gap at the end";

  // This scroll takes several frames and passes some ninety records; rows must be refilled on the
  // way, not just at its end.
  list.UpdateSelection(0, {ScrollSnapMode::TopLeft, 0.1f, Ease::Linear});
  for (int i = 0; i < 10; ++i) {
    EXPECT_GE(Seen(list).size(), 10u) << "nothing is blank on the way";
    Loop::Frame();
  }
  EXPECT_EQ(Seen(list), Range(0, 10));
}

TEST_F(ListViewTest, RowsBesideATallHeaderStayUntilTheyAreOutOfSight) {
  auto& list = Make<TestList>({400, 1000}, {400, 100}, 0);
  list._headerItems = {Element("header", &content.Host(), {0, 0}, {400, 800}).Rectangle()};
  // The header was set after Make had initialized the list, so Initialize runs once more to take
  // it in.
  list.Initialize(&calls);
  list.SetList(Numbers(100));
  // The header takes 800 of the 1000 and leaves room for two rows. Scrolled by 700, its last 100
  // are still in view, with nine rows below.
  EXPECT_EQ(Seen(list), Range(0, 2));
  content.anchoredPosition.y = 700;
  Loop::Frame();
  EXPECT_EQ(Seen(list), Range(0, 9));
}

TEST_F(ListViewTest, ReversedEmptyAndGrowingLists) {
  auto& list = Make<TestList>({400, 300}, {400, 100}, 0);
  auto& message = Element("message", canvas);
  list._emptyMessage = &message;
  list.SetList({});
  EXPECT_TRUE(message.ActiveSelf());
  EXPECT_TRUE(list.IsActiveAndStartAnimation());
  list.AddList({1, 2});
  EXPECT_FALSE(message.ActiveSelf());
  EXPECT_THAT(Seen(list), ElementsAre(1, 2));
  list.AddList({3});
  EXPECT_THAT(Seen(list), ElementsAre(1, 2, 3));
  list._isReverse = true;
  list.SetList({1, 2});
  // Seen goes by ID, so the reversal shows in the data: the newest record has the lowest ID.
  EXPECT_THAT(Seen(list), ElementsAre(2, 1));
  list.AddList({3});
  EXPECT_THAT(Seen(list), ElementsAre(3, 2, 1));
}

TEST_F(ListViewTest, AStripScrollsSideways) {
  auto& strip = Make<TestStrip>({1000, 410}, {180, 180}, 20);
  strip.SetList(Numbers(60));
  // A height of 410 holds two rows, which need 380, but not three, which need 580. Five columns of
  // two make ten.
  EXPECT_EQ(Seen(strip), Range(0, 10)) << "two rows";
  EXPECT_EQ(strip.Rows()[3]->Place().anchoredPosition, glm::vec2(200 + 90, -200 - 90));
  content.anchoredPosition.x = -2000;
  Loop::Frame();
  EXPECT_EQ(Seen(strip), Range(20, 30));
  strip.UpdateViews();
  EXPECT_EQ(Seen(strip), Range(20, 30));
  strip.UpdateSelection(31);
  // Record 31 stands in column 15, just right of the view, so the strip moves by one column, which
  // is two records.
  EXPECT_EQ(Seen(strip), Range(22, 32));
  strip.UpdateSelection(5, {.Mode = ScrollSnapMode::TopLeft});
  // Records 4 and 5 share column 2, so bringing 5 to the left edge shows 4 first.
  EXPECT_EQ(Seen(strip), Range(4, 14));
}

TEST_F(ListViewTest, AStripThatFitsItsViewportIsCentred) {
  auto& strip = Make<TestStrip>({1000, 100}, {100, 100}, 0);
  strip._isCenterAndLeft = true;
  strip.SetList(Numbers(3));
  EXPECT_NEAR(CenterOf(strip.Rows()[1]->Host()).x, CenterOf(viewport).x, 0.01);
}

TEST_F(ListViewTest, RowsThatJoinThePoolInFrontShowTheirRecordsInOrder) {
  auto& list = Make<TestList>({400, 1000}, {400, 90}, 10);
  list.SetList({0, 1});
  // Kept as a Ptr of its own, since AddList changes the vector it comes from.
  auto first = list.Rows().front();
  list.AddList({2, 3}, true);
  // With true the two new rows go in front, so the former first is now at index 2; what is seen
  // must still run from 0 to 3.
  EXPECT_EQ(list.Rows()[2], first);
  EXPECT_EQ(Seen(list), Range(0, 4));
  EXPECT_EQ(list.LastListElement()->Host().Name(), "3");
}

}  // namespace
}  // namespace Tarsel
