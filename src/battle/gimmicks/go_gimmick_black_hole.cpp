/*
 * Creates black holes and drags characters towards their middle. The creator makes the prefab and
 * waits for its set-up, which sizes the collider, lets the push field watch it and subscribes the
 * pull to the steps, and then loads the effects. DeActivate undoes this: it releases the field,
 * ends the pull and swaps the effects for a closing one.
 */
#include "battle/gimmicks/go_gimmick_black_hole.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/rules/directions.h"

namespace Korvane {

REGISTER_COMPONENT(GimmickCreatorBlackHole);
REGISTER_COMPONENT(GoGimmickBlackHole);

Task<Ptr<GoGimmickBase>> GimmickCreatorBlackHole::CreateGimmick(Ptr<Tilemap>) {
  co_return co_await CreateBlackHole();
}

Task<Ptr<GoGimmickBlackHole>> GimmickCreatorBlackHole::CreateBlackHole() {
  auto blackHole = co_await Make<GoGimmickBlackHole>("Prefabs/GoGimmickBlackHole");
  co_await blackHole->InitializeAsync(*this);
  co_return blackHole;
}

// The pull is in place before the first wait, so it doesn't depend on the effects. Without a
// collision handler nothing is set up.
Task<> GoGimmickBlackHole::InitializeAsync(Ptr<GimmickCreatorBlackHole> data) {
  auto* handler = Get<Korvane::CollisionEventHandler>();
  if (!handler) {
    LogError("CollisionEventHandler not found");
    co_return;
  }
  if (_collider) _collider->radius = data->Radius;
  Host().LookAt(Position() + data->DirectionVector());
  _field.Watch(*handler, data->ApplyTeam, true);
  // Speed is in tenths: 30 becomes 3.
  _pull = EveryStep().Subscribe([this, speed = static_cast<float>(data->Speed) * 0.1f] {
    if (!BattleManager::IsExist() || !BattleManager::Instance()->IsGameStarted) return;
    _field.Push([this, speed](const GoCharacterBase& character) {
      auto way = Position() - character.Position();
      // Within 0.15 of the middle the pull stops, as the direction would flip there with each
      // small overshoot.
      return character.IgnorePulling || glm::length(way) <= 0.15f ? glm::vec3(0) : UnitOf(way) * speed;
    });
  });
  _pull.AddTo(*this);

  _prefabName = data->Prefab;
  if (_prefabName.empty()) co_return;
  float rangeScale = data->RangePrefabScale;
  _mainEffect = co_await BattleUtil::CreateEffectAsync(_prefabName, Position(), 0, Host());
  _rangeEffect = co_await BattleUtil::CreateEffectAsync(_prefabName + "_range", Position(), 0, Host());
  if (_rangeEffect) _rangeEffect->SetLocalScale(rangeScale);
}

void GoGimmickBlackHole::DeActivate() {
  GoGimmickBase::DeActivate();
  _field.Release();
  _pull.Dispose();
  for (auto& effect : {_mainEffect, _rangeEffect})
    if (effect) effect->SetActive(false);
  if (!_prefabName.empty())
    BattleUtil::CreateEffectAsync(_prefabName + "_end", Position(), 3, Host()).Forget();
}

}  // namespace Korvane
