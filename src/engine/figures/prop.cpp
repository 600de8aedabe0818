#include "engine/figures/prop.h"

#include "engine/figures/figure_body.h"
#include "engine/figures/figure_colors.h"

namespace engine {

REGISTER_COMPONENT(Prop);

namespace {

using glm::vec3;
constexpr Color wood{0.62f, 0.42f, 0.26f}, iron{0.42f, 0.45f, 0.55f}, gold{1, 0.78f, 0.28f};

}  // namespace

void AddProp(Solids& solids, PropKind kind, Color color) {
  switch (kind) {
    case PropKind::Sword:  // arms point forwards and a little up
      solids.Limb({0, -0.02f, -0.14f}, 0.035f, {0, 0, 0.06f}, 0.035f, wood);
      solids.Limb({-0.13f, 0, 0.08f}, 0.035f, {0.13f, 0, 0.08f}, 0.035f, gold);
      solids.Limb({0, 0.02f, 0.14f}, 0.07f, {0, 0.2f, 0.86f}, 0.03f, color);
      break;
    case PropKind::Staff:
      solids.Limb({0, -0.5f, -0.06f}, 0.035f, {0, 0.56f, 0.08f}, 0.04f, wood);
      solids.Ball({0, 0.68f, 0.1f}, 0.13f, color);
      break;
    case PropKind::Book:
      solids.Limb({-0.12f, 0, 0.1f}, 0.1f, {0.12f, 0, 0.1f}, 0.1f, color);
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
      solids.Ball({0, 0.21f, -0.08f}, 0.15f, gold);
      break;
    case PropKind::Heart:
      solids.Limb({-0.1f, 0.36f, 0}, 0.12f, {0, 0.16f, 0}, 0.06f, color);
      solids.Limb({0.1f, 0.36f, 0}, 0.12f, {0, 0.16f, 0}, 0.06f, color);
      break;
    case PropKind::Chest:
      solids.Limb({-0.28f, 0.22f, 0}, 0.22f, {0.28f, 0.22f, 0}, 0.22f, wood);
      solids.Limb({-0.28f, 0.36f, 0}, 0.2f, {0.28f, 0.36f, 0}, 0.2f, Dim(wood, 1.2f));
      solids.Ball({0, 0.3f, -0.2f}, 0.07f, gold);
      break;
    case PropKind::Crate:
      for (float x : {-0.2f, 0.2f})
        solids.Limb({x, 0.2f, 0}, 0.23f, {x, 0.62f, 0}, 0.23f, x < 0 ? wood : Dim(wood, 1.1f));
      solids.Limb({-0.34f, 0.42f, -0.2f}, 0.06f, {0.34f, 0.42f, -0.2f}, 0.06f, Dim(wood, 0.7f));
      break;
    case PropKind::Barrel:
      solids.Limb({0, 0.26f, 0}, 0.32f, {0, 0.66f, 0}, 0.3f, wood);
      solids.Limb({-0.24f, 0.46f, -0.2f}, 0.045f, {0.24f, 0.46f, -0.2f}, 0.045f, iron);
      break;
    case PropKind::Rock:
      solids.Ball({-0.16f, 0.24f, 0}, 0.3f, Dim(iron, 1.25f));
      solids.Ball({0.2f, 0.18f, 0.06f}, 0.22f, Dim(iron, 1.4f));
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
  }
}

void Prop::Draw(Painter& painter) {
  static auto& solids = *new Solids();
  solids.Clear();
  AddProp(solids, kind, color);
  if (kind >= PropKind::Orb) {  // what stands by itself
    auto own = Host().Rotation();
    solids.Transform(glm::mat4_cast(glm::inverse(own) * LeanBack(Host().Layer()) * own));
  }
  solids.Draw(painter, {.tint = Tint(), .coat = Coat()});
}

Bounds Prop::LocalBounds() const {
  Solids solids;
  AddProp(solids, kind, color);
  Bounds bounds{vec3(1e9f), vec3(-1e9f)};
  for (auto& solid : solids.All())
    for (auto& [at, radius] : {std::pair(solid.from, solid.fromRadius), std::pair(solid.to, solid.toRadius)})
      bounds = {glm::min(bounds.min, at - radius), glm::max(bounds.max, at + radius)};
  return bounds;
}

}  // namespace engine
