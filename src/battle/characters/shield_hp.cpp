/*
 * Points are kept as a fraction that hits lower at once and a per-frame subscription raises again
 * after a pause. Initialize sets the numbers before Start subscribes. A shield broken by a hit
 * keeps its subscription, idle, so Recovery sets it going again, while ForceRemove ends it.
 */
#include "battle/characters/shield_hp.h"

#include "battle/characters/go_character_base.h"
#include "battle/room/battle_time.h"
#include "framework/data/util/mathf_ext.h"

namespace Korvane {

ShieldHp::ShieldHp(GoCharacterBase& parent) : _parent(parent) {}

int ShieldHp::Current() const { return MathfExt::RoundUpToInt(_current); }

void ShieldHp::Initialize(int maxHp, float regenSpeed, float regenWaitTime) {
  _maxHp = maxHp;
  _regenSpeed = regenSpeed;
  _regenDelayTime = regenWaitTime;
  _isBroken = false;
  _current = static_cast<float>(maxHp);
}

void ShieldHp::Start() {
  // Drops the former subscription, so a second Start doesn't regenerate twice a frame.
  Stop();
  if (_maxHp == 0) return;
  _regeneration = EveryFrame().Subscribe([this] { Regenerate(); });
  _regeneration.AddTo(_parent->Life());
  PublishHp();
}

int ShieldHp::Damaged(int damage) {
  if (_maxHp == 0 || _isBroken) return damage;
  // Also a hit that the shield outlasts starts the wait over.
  _curDelayTime = 0;
  _current -= static_cast<float>(damage);
  if (_current > 0) {
    PublishHp();
    return 0;
  }
  _isBroken = true;
  _current = 0;
  OnBreakShield.Publish();
  return 0;
}

void ShieldHp::Regenerate() {
  if (_isBroken) return;
  float whole = static_cast<float>(_maxHp);
  // Listeners hear of a whole shield in every frame.
  if (_current >= whole) OnUpdateHp.Publish(1);
  // With a wait of 2 and a speed of 5, frames of 0.1 seconds first fill the wait, then add 0.5
  // points each.
  float delta = BattleTime::GetDeltaTime(_parent->MyTeam());
  if (_regenDelayTime > _curDelayTime)
    _curDelayTime += delta;
  else
    _current = std::min(_current + delta * _regenSpeed, whole);
}

void ShieldHp::ForceBreak() {
  // Whoever hears of a break finds the shield broken.
  _isBroken = true;
  _current = 0;
  OnBreakShield.Publish();
  ForceRemove();
}

void ShieldHp::ForceRemove() {
  _current = 0;
  _isBroken = true;
  OnUpdateHp.Publish(0);
  Stop();
}

void ShieldHp::Recovery(float rate) {
  if (_maxHp == 0) return;
  float whole = static_cast<float>(_maxHp);
  _isBroken = false;
  // Of 100 points, 30 left and a rate of 0.5 give 80.
  _current = std::min(_current + static_cast<float>(MathfExt::RoundUpToInt(whole * rate)), whole);
  PublishHp();
}

}  // namespace Korvane
