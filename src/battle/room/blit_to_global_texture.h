#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/visual.h"
#include "framework/framework.h"

namespace Korvane {

// Keeps a copy of what the camera on its object sees, each frame, under a name by which any effect finds it.
class BlitToGlobalTexture final : public Component {
  COMPONENT(BlitToGlobalTexture, Component)
  SETTINGS((AssetLink<Material>, material),  // tints the copy; without one nothing is copied
           (int, downsample, 1),             // divides its width and height
           (std::string, targetName, "_BlitToGlobalTexture"))
 public:
  // Null before the first copy, and once its maker is gone.
  static std::shared_ptr<Texture> Find(const std::string& name);

 protected:
  void OnLateFrame() override;

 private:
  std::shared_ptr<Texture> _copy;  // used again while the size stays
};

}  // namespace Korvane
