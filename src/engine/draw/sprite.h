#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/draw/texture.h"

namespace engine {

// A part of a texture. The engine has some plain ones of its own, found by name: see builtin_sprites.h.
struct Sprite : Asset {
  static constexpr AssetKind Kind = AssetKind::Sprite;
  static constexpr float pixelsPerUnit = 100;

  std::shared_ptr<engine::Texture> Texture;
  glm::vec2 Corner{0};  // its lower left corner in the texture, in pixels, y upwards
  glm::vec2 Size{0};
  glm::vec4 Border{0};  // left, bottom, right and top edges that keep their size when it is stretched
  glm::vec2 Pivot{0.5f};
  // A stand-in for missing art: drawn as a tinted shape with the initials of this name.
  std::string Missing;

  // For art that does not exist.
  static std::shared_ptr<Sprite> StandIn(const std::string& path);
};

// Sprites by name.
struct Atlas : Asset {
  static constexpr AssetKind Kind = AssetKind::Atlas;

  std::map<std::string, std::shared_ptr<Sprite>, std::less<>> Sprites;
  bool MakesMissing = false;  // gives a stand-in for any name

  // Null for an unknown name.
  std::shared_ptr<Sprite> Find(std::string_view name);
};

}  // namespace engine
