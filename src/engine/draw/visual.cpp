/*
 * Keeps track of the active visuals and works out their bounds and colours. An active visual is
 * either in the shared list of moving ones or with the still ones; its flag tells which, and Join
 * and Leave go by it. Drawing code takes its tint and coat from the overrides and materials.
 */
#include "engine/draw/visual.h"

#include "engine/draw/still_visuals.h"
#include "engine/ui/rectangle.h"

namespace engine {

REGISTER_COMPONENT(Visual);
REGISTER_COMPONENT(WorldVisual);

namespace {

std::vector<WorldVisual*>& ActiveVisuals() {
  static std::vector<WorldVisual*> visuals;
  return visuals;
}

}  // namespace

const std::vector<WorldVisual*>& WorldVisual::Active() { return ActiveVisuals(); }

// Only what belongs to a canvas has rectangles above it.
bool WorldVisual::IsInCanvas() const {
  for (const Object* object = &Host(); object; object = object->Parent())
    if (object->Rectangle()) return true;
  return false;
}

void WorldVisual::SetStill(bool still) {
  // Materials may change by themselves.
  if (still == _isStill || !IsActive() || (still && (IsInCanvas() || !materials.empty()))) return;
  // Leave must see the old flag and Join the new one, or it would be taken out of the wrong place.
  Leave();
  _isStill = still;
  Join();
}

void WorldVisual::OnActivated() { Join(); }

void WorldVisual::OnDeactivated() {
  Leave();
  _isStill = false;
}

void WorldVisual::Join() {
  if (_isStill) return StillVisuals::All().Add(*this);
  _slot = ActiveVisuals().size();
  ActiveVisuals().push_back(this);
}

void WorldVisual::Leave() {
  if (_isStill) return StillVisuals::All().Remove(*this);
  auto& active = ActiveVisuals();
  // The last one fills the gap, which spares a search but changes the order. Of five, when slot 1
  // leaves, the one from slot 4 gets slot 1.
  active.back()->_slot = _slot;
  active[_slot] = active.back();
  active.pop_back();
}

std::vector<Material*> WorldVisual::OwnMaterials() {
  _own.resize(materials.size());
  std::vector<Material*> own;
  for (size_t i = 0; i < materials.size(); ++i) {
    auto& material = materials[i];
    // Copies only what isn't its own copy yet, so a second call gives the same pointers, and a
    // material set since then is copied anew.
    if (material && _own[i] != material.Shared()) {
      auto copy = std::make_shared<Material>(*material);
      copy->SetPath(material->Path() + " (Instance)");
      material = _own[i] = copy;
    }
    own.push_back(material.Get());
  }
  return own;
}

// Turns all eight corners, since after a rotation the two outermost may no longer be the extremes.
Bounds WorldVisual::WorldBounds() const {
  auto local = LocalBounds();
  auto matrix = Host().WorldMatrix();
  Bounds world{glm::vec3(1e9f), glm::vec3(-1e9f)};
  for (int corner = 0; corner < 8; ++corner) {
    glm::vec3 at{corner & 1 ? local.max.x : local.min.x, corner & 2 ? local.max.y : local.min.y,
                 corner & 4 ? local.max.z : local.min.z};
    glm::vec3 seen = matrix * glm::vec4(at, 1);
    world = {glm::min(world.min, seen), glm::max(world.max, seen)};
  }
  return world;
}

Color WorldVisual::Tint() const {
  if (!HasProperties()) return Color::white;
  auto tint = Property("_BaseColor", Color::white) * Property("_Color", Color::white);
  tint.a = std::clamp(tint.a + Property("_Tweak_transparency", 0.0f), 0.0f, 1.0f);
  return tint;
}

Color WorldVisual::Coat() const {
  if (coat && coat->IsActive() && coat->HasProperties()) {
    auto color = coat->Tint();
    // An opaque coat is thinned to 0.6, so that what is below still shows.
    return color.a < 1 ? color : color.WithAlpha(0.6f);
  }
  if (!HasProperties()) return Color::white.WithAlpha(0);
  if (Property("_RimLight", 0.0f) > 0) return Color::white.WithAlpha(0.4f);
  return Property("_EffectColor", Color::white).WithAlpha(0.6f * Property("_UseEffectColor", 0.0f));
}

void WorldVisual::DrawWithLook(Painter& painter) {
  auto* material = materials.empty() ? nullptr : materials.front().Get();
  if (!material) return Draw(painter);
  painter.SetTone(material->Tone);
  painter.SetOnlyAdds(material->OnlyAdds);
  Draw(painter);
  // The painter goes on to others, which would otherwise inherit this look.
  painter.SetTone(ImageTone::None);
  painter.SetOnlyAdds(false);
}

}  // namespace engine
