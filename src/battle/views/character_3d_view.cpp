#include "battle/views/character_3d_view.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/character_attachers.h"
#include "data/characters/data_character_enemy.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/smooth_damp.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/widgets/pointer_streams.h"

namespace Korvane {

REGISTER_COMPONENT(Character3DView);

Task<> Character3DView::InitializeAsync(std::shared_ptr<DataCharacter> data, Ptr<Component> touchBox,
                                        bool isRun, bool isSwap) {
  RemoveCharacter();
  _isRun = isRun;
  if (!_rootPlace) _rootPlace = _characterRoot->LocalPosition();
  auto original = co_await AssetServices::Loader->LoadAsync<Template>(data->GetPrefabPath());
  if (!Alive()) co_return;
  if (!original) throw MissingObject("The character " + data->GetPrefabPath());
  _character = InstantiateHidden(*original, _characterRoot.Get());
  _character->SetLocalPosition(glm::vec3(0));
  // What it needs only in battle.
  for (auto& part : _character->Children())
    if (part->Name() != "CharacterRoot") part->SetActive(false);
  if (auto* body = _character->Get<RigidBody>()) body->DestroyNow();

  if (auto hero = std::dynamic_pointer_cast<DataCharacterHero>(data)) {
    co_await PrepareHeroAsync(hero);
  } else {
    AddAnimation(*_character);
    _character->SetLocalRotation({1, 0, 0, 0});
    if (auto* enemy = dynamic_cast<DataCharacterEnemy*>(data.get())) {
      _characterRoot->SetLocalPosition(*_rootPlace + glm::vec3(0, enemy->Master->PosY, 0));
      _characterRoot->SetLocalScale(enemy->Master->CameraScale);
    }
  }
  co_await EndOfFrame();
  if (!Alive() || !_character) co_return;
  _character->SetActive(true);
  OnActivated();
  if (!touchBox) co_return;
  ListenTo(*touchBox);
  ActiveCamTween(true);
  if (isSwap) _animation->LobbySwap_Trigger();
  if (!_shadowAnim) co_return;
  _shadowAnim->Host().SetActive(true);
  _shadowAnim->Restart();
}

Task<> Character3DView::PrepareHeroAsync(std::shared_ptr<DataCharacterHero> data) {
  Ptr<Object> root = _character->Find("CharacterRoot");
  AddAnimation(root->Child(0));
  if (auto* collider = _character->Get<CapsuleCollider>()) collider->isTrigger = true;
  _weapon = &_character->GetOrAdd<CharacterWeaponAttacher>();
  co_await _weapon->InitializeAsync(data->DataEquipWeapon, root);
  if (data->DataEquipWeapon && _animation) WeaponAnimation(data->DataEquipWeapon->WeaponType);
  if (!_character) co_return;
  auto& hats = _character->GetOrAdd<CharacterHatAttacher>();
  hats.Initialize(data);
  for (auto& equip : data->Equips())
    if (equip->EquipType == E_EquipType::Hat) co_return co_await hats.EquipAsync(equip->Master->Prefab);
}

void Character3DView::AddAnimation(Object& body) {
  _animation = &body.GetOrAdd<CharacterAnimation>();
  _animation->Initialize(&Host(), nullptr);
}

void Character3DView::RemoveCharacter() {
  _touches.Clear();
  _spin = 0;
  if (_character) _character->Destroy();
  _character = nullptr;
}

// ── What it does ──

// While it is hidden an animator forgets what it was told.
void Character3DView::OnActivated() { _isRun ? RunAnimation() : LobbyIdle(); }

void Character3DView::LobbyIdle() {
  if (_animation) _animation->LobbyIdle();
}
void Character3DView::RunAnimation() {
  if (_animation) _animation->Run();
}
void Character3DView::LobbySwapAnimation() {
  if (_animation) _animation->LobbySwap();
}
void Character3DView::RunSpecialAnimation() {
  if (_animation) Random::Range(0, 2) == 0 ? _animation->LobbySpecial1() : _animation->LobbySpecial2();
}
void Character3DView::WeaponAnimation(E_WeaponType weaponType) {
  if (_animation) _animation->SetWeaponAnimation_Idle(weaponType).Forget();
}

Task<> Character3DView::UpdateWeapon(std::shared_ptr<DataCharacterHero> data) {
  ActiveCamTween(false);
  if (_animation && data->DataEquipWeapon)
    co_await _animation->SetWeaponAnimation_Idle(data->DataEquipWeapon->WeaponType);
  if (_weapon) _weapon->ChangeAsync(data->DataEquipWeapon).Forget();
}

void Character3DView::ActiveCamTween(bool isOn) {
  if (!_camTween) return;
  _camTween->SetEnabled(isOn);
  if (!isOn) _camTween->Host().SetLocalPosition(_defaultCamPos);
}

// ── Turning it ──

void Character3DView::ListenTo(Component& touchBox) {
  auto& events = touchBox.GetOrAdd<EventTriggerHandler>();
  _lastDrag = 0;
  events.OnEventDrag()
      .Subscribe([this](const PointerEvent& event) {
        if (!IsDraggable) return;
        _isDragging = true;
        _lastDrag = event.delta.x;
        Turn(-event.delta.x * std::clamp(_draggingRotSpeed, 0.0f, 1.0f));
      })
      .AddTo(_touches);
  events.OnEventDragEnd()
      .Subscribe([this] {
        if (_isDragging) _spin = -_lastDrag;
        _lastDrag = 0;
      })
      .AddTo(_touches);
  events.OnEventUp()
      .Subscribe([this] {
        if (!IsDraggable) return;
        if (!_isDragging) RunSpecialAnimation();
        _isDragging = false;
      })
      .AddTo(_touches);
}

void Character3DView::Turn(float degrees) {
  if (_character) _character->SetAngles(_character->Angles() + glm::vec3(0, degrees, 0));
}

// It turns on for about a second.
void Character3DView::OnFrame() {
  constexpr float still = 0.01f;
  if (std::abs(_spin) < still) return;
  float speed = _spin;
  Turn(SmoothDamp(_spin, 0.0f, speed, 1, Time::Delta()));
  _spin = speed;
}

}  // namespace Korvane
