/*
 * Builds the model of a character for views outside battle and lets a finger turn it.
 * CreateCharacter loads the template, makes a hidden instance and gives it its animation, and a
 * hero also his weapon and hat. It shares a counter with DestroyCharacter, by which a load that
 * ends late finds out that it is no longer wanted. A drag turns the model at once; letting go
 * leaves a spin that OnFrame applies until it has died down.
 */
#include "battle/views/character_stage.h"

#include "battle/characters/character_animation.h"
#include "battle/characters/character_attachers.h"
#include "battle/characters/go_character_base.h"
#include "engine/core/loop.h"
#include "engine/core/random.h"
#include "engine/core/smooth_damp.h"
#include "engine/physics/collider.h"
#include "engine/physics/rigid_body.h"
#include "engine/templates/template.h"
#include "framework/data/assets/asset_services.h"
#include "framework/presentation/widgets/pointer_streams.h"

namespace Korvane {

void CharacterStage::DeactivateNonCharacterChildren(Object& model) {
  for (auto& part : model.Children())
    if (part->Name() != "CharacterRoot") part->SetActive(false);
}

Task<bool> CharacterStage::CreateCharacter(Shared<DataCharacter> data) {
  // The first request gets 1 and the next one 2. When the first has loaded, 1 is no longer current
  // and it gives up before making a model.
  int wish = ++_wish;
  auto original = co_await AssetServices::Loader->LoadAsync<Template>(data->GetPrefabPath());
  if (!Alive() || wish != _wish) co_return false;
  // Comes after the check for outdated requests, so a missing template raises an error only for a
  // character that is still wanted.
  if (!original) throw MissingObject("The character " + data->GetPrefabPath());
  _character = InstantiateHidden(*original, _characterRoot.Get());
  _character->SetLocalPosition(glm::vec3(0));
  DeactivateNonCharacterChildren(*_character);
  if (auto* body = _character->Get<RigidBody>()) body->DestroyNow();

  if (auto hero = std::dynamic_pointer_cast<DataCharacterHero>(data)) {
    co_await DressAsync(hero);
  } else {
    AddAnimation(*_character);
    _character->SetLocalRotation({1, 0, 0, 0});
  }
  // Dressing a hero waits as well, and by now _character may be the model of another request.
  if (wish != _wish) co_return false;
  co_return Alive() && _character;
}

Task<> CharacterStage::DressAsync(Shared<DataCharacterHero> hero) {
  Ptr<Object> root = _character->Find("CharacterRoot");
  // A hero's animation sits on the first child of "CharacterRoot", that of pets and enemies on the
  // model itself.
  AddAnimation(root->Child(0));
  if (auto* collider = _character->Get<CapsuleCollider>()) collider->isTrigger = true;
  _weapon = &_character->GetOrAdd<CharacterWeaponAttacher>();
  // A local pointer, because during the wait for the weapon the field may be emptied or set to the
  // hat of another model.
  Ptr hat = _hat = &_character->GetOrAdd<CharacterHatAttacher>();
  co_await _weapon->InitializeAsync(hero->DataEquipWeapon, root);
  if (!hat) co_return;
  hat->Initialize(hero);
  // The first hat found is put on and ends the search.
  for (auto& equip : hero->Equips())
    if (equip->EquipType == E_EquipType::Hat) co_return co_await hat->EquipAsync(equip->Master->Prefab);
}

void CharacterStage::AddAnimation(Object& body) {
  _animation = &body.GetOrAdd<CharacterAnimation>();
  _animation->Initialize(&Host(), nullptr);
}

void CharacterStage::DestroyCharacter() {
  // Also turns away a load that is still under way, which would otherwise put its model on a stage
  // that was just cleared.
  ++_wish;
  _touches.Clear();
  _isDragging = false;
  _lastDrag = _spin = 0;
  if (_character) {
    _character->SetActive(false);
    _character->Destroy();
  }
  _character = nullptr;
  _animation = nullptr;
  _weapon = nullptr;
  _hat = nullptr;
}

void CharacterStage::ClearResources(bool clearAnimationResources) {
  if (auto* fighter = _character ? _character->Get<GoCharacterBase>() : nullptr)
    fighter->ClearResources(clearAnimationResources);
}

void CharacterStage::RunSpecialAnimation() {
  if (!_animation) return;
  if (Random::Range(0, 2) == 0)
    _animation->LobbySpecial1();
  else
    _animation->LobbySpecial2();
}

// ── Turning it ──

void CharacterStage::ListenTo(Component& touchBox) {
  auto& events = touchBox.GetOrAdd<EventTriggerHandler>();
  events.OnEventDrag()
      .Subscribe([this](const PointerEvent& event) {
        if (!IsDraggable) return;
        _isDragging = true;
        // Touching a character that is still spinning and dragging it stops the spin.
        _spin = 0;
        _lastDrag = event.delta.x;
        // A drag to the right turns by a negative angle: 10 pixels at a speed of 0.5 give -5
        // degrees.
        Turn(-event.delta.x * std::clamp(_draggingRotSpeed, 0.0f, 1.0f));
      })
      .AddTo(_touches);
  events.OnEventUp().Subscribe([this] { Release(); }).AddTo(_touches);
}

void CharacterStage::Release() {
  // Both values are reset before the check of IsDraggable, so a drag that was locked midway leaves
  // nothing behind for the next touch.
  bool wasDragged = std::exchange(_isDragging, false);
  float lastDrag = std::exchange(_lastDrag, 0);
  if (!IsDraggable) return;
  // A press without a drag in between counts as a tap. Otherwise the last movement becomes the
  // spin, so 8 pixels to the right start it at -8.
  if (wasDragged)
    _spin = -lastDrag;
  else
    RunSpecialAnimation();
  OnReleased(lastDrag);
}

void CharacterStage::Turn(float degrees) {
  if (_character) _character->SetAngles(_character->Angles() + glm::vec3(0, degrees, 0));
}

// A character that was let go turns on for about a second.
void CharacterStage::OnFrame() {
  constexpr float still = 0.01f;
  if (std::abs(_spin) < still) return;
  float speed = _spin;
  // The result is this frame's turn, while the speed that SmoothDamp has lowered on the way
  // becomes the spin of the next frame.
  Turn(SmoothDamp(_spin, 0.0f, speed, 1, Time::Delta()));
  _spin = speed;
}

}  // namespace Korvane
