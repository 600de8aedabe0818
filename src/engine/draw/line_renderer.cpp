/*
 * Draws lines and trails as bands of sprite. Both renderers turn their points into stops with a
 * width, colour and share of the way, and DrawLine gives each stop two edge points in pixels for
 * Painter::DrawBand. The stops live in one list that both share. A trail gathers its points in
 * OnLateFrame and lets them age, while a line has them as settings.
 */
#include "engine/draw/line_renderer.h"

#include "engine/core/loop.h"
#include "engine/draw/builtin_sprites.h"

namespace engine {

REGISTER_COMPONENT(LineRenderer);
REGISTER_COMPONENT(TrailRenderer);

namespace {

struct Stop {
  glm::vec3 place;
  float width;
  Color color;
  float along;
};

// In the painter's present coordinates.
void DrawLine(Painter& painter, std::span<const Stop> stops, bool lies, const Sprite* sprite) {
  if (stops.size() < 2) return;
  static auto& plain = *new Shared<Sprite>(FindBuiltinSprite("White"));
  static auto& points = *new std::vector<Painter::BandPoint>();
  points.clear();
  float unit = painter.PixelsOfUnit();
  glm::vec2 middle = painter.ToView(stops[0].place), next = middle;
  for (size_t i = 0; i < stops.size(); ++i) {
    auto& stop = stops[i];
    auto before = stops[i > 0 ? i - 1 : i].place, after = stops[std::min(i + 1, stops.size() - 1)].place;
    // The three views slide along by one, so each stop is projected once. This comes before the
    // `continue`s below, or a skipped stop would leave them behind. An end stop is its own
    // neighbour, so its direction is that of its one segment.
    auto last = std::exchange(middle, next);
    next = painter.ToView(after);
    glm::vec2 side;
    if (lies) {
      // At right angles to the way on the ground: a step of (1, 0, 0) gives (0, 0, 1).
      glm::vec3 across{before.z - after.z, 0, after.x - before.x};
      float length = glm::length(across);
      if (length < 1e-5f) continue;
      side = glm::vec2(painter.ToView(stop.place + across * (stop.width / 2 / length))) - middle;
    } else {
      auto way = next - last;
      float length = glm::length(way);
      if (length < 1e-5f) continue;
      // For a way of (10, 0), a width of 0.1 and 100 pixels a unit this is (0, -5).
      side = glm::vec2(way.y, -way.x) * (stop.width / 2 * unit / length);
    }
    points.push_back({middle + side, middle - side, stop.color, stop.along});
  }
  painter.DrawBand(sprite ? *sprite : *plain, points);
}

// Each call empties the list, so the stops of one band must be drawn before the next are asked
// for.
std::vector<Stop>& Stops() {
  static auto& stops = *new std::vector<Stop>();
  stops.clear();
  return stops;
}

}  // namespace

void LineRenderer::Draw(Painter& painter) {
  auto& stops = Stops();
  auto tint = Tint();
  auto last = endColor.a < 0 ? color : endColor;
  for (size_t i = 0; i < points.size(); ++i) {
    // Three points get 0, 0.5 and 1. A single one would divide by zero.
    float along = points.size() > 1 ? static_cast<float>(i) / static_cast<float>(points.size() - 1) : 0;
    float wide = endWidth < 0 ? width : width + (endWidth - width) * along;
    stops.push_back({points[i], wide, Lerp(color, last, along) * tint, along});
  }
  if (inWorld) painter.SetPlace(glm::mat4(1));
  DrawLine(painter, stops, lies, sprite.Get());
}

Bounds LineRenderer::LocalBounds() const {
  if (points.empty()) return {};
  // Inside out, so that the first point sets both ends.
  Bounds bounds{glm::vec3(1e9f), glm::vec3(-1e9f)};
  for (auto point : points) {
    auto at = inWorld ? Host().ToLocal(point) : point;
    bounds = {glm::min(bounds.min, at - width / 2), glm::max(bounds.max, at + width / 2)};
  }
  return bounds;
}

void TrailRenderer::OnLateFrame() {
  auto now = Time::Now();
  // Points are added in order of time, so the first that is young enough ends the faded ones.
  auto fresh = std::ranges::find_if(_points, [&](auto& point) { return now - point.born < time; });
  _points.erase(_points.begin(), fresh);
  auto place = Host().Position();
  if (emitting && (_points.empty() || glm::distance(_points.back().place, place) >= minDistance))
    _points.push_back({place, now});
}

void TrailRenderer::Draw(Painter& painter) {
  auto& stops = Stops();
  auto tint = Tint();
  float scale = Host().Scale().x;
  auto now = Time::Now();
  auto add = [&](glm::vec3 place, double born) {
    float age = std::clamp(static_cast<float>(now - born) / std::max(time, 1e-3f), 0.0f, 1.0f);
    stops.push_back(
        {place, (width + (endWidth - width) * age) * scale, Lerp(color, endColor, age) * tint, 1 - age});
  };
  for (auto& [place, born] : _points) add(place, born);
  // The band reaches the object even when it hasn't yet gone `minDistance` from its last point.
  if (emitting && !_points.empty()) add(Host().Position(), now);
  painter.SetPlace(glm::mat4(1));
  DrawLine(painter, stops, lies, sprite.Get());
}

}  // namespace engine
