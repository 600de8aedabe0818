/*
 * Runs a dog around a closed path and reports when the player touches it. Initialize starts the
 * run, the dust and the bark; two seconds later a touch begins to count. PlayIdle halts the run
 * and ResumeWalkingAsync takes it up again, while HideAsync ends it for good. They also switch the
 * handler, off for the halt and on again with the run.
 */
#include "battle/gimmicks/go_pomeranian.h"

#include "battle/characters/go_character_hero.h"
#include "battle/party/player_manager.h"
#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "battle/rules/collision_event_handler.h"
#include "battle/stage/stage_manager.h"
#include "common/sound/sound_extension.h"
#include "core/sound/sound_manager.h"
#include "engine/core/random.h"
#include "engine/navigation/navigation_grid.h"
#include "engine/sound/sound_source.h"

namespace Korvane {

REGISTER_COMPONENT(GoPomeranian);

namespace {

GoCharacterHero* ChasingHero() {
  auto battle = BattleManager::Instance();
  return battle && battle->PlayerManager ? battle->PlayerManager->ControlHero() : nullptr;
}

}  // namespace

void GoPomeranian::Initialize() {
  _eventHandler->Deactivate();
  _eventHandler->OnEnterTrigger
      .Subscribe([this](const Ptr<engine::Collider>& other) {
        if (other->Host().Tag() == Tag::Player) OnEnter.Publish(other);
      })
      .AddTo(*this);
  StartWalking().Forget();
  Interval(0.24)
      .Subscribe([this] {
        if (showDust)
          BattleUtil::CreateEffectAsync("Common/PC/vfx_pc_common_walk_01", _targetObject->Position(), 2)
              .Forget();
      })
      .AddTo(*this);
  SoundExtension::Play(E_Se::Event_Trial_Bark_1);
  _audioDispose = EveryFrame().Subscribe([this] { Bark(); });
  _audioDispose.AddTo(*this);
}

void GoPomeranian::Run(bool isRunning) {
  showDust = isRunning;
  if (!_animator) return;
  _animator->SetBool("IsRun", isRunning);
  _animator->speed = isRunning ? 2.75f : 1;
}

Task<> GoPomeranian::StartWalking() {
  auto& body = *_targetObject;
  body.SetPosition({-1.5f, 0, -5});
  auto somewhere = [](float left, float right, float back, float front) {
    float x = Random::Range(left, right);
    return glm::vec3(x, 0, Random::Range(back, front));
  };
  std::vector<glm::vec3> points{body.Position(), {1.5f, 0, -4.7f}};
  // Three random points make each dog's round a little different. The first and last points of the
  // list are the same, which closes the loop.
  points.push_back(somewhere(2, 3, -8.5f, -7.5f));
  points.push_back(somewhere(-0.5f, 0.5f, -11, -10));
  points.push_back(somewhere(-3, -2, -8.5f, -7.5f));
  points.push_back(body.Position());
  _meetingPlace = &Object::Create("MeetingPlace", &Host());
  _meetingPlace->SetPosition(body.Position());
  // The stage gets the start of the round as a place to reach; HideAsync destroys it again.
  BattleManager::Instance()->Stage->PlacesToReach.push_back(_meetingPlace);
  walkingTween = Tween::Path(body, SmoothPath(points, 0.5f), 4, PathKind::CatmullRom, false, true)
                     .SetEase(Ease::Linear)
                     .SetLoops(-1);
  Run(true);
  co_await Delay(2);
  // The dog may be gone after the wait.
  if (Alive()) _eventHandler->Activate();
}

// It is heard from where it is.
void GoPomeranian::Bark() {
  auto name = EnumName(E_Se::Event_Trial_Bark_1);
  for (auto* source : SoundManager::Instance().GetSeAudioSources())
    if (source->clip && source->clip->Name() == name) AdjustBark(source);
}

void GoPomeranian::AdjustBark(SoundSource* source) {
  auto* hero = ChasingHero();
  if (!hero || !source) return;
  // Full volume within 1 unit, falling evenly to a fifth at 6 and beyond: at 3.5 the part is 0.5
  // and the factor 0.6.
  float part = std::clamp((glm::distance(Position(), hero->Position()) - 1) / 5, 0.0f, 1.0f);
  source->volume = SoundManager::Instance().GetSeVolume() * (1 - 0.8f * part);
}

void GoPomeranian::PlayIdle() {
  _eventHandler->Deactivate();
  walkingTween.Pause();
  // Remembered before the dog turns to the hero, so that it can turn back before the path goes on.
  _walkingRotation = _targetObject->Angles();
  if (auto* hero = ChasingHero()) _targetObject->LookAt(hero->Position());
  Run(false);
}

Task<> GoPomeranian::ResumeWalkingAsync() {
  co_await Tween::LocalRotate(*_targetObject, _walkingRotation, 0.6f);
  if (!Alive()) co_return;
  walkingTween.Resume();
  Run(true);
  _eventHandler->Activate();
}

Task<> GoPomeranian::HideAsync() {
  _eventHandler->Deactivate();
  if (_meetingPlace) _meetingPlace->Destroy();
  // Ended before the body shrinks, so that it vanishes on the spot.
  walkingTween.Kill();
  _audioDispose.Dispose();
  co_await Tween::Scale(*_targetObject, 0.0f, 1.2f);
  if (_rootObject) _rootObject->SetActive(false);
}

}  // namespace Korvane
