/*
 * Lets a part thrown off by a boss fly in an arc, lie on the ground and return to the boss to hurt
 * or heal it. Initialize runs the arc and opens the collider only on landing; a touch by the
 * player then starts MoveAttack, while MoveHeal is for the caller to start. Both go through
 * FlyBack, whose flag lets only the first of them through.
 */
#include "battle/gimmicks/go_bronze_gear_parts.h"

#include "battle/characters/go_character_enemy.h"
#include "battle/room/battle_time.h"
#include "battle/rules/a_star_path_move_helper.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/damage_parameter.h"
#include "framework/data/util/parabola_sampler.h"

namespace Korvane {

REGISTER_COMPONENT(GoBronzeGearParts);

void GoBronzeGearParts::Initialize(glm::vec3 targetPos, GoCharacterEnemy& parent, int damage) {
  _parent = parent;
  IsComplete = false;
  Host().SetPosition(parent.Position());
  // Off during the throw, so the player cannot send the part back before it has landed.
  _collisionEventHandler->Deactivate();
  _flight.Dispose();
  _flight =
      EveryStep().Subscribe([this, arc = ParabolaSampler(parent.Position(), targetPos, -50, 0.7f)]() mutable {
        float passed = BattleTime::GetDeltaTime(E_Team::Enemy);
        if (passed <= 0) return;  // it would count as landed where it was thrown
        auto place = arc.Sample(passed);
        // The arc may end below the floor within a step, so the height is set to 0 before the part
        // is placed.
        if (place.y <= 0) {
          place.y = 0;
          _flight.Dispose();
          _collisionEventHandler->Activate();
        }
        Host().SetPosition(place);
      });
  _flight.AddTo(*this);
  _touches.Dispose();
  _touches = _collisionEventHandler->OnEnterTrigger.Subscribe([this, damage](const Ptr<Collider>& other) {
    if (other->Host().Tag() == Tag::Player) MoveAttack(damage).Forget();
  });
  _touches.AddTo(*this);
}

Task<bool> GoBronzeGearParts::FlyBack(float moveSpeed) {
  // Set before the first wait, so a second caller gets false at once and neither hurts nor heals.
  if (IsMove) co_return false;
  IsMove = true;
  _flight.Dispose();
  _touches.Dispose();
  _collisionEventHandler->Deactivate();
  ChaseMoveHelper chase(Host(), {0, 1, 0}, moveSpeed, 5);
  // The goal is read anew each frame, as the boss may move. Part and boss may both vanish during a
  // wait, which is why they are tested again on return.
  while (Alive() && _parent && chase.Update(BattleTime::GetDeltaTime(E_Team::Enemy), _parent->Position()))
    co_await NextFrame();
  co_return Alive() && _parent;
}

Task<> GoBronzeGearParts::MoveAttack(int damage) {
  if (!co_await FlyBack(30)) co_return;
  _parent->DamageByOwnPart(std::make_shared<DamageParameter>(
      E_DamageType::Missile, damage, &Host(), 1.0f, DamageParameter::DamageCalculateType::PercentHp));
  Host().SetActive(false);
  IsComplete = true;
}

Task<> GoBronzeGearParts::MoveHeal(float rate) {
  if (!co_await FlyBack(10)) co_return;
  // A boss that is already dead gets no healing, but the part still disappears and counts as
  // complete.
  if (!_parent->IsDie()) _parent->HealByRate(rate, false);
  Host().SetActive(false);
  IsComplete = true;
}

}  // namespace Korvane
