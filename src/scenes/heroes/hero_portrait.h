#pragma once

#include "engine/anim/animator.h"
#include "scenes/heroes/hero_types.h"
#include "scenes/scene_kit.h"
#include "ui/figures/character_spine_view.h"

namespace Korvane {

// Base of the views that show one hero's large portrait, before a backdrop for its kind of weapon.
class HeroPortraitView : public Component {
  COMPONENT_BASE(HeroPortraitView, Component)
  SETTINGS((Ptr<Object>, _spineParent), (Ptr<UITypeSetting>, _bgTypeSetting), (Ptr<Animator>, _uiOffAnimator))
 public:
  // What the clips that turn the page say while nobody is seen.
  static constexpr std::string_view PageTurned = "OnLoadingLoop";

 protected:
  // A portrait that is there already stays. The last wish counts.
  Task<> ShowPortraitAsync(HeroScreens::HeroPtr hero, E_Scene scene);
  void EndChangeAnimation();

 private:
  Ptr<UICharacterSpineView> _spineView;
  int _wish = 0;
};

}  // namespace Korvane
