#pragma once

#include "engine/anim/curve.h"
#include "engine/anim/gradient.h"
#include "engine/ui/label.h"
#include "framework/framework.h"

namespace Korvane {

// How a text moves. Each change has a curve from the share of its time to the share of its way.
struct TextAnimatorData {
  struct ItemColor {
    FIELDS((bool, use), (Curve, curve), (float, duration), (Color, color))
  };
  struct ItemGradient {
    FIELDS((bool, use), (float, duration), (Gradient, gradient))
  };
  struct ItemFromTo {
    FIELDS((bool, use), (Curve, curve), (float, duration), (glm::vec3, from, 0.0f), (glm::vec3, to, 0.0f))
    // After so many seconds.
    glm::vec3 At(float elapsed) const {
      return from + (to - from) * curve.At(duration > 0 ? elapsed / duration : 1);
    }
  };
  FIELDS((Ptr<Label>, textmesh),  // without one, that on the animator's object
         (ItemColor, colorInfo),  // of the whole text; its letters then stand still
         (ItemGradient, charColorInfo), (ItemFromTo, scaleInfo), (ItemFromTo, positionInfo),
         (ItemFromTo, rotationInfo),           // degrees
         (bool, isLooping), (bool, sequence),  // one letter after the other
         (bool, useMaxVisibleCharacter),       // letters are hidden until their turn
         (bool, shuffle), (float, waitingTimeAfterLooping),
         (float, characterDelay))  // seconds between the starts of two letters
};

// Changes the colour of a label from the moment its object starts, or moves its letters two seconds later.
class TextAnimator : public Component {
  COMPONENT(TextAnimator, Component)
  SETTINGS((TextAnimatorData, animatorData))
 public:
  // Of the present pass, from 0 to 1: the share of its time or of its finished letters, whichever is larger.
  float Progress() const;

 protected:
  void OnStarted() override;

 private:
  Routine ChangingColor();
  Routine Proceeding();
  Routine CharacterProceeding(size_t index);
  std::vector<size_t> Order() const;
  float GetDuration() const;
  LetterLook LookAfter(float elapsed) const;
  int _finished = 0;  // letters of the present pass
  int _letterCount = 0;
  double _passStart = 0;  // on the game's clock
};

}  // namespace Korvane
