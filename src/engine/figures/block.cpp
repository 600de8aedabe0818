#include "engine/figures/block.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"

namespace engine {

REGISTER_COMPONENT(Block);
REGISTER_COMPONENT(BlobShadow);

// Its corners run clockwise when seen from outside.
void Block::DrawSide(Painter& painter, std::span<const glm::vec3> corners) const {
  std::array<glm::vec2, 16> seen;
  for (size_t i = 0; i < corners.size(); ++i) seen[i] = painter.ToView(corners[i]);
  auto first = seen[1] - seen[0], second = seen[2] - seen[0];
  if (first.x * second.y - first.y * second.x <= 0) return;  // turned away
  auto outwards = Host().Rotation() * glm::cross(corners[1] - corners[0], corners[2] - corners[0]);
  float light =
      0.72f + 0.28f * glm::dot(glm::normalize(outwards), glm::normalize(glm::vec3(-0.3f, 1, -0.45f)));
  auto tint = color * Tint();
  auto coat = Coat();
  Color lit{tint.r * light, tint.g * light, tint.b * light, tint.a};
  painter.FillShape(std::span(seen).first(corners.size()), Lerp(lit, coat.WithAlpha(lit.a), coat.a));
}

void Block::Draw(Painter& painter) {
  auto half = size * 0.5f;
  if (shape == BlockShape::Box || shape == BlockShape::Plate) {
    glm::vec3 low{-half.x, 0, -half.z}, high{half.x, size.y, half.z};
    auto side = [&](std::array<glm::vec3, 4> corners) { DrawSide(painter, corners); };
    side({{{low.x, high.y, low.z},
           {low.x, high.y, high.z},
           {high.x, high.y, high.z},
           {high.x, high.y, low.z}}});
    if (shape == BlockShape::Plate) return;
    side({{{low.x, low.y, low.z}, {low.x, high.y, low.z}, {high.x, high.y, low.z}, {high.x, low.y, low.z}}});
    side({{{high.x, low.y, high.z},
           {high.x, high.y, high.z},
           {low.x, high.y, high.z},
           {low.x, low.y, high.z}}});
    side({{{low.x, low.y, high.z}, {low.x, high.y, high.z}, {low.x, high.y, low.z}, {low.x, low.y, low.z}}});
    side({{{high.x, low.y, low.z},
           {high.x, high.y, low.z},
           {high.x, high.y, high.z},
           {high.x, low.y, high.z}}});
    return;
  }
  constexpr size_t edges = 12;
  std::array<glm::vec3, edges> bottom, top;
  float narrow = shape == BlockShape::Cone ? 0.02f : 1;
  for (size_t i = 0; i < edges; ++i) {
    float angle = static_cast<float>(i) * glm::two_pi<float>() / edges;
    glm::vec3 out{std::sin(angle) * half.x, 0, std::cos(angle) * half.z};
    bottom[i] = out;
    top[i] = out * narrow + glm::vec3(0, size.y, 0);
  }
  for (size_t i = 0; i < edges; ++i) {
    size_t next = (i + 1) % edges;
    DrawSide(painter, std::array{bottom[next], top[next], top[i], bottom[i]});
  }
  DrawSide(painter, top);
}

void BlobShadow::Draw(Painter& painter) {
  static auto& spot = *new std::shared_ptr<Sprite>(FindBuiltinSprite("Glow"));
  auto place = Host().Position();
  float height = std::max(0.0f, place.y - ground), scale = Host().Scale().x;
  auto flat = glm::translate(glm::mat4(1), {place.x, ground, place.z});
  painter.SetPlace(glm::rotate(flat, glm::half_pi<float>(), glm::vec3(1, 0, 0)));
  auto half = glm::vec2(radius * scale * 1.35f * (1 + height * 0.15f));
  painter.Draw(*spot, {-half, half}, {0, 0, 0, std::min(1.0f, 1.6f * strength / (1 + height)) * Tint().a});
}

}  // namespace engine
