/*
 * Draws missiles from simple patches, limbs and built-in signs. Dress belongs before the first
 * drawing of each shot, as it sets side, colour and sorting order and forgets the last flight.
 * Draw then goes by kind: a Shot is built around its head on the screen, while a Swipe or a Blast
 * follows the object's x and z axes.
 */
#include "common/models/missile_body.h"

#include "engine/core/loop.h"
#include "engine/draw/builtin_sprites.h"
#include "engine/draw/painter.h"
#include "engine/figures/figure_colors.h"

namespace Korvane {

using namespace engine;

REGISTER_COMPONENT(MissileBody);

namespace {

constexpr Color hostileRed{1, 0.16f, 0.2f}, hostileRim{0.2f, 0, 0.04f};

// Fire is golden here, so that it isn't taken for an enemy's.
Color ColorOfShot(E_ElementType element) {
  switch (element) {
    case E_ElementType::Fire:
      return {1, 0.68f, 0.2f};
    case E_ElementType::Water:
      return {0.35f, 0.8f, 1};
    case E_ElementType::Lightning:
      return {1, 0.96f, 0.35f};
    default:
      return {0.85f, 0.92f, 1};
  }
}

}  // namespace

void MissileBody::Dress(bool isHostile, E_ElementType element) {
  _isHostile = isHostile;
  _color = isHostile ? hostileRed : ColorOfShot(element);
  // The next drawing takes a new start; otherwise a reused missile would measure its streak from
  // the shot before.
  _start.reset();
  // Blast is tested first, so a hostile one stays low as well, just above the hero's mark at -90.
  sortingOrder = kind == MissileKind::Blast ? -80 : isHostile ? 20 : -5;
}

void MissileBody::Draw(Painter& painter) {
  if (kind == MissileKind::Shot)
    DrawShot(painter);
  else
    DrawOnGround(painter);
}

void MissileBody::DrawShot(Painter& painter) {
  glm::vec2 head = painter.ToView({0, 0, 0});
  // Half the radius, but at least 0.22 units: a radius of 0.3 gives 0.22, one of 0.9 gives 0.45.
  float size = painter.PixelsOfUnit() * std::max(0.22f, radius * 0.5f);
  auto disc = [&](float part, Color color) {
    painter.DrawPatch(head, {size * part, 0}, {0, -size * part}, color);
  };
  if (_isHostile) {
    disc(1.4f, hostileRim);
    disc(1.08f, _color);
    disc(0.46f, {1, 0.85f, 0.8f});
    return;
  }
  auto place = Host().Position();
  if (!_start) _start = place;
  // The streak begins 0.3 units long and grows with the way flown, up to 1.2 after 0.9 units.
  glm::vec2 tail = painter.ToView({0, 0, -std::min(1.2f, 0.3f + glm::distance(place, *_start))});
  painter.DrawLimb(head, size, tail, size * 0.2f, Dim(_color, 0.55f));
  painter.DrawLimb(head, size * 0.8f, tail, size * 0.12f, _color);
  painter.DrawLimb(head, size * 0.42f, glm::mix(head, tail, 0.55f), size * 0.08f, Color::white);
}

void MissileBody::DrawOnGround(Painter& painter) const {
  static auto& slash = *new auto(FindBuiltinSprite("Slash"));
  static auto& ring = *new auto(FindBuiltinSprite("Ring"));
  static auto& area = *new auto(FindBuiltinSprite("Circle"));
  glm::vec2 middle = painter.ToView({0, 0, 0});
  // Projecting the ends of both axes makes the sign lie flat and gives it the missile's radius.
  auto right = glm::vec2(painter.ToView({radius, 0, 0})) - middle;
  auto ahead = glm::vec2(painter.ToView({0, 0, radius})) - middle;
  auto draw = [&](const Sprite& sign, float scale, Color color) {
    painter.DrawTurned(sign, middle, right * scale, ahead * scale, color);
  };
  // Turns the axes by 45 degrees, 0.707 being the cosine, so that the bulge points ahead. The pair
  // is computed from the old axes before either is overwritten.
  if (kind == MissileKind::Swipe) {
    // The sign bulges to its lower right.
    std::tie(right, ahead) = std::pair((right + ahead) * 0.707f, (right - ahead) * 0.707f);
    draw(*slash, 1.42f, _isHostile ? hostileRim : _color);
    draw(*slash, 1.22f, _isHostile ? _color : Lerp(_color, Color::white, 0.6f));
    return;
  }
  draw(*area, 1.15f, _color.WithAlpha(_isHostile ? 0.4f : 0.18f));
  if (_isHostile) draw(*ring, 1.26f, hostileRim);
  draw(*ring, 1.2f, _color.WithAlpha(_isHostile ? 1 : 0.6f));
  if (!emblem || _isHostile) return;
  constexpr int emblems = 7;
  float half = glm::length(right) * 0.22f;
  // Wrapped as a double: a large time would lose its fine steps as a float, and the emblems would
  // jerk.
  auto turned = static_cast<float>(std::fmod(Time::Now() * 2, glm::two_pi<double>()));
  for (int i = 0; i < emblems; ++i) {
    float angle = static_cast<float>(i) * glm::two_pi<float>() / emblems + turned;
    auto place = middle + (right * std::cos(angle) + ahead * std::sin(angle)) * 0.74f;
    painter.DrawTurned(*emblem, place, {half, 0}, {0, -half}, Lerp(_color, Color::white, 0.5f));
  }
}

}  // namespace Korvane
