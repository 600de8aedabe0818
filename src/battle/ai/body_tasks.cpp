/*
 * Tasks for a character's animations, sounds, body objects and collision layer. The animation
 * tasks last until their animation or delays are over, and end early when they are resumed after a
 * pause. The others are instant: they set something going and are done, so delayed sounds wait on
 * the battle's life, and what a later task must undo is kept on the blackboard.
 */
#include "battle/ai/tree_node.h"
#include "battle/characters/character_animation.h"
#include "battle/characters/character_components.h"
#include "battle/characters/go_character_enemy.h"
#include "battle/characters/go_character_hero.h"
#include "battle/room/battle_manager.h"
#include "core/sound/sound_manager.h"

// Animations, sounds and parts of the body.
namespace Korvane {
namespace {

struct NcSpecialAnimation final : ActionTask {
  MIXED_RECORD(NcSpecialAnimation)
  FIELDS((int, Index, 1))
 protected:
  void OnStarted() override { EndAfter(Character()->Animation()->SpecialAnimationAsync(Index)); }
  void OnResumed() override { End(); }
};
REGISTER_MIXED_RECORD(NcSpecialAnimation);

// One of its clips, by name.
struct NcPlayAnimationWithDefaultName final : ActionTask {
  MIXED_RECORD(NcPlayAnimationWithDefaultName)
  FIELDS((std::string, AnimationClipName), (float, AnimationSpeed, 1.0f), (float, StartDelay),
         (float, EndDelay))
 protected:
  void OnStarted() override { Play(Character()->Animation()).Forget(); }
  void OnResumed() override { End(); }
  void OnStopped() override {
    // Also undoes a run that was broken off halfway; without the reset to 1, AnimationSpeed would
    // stay on for the animations that follow.
    Character()->Animation()->ExitCustomAnimation();
    Character()->Animation()->SetAnimationSpeed(1);
  }

 private:
  Task<> Play(Ptr<CharacterAnimation> animation) {
    // The clip is set before the delay, so an empty or unknown name ends the task at once instead
    // of after StartDelay.
    if (AnimationClipName.empty() || !animation->SetCustomAnimation(AnimationClipName)) co_return End();
    co_await ThisRun().Delay(StartDelay);
    animation->SetAnimationSpeed(AnimationSpeed);
    animation->StartCustomAnimation();
    co_await ThisRun().Delay(EndDelay);
    End();
  }
};
REGISTER_MIXED_RECORD(NcPlayAnimationWithDefaultName);

struct NcActiveBodyObject final : InstantTask {
  MIXED_RECORD(NcActiveBodyObject)
  FIELDS((bool, Active, true), (int, BodyObjectIndex, 1), (float, StartDelay), (float, AutoDeactiveTime),
         (float, ScaleMultiplier, 1.0f))
 protected:
  void Do() override {
    auto* objects = Character()->Host().GetInChildren<CharacterComponentObjectActivator>(true);
    if (!objects) return LogError("CharacterComponentObjectActivator not found");
    if (!Active) return objects->Set(BodyObjectIndex - 1, false);
    // BodyObjectIndex counts from 1 and the activator from 0: 1 becomes 0, 3 becomes 2, and a 0 is
    // taken as the first as well.
    int index = std::max(0, BodyObjectIndex - 1);
    if (AutoDeactiveTime > 0)
      objects->SetActiveWithAutoDeactivate(index, AutoDeactiveTime, StartDelay);
    else
      objects->SetActive(index, true, StartDelay);
    if (ScaleMultiplier != 1) objects->ApplyScaleMultiplier(index, ScaleMultiplier);
  }
};
REGISTER_MIXED_RECORD(NcActiveBodyObject);

struct NcPlaySe final : InstantTask {
  MIXED_RECORD(NcPlaySe)
  FIELDS((std::string, SeName), (bool, IsLoop), (int, PlayCount, 1), (float, StarDelay),
         (float, InBetweenDelay, 1.0f))
 protected:
  void Do() override {
    // Not awaited, so the tree goes on at once while the sound waits and plays.
    if (!SeName.empty()) (IsLoop ? PlayLoop() : PlayTimes()).Forget();
  }

 private:
  Task<> PlayLoop() {
    auto& sound = SoundManager::Instance();
    if (sound.IsSePlaying(SeName)) sound.StopSe(SeName);
    float length = sound.GetSELength(SeName);
    auto room = BattleManager::Instance().Life();
    co_await room.Delay(StarDelay);
    sound.PlaySe(SeName);
    // The sound is played once in full before the loop with its gaps takes over: with a StarDelay
    // of 1 and a length of 2, the looping call comes after 3 seconds.
    co_await room.Delay(length);
    sound.PlaySe(SeName, {.isLoop = true, .delay = InBetweenDelay});
  }
  Task<> PlayTimes() {
    auto& sound = SoundManager::Instance();
    // Works as a switch: if the sound is still playing, this run only silences it. PlayLoop stops
    // it too, but then begins anew.
    if (sound.IsSePlaying(SeName)) {
      sound.StopSe(SeName);
      co_return;
    }
    auto room = BattleManager::Instance().Life();
    co_await room.Delay(StarDelay);
    // A sound that loops by itself is started once, whatever PlayCount says.
    int count = SoundManager::IsLoop(SeName) ? 1 : PlayCount;
    for (int i = 0; i < count; ++i) {
      sound.PlaySe(SeName);
      co_await room.Delay(InBetweenDelay);
    }
  }
};
REGISTER_MIXED_RECORD(NcPlaySe);

// Passes through the others of its side.
struct NcPassEnemy final : InstantTask {
  MIXED_RECORD(NcPassEnemy)
  FIELDS((bool, Enable, true))
 protected:
  void Do() override {
    // On the blackboard, because one task begins the passing and another ends it.
    constexpr const char* baseLayer = "PassEnemyBaseLayer";
    auto& body = Agent()->Host();
    if (Character()->Data->MoveType == E_MoveType::Fixed) return;  // it passes them anyway
    // Saved only while the body is on another layer, so enabling twice does not overwrite the
    // layer to go back to. Disabling without having enabled saves the present layer and sets it
    // again, which changes nothing.
    if (body.Layer() != Layer::EnemyFixed) Board().Set(baseLayer, static_cast<int>(body.Layer()));
    body.SetLayer(Enable ? Layer::EnemyFixed : static_cast<Layer>(Board().Get<int>(baseLayer)));
  }
};
REGISTER_MIXED_RECORD(NcPassEnemy);

}  // namespace
}  // namespace Korvane
