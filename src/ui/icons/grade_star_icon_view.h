#pragma once

#include "engine/ui/image.h"
#include "ui/variants/ui_type_setting.h"

namespace Korvane {

// A row of stars for a grade.
class GradeStarIconView : public Component {
  COMPONENT(GradeStarIconView, Component)
  SETTINGS((std::vector<Ptr<Image>>, _stars, 5),
           (std::vector<AssetLink<Sprite>>,
            _star_Image))  // a full and an empty one; without them, empty stars hide
 public:
  // True when all are full.
  bool Initialize(int grade);
};

}  // namespace Korvane
