/*
 * Poses a UI animator, a figure and two effects from the value of one slider. On each frame
 * AnimationController reads the slider, scrubs the clips while the UI animator is in the control
 * state, and fires Next once the slider reaches its end. The operations set triggers that move the
 * animators between states, and _control carries over frames whether the figure follows the
 * slider. AniControlToSlider is the plain variant: it plays two fixed states at the slider's value
 * and has no triggers.
 */
#include "ui/animation/animation_controller.h"

#include "engine/core/log.h"
#include "engine/core/loop.h"
#include "engine/draw/particle_system.h"

namespace Korvane {

REGISTER_COMPONENT(AnimationController);
REGISTER_COMPONENT(AniControlToSlider);

namespace {

ParticleSystem* ParticlesOf(const Ptr<Object>& object) {
  return object ? object->Get<ParticleSystem>() : nullptr;
}

}  // namespace

// Reset runs this again, so it may hold only steps that can be repeated.
void AnimationController::OnCreated() {
  ShowRarity();
  if (slider) slider->SetNormalized(0);
  if (vfx) vfx->SetActive(false);
  if (vfx2) vfx2->SetActive(false);
  if (auto* particles = ParticlesOf(vfx)) particles->Stop();
}

void AnimationController::ShowRarity() {
  for (auto& animator : {spine, uiAnimation})
    if (animator) animator->SetInt("Rarity", rarity);
}

void AnimationController::Trigger(const std::string& name) {
  for (auto& animator : {uiAnimation, spine})
    if (animator) animator->SetTrigger(name);
}

void AnimationController::NextTrigger() {
  LogTrace("Next");
  Trigger("Next");
}

void AnimationController::SceneIn() {
  LogTrace("SceneIn");
  Trigger("SceneIn");
}

void AnimationController::OnceMore() {
  LogTrace("Once more");
  ShowOnceAsync().Forget();
}

Task<> AnimationController::ShowOnceAsync() {
  if (!uiAnimation) co_return;
  uiAnimation->SetBool("ShowOnce", true);
  uiAnimation->SetTrigger("Next");
  // The flag stays up for a tenth of a second and is then lowered, so it counts for this one Next.
  // The animator can be gone after the wait, hence the second test.
  co_await Delay(0.1);
  if (uiAnimation) uiAnimation->SetBool("ShowOnce", false);
}

void AnimationController::SkipResult() {
  LogTrace("Result");
  _control = false;
  if (!uiAnimation) return;
  uiAnimation->SetBool("ShowOnce", false);
  uiAnimation->SetTrigger("Result");
}

void AnimationController::Reset() {
  LogTrace("Reset");
  OnCreated();
  for (auto& animator : {uiAnimation, spine})
    if (animator) animator->Rebind();
  // OnCreated set the rarity before the rebind; this sets it on the rebound animators.
  ShowRarity();
}

void AnimationController::OnFrame() {
  if (!slider || !uiAnimation) return;
  float value = slider->Normalized();
  bool isStart = value < 0.1f;
  if (auto* particles = ParticlesOf(vfx); particles && isStart) particles->Stop();
  if (vfx && !isStart) vfx->SetActive(true);
  if (vfx2) vfx2->SetActive(!isStart);

  if (uiAnimation->IsInState(controlAnimationName)) {
    // At 0.4 the clips are posed at 0.4; at 1 control ends and Next is set, again on each frame
    // until the state is left.
    _control = value < 1;
    if (_control) {
      uiAnimation->Play(controlAnimationName, 0, value);
      for (auto* particles : {ParticlesOf(vfx), ParticlesOf(vfx2)})
        if (particles) particles->Simulate(value);
    } else {
      NextTrigger();
    }
  }
  // Outside the control state _control keeps its last value, so the figure goes on following the
  // slider until the end is reached or SkipResult clears it.
  if (_control && spine) spine->Play(controlSpineAniName, 1, value);
}

void AniControlToSlider::OnFrame() {
  if (!slider) return;
  if (mainAnimation) mainAnimation->Play("Scene_Summons_Control", 0, slider->value);
  if (spine) spine->Play("Move", 1, slider->value);
}

}  // namespace Korvane
