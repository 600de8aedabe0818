#pragma once

#include <glm/vec2.hpp>
#include <glm/vec4.hpp>

#include "engine/draw/texture.h"

namespace engine {

// A part of a texture. The engine makes some plain shapes by itself: see builtin_sprites.h. One that lies in
// an atlas also has a path of its own: the atlas's, a slash and its name.
struct Sprite : Asset {
  static constexpr AssetKind Kind = AssetKind::Sprite;
  static constexpr float pixelsPerUnit = 100;  // in the world; in the interface a pixel is a unit

  std::shared_ptr<engine::Texture> Texture;
  glm::vec2 Corner{0};  // its lower left corner in the texture, in pixels, y upwards
  glm::vec2 Size{0};
  glm::vec4 Border{0};    // left, bottom, right and top edges that keep their size when it is stretched
  glm::vec4 Overhang{0};  // how much of those lies outside the rectangle it fills: a shadow, say
  bool IsGrey = false;    // all its colour comes from what tints it
  // Set for a stand-in: the end of its path, by which stand_in.h draws it.
  std::string Missing;

  // Its own looks in effects: see sprite_effects.h.
  mutable std::map<std::string, Shared<Sprite>> Derived;

  // All of a texture, or the part from `corner` with this size.
  static Shared<Sprite> Of(std::shared_ptr<engine::Texture> texture);
  static Shared<Sprite> Of(std::shared_ptr<engine::Texture> texture, glm::vec2 corner, glm::vec2 size,
                           glm::vec4 border = glm::vec4(0));
  // For art that does not exist.
  static Shared<Sprite> StandIn(const std::string& path);

  // Without what hangs over.
  glm::vec2 NaturalSize() const { return Size - glm::vec2(Overhang.x + Overhang.z, Overhang.y + Overhang.w); }
  bool HasBorder() const { return Border != glm::vec4(0); }
};

// Sprites by name.
struct Atlas : Asset {
  static constexpr AssetKind Kind = AssetKind::Atlas;

  std::map<std::string, Shared<Sprite>, std::less<>> Sprites;
  bool StandsIn = false;  // gives a stand-in for any other name

  // Null for an unknown name.
  Shared<Sprite> Find(std::string_view name);
};

}  // namespace engine
