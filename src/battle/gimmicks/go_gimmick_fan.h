#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/push_field.h"
#include "engine/anim/animator.h"

namespace Korvane {

class GimmickCreatorFan final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorFan, GimmickCreatorBase)
  SETTINGS((int, Length, 5),                                        // cells
           (E_Team, ApplyTeam, E_Team::Player), (int, Speed, 500))  // tenths of a unit a second
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
};

// Blows characters of one side away, the stronger the nearer they are.
class GoGimmickFan final : public GoGimmickBase {
  COMPONENT(GoGimmickFan, GoGimmickBase)
  SETTINGS((Ptr<Object>, _fx), (Ptr<Animator>, _animator))
 public:
  void Initialize(E_Direction4 direction, int speed, int length, E_Team applyTeam);
  using GoGimmickBase::Initialize;
  void Activate() override;
  void DeActivate() override;

 private:
  void Blow();

  glm::vec3 _wind{0};
  float _length = 1;
  E_Team _applyTeam = E_Team::Player;
  PushField _field{"GoGimmickFan"};
  Subscription _blowing;
};

}  // namespace Korvane
