#pragma once

#include "battle/rules/battle_field_object.h"
#include "engine/anim/tween.h"

namespace Tarsel {
class AnimationClipPlayer;
}

namespace Korvane {

// The mark below what the hero aims at.
class GoTargeting final : public BattleFieldObject {
  COMPONENT(GoTargeting, BattleFieldObject)
  SETTINGS((Ptr<AnimationClipPlayer>, _animation),
           (std::vector<Ptr<Object>>, _targetObjects, 3))  // by the target's size
 public:
  // Shows it at another target; nothing happens for one that is gone.
  void Targeting(BattleFieldObject* fieldObject);
  void Hide();

 protected:
  void OnUpdate() override;

 private:
  static bool IsTargetActive(const BattleFieldObject& fieldObject);
  void ShowTargetMark(int index);
  void FollowTarget();

  Ptr<BattleFieldObject> _marked;
  Ptr<BattleFieldObject> _left;  // whom it marked last, until that second
  double _leftAt = 0;
  Tween _tw;
};

}  // namespace Korvane
