/*
 * Registers the sample views and sets the list up before handing it its rows.
 */
#include "app/workbench/sample_views.h"

namespace Tarsel {

REGISTER_COMPONENT(testListViewItem);
REGISTER_COMPONENT(testListView);
REGISTER_COMPONENT(TestCarouselCell);
REGISTER_COMPONENT(TestCarousel);

void testListView::OnStarted() {
  Initialize();
  SetList(std::vector<testData>(50));
}

}  // namespace Tarsel
