#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/color.h"
#include "engine/reflect/type.h"

namespace engine {

ENUM(FigureKind, Person, Beast, Slime, Ghost, Golem, Bat, Mushroom, Eye, Rat, Moth, Bird, Crab, Frog, Turtle,
     Snail, Flame, Star, Wraith, Stump, Serpent, Cannon, Bomb, Bell);
ENUM(HairStyle, Short, Long, Tails, Spiky, Bun, None, Bob, Ponytail, Curls);
ENUM(Headwear, None, Crown, Horns, Leaves, Flower, Cap, Brim, Pointed, Toque, Beret, Band, Goggles, Ribbon,
     Feelers);
ENUM(Backwear, None, Cape, Pack, Wings, Spikes, Wheel, Chain);

// What a character without art looks like. The same name always gives the same look, for the figure in the
// world and for the pictures of it.
struct FigureLook {
  FIELDS((FigureKind, Kind), (engine::HairStyle, HairStyle), (engine::Color, Skin), (engine::Color, Hair),
         (engine::Color, Outfit), (engine::Color, Accent), (engine::Color, Eyes), (bool, Skirt),
         (bool, Beard), (bool, Glasses), (Headwear, Head), (Backwear, Back),
         (bool, Fierce))  // a creature glares, in the colour of its eyes

  // From the application's sheet, the text asset "FigureLooks": an object of looks by name. For other names
  // one is made up, from the words in it and by chance. A path will do too: "SpriteAtlas/Portraits/Icon_Luna"
  // looks like "Character/Luna".
  static const FigureLook& Of(std::string_view name);

  // The looks of such a sheet. `complain` hears of each mistake and whose it is; one that can't be read is left out.
  static std::map<std::string, FigureLook> ReadSheet(std::string_view json,
                                                     const std::function<void(const std::string&)>& complain);
};

// By chance, but always the same for a name.
uint32_t NumberOfName(std::string_view name);
// `hue` from 0 to 1: red, yellow, green, cyan, blue, magenta.
Color ColorOfHue(float hue, float strength, float light);

}  // namespace engine
