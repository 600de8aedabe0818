/*
 * Builds small objects from balls, limbs and patches, then paints or measures them. AddProp
 * appends the shapes of one kind in the prop's own space. Draw fills a list with them, leans it
 * back for kinds that stand by themselves and hands it to the painter, while LocalBounds wraps a
 * box around the same shapes before any lean. The order of the PropKind values matters, because
 * Draw compares against Orb to tell the two groups apart.
 */
#include "engine/figures/prop.h"

#include "engine/figures/figure_body.h"
#include "engine/figures/figure_colors.h"

namespace engine {

REGISTER_COMPONENT(Prop);

namespace {

using glm::vec3;
constexpr Color wood{0.62f, 0.42f, 0.26f}, iron{0.42f, 0.45f, 0.55f}, gold{1, 0.78f, 0.28f};

}  // namespace

// Appends without clearing, so a caller can add a prop to shapes that are already in the list, and
// has to clear the list itself if it wants the prop alone. Coin, Chest and Bomb have fixed colours
// and ignore `color`.
void AddProp(Solids& solids, PropKind kind, Color color) {
  switch (kind) {
    case PropKind::Sword:  // arms point forwards and a little up
      solids.Limb({0, -0.02f, -0.14f}, 0.035f, {0, 0, 0.06f}, 0.035f, wood);
      solids.Limb({-0.13f, 0, 0.08f}, 0.035f, {0.13f, 0, 0.08f}, 0.035f, gold);
      // The blade rises 0.18 over a length of 0.72, about 14 degrees, and tapers from 0.07 to
      // 0.03.
      solids.Limb({0, 0.02f, 0.14f}, 0.07f, {0, 0.2f, 0.86f}, 0.03f, color);
      break;
    case PropKind::Staff:
      solids.Limb({0, -0.5f, -0.06f}, 0.035f, {0, 0.56f, 0.08f}, 0.04f, wood);
      // The ball reaches down to 0.68 - 0.13 = 0.55, just below the end of the shaft at 0.56, so
      // no gap shows between them.
      solids.Ball({0, 0.68f, 0.1f}, 0.13f, color);
      break;
    case PropKind::Book:
      solids.Limb({-0.12f, 0, 0.1f}, 0.1f, {0.12f, 0, 0.1f}, 0.1f, color);
      // The white limb is thinner but sits higher: its top is at 0.05 + 0.07 = 0.12, above the
      // cover's 0.1, so a strip of it shows.
      solids.Limb({-0.1f, 0.05f, 0.12f}, 0.07f, {0.1f, 0.05f, 0.12f}, 0.07f, figureWhite);
      break;
    case PropKind::Gun:
      solids.Limb({0, -0.1f, 0}, 0.05f, {0, 0.04f, 0.04f}, 0.05f, wood);
      solids.Limb({0, 0.08f, -0.04f}, 0.065f, {0, 0.1f, 0.46f}, 0.05f, color);
      break;
    case PropKind::Hammer:
      solids.Limb({0, -0.04f, -0.14f}, 0.035f, {0, 0.16f, 0.56f}, 0.035f, wood);
      solids.Limb({-0.17f, 0.2f, 0.62f}, 0.14f, {0.17f, 0.2f, 0.62f}, 0.14f, color);
      break;
    case PropKind::Hat:
      solids.Limb({-0.16f, 0.04f, 0}, 0.14f, {0.16f, 0.04f, 0}, 0.14f, Dim(color, 0.8f));
      solids.Limb({0, 0.08f, 0}, 0.2f, {0.05f, 0.42f, -0.08f}, 0.05f, color);
      break;
    case PropKind::Orb:  // what stands by itself shows its front to a viewer who looks along z
      solids.Ball({0, 0, 0}, 0.2f, color);
      solids.Patch({0, 0, 0}, 0.2f, {-0.3f, 0.9f, -0.3f}, {0.06f, 0.05f}, figureWhite);
      break;
    case PropKind::Coin:
      solids.Ball({0, 0.2f, 0}, 0.2f, Dim(gold, 0.8f));
      // The smaller ball comes forward to z = -0.23, past the darker one's -0.2, which leaves the
      // darker one visible as a rim.
      solids.Ball({0, 0.21f, -0.08f}, 0.15f, gold);
      break;
    case PropKind::Heart:
      solids.Limb({-0.1f, 0.36f, 0}, 0.12f, {0, 0.16f, 0}, 0.06f, color);
      solids.Limb({0.1f, 0.36f, 0}, 0.12f, {0, 0.16f, 0}, 0.06f, color);
      break;
    case PropKind::Chest:
      solids.Limb({-0.24f, 0.22f, 0}, 0.22f, {0.24f, 0.22f, 0}, 0.22f, Dim(wood, 0.8f));
      solids.Limb({-0.24f, 0.44f, 0}, 0.22f, {0.24f, 0.44f, 0}, 0.22f, Dim(wood, 1.2f));
      for (float x : {-0.26f, 0.26f}) solids.Limb({x, 0.08f, -0.16f}, 0.045f, {x, 0.7f, -0.1f}, 0.045f, gold);
      solids.Ball({0, 0.32f, -0.22f}, 0.08f, gold);
      break;
    case PropKind::Crate:  // boards in a frame
      for (float y : {0.2f, 0.48f, 0.76f})
        solids.Limb({-0.24f, y, 0}, 0.14f, {0.24f, y, 0}, 0.14f, Dim(color, 0.75f));
      // Each turn adds one upright and one crossbar. The crossbars lie at 0.39 - 0.37 = 0.02 and
      // 0.39 + 0.37 = 0.76, the heights at which the uprights end, so the corners meet.
      for (float side : {-1.0f, 1.0f}) {
        solids.Limb({side * 0.35f, 0.02f, -0.2f}, 0.07f, {side * 0.35f, 0.76f, -0.2f}, 0.07f, color);
        solids.Limb({-0.35f, 0.39f + side * 0.37f, -0.2f}, 0.07f, {0.35f, 0.39f + side * 0.37f, -0.2f}, 0.07f,
                    color);
      }
      solids.Limb({-0.32f, 0.06f, -0.2f}, 0.055f, {0.32f, 0.72f, -0.2f}, 0.055f, color);
      break;
    case PropKind::Barrel:
      solids.Limb({0, 0.3f, 0}, 0.35f, {0, 0.58f, 0}, 0.35f, color);
      solids.Patch({0, 0.5f, 0}, 0.3f, {0, 1, -0.05f}, {0.26f, 0.24f}, Dim(color, 0.62f));
      for (float y : {0.1f, 0.38f}) solids.Limb({-0.3f, y, -0.28f}, 0.035f, {0.3f, y, -0.28f}, 0.035f, iron);
      break;
    case PropKind::Rock:
      solids.Ball({-0.16f, 0.24f, 0}, 0.3f, Dim(color, 0.8f));
      solids.Ball({0.2f, 0.18f, -0.06f}, 0.22f, Dim(color, 0.92f));
      break;
    case PropKind::Bush:
      for (auto at : {vec3(-0.26f, 0.24f, 0), vec3(0.26f, 0.24f, -0.04f), vec3(0, 0.4f, -0.06f),
                      vec3(0.02f, 0.2f, 0.14f)})
        solids.Ball(at, 0.27f, color);
      break;
    case PropKind::Bomb:
      solids.Ball({0, 0.28f, 0}, 0.28f, {0.25f, 0.25f, 0.32f});
      solids.Limb({0, 0.54f, 0}, 0.05f, {0.12f, 0.7f, 0}, 0.03f, wood);
      solids.Ball({0.14f, 0.74f, 0}, 0.07f, gold);
      break;
    case PropKind::Tree:
      solids.Limb({0, 0.08f, 0}, 0.11f, {0, 0.5f, 0}, 0.08f, Dim(wood, 0.55f));
      for (float x : {-0.24f, 0.24f}) solids.Ball({x, 0.66f, 0}, 0.3f, Dim(color, 0.9f));
      solids.Ball({0, 0.92f, -0.04f}, 0.33f, color);
      break;
    case PropKind::Reeds:
      for (float x : {-0.16f, 0.02f, 0.18f}) {
        // The outer stalks lean out further and are shorter: x = -0.16 goes from a foot at -0.08
        // to a tip at (-0.256, 0.64), while x = 0.02 stands nearly upright and reaches 0.78.
        vec3 tip{x * 1.6f, 0.8f - std::abs(x), 0};
        solids.Limb({x * 0.5f, 0, 0}, 0.04f, tip, 0.02f, color);
        solids.Limb(tip, 0.055f, tip + vec3(x * 0.2f, 0.16f, 0), 0.05f, wood);
      }
      break;
    case PropKind::Cactus:
      for (float side : {-1.0f, 1.0f}) {
        // The side also shifts the height, so the arms are uneven: the left elbow is at 0.34 and
        // the right one at 0.5.
        vec3 elbow{side * 0.28f, 0.42f + side * 0.08f, 0};
        solids.Limb({0, elbow.y, 0}, 0.07f, elbow, 0.07f, color);
        solids.Limb(elbow, 0.08f, elbow + vec3(0, 0.26f, 0), 0.08f, color);
      }
      solids.Limb({0, 0.1f, -0.1f}, 0.13f, {0, 0.9f, -0.1f}, 0.13f, color);
      break;
    case PropKind::Crystal:
      // The further out a spike stands, the thinner, shorter and darker it is. For x = -0.3 the
      // radius is 0.17 - 0.045 = 0.125, the tip is at height 0.6 and the brightness is 0.82; the
      // middle one has 0.17, 0.9 and 1.
      for (float x : {-0.3f, 0.32f, 0.0f})
        solids.Limb({x * 0.4f, 0.14f, 0}, 0.17f - x * x / 2, {x * 1.2f, 0.9f - std::abs(x), 0}, 0.01f,
                    Dim(color, 1 - x * x * 2));
      break;
    case PropKind::Chimney:
      solids.Limb({0, 0.2f, 0}, 0.3f, {0, 0.76f, 0}, 0.2f, iron);
      solids.Patch({0, 0.76f, 0}, 0.2f, {0, 1, -0.7f}, {0.14f, 0.1f}, color);
      solids.Patch({0, 0.34f, 0}, 0.36f, {0, 0.2f, -1}, {0.14f, 0.1f}, color);
      break;
  }
}

void Prop::Draw(Painter& painter) {
  // One list serves the drawing of all props and is never freed. It still holds the shapes of the
  // last prop drawn, so it must be cleared before AddProp.
  static auto& solids = *new Solids();
  solids.Clear();
  AddProp(solids, kind, color);
  // Depends on the order of the enum: a new kind that is held or worn has to come before Orb, one
  // that stands by itself after it.
  if (kind >= PropKind::Orb) {  // what stands by itself
    auto own = Host().Rotation();
    // Read from right to left: the shapes take on the host's rotation, lean back, and lose the
    // rotation again. Once the host's rotation is applied to the result, the lean has the same
    // direction however the host is turned.
    solids.Transform(glm::mat4_cast(glm::inverse(own) * LeanBack(Host().Layer()) * own));
  }
  solids.Draw(painter, {.tint = Tint(), .coat = Coat()});
}

// Uses a list of its own, so that measuring doesn't disturb the one that Draw shares.
Bounds Prop::LocalBounds() const {
  Solids solids;
  AddProp(solids, kind, color);
  // Starts inside out, so that the first solid sets both corners. The balls at a limb's two ends
  // are enough, as the part between them can't reach outside their common box. The bomb's height,
  // for instance, runs from 0.28 - 0.28 = 0 to 0.74 + 0.07 = 0.81.
  Bounds bounds{vec3(1e9f), vec3(-1e9f)};
  for (auto& solid : solids.All())
    for (auto& [at, radius] : {std::pair(solid.from, solid.fromRadius), std::pair(solid.to, solid.toRadius)})
      bounds = {glm::min(bounds.min, at - radius), glm::max(bounds.max, at + radius)};
  return bounds;
}

}  // namespace engine
