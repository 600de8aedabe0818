/*
 * Names the layers and tags of objects and packs sets of layers into masks with one bit each.
 */
#pragma once

#include <cstdint>

#include "engine/reflect/enums.h"

namespace engine {

// The values are row and bit numbers of the table behind LayersMetBy, and a mask has room for 32.
ENUM(Layer, Default, Player, PlayerFlying, Enemy, EnemyFlying, EnemyFixed, EnemyWalkOnTheWater, Pet,
     PetFlying, CharacterIllusion, Missile, Obstacle, MissileTower, Wall, WallBottom, Unwalkable, Trap,
     UICharacter);

ENUM(Tag, None, Player, Enemy, Pet, Missile, Obstacle, MissileTower, Wall, Water, Trap);

using LayerMask = uint32_t;
constexpr LayerMask allLayers = ~0u;
template <class... Layers>
constexpr LayerMask MaskOf(Layers... layers) {
  // For Default and Enemy this is 1 | 8 = 9; without arguments it is 0.
  return ((1u << static_cast<int>(layers)) | ... | 0u);
}

// The layers whose colliders a layer's colliders meet.
LayerMask LayersMetBy(Layer layer);

}  // namespace engine
