#pragma once

#include <span>

#include "engine/draw/painter.h"
#include "engine/draw/visual.h"

namespace engine {

class Camera;

// By sorting order, then the farther first: lower ones are drawn first.
uint64_t DrawingRank(int sortingOrder, float beyondNearest);

// Visuals that stand still, each with its picture: it is drawn once, and then repeated wherever the camera goes, for
// as long as that neither turns nor zooms.
class StillVisuals {
 public:
  static StillVisuals& All();

  void Add(WorldVisual& visual);
  void Remove(WorldVisual& visual);

  // Makes the pictures that a camera needs and hasn't got yet.
  void Prepare(const Camera& camera, const glm::mat4& view);
  // Draws those that come before something of that rank and object, and haven't been drawn yet.
  void DrawBefore(uint64_t rank, int id, Painter& painter);

 private:
  struct Still {
    int order;
    float distance;  // from where the camera stood
    LayerMask layer;
    int id;
    const Texture* texture;
    WorldVisual* visual;
    uint32_t first, corners;  // of its quads
  };

  bool Picture(WorldVisual& visual);
  void Sort(size_t oldCount);

  std::vector<WorldVisual*> _new, _gone;
  LayerMask _layers = 0;          // of all that there ever were
  std::vector<Still> _stills;     // in drawing order
  std::vector<Vertex> _vertices;  // theirs, one after the other, as the camera saw them at first
  glm::mat4 _view{0};             // at that time

  // While one camera draws.
  const Camera* _camera = nullptr;
  glm::vec3 _shift{0};  // since the pictures were made
  size_t _next = 0;
};

}  // namespace engine
