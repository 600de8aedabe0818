/*
 * Small components that change a character's look: they swap objects or materials by index, switch
 * effects, keep a plane below the body and show numbered objects for a time. Their Initialize
 * first stores the character through the base class, then takes back what an earlier use of the
 * body may have left. After that they are driven by calls with an index, by the character's
 * visibility events or by frame hooks, which do nothing until a character is stored.
 */
#include "battle/characters/character_components.h"

#include "battle/characters/go_character_base.h"

namespace Korvane {

REGISTER_COMPONENT(CharacterComponentBase);
REGISTER_COMPONENT(CharacterAnimationGroupComponent);
REGISTER_COMPONENT(AnimationGameObjectChanger);
REGISTER_COMPONENT(AnimationMaterialChanger);
REGISTER_COMPONENT(CharacterComponentBronzeGearRunFx);
REGISTER_COMPONENT(CharacterComponentEyeFx);
REGISTER_COMPONENT(CharacterComponentGroundPlane);
REGISTER_COMPONENT(CharacterComponentObjectActivator);

void CharacterComponentBase::Initialize(GoCharacterBase& character) { _character = character; }

// ── Changers ──

void AnimationGameObjectChanger::Initialize(GoCharacterBase& character) {
  CharacterComponentBase::Initialize(character);
  OnGameObjectChange(0);
}

void AnimationGameObjectChanger::OnGameObjectChange(int index) {
  // Index 0 counts as shown from the start, so a first Initialize leaves the objects as the model
  // has them.
  if (index == _currentIndex) return;
  if (index < 0 || index >= static_cast<int>(_entities.size())) {
    LogError("AnimationGameObjectChanger : Invalid Setting.");
    return;
  }
  // Taken only after the range check: a bad index leaves the shown object and the stored index
  // alone.
  _currentIndex = index;
  for (auto& entity : _entities)
    if (entity) entity->SetActive(false);
  if (auto& shown = _entities[static_cast<size_t>(index)]) shown->SetActive(true);
}

void AnimationMaterialChanger::Initialize(GoCharacterBase& character) {
  CharacterComponentBase::Initialize(character);
  OnMaterialChange(0);
}

void AnimationMaterialChanger::OnMaterialChange(int index) {
  LogTrace("{} : OnMaterialChange => {}", Host().Name(), index);
  if (index == _currentIndex) {
    LogTrace("OnMaterialChange : Passing duplicate index");
    return;
  }
  // Taken before the range check, as each entity has a list of its own. With lists of 3 and 2
  // materials, index 2 changes the first entity and logs an error for the second.
  _currentIndex = index;
  for (auto& entity : _entities) {
    if (index < 0 || index >= static_cast<int>(entity.Materials.size())) {
      LogError("{} => Material index invalid : {}", Host().Name(), index);
      continue;
    }
    if (!entity.Renderer) continue;
    auto& worn = entity.Renderer->materials;
    // A negative target, or one past the end such as 5 of 2 materials, falls back to slot 0. An
    // empty list gets one slot, so that the write has a place.
    auto target = static_cast<size_t>(std::max(0, entity.TargetMaterialIndex));
    if (target >= worn.size()) target = 0;
    if (worn.empty()) worn.emplace_back();
    worn[target] = entity.Materials[static_cast<size_t>(index)];
  }
}

// ── Effects ──

void CharacterComponentBronzeGearRunFx::Initialize(GoCharacterBase& character) {
  CharacterComponentBase::Initialize(character);
  if (_fx) _fx->SetActive(false);
}

void CharacterComponentBronzeGearRunFx::OnCreated() {
  if (_fx) _fx->SetActive(false);
}

void CharacterComponentBronzeGearRunFx::OnFrame() {
  if (!_fx || !_character || _character->IsDie() || !_character->Animation()->IsRunning()) return;
  _fx->SetActive(_character->Animation()->GetMoveSpeed() > 1);
}

void CharacterComponentEyeFx::Initialize(GoCharacterBase& character) {
  CharacterComponentBase::Initialize(character);
  Hide();
}

void CharacterComponentEyeFx::SetShown(bool shown) {
  for (auto& effect : _effects)
    if (effect) effect->SetActive(shown);
}

// ── Ground plane ──

void CharacterComponentGroundPlane::Initialize(GoCharacterBase& character) {
  CharacterComponentBase::Initialize(character);
  Host().SetParent(&character.Host());
  // A fade from before would go on writing its alpha and might hide the plane at its end, so it is
  // killed before the full alpha is set.
  _tw.Kill();
  Host().SetActive(true);
  SetAlpha(1);
  // Without this a second Initialize would leave the old subscription fading the plane too.
  _visibility.Dispose();
  _visibility = character.OnVisibleCharacter.Subscribe([this](bool on) { Fade(on); });
  _visibility.AddTo(*this);
}

void CharacterComponentGroundPlane::Fade(bool on) {
  if (!_renderer) {
    Host().SetActive(on);
    return;
  }
  // A killed fade-out can't hide a plane that has just been turned on. The new fade starts at 0 or
  // 1, not at the alpha reached so far.
  _tw.Kill();
  if (on) Host().SetActive(true);
  _tw =
      Tween::Value(*this, on ? 0.0f : 1.0f, on ? 1.0f : 0.0f, 0.2f, [this](float alpha) { SetAlpha(alpha); });
  if (!on) _tw.OnComplete([this] { Host().SetActive(false); });
}

void CharacterComponentGroundPlane::OnLateFrame() {
  if (!_character) return;
  // As a child the plane would turn with the character, so its world rotation is reset after each
  // frame's movement.
  Host().SetPosition(_character->Position());
  Host().SetRotation({1, 0, 0, 0});
}

void CharacterComponentGroundPlane::SetAlpha(float alpha) {
  // The shader's value runs from -1 to 0: an alpha of 0.25 is set as -0.75.
  if (_renderer) _renderer->overrides.Set("_Tweak_transparency", alpha - 1);
}

// ── Activator ──

void CharacterComponentObjectActivator::Initialize(GoCharacterBase& character) {
  CharacterComponentBase::Initialize(character);
  Clear();
}

void CharacterComponentObjectActivator::Clear() {
  StopRoutines();
  // Recorded once only, because a later call may find scales that were multiplied meanwhile. A
  // missing object gets a 1 to keep both lists in step.
  if (_originalLocalScales.empty())
    for (auto& object : _objects)
      _originalLocalScales.push_back(object ? object->LocalScale() : glm::vec3(1));
  for (size_t i = 0; i < _objects.size(); ++i) {
    if (!_objects[i]) continue;
    _objects[i]->SetActive(false);
    _objects[i]->SetLocalScale(_originalLocalScales[i]);
  }
}

Object* CharacterComponentObjectActivator::GetObjectAtIndex(int index) const {
  if (index >= 0 && index < static_cast<int>(_objects.size()))
    return _objects[static_cast<size_t>(index)].Get();
  LogError("Object not found : {}", index);
  return nullptr;
}

void CharacterComponentObjectActivator::Set(int index, bool active) {
  if (auto* object = GetObjectAtIndex(index)) object->SetActive(active);
}

Routine CharacterComponentObjectActivator::SetLater(int index, bool active, float delayTime) {
  co_await Delay(delayTime);
  Set(index, active);
}

void CharacterComponentObjectActivator::SetActive(int index, bool active, float delayTime) {
  if (delayTime > 0)
    Start(SetLater(index, active, delayTime)).Forget();
  else
    Set(index, active);
}

// With a delay of 1 and a time of 3 the object appears after 1 and goes after 4.
Routine CharacterComponentObjectActivator::ShowFor(int index, float time, float delayTime) {
  co_await Delay(delayTime);
  Set(index, true);
  co_await Delay(time);
  Set(index, false);
}

void CharacterComponentObjectActivator::SetActiveWithAutoDeactivate(int index, float time, float delayTime) {
  Start(ShowFor(index, time, delayTime)).Forget();
}

void CharacterComponentObjectActivator::ApplyScaleMultiplier(int index, float scaleMultiplier) {
  // Multipliers don't add up: 2 and then 3 gives three times the first scale, not six.
  if (auto* object = GetObjectAtIndex(index))
    object->SetLocalScale(_originalLocalScales[static_cast<size_t>(index)] * scaleMultiplier);
}

}  // namespace Korvane
