#pragma once

#include "engine/draw/visual.h"
#include "engine/figures/figure_body.h"

namespace engine {

class Animator;
struct Clip;

// A character without art: a small figure made of round shapes, 1.8 units high. It walks when its object
// moves, and does what the names of its animator's clips say: attack, die, take damage, cheer.
//
// Seen from high above it leans back, so that its face shows; it turns its own object for that.
class Figure : public WorldVisual {
  COMPONENT(Figure, WorldVisual)
  SETTINGS((std::string, look),                      // a name for FigureLook::Of
           (Ptr<Object>, hand), (Ptr<Object>, head)  // follow these parts of it
  )
 public:
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override;

 protected:
  void OnCreated() override;
  void OnLateFrame() override;

 private:
  void FollowMovement();
  void FollowAnimator();

  FigurePose _pose;
  Ptr<Animator> _animator;
  std::weak_ptr<Clip> _clip;
  FigureAct _act = FigureAct::Stand;
  std::optional<glm::vec3> _lastPosition;
};

}  // namespace engine
