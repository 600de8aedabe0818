#pragma once

#include <variant>

#include "engine/draw/sprite_effects.h"
#include "engine/draw/texture.h"

namespace engine {

// Named values that say how something is drawn. Those that the engine doesn't know are kept and returned.
class MaterialProperties {
 public:
  using Value = std::variant<float, int, Color, std::shared_ptr<Texture>>;

  bool Has(std::string_view name) const { return _values.find(name) != _values.end(); }
  bool Empty() const { return _values.empty(); }
  // Numbers are given as either kind.
  template <class T>
  T Get(std::string_view name, T fallback = {}) const {
    auto found = _values.find(name);
    if (found == _values.end()) return fallback;
    if (auto* value = std::get_if<T>(&found->second)) return *value;
    if constexpr (std::is_same_v<T, float>)
      if (auto* whole = std::get_if<int>(&found->second)) return static_cast<float>(*whole);
    if constexpr (std::is_same_v<T, int>)
      if (auto* number = std::get_if<float>(&found->second)) return static_cast<int>(*number);
    return fallback;
  }
  template <class T>
  void Set(std::string_view name, T value) {
    _values.insert_or_assign(std::string(name), Value(std::move(value)));
  }
  void Clear() { _values.clear(); }
  const auto& All() const { return _values; }
  // As it is, and back again; nothing for a property that isn't set.
  std::optional<Value> Find(std::string_view name) const {
    auto found = _values.find(name);
    return found == _values.end() ? std::nullopt : std::optional(found->second);
  }
  void Put(std::string_view name, std::optional<Value> value) {
    if (value)
      _values.insert_or_assign(std::string(name), std::move(*value));
    else if (auto found = _values.find(name); found != _values.end())
      _values.erase(found);
  }

 private:
  std::map<std::string, Value, std::less<>> _values;
};

// The look of a surface. Its file (NAME.material.json) reads
//
//   {"Tone": "Grayscale", "OnlyAdds": false, "Properties": {"_BaseColor": "#FF8000", "_Outline_Width": 2}}
//
// The engine draws by these properties: _BaseColor and _Color tint, _Tweak_transparency is added to the
// alpha, _RimLight brightens, _UseEffectColor lays so much of _EffectColor over it, _Outline_Color and
// _Outline_Width (3 is the usual one) are the rim of figures.
struct Material : Asset, MaterialProperties {
  static constexpr AssetKind Kind = AssetKind::Material;

  ImageTone Tone = ImageTone::None;
  bool OnlyAdds = false;
};

}  // namespace engine
