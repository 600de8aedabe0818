/*
 * Chooses among the active virtual cameras and steers the real camera by the chosen one.
 * Activation appends to a shared list and deactivation erases from it, so its last entry is live.
 * After the frame's other work the blender reads that view, mixes it while a switch is under way,
 * and writes it to its object and camera.
 */
#include "engine/draw/virtual_camera.h"

#include "engine/core/loop.h"

namespace engine {

REGISTER_COMPONENT(VirtualCamera);
REGISTER_COMPONENT(CameraBlender);

namespace {

std::vector<VirtualCamera*>& ActiveOnes() {
  static std::vector<VirtualCamera*> cameras;
  return cameras;
}

}  // namespace

VirtualCamera* VirtualCamera::Live() { return ActiveOnes().empty() ? nullptr : ActiveOnes().back(); }
void VirtualCamera::OnActivated() { ActiveOnes().push_back(this); }
void VirtualCamera::OnDeactivated() { std::erase(ActiveOnes(), this); }

VirtualCamera::View VirtualCamera::CurrentView() const {
  auto position = follow ? follow->Position() + followOffset : Host().Position();
  return {limit ? limit(position) : position, Host().Rotation(), size};
}

void CameraBlender::OnLateFrame() {
  auto* live = VirtualCamera::Live();
  auto* camera = Host().Get<Camera>();
  if (!live || !camera) return;
  if (live != _live) {
    _length = _live ? blendTime : 0;  // the first one is taken at once
    _live = live;
    // Starts from what is shown now, so a switch amid a blend doesn't jump back.
    _from = _shown;
    _passed = 0;
  }
  _passed += Time::Delta();
  auto view = live->CurrentView();
  if (IsBlending()) {
    float part = _passed / _length;
    // Eases in and out: 0.25 becomes 0.16, 0.5 stays.
    part = part * part * (3 - 2 * part);
    view = {glm::mix(_from.position, view.position, part), glm::slerp(_from.rotation, view.rotation, part),
            glm::mix(_from.size, view.size, part)};
  }
  _shown = view;
  Host().SetPosition(view.position);
  Host().SetRotation(view.rotation);
  camera->size = view.size;
}

}  // namespace engine
