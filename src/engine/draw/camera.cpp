/*
 * Keeps a list of the active cameras, from which the drawing order and the static lookups are
 * worked out on each call, and converts points between world, viewport and screen. Cameras enter
 * and leave the list as they are activated and deactivated.
 */
#include "engine/draw/camera.h"

#include "engine/draw/drawing_order.h"
#include "engine/draw/screen.h"

namespace engine {

REGISTER_COMPONENT(Camera);

namespace {

std::vector<Camera*>& ActiveCameras() {
  static std::vector<Camera*> cameras;
  return cameras;
}

// False sorts before true, so overlays come last whatever their `order`.
bool DrawsBefore(const Camera* a, const Camera* b) {
  return std::tie(a->overlay, a->order) < std::tie(b->overlay, b->order);
}

}  // namespace

void Camera::OnActivated() { ActiveCameras().push_back(this); }
void Camera::OnDeactivated() { std::erase(ActiveCameras(), this); }

// Inserting after equals leaves cameras of the same rank in the order of their activation. Main
// and Showing agree with this, since they replace their choice only by a camera that draws
// strictly earlier.
void ListInDrawingOrder(std::vector<Camera*>& cameras) {
  cameras.clear();
  for (auto* camera : ActiveCameras())
    cameras.insert(std::upper_bound(cameras.begin(), cameras.end(), camera, DrawsBefore), camera);
}

Camera* Camera::Showing(Layer layer) {
  Camera* first = nullptr;
  for (auto* camera : ActiveCameras())
    if ((camera->layers & MaskOf(layer)) && (!first || DrawsBefore(camera, first))) first = camera;
  return first;
}

Camera* Camera::Main() {
  Camera* first = nullptr;
  for (auto* camera : ActiveCameras())
    if (!camera->target && (!first || DrawsBefore(camera, first))) first = camera;
  return first;
}

glm::vec2 Camera::TargetSize() const {
  return target ? glm::vec2(target->Width(), target->Height()) : Screen::Size();
}

float Camera::Aspect() const {
  auto targetSize = TargetSize();
  return targetSize.x / targetSize.y;
}

// With size 5 and aspect 2 it sees 20 units across, so a point 5 to the right lands at 5 / 20 +
// 0.5 = 0.75.
glm::vec3 Camera::WorldToViewport(glm::vec3 world) const {
  auto seen = glm::inverse(Host().Rotation()) * (world - Host().Position());
  return {seen.x / (2 * size * Aspect()) + 0.5f, seen.y / (2 * size) + 0.5f, seen.z};
}

glm::vec3 Camera::ViewportToWorld(glm::vec3 viewport) const {
  glm::vec3 seen{(viewport.x - 0.5f) * 2 * size * Aspect(), (viewport.y - 0.5f) * 2 * size, viewport.z};
  return Host().Position() + Host().Rotation() * seen;
}

glm::vec3 Camera::WorldToScreen(glm::vec3 world) const {
  return WorldToViewport(world) * glm::vec3(TargetSize(), 1);
}

glm::vec3 Camera::ScreenToWorld(glm::vec3 screen) const {
  return ViewportToWorld(screen / glm::vec3(TargetSize(), 1));
}

}  // namespace engine
