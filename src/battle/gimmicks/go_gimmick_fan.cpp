/*
 * Blows characters along a box in front of the fan while it is active. Initialize fixes wind,
 * reach and side; Activate hands the collision handler to the push field and subscribes a
 * per-frame Blow, which gives the field a push for each character by distance. Initialize has to
 * come first, since without a handler Activate does no more than show the effect.
 */
#include "battle/gimmicks/go_gimmick_fan.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/collision_event_handler.h"

namespace Korvane {

REGISTER_COMPONENT(GimmickCreatorFan);
REGISTER_COMPONENT(GoGimmickFan);

Task<Ptr<GoGimmickBase>> GimmickCreatorFan::CreateGimmick(Ptr<Tilemap>) {
  auto fan = co_await Make<GoGimmickFan>("Prefabs/GoGimmickFan");
  fan->Initialize(Direction, Speed, Length, ApplyTeam);
  co_return fan;
}

void GoGimmickFan::Initialize(E_Direction4 direction, int speed, int length, E_Team applyTeam) {
  _collisionEventHandler = Get<Korvane::CollisionEventHandler>();
  if (!_collisionEventHandler) {
    LogError("CollisionEventHandler not found");
    return;
  }
  _applyTeam = applyTeam;
  // At least 1, because Blow divides by it.
  _length = static_cast<float>(std::max(length, 1));
  _wind = ConvertWorldVector(direction) * (static_cast<float>(speed) * 0.1f);
  if (auto* box = Get<BoxCollider>()) {
    // The box starts half a unit behind the origin: a length of 5 gives centre 2 and a reach from
    // -0.5 to 4.5.
    box->size = {1, 1, _length};
    box->center = {0, 0, _length * 0.5f - 0.5f};
  }
  if (_fx) _fx->SetLocalScale({1, 1, _length / 9});
  Host().LookAt(Position() + ConvertWorldVector(direction));
  if (auto* tilt = Host().GetInChildren<BattleFieldObjectStatic>()) tilt->UpdateRotation();
}

void GoGimmickFan::Activate() {
  if (_fx) _fx->SetActive(true);
  if (!_collisionEventHandler) return;
  _field.Watch(*_collisionEventHandler, _applyTeam, false);
  // A second activation must not leave two Blow subscriptions running.
  _blowing.Dispose();
  _blowing = EveryFrame().Subscribe([this] { Blow(); });
  _blowing.AddTo(*this);
}

void GoGimmickFan::Blow() {
  if (!BattleManager::IsExist() || !BattleManager::Instance()->IsGameStarted) return;
  _field.Push([this](const GoCharacterBase& character) {
    // With a length of 5, a character 1 unit off gets 0.8 of the wind; from 2.5 units on the floor
    // of 0.5 holds.
    float part = glm::distance(Position(), character.Position()) / _length;
    return _wind * std::max(1 - std::min(part, 1.0f), 0.5f);
  });
}

void GoGimmickFan::DeActivate() {
  GoGimmickBase::DeActivate();
  _blowing.Dispose();
  _field.Release();
  if (_fx) _fx->SetActive(false);
  if (_animator) _animator->SetTrigger("Stop");
}

}  // namespace Korvane
