/*
 * Moves a hook from a boss to its target and then drags the target back. Initialize stores both
 * ends, OnStep lets the rope grow with the progress and pulls once it has reached full length, and
 * Release undoes the pull and hides the hook. It releases itself as soon as either end is gone,
 * dead or inactive.
 */
#include "battle/gimmicks/go_balrog_hook.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_time.h"
#include "battle/rules/directions.h"

namespace Korvane {

REGISTER_COMPONENT(GoBalrogHook);

namespace {
const std::string pull = "GoBalrogHook";
}

void StretchLines(const std::vector<Ptr<LineRenderer>>& lines, int count, float length) {
  // At least two points are needed, as the spacing divides by count - 1. Three points over a
  // length of 4 lie at 0, 2 and 4.
  count = std::max(count, 2);
  for (auto& line : lines) {
    if (!line) continue;
    line->inWorld = false;
    line->points.resize(static_cast<size_t>(count));
    for (int i = 0; i < count; ++i)
      line->points[static_cast<size_t>(i)] = {0, 0,
                                              length * static_cast<float>(i) / static_cast<float>(count - 1)};
  }
}

void GoBalrogHook::Initialize(GoCharacterBase& parent, BattleFieldObject& target, float speedRate,
                              float gravityPower) {
  Host().SetActive(true);
  _parent = parent;
  _hooked = target;
  _speedRate = speedRate;
  _gravityPower = gravityPower;
  _progress = 0;
}

void GoBalrogHook::OnStep() {
  // With both ends empty the hook is idle; with only one empty it must still be released below.
  if (!_parent && !_hooked) return;
  auto* victim = dynamic_cast<GoCharacterBase*>(_hooked.Get());
  bool isOver = !_parent || _parent->IsDie() || !_parent->IsActive() || !_hooked ||
                (victim && (victim->IsDie() || !victim->IsActive()));
  if (isOver) {
    Release();
    return;
  }
  _progress += BattleTime::GetDeltaTime(_parent->MyTeam()) * _speedRate;
  auto from = _parent->Position();
  auto way = Level(_hooked->Position() - from) * std::min(_progress, 1.0f);
  Host().SetPosition({from.x, 1, from.z});
  Host().LookAt(Host().Position() + way);
  // `way` points from the boss to the target, so the negative factor pulls back towards the boss.
  // A power of 30 gives a speed of 3.
  if (_progress >= 1) _hooked->SetExternalVelocity(pull, UnitOf(way) * (_gravityPower * -0.1f));
  StretchLines(_lineRenderers, _posCount, glm::length(way));
  if (_tip) _tip->SetLocalPosition({0, 0, glm::length(way)});
}

void GoBalrogHook::Release() {
  if (_hooked) _hooked->SetExternalVelocity(pull, {});
  _hooked = nullptr;
  _parent = nullptr;
  if (Alive()) Host().SetActive(false);
}

}  // namespace Korvane
