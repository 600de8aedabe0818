#include "battle/hud/floating_element.h"

#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"

namespace Korvane {

FloatingElementByUICamera::FloatingElementByUICamera(Camera* worldCamera, Camera* uiCamera, Object* target,
                                                     Object* self, bool checkOut)
    : _worldCamera(worldCamera), _uiCamera(uiCamera), _target(target), _self(self), _checkOut(checkOut) {}

void FloatingElementByUICamera::Floating() {
  Stop();
  _update = EveryLateFrame().Subscribe([this] { Follow(); });
  _update.AddTo(*_self);
}

void FloatingElementByUICamera::Follow() {
  auto* canvas = _self ? Canvas::Of(*_self) : nullptr;
  if (!canvas || !_worldCamera || !_target) return;
  glm::vec2 point(_worldCamera->WorldToScreen(_target->Position()));
  if (_checkOut) {
    auto& rectangle = _self->Rectangle();
    auto box = rectangle ? rectangle->LocalBox() : Box{};
    float scale = canvas->PixelScale();
    point = glm::clamp(point, -box.min * scale, glm::max(Screen::Size() - box.max * scale, -box.min * scale));
  }
  _self->SetPosition(canvas->WorldPointAt(point));
}

}  // namespace Korvane
