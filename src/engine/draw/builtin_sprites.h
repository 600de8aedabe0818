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
//   Tile*      an edged plate behind an icon
//   Gradient   opaque below, clear above             Shine    clear, light, clear
//   Ball       a soft body, also LargeBall           Beam     a stronger Shine
//
// and signs, all of one size:
//
//   shapes    Circle Ring Star Heart
//   commands  Check Cross Plus Minus Arrow (to the right) Back Up Down Play Pause Skip Refresh Swap Sort
//             Filter Search Menu Grid Gear Trash Pencil Eye Hand Exit Home Sound Mute Music
//   notes     Question Info Warning New Bell Mail Chat Calendar Clock Hourglass Map Flag Target Lock Person
//   goods     Coin Gem Bag Gift Chest Key Potion Ticket Scroll Crown Trophy Medal Dice Puzzle Shard Cart Food
//   gear      Sword Staff Book Gun Hammer Bow Shield Armor Hat Necklace Jewel Boot Paw Wing
//   powers    Flame Drop Bolt Leaf Sun Moon Skull Spiral Burst Slash Fight
Shared<Sprite> FindBuiltinSprite(std::string_view name);

}  // namespace engine
