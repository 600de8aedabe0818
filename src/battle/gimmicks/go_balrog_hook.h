#pragma once

#include "engine/draw/line_renderer.h"
#include "framework/framework.h"

namespace Korvane {

class BattleFieldObject;
class GoCharacterBase;

// Draws each from its object straight ahead, with so many points.
void StretchLines(const std::vector<Ptr<LineRenderer>>& lines, int count, float length);

// A hook on a rope that drags its target to a boss.
class GoBalrogHook final : public Component {
  COMPONENT(GoBalrogHook, Component)
  SETTINGS((std::vector<Ptr<LineRenderer>>, _lineRenderers, 1), (int, _posCount, 2),
           (Ptr<Object>, _tip))  // flies at the rope's end
 public:
  // At speed 1 it is there after a second. The power is in tenths of a unit a second.
  void Initialize(GoCharacterBase& parent, BattleFieldObject& target, float speedRate, float gravityPower);
  void Release();

 protected:
  void OnStep() override;

 private:
  Ptr<GoCharacterBase> _parent;
  Ptr<BattleFieldObject> _hooked;
  float _speedRate = 0, _gravityPower = 0, _progress = 0;
};

}  // namespace Korvane
