/*
 * Groups a mesh's corners by place and averages their normals, either over the normals themselves
 * or into two spare texture channels.
 */
#include "core/effects/normal_smoother.h"

namespace Korvane {

REGISTER_COMPONENT(NormalSmoother);

namespace {

std::vector<glm::vec3> AverageNormalsOf(const MeshCorners& mesh) {
  // Only exactly equal coordinates share a place.
  std::map<std::array<float, 3>, std::vector<size_t>> places;
  for (size_t i = 0; auto& vertex : mesh.vertices) places[{vertex.x, vertex.y, vertex.z}].push_back(i++);
  std::vector<glm::vec3> averages(mesh.vertices.size());
  for (auto& [place, corners] : places) {
    glm::vec3 sum(0);
    for (auto corner : corners) sum += mesh.normals.at(corner);
    // The mean isn't brought to length 1: (1,0,0) and (0,1,0) give (0.5,0.5,0).
    for (auto corner : corners) averages[corner] = sum / static_cast<float>(corners.size());
  }
  return averages;
}

}  // namespace

void NormalSmoother::MeshNormalAverage(MeshCorners& mesh) { mesh.normals = AverageNormalsOf(mesh); }

void NormalSmoother::SmoothNormals(MeshCorners& mesh) {
  mesh.uv3.clear();
  mesh.uv4.clear();
  for (auto average : AverageNormalsOf(mesh)) {
    // Opposite normals cancel out, and a zero vector can't be normalized, so zero is stored.
    auto normal = glm::length(average) > 0.00001f ? glm::normalize(average) : glm::vec3(0);
    mesh.uv3.emplace_back(normal.x, normal.y);
    mesh.uv4.emplace_back(normal.z, 1);
  }
}

}  // namespace Korvane
