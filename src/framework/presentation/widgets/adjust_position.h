#pragma once

#include "engine/draw/camera.h"
#include "engine/ui/rectangle.h"
#include "framework/framework.h"

namespace Tarsel {

// Keeps an element that follows something inside what the player sees. Its owner calls UpdatePosition after
// moving it, or Auto once.
class AdjustPosition {
 public:
  explicit AdjustPosition(Rectangle& rectangle) : _rectangle(rectangle) {}
  virtual ~AdjustPosition() { Stop(); }
  AdjustPosition(const AdjustPosition&) = delete;

  // In every late phase from now on.
  void Auto();
  void Stop() { _disposable.Dispose(); }
  virtual void UpdatePosition() = 0;

 protected:
  // The way back into an area from 0 to 1.
  static glm::vec2 WayInside(const Box& box);
  Ptr<Rectangle> _rectangle;

 private:
  Subscription _disposable;
};

// In the view of the camera that draws it.
class AdjustPositionByCameraViewPort final : public AdjustPosition {
 public:
  AdjustPositionByCameraViewPort(Rectangle& rectangle, Camera& uiCamera)
      : AdjustPosition(rectangle), _uiCamera(uiCamera) {}
  void UpdatePosition() override;

 private:
  Ptr<Camera> _uiCamera;
};

// On the screen, for canvases that cover it. One that is larger than the screen keeps its right and upper
// edges inside.
class AdjustPositionByScreenSpace final : public AdjustPosition {
 public:
  using AdjustPosition::AdjustPosition;
  void UpdatePosition() override;
  static glm::vec2 ScreenPositionToViewport(glm::vec2 screenPos);
  static glm::vec2 ViewPortToScreenPos(glm::vec2 viewPos);
};

}  // namespace Tarsel
