#pragma once

#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "framework/framework.h"

namespace Korvane {

class IHeroController;
struct InputInfo;

// The stick as the player sees it.
class TouchControlView final : public Component {
  COMPONENT(TouchControlView, Component)
  SETTINGS((Ptr<Rectangle>, _root), (Ptr<Image>, _background), (Ptr<Image>, _touchBall),
           (Ptr<Canvas>, _canvas), (float, _ballRadius, 50.0f))
 public:
  void Initialize(float radius, IHeroController& heroController);

 private:
  void Show(const InputInfo& input);
  float _ballWay = 0;  // of the ball
};

}  // namespace Korvane
