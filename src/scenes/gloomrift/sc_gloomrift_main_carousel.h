#pragma once

#include "framework/presentation/carousel/carousel.h"
#include "ui/variants/ui_type_setting.h"
#include "userdata/worlds/user_world_info_model.h"

namespace Korvane {

struct CarouselData {
  Shared<UserWorldInfoModel> WorldInfo;  // the first world of a group
};

// A group of worlds on the floor select.
class ScGloomriftMainCarouselItem final : public CarouselCell<CarouselData> {
  COMPONENT(ScGloomriftMainCarouselItem, CarouselCell<CarouselData>)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation),  // how it moves through the view
           (Ptr<UITypeSetting>, _lockTypeSetting),  // open, locked
           (Ptr<Label>, _floorNum), (Ptr<Label>, _floorName), (Ptr<Image>, _worldIcon),
           (Ptr<Button>, _button), (std::vector<Ptr<UITypeSetting>>, _difficultySettings))
 public:
  void UpdateContent(const CarouselData& data) override;
  void UpdatePosition(float position) override { Scrub(_animation, position); }

 protected:
  void OnCreated() override;

 private:
  ScopedSubscription _difficultyChanges;
};

class ScGloomriftMainCarousel final : public Carousel<CarouselData, ScGloomriftMainCarouselItem> {
  using Base = Carousel<CarouselData, ScGloomriftMainCarouselItem>;
  COMPONENT(ScGloomriftMainCarousel, Base)
 public:
  // Stands at the group of that world at once.
  void Show(const std::vector<Shared<UserWorldInfoModel>>& worlds, const WorldMaster& selected);
};

}  // namespace Korvane
