/*
 * Moves an element back by as much as its box sticks out of the view. Both kinds turn two opposite
 * corners into view coordinates from 0 to 1, get the shift from WayInside and convert the shifted
 * position back. Auto merely repeats UpdatePosition in the late phase.
 */
#include "framework/presentation/widgets/adjust_position.h"

#include "engine/core/loop.h"
#include "engine/draw/screen.h"
#include "engine/ui/canvas.h"

namespace Tarsel {

void AdjustPosition::Auto() {
  // A second call thus replaces the subscription and doesn't add another.
  Stop();
  if (!_rectangle) return;
  _disposable = EveryLateFrame().Subscribe([this] { UpdatePosition(); }).AddTo(*_rectangle);
}

glm::vec2 AdjustPosition::WayInside(const Box& box) {
  // A box from 0.9 to 1.1 gives -0.1, one from -0.2 to 0.1 gives 0.2, and one inside gives 0.
  return glm::min(1.0f - box.max, glm::vec2(0)) - glm::min(box.min, glm::vec2(0));
}

void AdjustPositionByCameraViewPort::UpdatePosition() {
  if (!_rectangle || !_uiCamera) return;
  auto corners = _rectangle->WorldCorners();
  auto way = WayInside({_uiCamera->WorldToViewport(corners[0]), _uiCamera->WorldToViewport(corners[2])});
  // Shifts below 0.00001 of the view are left, so that rounding doesn't move the element again and
  // again.
  if (glm::dot(way, way) < 1e-10f) return;
  auto& object = _rectangle->Host();
  auto seen = _uiCamera->WorldToViewport(object.Position());
  auto place = _uiCamera->ViewportToWorld(seen + glm::vec3(way, 0));
  object.SetPosition({place.x, place.y, object.Parent() ? object.Parent()->Position().z : 0});
}

glm::vec2 AdjustPositionByScreenSpace::ScreenPositionToViewport(glm::vec2 screenPos) {
  return screenPos / Screen::Size();
}
glm::vec2 AdjustPositionByScreenSpace::ViewPortToScreenPos(glm::vec2 viewPos) {
  return viewPos * Screen::Size();
}

void AdjustPositionByScreenSpace::UpdatePosition() {
  auto* canvas = _rectangle ? Canvas::Of(_rectangle->Host()) : nullptr;
  if (!canvas) return;
  auto corners = _rectangle->WorldCorners();
  auto way = WayInside({ScreenPositionToViewport(corners[0]), ScreenPositionToViewport(corners[2])});
  auto& object = _rectangle->Host();
  auto half = ScreenPositionToViewport(_rectangle->Size() * canvas->PixelScale()) * 0.5f;
  auto place = ScreenPositionToViewport(object.Position()) + way;
  // The position counts as the centre. With a half size of 0.6 the outer min wins and gives 0.4,
  // so the box ends at 1.0.
  place = glm::min(1.0f - half, glm::max(half, place));
  object.SetPosition({ViewPortToScreenPos(place), object.Parent() ? object.Parent()->Position().z : 0});
}

}  // namespace Tarsel
