/*
 * Makes a blurred copy of a texture on the CPU. Blur() averages the source down to half its size,
 * runs one pass across and one down with the same weights, and gives the result to the image. Two
 * passes of 19 taps stand in for a square of 19 by 19.
 */
#include "ui/image/gaussian_blur.h"

#include "engine/draw/renderer.h"

namespace Korvane {

REGISTER_COMPONENT(GaussianBlur);

void GaussianBlur::Initialize() {
  if (std::exchange(_isInitialized, true)) return;
  // Kept from the first call on, so a second Blur() starts from this picture again and not from
  // its own result.
  if (!_texture && _renderer) _texture = _renderer->texture;
  UpdateWeights();
}

void GaussianBlur::UpdateWeights() {
  // The default blur of 100 gives 100 * 100 * 0.001 = 10. The lower bound avoids a division by
  // zero: a blur of 0 leaves the centre as the one weight that counts.
  float variance = std::max(1e-6f, _blur * _blur * 0.001f), sum = 0;
  for (size_t i = 0; i < _weights.size(); ++i) {
    auto distance = 2 * static_cast<float>(i);
    _weights[i] = std::exp(-0.5f * distance * distance / variance);
    // All but the centre are used on both sides of a pixel, so they count twice. Divided by this
    // sum, the taps add up to 1 and the brightness stays.
    sum += i == 0 ? _weights[i] : 2 * _weights[i];
  }
  for (auto& weight : _weights) weight /= sum;
}

// The same weights to both sides of each pixel; the edge goes on beyond itself.
std::shared_ptr<Texture> GaussianBlur::Pass(const Texture& from, glm::vec2 step) const {
  auto to = std::make_shared<Texture>(from.Width(), from.Height());
  auto pixelAt = [&](glm::vec2 place) {
    int x = std::clamp(static_cast<int>(std::lround(place.x)), 0, from.Width() - 1);
    int y = std::clamp(static_cast<int>(std::lround(place.y)), 0, from.Height() - 1);
    auto& pixel = from.Row(y)[x];
    return glm::vec4(pixel[0], pixel[1], pixel[2], pixel[3]);
  };
  for (int y = 0; y < to->Height(); ++y) {
    for (int x = 0; x < to->Width(); ++x) {
      glm::vec2 place{x, y};
      auto sum = pixelAt(place) * _weights[0];
      for (size_t i = 1; i < _weights.size(); ++i) {
        auto way = step * static_cast<float>(i);
        sum += (pixelAt(place + way) + pixelAt(place - way)) * _weights[i];
      }
      auto& pixel = to->Row(y)[x];
      for (int part = 0; part < 4; ++part)
        pixel[static_cast<size_t>(part)] = static_cast<uint8_t>(sum[part] + 0.5f);
    }
  }
  return to;
}

void GaussianBlur::Blur() {
  Initialize();
  auto source = _texture.Shared();
  if (!source || !_renderer) return;
  Renderer::Current().ReadBack(*source);
  Texture half(std::max(1, source->Width() / 2), std::max(1, source->Height() / 2));
  for (int y = 0; y < half.Height(); ++y)
    for (int x = 0; x < half.Width(); ++x) {
      auto *upper = source->Row(std::min(2 * y, source->Height() - 1)),
           *lower = source->Row(std::min(2 * y + 1, source->Height() - 1));
      // The bounds matter for a source one pixel wide, where left and right are both 0.
      int left = std::min(2 * x, source->Width() - 1), right = std::min(2 * x + 1, source->Width() - 1);
      for (size_t part = 0; part < 4; ++part)
        half.Row(y)[x][part] = static_cast<uint8_t>(
            (upper[left][part] + upper[right][part] + lower[left][part] + lower[right][part] + 2) / 4);
    }
  auto across = Pass(half, {_offset, 0});
  auto result = Pass(*across, {0, _offset});
  result->MarkChanged(result->Bounds());
  _renderer->texture = result;
}

}  // namespace Korvane
