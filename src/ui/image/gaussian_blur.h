#pragma once

#include "engine/ui/raw_image.h"
#include "framework/framework.h"

namespace Korvane {

// Shows a texture out of focus, at half its size.
class GaussianBlur : public Component {
  COMPONENT(GaussianBlur, Component)
  SETTINGS((AssetLink<Texture>, _texture),  // without one, what the image shows at first
           (float, _offset, 1.0f),          // pixels of the half size between two taps
           (float, _blur, 100.0f), (Ptr<RawImage>, _renderer))
  OPERATIONS(Blur, UpdateWeights)
 public:
  void Initialize();
  // After a change of `_blur`.
  void UpdateWeights();
  void Blur();
  const std::array<float, 10>& Weights() const { return _weights; }

 protected:
  void OnCreated() override { Initialize(); }

 private:
  std::shared_ptr<Texture> Pass(const Texture& from, glm::vec2 step) const;
  std::array<float, 10> _weights{};
  bool _isInitialized = false;
};

}  // namespace Korvane
