#pragma once

#include "engine/anim/tween.h"
#include "engine/draw/line_renderer.h"
#include "engine/physics/physics.h"
#include "framework/framework.h"

namespace Korvane {

// Shows on the ground where an attack will hit. Whoever has made one hides it, and then it is gone.
class WarningAttackGuideBase : public Component {
  COMPONENT(WarningAttackGuideBase, Component)
 public:
  Subject<> OnComplete;
  void Hide() { OnComplete.Publish(); }

  // The way of a shot that bounces off what it meets, so many times, until it meets that tag.
  static std::vector<glm::vec3> GetPathByRaycast(glm::vec3 pos, glm::vec3 direction, LayerMask layerMask,
                                                 int reflectCount,
                                                 engine::Tag stopCastByTag = engine::Tag::None);
};

// A line that goes where the shooter looks.
class WarningAttackGuideLine final : public WarningAttackGuideBase {
  COMPONENT(WarningAttackGuideLine, WarningAttackGuideBase)
  SETTINGS((Ptr<LineRenderer>, _lineRenderer), (std::vector<Ptr<LineRenderer>>, _subLineRenderers))
 public:
  // Without bounces it ends after `limitDistance`, unless that is 0.
  void Initialize(Object& shooter, float size, LayerMask layerMask, int reflectCount, float customAngle,
                  float limitDistance);

 protected:
  void OnStep() override;

 private:
  struct Aim {
    Ptr<Object> Shooter;
    LayerMask Layers = 0;
    int ReflectCount = 0;
    float CustomAngle = 0, LimitDistance = 0;
  };
  void Draw();

  Aim _aim;
  glm::vec3 _lastForward{0};
};

// Runs from the shooter to the first wall, and anew each time that he turns meanwhile.
class WarningAttackGuideTrail final : public WarningAttackGuideBase {
  COMPONENT(WarningAttackGuideTrail, WarningAttackGuideBase)
  SETTINGS((Ptr<TrailRenderer>, _trailRenderer))
 public:
  void Initialize(Object& shooter, float moveTime, float size, LayerMask layerMask);

 protected:
  void OnStep() override;
  void OnDestroyed() override { _tweener.Kill(); }

 private:
  Ptr<Object> _shooter;
  float _moveTime = 0, _remaining = 0;
  LayerMask _layers = 0;
  glm::vec3 _lastForward{0};
  Tween _tweener;
};

// A part of a circle with a radius of one unit, in its object's x-y plane and around its y axis. Its
// overrides "_Angle", in degrees, and "_Color" say how it looks.
class GroundFan final : public WorldVisual {
  COMPONENT(GroundFan, WorldVisual)
 public:
  GroundFan() { sortingOrder = -85; }
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override { return {{-1, -1, 0}, {1, 1, 0}}; }
};

// The ground in front of a character, as a part of a circle.
class WarningAttackGuideArc final : public WarningAttackGuideBase {
  COMPONENT(WarningAttackGuideArc, WarningAttackGuideBase)
  SETTINGS((Color, _color, 1.0f, 0.25f, 0.2f, 0.45f), (Ptr<Object>, _rootTransform),
           (Ptr<Object>, _fanTransform))
 public:
  // In degrees.
  void Initialize(float fanAngle, float customAngle);
};

class WarningAttackGuideGround final : public WarningAttackGuideBase {
  COMPONENT(WarningAttackGuideGround, WarningAttackGuideBase)
};

// A circle that fills.
class WarningAttackGuideGroundFill final : public WarningAttackGuideBase {
  COMPONENT(WarningAttackGuideGroundFill, WarningAttackGuideBase)
  SETTINGS((Ptr<Object>, _commonRoot), (Ptr<Object>, _fillCircleRoot))
 public:
  // Ends when it is full.
  Task<> InitializeAsync(float scale, float fillTime);
};

// A rectangle that fills, along its length or across it.
class WarningAttackGuideLineFill final : public WarningAttackGuideBase {
  COMPONENT(WarningAttackGuideLineFill, WarningAttackGuideBase)
  SETTINGS((Ptr<Object>, _commonRoot), (Ptr<Object>, _fillLineRoot))
 public:
  void Initialize(float widthScale, float heightScale, float fillTime, bool isVerticalFill,
                  float customAngle);
  void SetHeightScale(float heightScale);
};

}  // namespace Korvane
