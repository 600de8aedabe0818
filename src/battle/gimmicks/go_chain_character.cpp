/*
 * Keeps a chain taut between two characters and hurts those who touch it. Initialize marks both
 * ends as chained and arms the hit box; each step then lays the lines from the parent and the
 * capsule from the target along the same level way. Once an end is gone or dying, Release frees
 * both characters and hides the chain.
 */
#include "battle/gimmicks/go_chain_character.h"

#include "battle/characters/go_character_base.h"
#include "battle/gimmicks/go_balrog_hook.h"
#include "battle/missiles/go_collision_attacker.h"
#include "battle/room/battle_time.h"
#include "battle/rules/directions.h"

namespace Korvane {

REGISTER_COMPONENT(GoChainCharacter);

void GoChainCharacter::Initialize(GoCharacterBase& parent, GoCharacterBase& target,
                                  std::shared_ptr<DamageParameter> damageParameter, int knockback,
                                  float colliderResetTime) {
  Host().SetActive(true);
  _parent = parent;
  _target = target;
  _colliderResetTime = colliderResetTime;
  _elapsed = 0;
  // Only the parent is given the chain itself; the target merely learns that it is chained.
  parent.SetChain(true, this);
  target.SetChain(true, nullptr);
  _hitBox->Initialize(std::move(damageParameter), knockback, [team = parent.MyTeam()](engine::Tag tag) {
    return BattleUtil::IsTargetTag(team, tag);
  });
  if (!_hitEffect.empty()) ListenToHits();
}

void GoChainCharacter::ListenToHits() {
  _hits.Dispose();
  // The effect arises on the chain at the point nearest to the victim, taken at height 1, and
  // faces from there towards the victim.
  _hits = _hitBox->OnHit().Subscribe([this](const Ptr<Collider>& other) {
    auto place = other->Host().Position();
    place.y = 1;
    auto point = _hitBox->Collider->ClosestPoint(place);
    BattleUtil::CreateEffectWithDirectionAsync(_hitEffect, point, place - point, 2).Forget();
  });
  _hits.AddTo(*this);
}

void GoChainCharacter::OnStep() {
  // Enemies who share their hit points fall with some left.
  auto holds = [](auto& end) { return end && !end->IsDie() && !end->IsInDieProcess(); };
  if (!holds(_parent) || !holds(_target)) {
    Release();
    return;
  }
  if (_root) _root->SetActive(_parent->IsActive() && _target->IsActive());
  auto from = _parent->Position(), to = _target->Position(), way = Level(to - from);
  Host().SetPosition({from.x, 1, from.z});
  Host().LookAt(Host().Position() + way);
  StretchLines(_lineRenderers, _posCount, glm::length(way));

  auto& box = _hitBox->Host();
  // The box sits at the target and looks back along the way, so its capsule stretches towards the
  // parent. For a way of 4 the height is 4 and the centre lies at 1.5, half a unit nearer the
  // target than the middle.
  box.SetPosition({to.x, 1, to.z});
  box.LookAt(box.Position() - way);
  if (auto* capsule = _hitBox->Get<CapsuleCollider>()) {
    capsule->height = glm::length(way);
    capsule->center = {0, 0, capsule->height * 0.5f - 0.5f};
  }
  if (_colliderResetTime <= 0) return;
  _elapsed += BattleTime::GetDeltaTime(_parent->MyTeam());
  if (_elapsed < _colliderResetTime) return;
  _elapsed = 0;
  _hitBox->ResetCollider();
}

void GoChainCharacter::Release() {
  // Both ends are emptied before either character is told, so a further Release finds nobody left
  // to free.
  for (auto& character : {std::exchange(_parent, nullptr), std::exchange(_target, nullptr)})
    if (character) character->SetChain(false, nullptr);
  if (Alive()) Host().SetActive(false);
}

}  // namespace Korvane
