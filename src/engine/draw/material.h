#pragma once

#include <variant>

#include "engine/draw/sprite_effects.h"
#include "engine/draw/texture.h"

namespace engine {

// Named values that say how something is drawn. Those that the engine doesn't know are kept and returned.
class MaterialProperties {
 public:
  using Value = std::variant<float, int, Color, std::shared_ptr<Texture>>;

  bool Has(std::string_view name) const { return Entry(name) != _values.end(); }
  bool Empty() const { return _values.empty(); }
  // Numbers are given as either kind.
  template <class T>
  T Get(std::string_view name, T fallback = {}) const {
    auto found = Entry(name);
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
    Put(name, Value(std::move(value)));
  }
  void Clear() { _values.clear(); }
  const auto& All() const { return _values; }
  // As it is, and back again; nothing for a property that isn't set.
  std::optional<Value> Find(std::string_view name) const {
    auto found = Entry(name);
    return found == _values.end() ? std::nullopt : std::optional(found->second);
  }
  void Put(std::string_view name, std::optional<Value> value);

 private:
  // There are few, and most names differ in length: looking at each is the quickest way.
  using Values = std::vector<std::pair<std::string, Value>>;
  Values::const_iterator Entry(std::string_view name) const {
    auto entry = _values.begin();
    while (entry != _values.end() && entry->first != name) ++entry;
    return entry;
  }

  Values _values;
};

// The look of a surface. Its file (NAME.material.json) reads
//
//   {"Tone": "Grayscale", "OnlyAdds": false, "Properties": {"_BaseColor": "#FF8000", "_Outline_Width": 2}}
//
// The engine draws by these properties: _BaseColor and _Color tint, _Tweak_transparency is added to the
// alpha, _RimLight brightens, _UseEffectColor lays so much of _EffectColor over it, _Outline_Color and
// _Outline_Width (3 is the usual one) are the rim of figures, _FillPhase lays so much of _FillColor over
// those of the interface. Particles have a mask, too: see ParticleSystem.
struct Material : Asset, MaterialProperties {
  static constexpr AssetKind Kind = AssetKind::Material;

  ImageTone Tone = ImageTone::None;
  bool OnlyAdds = false;
};

}  // namespace engine
