#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class GoCharacterBase;

// Takes the missiles that are meant for a character.
class MissileBlocker final : public Component {
  COMPONENT(MissileBlocker, Component)
 public:
  // It has taken as many as it can. Whoever hears it takes it away.
  Subject<Ptr<MissileBlocker>> OnBroken;

  // 0 for any number of missiles.
  void Initialize(GoCharacterBase& character, int blockCount);

 private:
  int _collisionCount = 0;
  Subscription _touches;
};

}  // namespace Korvane
