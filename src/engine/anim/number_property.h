#pragma once

#include <string_view>

#include "engine/object/object.h"

namespace engine {

// A number of an object or of one of its components, found by its name so that clips can move it:
//
//   active, position.x, scale (all axes), scale.y
//   Image.color.a, Rectangle.anchoredPosition.y, Gauge.enabled
//   alpha, color.r     of the first component that has such a setting
class NumberProperty {
 public:
  NumberProperty() = default;
  // Empty for an unknown name.
  static NumberProperty Find(Object& object, std::string_view name);

  // False when there is none, or its object is gone.
  explicit operator bool() const { return _owner.Get() != nullptr; }
  float Get() const;
  void Set(float value) const;
  // Flags and choices jump from value to value.
  bool Steps() const;

 private:
  enum class Place { None, Active, Position, Scale, Enabled, Setting };
  bool FindSetting(Component& component, std::string_view name);
  void* Target() const;

  Ptr<Living> _owner;  // the object, or the component
  Place _place = Place::None;
  int _part = -1;  // axis, or index in a list
  const Type* _type = nullptr;
  void* _setting = nullptr;
};

}  // namespace engine
