/*
 * Builds the ready-made tweens of objects and rectangles from one function that notes the start
 * and one that shows a share of the way. Simple moves, scales and turns give To a getter and a
 * setter; turning by an amount, paths and shaking call Start themselves, as they need more than a
 * blend towards an end value. The functions hold bare references, so the object has to be the
 * tween's target: that ends the tween when the object goes.
 */
#include "engine/anim/path.h"
#include "engine/anim/tween.h"
#include "engine/core/random.h"
#include "engine/object/object.h"
#include "engine/ui/rectangle.h"

namespace engine {

Tween Tween::Move(Object& object, glm::vec3 position, float duration) {
  return To(
      object, [&] { return object.Position(); }, [&](glm::vec3 p) { object.SetPosition(p); }, position,
      duration);
}

Tween Tween::LocalMove(Object& object, glm::vec3 position, float duration) {
  return To(
      object, [&] { return object.LocalPosition(); }, [&](glm::vec3 p) { object.SetLocalPosition(p); },
      position, duration);
}

Tween Tween::AnchoredMove(Rectangle& rectangle, glm::vec2 position, float duration) {
  return To(
      rectangle.Host(), [&] { return rectangle.anchoredPosition; },
      [&](glm::vec2 p) { rectangle.anchoredPosition = p; }, position, duration);
}

Tween Tween::Scale(Object& object, glm::vec3 scale, float duration) {
  return To(
      object, [&] { return object.LocalScale(); }, [&](glm::vec3 s) { object.SetLocalScale(s); }, scale,
      duration);
}

// Blends quaternions by slerp, so about one axis a turn from 350 to 10 degrees covers 20 degrees,
// not 340.
Tween Tween::LocalRotate(Object& object, glm::vec3 degrees, float duration) {
  return To(
      object, [&] { return object.LocalRotation(); }, [&](glm::quat r) { object.SetLocalRotation(r); },
      FromAngles(degrees), duration);
}

// Blends the angles themselves, because a quaternion can't tell 720 degrees from none; halfway
// through 720 the object stands at its start plus 360.
Tween Tween::LocalRotateBy(Object& object, glm::vec3 degrees, float duration) {
  auto start = MakeRecycled<glm::vec3>();
  return Start(
      &object, duration, [start, &object] { *start = object.LocalAngles(); },
      [start, &object, degrees](float share) { object.SetLocalAngles(*start + degrees * share); });
}

Tween Tween::Path(Object& object, std::vector<glm::vec3> points, float duration, PathKind kind, bool closed,
                  bool facingAhead) {
  // Shared by both functions and empty at first, since the path needs the position found at the
  // beginning.
  auto path = MakeRecycled<std::optional<engine::Path>>();
  return Start(
      &object, duration,
      [=, &object]() mutable {
        points.insert(points.begin(), object.Position());
        path->emplace(std::move(points), kind, closed);
      },
      [=, &object](float share) {
        object.SetPosition((*path)->At(share));
        auto ahead = (*path)->DirectionAt(share);
        if (facingAhead && ahead != glm::vec3(0)) object.LookAt(object.Position() + ahead);
      });
}

namespace {

// Alternating sides, so that it trembles and doesn't wander.
RecycledVector<glm::vec3> ShakeOffsets(float duration, glm::vec3 strength, const ShakeOptions& options) {
  // Ten turns a second for 0.5 seconds make 5. At least 2, so that one displaced point lies
  // between the resting ones at both ends.
  int count = std::max(2, static_cast<int>(static_cast<float>(options.vibrato) * duration));
  RecycledVector<glm::vec3> offsets{glm::vec3(0)};
  glm::vec3 side(1);
  for (int i = 1; i < count; ++i) {
    auto turn = [&] { return Random::Range(-options.randomness, options.randomness); };
    side = FromAngles({turn(), turn(), turn()}) * -side;
    // With a count of 5 the strength falls through 0.8, 0.6 and 0.4 to 0.2.
    float left = options.fadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
    offsets.push_back(glm::clamp(side, -1.0f, 1.0f) * strength * left);
  }
  offsets.emplace_back(0);
  return offsets;
}

}  // namespace

Tween Tween::Shake(Object& object, float duration, glm::vec3 strength, ShakeOptions options) {
  auto place = MakeRecycled<glm::vec3>();
  return Start(
             &object, duration, [place, &object] { *place = object.LocalPosition(); },
             [place, &object, offsets = ShakeOffsets(duration, strength, options)](float share) {
               float turn = share * static_cast<float>(offsets.size() - 1);
               // At a share of 1 with six offsets, `turn` is 5; index 4 keeps `index + 1` in range
               // and the mix gives the last offset, which is zero.
               auto index = std::min(static_cast<size_t>(turn), offsets.size() - 2);
               object.SetLocalPosition(
                   *place + glm::mix(offsets[index], offsets[index + 1], turn - static_cast<float>(index)));
             })
      .SetEase(Ease::Linear);
}

}  // namespace engine
