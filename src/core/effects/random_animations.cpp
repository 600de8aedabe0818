/*
 * Draws random values once, at creation: a start point and speed for a clip player, a speed alone
 * for an animator. Each frame the starter also checks whether its clip needs playing again.
 */
#include "core/effects/random_animations.h"

#include "engine/core/random.h"
#include "framework/presentation/animation/animation_clip_player.h"

namespace Korvane {

REGISTER_COMPONENT(AnimationRandomStarter);
REGISTER_COMPONENT(AnimatorSpeedRandomizer);

void AnimationRandomStarter::OnCreated() {
  _player = Get<AnimationClipPlayer>();
  if (!_player) return;
  _player->SetNormalizedTime(Random::Range(_startRangeMin, _startRangeMax));
  _player->SetSpeed(Random::Range(_randomSpeedMin, _randomSpeedMax));
  _player->Restart();
}

void AnimationRandomStarter::OnFrame() {
  if (!_loop || !_player || !_player->Clip()) return;
  // A clip that loops by itself never counts as ended, and is played again only if it has stopped.
  bool hasEnded = !_player->Clip()->Loop && _player->NormalizedTime() >= 1;
  if (hasEnded || !_player->IsPlaying()) _player->Play();
}

void AnimatorSpeedRandomizer::OnCreated() {
  if (_animator) _animator->speed = Random::Range(RandomMin, RandomMax);
}

}  // namespace Korvane
