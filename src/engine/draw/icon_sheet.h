#pragma once

#include <optional>
#include <vector>

#include "engine/draw/sprite.h"

namespace engine {

// What a sprite without art shows.
struct IconRecipe {
  // An emoji, or one of the engine's signs.
  struct Picture {
    char32_t emoji = 0;
    Shared<Sprite> sign;
    Color tint;
    int hue = 0;  // degrees round the colour wheel
  };
  std::vector<Picture> pictures;   // the thing itself, then a badge at its corner
  std::optional<Color> landscape;  // the colour of hills, on which the pictures stand
  bool isFace = false;             // the thing itself is the character whom the sprite's name names

  // Of the words after a line's "=". Throws std::invalid_argument.
  static IconRecipe Parse(std::string_view words);
};

// The text asset "Icons": one line for each sprite's name, or for its path, which goes before the name.
//
//   Icon_Tonic   = 🧪 hue=120         an emoji, here with its colours turned
//   Relic_Kindle = 🏹 🔥              with a badge
//   Ico_Skip     = Skip #FFE3A1       one of builtin_sprites.h, tinted
//   Piece_*      = face 🧩            a star stands for any letters but "/"; whole names go before these
//   Banner_Bingo = landscape=#7A5AC8 🎱 🎈 🎁
//   SpriteAtlas/Atlas_IconPiece/* = face 🧩
class IconSheet {
 public:
  // Throws std::invalid_argument, which names the line.
  explicit IconSheet(std::string_view text);
  static const IconSheet& Current();

  // Null for a name that no line has.
  const IconRecipe* Find(std::string_view name) const;

 private:
  std::map<std::string, IconRecipe, std::less<>> _names;
  std::vector<std::pair<std::string, IconRecipe>> _patterns;
};

}  // namespace engine
