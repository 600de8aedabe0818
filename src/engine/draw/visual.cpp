#include "engine/draw/visual.h"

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

void WorldVisual::OnActivated() { ActiveVisuals().push_back(this); }
void WorldVisual::OnDeactivated() { std::erase(ActiveVisuals(), this); }

}  // namespace engine
