/*
 * Measures how two shapes lie to each other: their distance, below 0 where they overlap, the
 * normal from the second towards the first, and the point on the second's surface. Two round
 * shapes, or a sphere and a box, are worked out directly; a capsule or box against a box goes to
 * Bullet. MeasureTouch chooses the way and turns the result round where the shapes had to be
 * swapped. The other functions give a shape's bounds, its closest point and whether it has any
 * size.
 */
#include "engine/physics/touch.h"

#include "engine/physics/bullet_math.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpaPenetrationDepthSolver.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkPairDetector.h>
#include <BulletCollision/NarrowPhaseCollision/btPointCollector.h>

namespace engine {
namespace {

// Compared with lengths and with squared lengths: a line shorter than 0.001 counts as a point in
// PlaceOnLine.
constexpr float tiny = 1e-6f;

// The fraction of the line, from 0 to 1, nearest to the point. `length` is squared: along (4, 0,
// 0) from 0, the point (1, 5, 0) gives 4 / 16 = 0.25.
float PlaceOnLine(glm::vec3 from, glm::vec3 along, glm::vec3 point) {
  float length = glm::dot(along, along);
  return length > tiny ? std::clamp(glm::dot(point - from, along) / length, 0.0f, 1.0f) : 0;
}
glm::vec3 NearestOn(const RoundShape& line, glm::vec3 point) {
  auto along = line.to - line.from;
  return line.from + along * PlaceOnLine(line.from, along, point);
}

// The points of two lines that are nearest to each other.
std::pair<glm::vec3, glm::vec3> Nearest(const RoundShape& a, const RoundShape& b) {
  auto alongA = a.to - a.from, alongB = b.to - b.from, between = a.from - b.from;
  float aa = glm::dot(alongA, alongA), bb = glm::dot(alongB, alongB), ab = glm::dot(alongA, alongB);
  // Near 0 if the lines are parallel or one is a point. Then the search starts at the beginning of
  // `a`.
  float determinant = aa * bb - ab * ab;
  float onA = 0;
  if (determinant > tiny)
    onA = std::clamp((ab * glm::dot(alongB, between) - bb * glm::dot(alongA, between)) / determinant, 0.0f,
                     1.0f);
  // Clamping one place can shift the best one on the other line, so each is sought again from the
  // other.
  auto pointB = NearestOn(b, a.from + alongA * onA);
  auto pointA = NearestOn(a, pointB);
  return {pointA, NearestOn(b, pointA)};
}

// Two that lie on each other part along the ground.
glm::vec3 DirectionOf(glm::vec3 way, float length) {
  return length > tiny ? way / length : glm::vec3(1, 0, 0);
}

ShapeTouch TouchOf(const RoundShape& a, const RoundShape& b) {
  auto [pointA, pointB] = Nearest(a, b);
  auto way = pointA - pointB;
  float length = glm::length(way);
  auto normal = DirectionOf(way, length);
  return {length - a.radius - b.radius, normal, pointB + normal * b.radius};
}

// A sphere against a box.
ShapeTouch TouchOf(glm::vec3 center, float radius, const BoxShape& box) {
  // In the box's own frame its sides lie along the axes, so clamping finds its nearest point.
  auto local = glm::inverse(box.rotation) * (center - box.center);
  auto nearest = glm::clamp(local, -box.half, box.half);
  float length = glm::distance(local, nearest);
  glm::vec3 normal{0};
  if (length > tiny) {
    normal = (local - nearest) / length;
  } else {
    // Out through the nearest side.
    auto depth = box.half - glm::abs(local);
    // Equal depths go to x, then z; y is taken only if it is strictly the least. In a box of half
    // size 1, (0.2, 0, -0.7) has depths (0.8, 1, 0.3) and leaves along -z with length -0.3.
    int side = depth.x <= depth.z && depth.x <= depth.y ? 0 : depth.z <= depth.y ? 2 : 1;
    normal[side] = local[side] < 0 ? -1.0f : 1.0f;
    nearest[side] = normal[side] * box.half[side];
    length = -depth[side];
  }
  return {length - radius, box.rotation * normal, box.center + box.rotation * nearest};
}

// Any others.
struct BulletShape {
  std::variant<btBoxShape, btCapsuleShape> shape;
  btTransform place;

  explicit BulletShape(const BoxShape& box) : shape(std::in_place_type<btBoxShape>, ToBullet(box.half)) {
    auto& q = box.rotation;
    place = btTransform(btQuaternion(q.x, q.y, q.z, q.w), ToBullet(box.center));
  }
  explicit BulletShape(const RoundShape& round)
      : shape(std::in_place_type<btCapsuleShape>, round.radius, glm::distance(round.from, round.to)) {
    auto way = round.to - round.from;
    // Bullet's capsule stands along y and has to be turned to its line.
    auto turn = shortestArcQuat(btVector3(0, 1, 0), ToBullet(DirectionOf(way, glm::length(way))));
    place = btTransform(turn, ToBullet((round.from + round.to) * 0.5f));
  }
  const btConvexShape* Convex() const {
    return std::visit([](auto& held) { return static_cast<const btConvexShape*>(&held); }, shape);
  }
};

ShapeTouch TouchOf(const BulletShape& a, const BulletShape& b) {
  // Shared by all calls and changed by each, so two threads must not measure here at once.
  static btVoronoiSimplexSolver simplex;
  static btGjkEpaPenetrationDepthSolver depth;
  btGjkPairDetector detector(a.Convex(), b.Convex(), &simplex, &depth);
  btGjkPairDetector::ClosestPointInput input;
  input.m_transformA = a.place;
  input.m_transformB = b.place;
  btPointCollector result;
  detector.getClosestPoints(input, result, nullptr);
  // Without a result the shapes count as far apart, not as touching at 0.
  if (!result.m_hasResult) return {.distance = 1e9f};
  return {result.m_distance, FromBullet(result.m_normalOnBInWorld), FromBullet(result.m_pointInWorld)};
}

ShapeTouch Turned(const ShapeTouch& touch) {
  // The point moves over to the other surface: distance 2 and normal (1, 0, 0) at the origin
  // become (-1, 0, 0) at (2, 0, 0).
  return {touch.distance, -touch.normal, touch.point + touch.normal * touch.distance};
}

}  // namespace

ShapeTouch MeasureTouch(const Shape& first, const Shape& second) {
  auto *roundA = std::get_if<RoundShape>(&first), *roundB = std::get_if<RoundShape>(&second);
  if (roundA && roundB) return TouchOf(*roundA, *roundB);
  // Swaps at most once, as the first shape is then round and the second a box.
  if (roundB) return Turned(MeasureTouch(second, first));
  if (roundA && roundA->from == roundA->to)
    return TouchOf(roundA->from, roundA->radius, std::get<BoxShape>(second));
  auto convert = [](const Shape& shape) {
    return std::visit([](auto& held) { return BulletShape(held); }, shape);
  };
  return TouchOf(convert(first), convert(second));
}

Bounds BoundsOf(const Shape& shape) {
  if (auto* round = std::get_if<RoundShape>(&shape))
    return {glm::min(round->from, round->to) - round->radius,
            glm::max(round->from, round->to) + round->radius};
  auto& box = std::get<BoxShape>(shape);
  auto turn = glm::mat3_cast(box.rotation);
  // Sums how far each turned half edge reaches on each axis. Half sizes (2, 1, 1) turned by 90
  // degrees about y reach (1, 1, 2).
  auto reach =
      glm::abs(turn[0]) * box.half.x + glm::abs(turn[1]) * box.half.y + glm::abs(turn[2]) * box.half.z;
  return {box.center - reach, box.center + reach};
}

glm::vec3 ClosestPointOf(const Shape& shape, glm::vec3 point) {
  if (auto* round = std::get_if<RoundShape>(&shape)) {
    auto nearest = NearestOn(*round, point);
    float length = glm::distance(point, nearest);
    // A point inside is its own closest point. Outside, `length` is above the radius and so not 0.
    return length <= round->radius ? point : nearest + (point - nearest) * (round->radius / length);
  }
  auto& box = std::get<BoxShape>(shape);
  auto local = glm::inverse(box.rotation) * (point - box.center);
  return box.center + box.rotation * glm::clamp(local, -box.half, box.half);
}

bool HasSize(const Shape& shape) {
  if (auto* round = std::get_if<RoundShape>(&shape)) return round->radius > 0;
  auto& half = std::get<BoxShape>(shape).half;
  // A box that is flat on even one axis has no size.
  return half.x > 0 && half.y > 0 && half.z > 0;
}

}  // namespace engine
