#pragma once

#include "engine/draw/sprite.h"

namespace engine {

// Shapes that the engine makes by itself, in white and grey, so that an image's colour tints them. Those
// marked with * keep their corners at any size; any other name gives null.
//
//   White      a plain area
//   Panel*     a card with a soft shadow             Inset*   a hollow for bars, fields and lists
//   Button*    a thick, glossy key                   Frame*   a rounded line
//   Round*     rounded corners and nothing else      Pill*    half circles at its ends
//   Shadow*    a soft dark edge around nothing       Glow     a soft light
//   Circle, Ring, Gradient (opaque below, clear above), Shine (clear, light, clear)
//   Star, Heart, Coin, Gem, Lock, Gear, Check, Cross, Plus, Minus, Arrow (to the right), Menu, Bell, Mail,
//   Bag, Sword, Shield, Home, Person, Clock, Search
std::shared_ptr<Sprite> FindBuiltinSprite(std::string_view name);

}  // namespace engine
