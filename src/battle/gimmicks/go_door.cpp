/*
 * Runs a door between rooms: it reports the player standing in it, shows what kind of room lies
 * behind, and opens or closes the passage. Initialize readies it for each room, closed and with
 * fresh subscriptions, and its task ends when the indicator is in place. OpenAsync and CloseAsync
 * switch the passage at once and then wait for the animation.
 */
#include "battle/gimmicks/go_door.h"

#include "battle/rules/collision_event_handler.h"
#include "battle/rules/field_indicator.h"
#include "common/sound/sound_extension.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(GoDoor);

Task<> GoDoor::Initialize(E_Direction4 direction, bool isBossRoom, bool isLastRoom) {
  Exit = direction;
  _isOpen = false;
  // Without this a door used again would report each touch once for every room it has served.
  _room.Clear();
  if (!_collisionEventHandler) _collisionEventHandler = GetOrAdd<CollisionEventHandler>();
  auto report = [this](const Ptr<Collider>& other) {
    if (other->Host().Tag() == Tag::Player) OnEnter.Publish(Exit);
  };
  _collisionEventHandler->OnEnterTrigger.Subscribe(report).AddTo(_room);
  _collisionEventHandler->OnStay().Subscribe(report).AddTo(_room);
  _animation = Get<AnimationClipPlayer>();
  if (_animation) {
    _animation->Pause();
    _animation->SetNormalizedTime(0);
  }
  // A last room shows its own effect only if the door has one; otherwise the boss or normal effect
  // is chosen as for other rooms.
  bool showsLast = isLastRoom && _doorEffectLastBoss;
  if (_doorEffectLastBoss) _doorEffectLastBoss->SetActive(showsLast);
  if (_doorEffectBoss) _doorEffectBoss->SetActive(!showsLast && isBossRoom);
  if (_doorEffectNormal) _doorEffectNormal->SetActive(!showsLast && !isBossRoom);
  return AddIndicator();
}

Task<> GoDoor::AddIndicator() {
  if (!_indicatorTarget) co_return;
  _indicator = _indicatorTarget->GetOrAdd<FieldIndicator>();
  _indicator->Initialize("DoorIndicator", 0, 0);
  // A door used again already has its marker, which is hidden here instead of being loaded a
  // second time.
  if (_nextDoor) co_return _nextDoor->SetActive(false);
  auto original = co_await AssetServices::Loader->LoadAsync<Template>("Effect/Common/Ingame/vfx_NextRoom");
  if (!original || !Alive()) co_return;
  _nextDoor = InstantiateHidden(*original, &Host());
  _nextDoor->SetLocalPosition({0, 0.5f, 0});
  _nextDoor->SetLocalAngles({-90, 0, 0});
  // The door may have been opened during the load, when SetEnable had no marker to show yet.
  _nextDoor->SetActive(_isOpen);
}

// Leaves `_isOpen` alone, so a caller can bar an open door for a while without it counting as
// closed.
void GoDoor::SetEnable(bool enable) {
  if (enable)
    _collisionEventHandler->Activate();
  else
    _collisionEventHandler->Deactivate();
  if (_doorBlocker) _doorBlocker->SetActive(!enable);
  if (_indicator) _indicator->Activate(enable);
  if (_nextDoor) _nextDoor->SetActive(enable);
}

Task<> GoDoor::OpenAsync() {
  _isOpen = true;
  SetEnable(true);
  bool alerts = _doorEffectBoss && _doorEffectBoss->ActiveSelf();
  SoundExtension::Play(alerts ? E_Se::Portal_Alert_Boss : E_Se::Portal_Room_Clear);
  if (_animation) co_await _animation->PlayAsync();
}

Task<> GoDoor::CloseAsync() {
  _isOpen = false;
  SetEnable(false);
  if (_animation) co_await _animation->PlayBackAsync();
}

// The indicator sits on the indicator target, so it is removed explicitly.
void GoDoor::OnDestroyed() {
  if (_indicator) _indicator->RemoveIndicator();
}

}  // namespace Korvane
