#pragma once

#include <variant>

#include "engine/draw/texture.h"

namespace engine {

// How something is drawn, by named properties. Those that the engine doesn't know are kept and returned.
struct Material : Asset {
  static constexpr AssetKind Kind = AssetKind::Material;
  using Property = std::variant<float, int, Color, std::shared_ptr<Texture>>;

  std::map<std::string, Property, std::less<>> Properties;

  template <class T>
  T Get(std::string_view name, T fallback = {}) const {
    auto found = Properties.find(name);
    auto* value = found == Properties.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : fallback;
  }
  template <class T>
  void Set(std::string_view name, T value) {
    Properties.insert_or_assign(std::string(name), Property(std::move(value)));
  }
};

}  // namespace engine
