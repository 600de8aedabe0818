#pragma once

#include "engine/assets/asset_link.h"
#include "engine/core/bounds.h"
#include "engine/draw/material.h"
#include "engine/object/object.h"

namespace engine {

class Painter;

// Something that is seen.
class Visual : public Component {
  COMPONENT(Visual, Component)
 public:
  // In its object's own coordinates.
  virtual void Draw(Painter& painter) = 0;
};

// One that is seen by the cameras that show its layer, or by the canvas it is below. Those of a higher
// `sortingOrder` cover the others, equal ones the farther ones.
class WorldVisual : public Visual {
  COMPONENT(WorldVisual, Visual)
  SETTINGS((int, sortingOrder), (std::vector<AssetLink<Material>>, materials))
 public:
  // Of this one alone; they win over those of its materials.
  MaterialProperties overrides;
  // Copies of its materials that nobody else uses, from now on in their place.
  std::vector<Material*> OwnMaterials();

  // Another visual whose materials are laid over this one, such as ice on somebody frozen.
  Ptr<WorldVisual> coat;

  // What it covers in the world, of any size for one that shows nothing.
  Bounds WorldBounds() const;
  // In its object's own coordinates.
  virtual Bounds LocalBounds() const { return {}; }
  // Whether there is nothing to draw just now.
  virtual bool IsBlank() const { return false; }

  // While it stands still, neither its looks nor its place change, and it costs next to nothing. Being switched off
  // ends that.
  void SetStill(bool still);

  // All active ones that don't stand still, in no order, those of canvases too.
  static const std::vector<WorldVisual*>& Active();
  bool IsInCanvas() const;
  // As its materials want it.
  void DrawWithLook(Painter& painter);

 protected:
  void OnActivated() override;
  void OnDeactivated() override;
  // From the overrides, or the first material that has it.
  template <class T>
  T Property(std::string_view name, T fallback) const {
    if (overrides.Has(name)) return overrides.Get<T>(name, fallback);
    for (auto& material : materials)
      if (material && material->Has(name)) return material->template Get<T>(name, fallback);
    return fallback;
  }
  bool HasProperties() const { return !overrides.Empty() || !materials.empty(); }
  // What multiplies its colours, and what is laid over them as far as it is opaque.
  Color Tint() const;
  Color Coat() const;

 private:
  void Join();
  void Leave();

  bool _isStill = false;
  size_t _slot = 0;                             // among the active ones
  std::vector<std::shared_ptr<Material>> _own;  // those of its materials that are copies
};

}  // namespace engine
