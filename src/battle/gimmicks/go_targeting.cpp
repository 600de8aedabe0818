/*
 * Keeps a mark below one target at a time. Targeting attaches it, OnUpdate moves it along, and
 * Hide detaches it, also when the target dies or becomes inactive.
 */
#include "battle/gimmicks/go_targeting.h"

#include "battle/characters/go_character_base.h"
#include "engine/core/loop.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(GoTargeting);

bool GoTargeting::IsTargetActive(const BattleFieldObject& fieldObject) {
  auto* character = dynamic_cast<const GoCharacterBase*>(&fieldObject);
  // A dead character counts as gone even if its object is still there.
  return character ? !character->IsDie() && character->IsActive() : fieldObject.Host().ActiveInTree();
}

void GoTargeting::Targeting(BattleFieldObject* fieldObject) {
  if (!fieldObject || _marked == fieldObject || !IsTargetActive(*fieldObject)) return;
  _marked = fieldObject;
  FollowTarget();
  ShowTargetMark(static_cast<int>(fieldObject->TargetMarkSize));
  Host().SetActive(true);
  if (!_animation) return;
  // Auto battle lets go of its target for a moment after each blow.
  constexpr double moment = 0.1;  // seconds
  // The same target marked again within 0.1 seconds shows the finished mark at once instead of
  // playing the clip from its start.
  if (_left == fieldObject && Time::Now() - _leftAt < moment) return _animation->SetNormalizedTime(1);
  _animation->SetNormalizedTime(0);
  _tw.Kill();
  _tw = Tween::Value(*this, 0.0f, 1.0f, 0.25f, [this](float time) { _animation->SetNormalizedTime(time); });
}

void GoTargeting::FollowTarget() { Host().SetPosition(_marked->Position() - glm::vec3(0, 0.01f, 0)); }

// An index outside the list, such as -1, hides them all.
void GoTargeting::ShowTargetMark(int index) {
  for (int i = 0; i < static_cast<int>(_targetObjects.size()); ++i)
    if (auto& mark = _targetObjects[static_cast<size_t>(i)]) mark->SetActive(i == index);
}

void GoTargeting::OnUpdate() {
  if (_marked && IsTargetActive(*_marked))
    FollowTarget();
  else
    Hide();
}

void GoTargeting::Hide() {
  // A second call must not overwrite _left with the null that the first one put into _marked.
  if (!Host().ActiveSelf()) return;
  _left = std::exchange(_marked, nullptr);
  _leftAt = Time::Now();
  _tw.Kill();
  ShowTargetMark(-1);
  Host().SetActive(false);
}

}  // namespace Korvane
