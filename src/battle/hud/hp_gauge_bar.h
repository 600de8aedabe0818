#pragma once

#include "battle/rules/character_status.h"
#include "engine/ui/label.h"
#include "framework/presentation/animation/animation_clip_player.h"
#include "framework/presentation/widgets/ease_value_view.h"

namespace Korvane {

class FloatingElementByUICamera;
class GoCharacterBase;

// Hit points as two bars, one over the other: the lower one falls behind and so shows what was just lost.
class HpGaugeBar : public Component {
  COMPONENT(HpGaugeBar, Component)
  SETTINGS((Ptr<Gauge>, _gauge), (Ptr<Gauge>, _hitGauge), (Ptr<Label>, _text),
           (Ptr<AnimationClipPlayer>, _animation))  // played when its owner dies
 public:
  // Over the character's head, or where it stands already.
  void Initialize(GoCharacterBase& character, bool isFloatingElement);
  // Over a thing that can be broken.
  void Initialize(Object& headTransform);

  void SetHp(float rate);  // at once
  void UpdateGauge(const CharacterStatus::HpParam& hp);
  void UpdateGauge(float rate);
  Task<> UpdateGaugeAsync(float rate);  // ends when the bar has got there
  Task<> DieAsync();
  void Reset();  // rewinds that animation
  // A penalty: it shows question marks in place of the hit points.
  void BlockGauge() { SetBlocked(true); }
  void UnblockGauge() { SetBlocked(false); }

 private:
  // Without a target it stands still.
  void Start(float rate, Object& floating, Object* target);
  void SetBlocked(bool isBlocked);
  void ShowNumber(std::string number);
  std::shared_ptr<FloatingElementByUICamera> _floatingElement;
  std::string _number;  // also while it is blocked
  bool _isBlocked = false;
};

}  // namespace Korvane
