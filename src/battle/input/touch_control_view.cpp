#include "battle/input/touch_control_view.h"

#include "battle/input/hero_controller.h"

namespace Korvane {

REGISTER_COMPONENT(TouchControlView);

void TouchControlView::Initialize(float radius, IHeroController& heroController) {
  _background->Host().Rectangle()->SetSize(glm::vec2(radius * 2));
  _ballWay = radius - _ballRadius;
  _root->Host().SetActive(false);
  heroController.OnInput.Subscribe([this](const InputInfo& input) { Show(input); }).AddTo(*this);
  heroController.OnRelease.Subscribe([this] { _root->Host().SetActive(false); }).AddTo(*this);
}

void TouchControlView::Show(const InputInfo& input) {
  _root->Host().SetActive(true);
  _root->Host().SetPosition(_canvas->WorldPointAt(input.StartPosition));
  auto ball = input.StartPosition + input.Direction * input.Power * _ballWay * _canvas->PixelScale();
  _touchBall->Host().SetPosition(_canvas->WorldPointAt(ball));
}

}  // namespace Korvane
