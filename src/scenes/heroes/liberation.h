#pragma once

#include "engine/anim/animator.h"
#include "scenes/heroes/hero_types.h"
#include "scenes/scene_kit.h"

namespace Korvane {

// What a hero becomes one grade up, and the pieces of it that this takes.
struct LiberationModel {
  void UpdateTarget(HeroScreens::HeroPtr target);
  bool IsAffordable() const { return NextCharacter && Stock >= Cost; }

  HeroScreens::HeroPtr TargetCharacter;
  HeroScreens::HeroPtr NextCharacter;  // null at the highest grade, and where the tables name no price
  int Stock = 0;
  int Cost = 0;
};

// The page that shows a hero before and after.
class CharacterTabViewLiberation final : public Component {
  COMPONENT(CharacterTabViewLiberation, Component)
  SETTINGS((Ptr<GradeStarIconView>, _preStars), (Ptr<GradeStarIconView>, _postStars), (Ptr<Label>, _txtPreBP),
           (Ptr<Label>, _txtPostBP), (Ptr<Label>, _txtPreMaxLv), (Ptr<Label>, _txtPostMaxLv),
           (Ptr<Image>, _imgFragment), (Ptr<Label>, _txtStock), (Ptr<Label>, _txtCost),
           (Color, _increaseColor), (Color, _invalidColor), (Color, _validColor),
           (Ptr<UIButton>, btnPerformLiberation),
           (Ptr<Animator>, _animator))  // "Up" shows the next grade, "Max" that there is none
 public:
  // Only its animation waits until the page is seen.
  Task<> RefreshUi(LiberationModel liberation);
};

}  // namespace Korvane
