/*
 * Places interface elements over things in the world, and lets one camera copy another. A follower
 * projects its target to the screen in each late frame, clamps the point if asked to, and converts
 * it to a position on the element's canvas.
 */
#include "battle/hud/floating_element.h"

#include "battle/room/battle_manager.h"
#include "battle/rules/battle_util.h"
#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"

namespace Korvane {

REGISTER_COMPONENT(AutoCameraByTargetCamera);

FloatingElementByUICamera::FloatingElementByUICamera(Camera* worldCamera, Camera* uiCamera, Object* target,
                                                     Object* self, bool checkOut)
    : _worldCamera(worldCamera), _uiCamera(uiCamera), _target(target), _self(self), _checkOut(checkOut) {}

// Stops first, so a second call doesn't leave two subscriptions moving the element. The
// subscription is also tied to the element's own life.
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
    Box room{{0, 0}, Screen::Size()};
    if (_area) {
      auto area = _area->Rectangle()->LocalBox();
      room = {glm::vec2(_area->ToWorld({area.min, 0})), glm::vec2(_area->ToWorld({area.max, 0}))};
    }
    // The limits leave room for the box around its pivot. With a screen 1920 wide, a box from -50
    // to 50 and a scale of 2, x stays between 100 and 1820.
    auto lowest = room.min - box.min * scale;
    // A box larger than the room would put the upper limit below the lower one. Raising it to
    // `lowest` keeps the clamp valid and aligns the box with the lower edge.
    point = glm::clamp(point, lowest, glm::max(room.max - box.max * scale, lowest));
  }
  _self->SetPosition(canvas->WorldPointAt(point));
}

std::shared_ptr<FloatingElementByUICamera> FloatingElementByUICamera::Over(Object* target, Object& self) {
  auto battle = BattleManager::Instance();
  if (!battle || !battle->Util) return nullptr;
  auto element = std::make_shared<FloatingElementByUICamera>(battle->Util->WorldCamera(),
                                                             battle->Util->UICamera(), target, &self, false);
  element->Floating();
  return element;
}

glm::vec3 FloatingElementByUICamera::PlaceOver(const Object& element, const Camera& worldCamera,
                                               glm::vec3 point) {
  auto onScreen = worldCamera.WorldToScreen(point);
  auto* canvas = Canvas::Of(element);
  // Without a canvas the screen point itself is returned, depth included.
  return canvas ? canvas->WorldPointAt(glm::vec2(onScreen)) : onScreen;
}

void AutoCameraByTargetCamera::OnLateFrame() {
  if (!_myCamera || !_targetCamera) return;
  auto &own = _myCamera->Host(), &other = _targetCamera->Host();
  if (UpdatePosition) own.SetPosition(other.Position());
  if (UpdateRotation) own.SetRotation(other.Rotation());
  if (UpdateSize) _myCamera->size = _targetCamera->size;
}

}  // namespace Korvane
