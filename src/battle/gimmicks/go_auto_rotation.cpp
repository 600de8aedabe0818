/*
 * Carries a ring of objects around a target, turning the host and setting the objects at even
 * angles in its local space. Initialize fixes their order and starts a step subscription, which
 * ends once none of them is active. The radius glides between its two limits, steered by one flag
 * that the hero's input or a caller sets.
 */
#include "battle/gimmicks/go_auto_rotation.h"

#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/directions.h"

namespace Korvane {

REGISTER_COMPONENT(GoAutoRotation);

void GoAutoRotation::Initialize(Object* target, const std::vector<Ptr<Object>>& objects, Orbit orbit) {
  _target = target;
  _orbit = orbit;
  _currentRadius = 0;
  // The first of each name, then the second of each, and so on.
  std::vector<std::vector<Ptr<Object>>> groups;
  for (auto& object : objects) {
    auto group =
        std::ranges::find(groups, object->Name(), [](auto& g) -> const std::string& { return g[0]->Name(); });
    (group == groups.end() ? groups.emplace_back() : *group).push_back(object);
  }
  _objects.clear();
  // With A1, A2 and B1 the order becomes A1, B1, A2. Each object is in exactly one group, so the
  // loop ends when all are placed.
  for (size_t i = 0; _objects.size() < objects.size(); ++i)
    for (auto& group : groups)
      if (i < group.size()) _objects.push_back(group[i]);
  for (auto& object : _objects) object->SetParent(&Host());
  _update.Dispose();
  _update = EveryStep().Subscribe([this] { Update(); });
  _update.AddTo(*this);
  Update();  // else they are seen in the middle of the room until the next step
}

void GoAutoRotation::Update() {
  if (!_target) return;
  auto battle = BattleManager::Instance();
  // Before a battle has started the whole ring is hidden and stands still.
  bool isWaiting = battle && !battle->IsGameStarted && battle->IsBattleMode();
  Host().SetActive(!isWaiting);
  if (isWaiting) return;
  float delta = Time::Delta();
  Host().SetRotation(glm::angleAxis(glm::radians(delta * _orbit.RotationSpeed), glm::vec3(0, 1, 0)) *
                     Host().Rotation());
  // Each step covers a share of what is left to the goal: with a delta of 0.1 and a speed of 0.5
  // that is 5%. The clamp keeps a long step from overshooting.
  _currentRadius +=
      ((_isRadiusUp ? 1.0f : 0.0f) - _currentRadius) * std::clamp(delta * _orbit.RadiusSpeed, 0.0f, 1.0f);
  float radius =
      _orbit.RadiusMin + (_orbit.RadiusMax - _orbit.RadiusMin) * std::clamp(_currentRadius, 0.0f, 1.0f);
  bool isAnyActive = false;
  for (size_t i = 0; i < _objects.size(); ++i) {
    auto* object = _objects[i].Get();
    if (!object) continue;
    // The slot comes from the index, so four objects stand at 0, 90, 180 and 270 degrees, and one
    // that is gone leaves its gap.
    float angle = 360.0f / static_cast<float>(_objects.size()) * static_cast<float>(i);
    object->SetLocalPosition(Turned({0, 0, radius}, angle));
    // Twice the position less the centre is a point just as far beyond the object, straight
    // outward.
    if (_orbit.LookOutward) object->LookAt(object->Position() * 2.0f - Host().Position());
    isAnyActive |= object->ActiveSelf();
  }
  Host().SetPosition(_target->Position() + glm::vec3(0, 1, 0));
  if (!isAnyActive) _update.Dispose();
}

void GoAutoRotation::SetDependencyHero(IHeroController& controller, GoCharacterHero& hero) {
  _target = hero.Host();
  // Otherwise the former hero's controller would go on steering the radius.
  _controls.Clear();
  controller.OnInput.Subscribe([this] { _isRadiusUp = true; }).AddTo(_controls);
  controller.OnRelease.Subscribe([this] { _isRadiusUp = false; }).AddTo(_controls);
}

}  // namespace Korvane
