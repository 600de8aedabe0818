#pragma once

#include "engine/ui/label.h"
#include "framework/presentation/carousel/carousel.h"
#include "framework/presentation/list/list_item_view_animation.h"
#include "framework/presentation/list/list_view.h"

// The least list and the least carousel, to try layouts with and to copy from.
namespace Tarsel {

struct testData {};

class testListViewItem : public ListItemViewAnimation<testData> {
  COMPONENT(testListViewItem, ListItemViewAnimation<testData>)
 public:
  void UpdateData(const testData&) override {}
};

// Fifty empty rows.
class testListView : public VerticalListView<testListViewItem, testData> {
  COMPONENT(testListView, VerticalListView<testListViewItem, testData>)
 protected:
  void OnStarted() override;
};

ENUM(E_Test, Home, Equip);

struct TestCarouselData {
  E_Test Test;
};

// Its look along the strip is a clip, shown at the moment that its place says.
class TestCarouselCell : public CarouselCell<TestCarouselData> {
  COMPONENT(TestCarouselCell, CarouselCell<TestCarouselData>)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation), (Ptr<Label>, _text))
 public:
  void UpdateContent(const TestCarouselData& data) override { _text->text = EnumName(data.Test); }
  void UpdatePosition(float position) override { Scrub(_animation, position); }
};

class TestCarousel : public Carousel<TestCarouselData, TestCarouselCell> {
  COMPONENT(TestCarousel, Carousel<TestCarouselData, TestCarouselCell>)
 public:
  bool isInit = false;

 protected:
  void OnInitilalize() override { isInit = true; }
};

}  // namespace Tarsel
