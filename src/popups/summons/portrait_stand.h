#pragma once

#include "ui/figures/character_spine_view.h"

namespace Korvane {

// The place of one hero's figure. The last wish counts.
class PortraitStand final : public Component {
  COMPONENT(PortraitStand, Component)
 public:
  // Placed as that scene wants it.
  Task<> ShowAsync(std::string figureName, E_Scene scene);
  void Clear();

 private:
  Ptr<UICharacterSpineView> _spineView;
  int _wish = 0;
};

}  // namespace Korvane
