#pragma once

#include "engine/anim/animator.h"
#include "engine/ui/slider.h"
#include "framework/framework.h"

namespace Korvane {

// Lets the player move through the presentation of a summon with a slider, whose end goes on to the result.
class AnimationController : public Component {
  COMPONENT(AnimationController, Component)
  SETTINGS((Ptr<Animator>, uiAnimation), (Ptr<Animator>, spine),  // the figure's
           (Ptr<Object>, vfx), (Ptr<Object>, vfx2), (Ptr<Slider>, slider),
           (std::string, controlAnimationName),  // the state that the slider moves through
           (std::string, controlSpineAniName),   // what the figure does meanwhile, on its second layer
           (int, rarity))
  OPERATIONS(NextTrigger, OnceMore, SceneIn, SkipResult, Reset)
 public:
  void NextTrigger();
  void OnceMore();
  void SceneIn();
  void SkipResult();
  void Reset();

 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  void Trigger(const std::string& name);
  void ShowRarity();
  Task<> ShowOnceAsync();
  bool _control = false;  // the slider moves it now
};

// Keeps two animators at the moment that a slider says.
class AniControlToSlider : public Component {
  COMPONENT(AniControlToSlider, Component)
  SETTINGS((Ptr<Animator>, mainAnimation), (Ptr<Animator>, spine), (Ptr<Slider>, slider))
 protected:
  void OnFrame() override;
};

}  // namespace Korvane
