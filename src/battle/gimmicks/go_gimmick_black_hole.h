#pragma once

#include "battle/gimmicks/gimmick_creator_base.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/gimmicks/push_field.h"

namespace Korvane {

class GoGimmickBlackHole;

class GimmickCreatorBlackHole final : public GimmickCreatorBase {
  COMPONENT(GimmickCreatorBlackHole, GimmickCreatorBase)
  SETTINGS((std::string, Prefab, "Common/Ingame/vfx_gimmick_blackhole_01"),  // its effect; empty for none
           (float, Radius, 5.0f), (E_Team, ApplyTeam, E_Team::Player), (int, Speed, 30),  // in tenths
           (float, RangePrefabScale, 1.0f))
 public:
  Task<Ptr<GoGimmickBase>> CreateGimmick(Ptr<Tilemap> tilemap) override;
  // For skills too. They initialise it themselves.
  Task<Ptr<GoGimmickBlackHole>> CreateBlackHole();
};

// Pulls the characters of one side to its middle, from the room's beginning until it is switched off.
class GoGimmickBlackHole final : public GoGimmickBase {
  COMPONENT(GoGimmickBlackHole, GoGimmickBase)
  SETTINGS((Ptr<SphereCollider>, _collider))
 public:
  Task<> InitializeAsync(Ptr<GimmickCreatorBlackHole> data);
  void DeActivate() override;

 private:
  std::string _prefabName;
  PushField _field{"GoGimmickBlackHole"};
  Subscription _pull;
  Ptr<Object> _mainEffect, _rangeEffect;
};

}  // namespace Korvane
