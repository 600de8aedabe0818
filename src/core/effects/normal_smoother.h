#pragma once

#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

// The corners of a model. The lists are equally long, or empty.
struct MeshCorners {
  FIELDS((std::vector<glm::vec3>, vertices), (std::vector<glm::vec3>, normals), (std::vector<glm::vec2>, uv3),
         (std::vector<glm::vec2>, uv4))
};

// Gives the corners that stand in one place one normal, so that an outline doesn't break open at edges.
class NormalSmoother : public Component {
  COMPONENT(NormalSmoother, Component)
  SETTINGS((MeshCorners, _currentMesh))
 public:
  static void MeshNormalAverage(MeshCorners& mesh);
  // Leaves the normals as they are: the smooth ones, of length 1, go into uv3 (x, y) and uv4 (z, 1).
  static void SmoothNormals(MeshCorners& mesh);

 protected:
  void OnCreated() override { MeshNormalAverage(_currentMesh); }
};

}  // namespace Korvane
