/*
 * Wires up two sample views by hand and checks what they build. The list needs its viewport,
 * content, scroll view and item set before the first frame, while the carousel is initialized and
 * given its data by direct calls.
 */
#include "app/workbench/sample_views.h"

#include "support/interface_test.h"

namespace Tarsel {
namespace {

using SampleViewsTest = InterfaceTest;

TEST_F(SampleViewsTest, TheListFillsItself) {
  auto& viewport = Element("viewport", canvas);
  auto& content = *Element("content", &viewport).Rectangle();
  auto& scroll = viewport.Add<ScrollView>();
  viewport.Rectangle()->SetSize({100, 300});
  content.anchorMin = content.anchorMax = content.pivot = {0, 1};
  auto& list = viewport.Add<testListView>();
  list._viewPort = viewport.Rectangle();
  list._contentRectTransform = scroll.content = &content;
  list._scrollRect = &scroll;
  list._listItem = Element("sample", &content.Host()).Add<testListViewItem>();
  Loop::Frame();
  EXPECT_GE(list.GetListItemCount(), 3);
  // The content is made at least 5000 units high, though the viewport shows only 300 of them at a
  // time.
  EXPECT_GE(content.Height(), 50 * 100);
}

TEST_F(SampleViewsTest, TheCarouselNamesItsItems) {
  auto& sample = Element("sample", canvas).Add<TestCarousel>();
  sample._cellBase = Element("cell", &sample.Host()).Add<TestCarouselCell>();
  sample._cellBase->_text = sample._cellBase->Host().Add<Label>();
  sample.Initialize();
  // Index 1 is selected, so the selected cell is named after the second entry.
  sample.UpdateData({{E_Test::Home}, {E_Test::Equip}}, 1, true);
  EXPECT_TRUE(sample.isInit);
  EXPECT_EQ(sample.SelectedCellObject()->_text->text, "Equip");
}

}  // namespace
}  // namespace Tarsel
