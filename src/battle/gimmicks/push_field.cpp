/*
 * Keeps a list of the characters inside a collider and gives each an external velocity under the
 * field's key. Watch fills and thins the list through Enter and Leave, Push sets the speeds, and
 * Release ends both. Whoever drops out while still existing has the velocity under that key reset.
 */
#include "battle/gimmicks/push_field.h"

#include "battle/characters/go_character_base.h"
#include "battle/gimmicks/go_gimmick_base.h"
#include "battle/rules/collision_event_handler.h"

namespace Korvane {

void PushField::Watch(CollisionEventHandler& collider, E_Team applyTeam, bool stays) {
  _touches.Clear();
  (stays ? collider.OnStay() : collider.OnEnterTrigger)
      .Subscribe([this, applyTeam](const Ptr<Collider>& other) { Enter(other->Host(), applyTeam); })
      .AddTo(_touches);
  collider.OnExit.Subscribe([this](const Ptr<Collider>& other) { Leave(other->Host()); }).AddTo(_touches);
}

void PushField::Enter(const Object& object, E_Team applyTeam) {
  if (!GoGimmickBase::IsApply(applyTeam, object)) return;
  Ptr character = object.Get<GoCharacterBase>();
  // With `stays` the same character can be reported again and again; the search keeps it to one
  // entry.
  if (character && std::ranges::find(_characters, character) == _characters.end())
    _characters.push_back(character);
}

void PushField::Leave(const Object& object) {
  Ptr character = object.Get<GoCharacterBase>();
  if (character && std::erase(_characters, character) > 0) character->SetExternalVelocity(_key, {});
}

void PushField::Push(const std::function<glm::vec3(const GoCharacterBase&)>& speedOf) {
  std::erase_if(_characters, [&](auto& character) {
    if (!character) return true;
    // An inactive character gets zero speed before it is dropped, so no push is left on it.
    bool isActive = character->IsActive();
    character->SetExternalVelocity(_key, isActive ? speedOf(*character) : glm::vec3(0));
    return !isActive;
  });
}

void PushField::Release() {
  _touches.Clear();
  // The list is emptied before the calls, so whatever they set off finds nobody in it.
  for (auto& character : std::exchange(_characters, {}))
    if (character) character->SetExternalVelocity(_key, {});
}

}  // namespace Korvane
