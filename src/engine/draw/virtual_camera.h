#pragma once

#include <functional>

#include "engine/draw/camera.h"

namespace engine {

// A view that the camera can take: where its object stands, or beside an object that it follows. Of all that
// are active the one activated last is taken.
class VirtualCamera : public Component {
  COMPONENT(VirtualCamera, Component)
  SETTINGS((float, size, 5.0f),  // half the height that it sees
           (Ptr<Object>, follow), (glm::vec3, followOffset, 0.0f))
 public:
  // Null for none.
  static VirtualCamera* Live();

  // May move it at last, to keep it within a stage, say.
  std::function<glm::vec3(glm::vec3 position)> limit;

  struct View {
    glm::vec3 position{0};
    glm::quat rotation{1, 0, 0, 0};
    float size = 5;
  };
  View CurrentView() const;

 protected:
  void OnActivated() override;
  void OnDeactivated() override;
};

// Moves the camera on its object to the live view, and smoothly from one to the next.
class CameraBlender : public Component {
  COMPONENT(CameraBlender, Component)
  SETTINGS((float, blendTime, 0.5f))
 public:
  bool IsBlending() const { return _passed < _length; }

 protected:
  void OnLateFrame() override;

 private:
  Ptr<VirtualCamera> _live;
  VirtualCamera::View _from, _shown;
  float _passed = 0, _length = 0;
};

}  // namespace engine
