#pragma once

#include "engine/anim/animator.h"
#include "framework/framework.h"

namespace Tarsel {
class AnimationClipPlayer;
}

namespace Korvane {

// Things alike that stand side by side shouldn't move alike: this starts the clip player of its object
// somewhere in the clip and at another speed.
class AnimationRandomStarter : public Component {
  COMPONENT(AnimationRandomStarter, Component)
  SETTINGS((float, _startRangeMin), (float, _startRangeMax),  // shares of the clip
           (float, _randomSpeedMin, 1.0f), (float, _randomSpeedMax, 1.0f),
           (bool, _loop, true))  // plays the clip again when it has ended
 protected:
  void OnCreated() override;
  void OnFrame() override;

 private:
  Ptr<AnimationClipPlayer> _player;
};

class AnimatorSpeedRandomizer : public Component {
  COMPONENT(AnimatorSpeedRandomizer, Component)
  SETTINGS((Ptr<Animator>, _animator), (float, RandomMin, 0.5f), (float, RandomMax, 2.0f))
 protected:
  void OnCreated() override;
};

}  // namespace Korvane
