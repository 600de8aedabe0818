/*
 * Draws simple shapes without art: solid blocks, a flat diamond and a shadow. A block goes through
 * DrawBody, at first a larger dark one if it has a rim, then the real one over it. There each side
 * is projected, dropped if it faces away, shaded by its direction and filled. The diamond is laid
 * out in view coordinates instead, and the shadow sets a place of its own on the ground.
 */
#include "engine/figures/block.h"

#include <glm/gtc/matrix_transform.hpp>

#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"
#include "engine/figures/figure_colors.h"

namespace engine {

REGISTER_COMPONENT(Block);
REGISTER_COMPONENT(Diamond);
REGISTER_COMPONENT(BlobShadow);

void Block::Draw(Painter& painter) {
  auto paint = color * Tint();
  auto body = LocalBounds();
  glm::vec3 rim{rimWidth, 0, rimWidth};
  // Wider but no taller, and drawn first, so that only a dark edge remains around the body.
  if (rimWidth > 0) DrawBody(painter, {body.min - rim, body.max + rim}, Dim(paint, 0.28f), Color::clear);
  DrawBody(painter, body, paint, Coat());
}

void Block::DrawBody(Painter& painter, Bounds body, Color paint, Color laidOver) const {
  // The light is fixed in the world, so it is turned into the object's coordinates, where the
  // sides' normals are.
  auto toLight = glm::inverse(Host().Rotation()) * glm::normalize(glm::vec3(-0.3f, 1, -0.3f));
  // Its corners run clockwise when seen from outside.
  auto drawSide = [&](std::span<const glm::vec3> corners) {
    // Room for 16 corners; the largest side, the lid of a cylinder, has 12.
    std::array<glm::vec2, 16> seen;
    for (size_t i = 0; i < corners.size(); ++i) seen[i] = painter.ToView(corners[i]);
    auto first = seen[1] - seen[0], second = seen[2] - seen[0];
    // In the view y grows downwards, so a clockwise side has a positive cross product.
    if (first.x * second.y - first.y * second.x <= 0) return;  // turned away
    auto outwards = glm::normalize(glm::cross(corners[1] - corners[0], corners[2] - corners[0]));
    // From 0.10 turned away from the light to 1.02 facing it; the top of an upright block gets
    // about 0.98.
    auto lit = Dim(paint, 0.56f + 0.46f * glm::dot(outwards, toLight));
    painter.FillShape(std::span(seen).first(corners.size()),
                      Lerp(lit, laidOver.WithAlpha(lit.a), laidOver.a));
  };
  if (shape == BlockShape::Box || shape == BlockShape::Plate) {
    auto low = body.min, high = body.max;
    auto side = [&](std::array<glm::vec3, 4> corners) { drawSide(corners); };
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
  // Not 0: with both upper corners in one point, the cross product above would be 0 and the sides
  // would be skipped.
  float narrow = shape == BlockShape::Cone ? 0.02f : 1;
  for (size_t i = 0; i < edges; ++i) {
    float angle = static_cast<float>(i) * glm::two_pi<float>() / edges;
    glm::vec3 out{std::sin(angle) * body.max.x, 0, std::cos(angle) * body.max.z};
    bottom[i] = out + glm::vec3(0, body.min.y, 0);
    top[i] = out * narrow + glm::vec3(0, body.max.y, 0);
  }
  for (size_t i = 0; i < edges; ++i) {
    size_t next = (i + 1) % edges;
    drawSide(std::array{bottom[next], top[next], top[i], bottom[i]});
  }
  drawSide(top);
}

void Diamond::Draw(Painter& painter) {
  glm::vec2 middle = painter.ToView({0, 0, 0});
  float unit = painter.PixelsOfUnit();
  glm::vec2 right{0.2f * unit, 0}, up{0, -0.3f * unit};
  auto paint = color * Tint();
  auto rhombus = [&](float scale) {
    return std::array{middle + up * scale, middle + right * scale, middle - up * scale,
                      middle - right * scale};
  };
  painter.FillShape(rhombus(1.3f), Dim(paint, 0.3f));
  painter.FillShape(rhombus(1), Dim(paint, 0.85f));
  painter.FillShape(std::array{middle + up, middle - up, middle - right}, paint);
  painter.FillShape(std::array{middle + up, middle, middle - right}, Lerp(paint, Color::white, 0.7f));
}

void BlobShadow::Draw(Painter& painter) {
  // Looked up once, at the first shadow, and kept until the program ends.
  static auto& spot = *new Shared<Sprite>(FindBuiltinSprite("Glow"));
  auto place = Host().Position();
  float height = std::max(0.0f, place.y - ground), scale = Host().Scale().x;
  auto flat = glm::translate(glm::mat4(1), {place.x, ground, place.z});
  painter.SetPlace(glm::rotate(flat, glm::half_pi<float>(), glm::vec3(1, 0, 0)));
  // Grows by 15% for each unit of height, while the line below halves its strength at one unit.
  auto half = glm::vec2(radius * scale * 1.35f * (1 + height * 0.15f));
  painter.Draw(*spot, {-half, half}, {0, 0, 0, std::min(1.0f, 1.6f * strength / (1 + height)) * Tint().a});
}

}  // namespace engine
