#pragma once

#include "engine/core/lifetime.h"
#include "engine/object/object.h"
#include "framework/framework.h"

namespace Korvane {

class FloatingElementByUICamera;

// Points from the edge of the screen to its object while that is out of sight.
class FieldIndicator final : public Component {
  COMPONENT(FieldIndicator, Component)
 public:
  ~FieldIndicator() override;

  // Made of "Prefabs/UI/" and that name. So far inside the edges, as a share of the screen, the object counts
  // as out of sight.
  void Initialize(std::string indicatorPrefabName, float conditionX, float conditionY);
  void Activate(bool activate);
  void RemoveIndicator();

 protected:
  void OnDestroyed() override { RemoveIndicator(); }

 private:
  Task<> CreateIndicator(std::string indicatorPrefabName);
  void Update();
  void PointAtObject();

  Ptr<Object> _indicator, _arrowObject;
  std::shared_ptr<FloatingElementByUICamera> _floatingElement;
  bool _isActivated = false;
  float _conditionX = 0, _conditionY = 0;
  float _radius = 0;      // of the arrow around the indicator
  LifetimeSource _shown;  // from Initialize to RemoveIndicator
};

}  // namespace Korvane
