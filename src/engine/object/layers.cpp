/*
 * Answers which layers meet from a fixed table with one mask per layer. The table is checked for
 * symmetry at compile time, so it does not matter from which side a pair is asked about.
 */
#include "engine/object/layers.h"

#include <array>

namespace engine {
namespace {

// Both ends are included: From(3, 6) sets bits 3 to 6, which is 0x78.
constexpr LayerMask From(int first, int last) {
  LayerMask mask = 0;
  for (int i = first; i <= last; ++i) mask |= 1u << i;
  return mask;
}

// Rows and bits both follow the order of the Layer enum, so a layer that is added or moved there
// changes the numbers here too.
constexpr std::array<LayerMask, 18> meets = {
    /* Default */ From(0, 16),
    /* Player */ MaskOf(0) | From(3, 6) | From(10, 16),
    /* PlayerFlying */ From(3, 6) | MaskOf(0, 10, 13, 14),
    /* Enemy */ From(0, 3) | MaskOf(6) | From(10, 16),
    /* EnemyFlying */ From(0, 2) | MaskOf(4, 10, 13, 14),
    /* EnemyFixed */ From(0, 2) | From(10, 16),
    /* EnemyWalkOnTheWater */ From(0, 3) | MaskOf(6, 16) | From(10, 14),
    /* Pet */ MaskOf(0) | From(10, 15),
    /* PetFlying */ MaskOf(0, 10, 13, 14),
    /* CharacterIllusion */ MaskOf(0, 13, 14),
    /* Missile */ From(0, 8) | From(10, 14),
    /* Obstacle */ MaskOf(0, 1, 3, 5, 6, 7, 10),
    /* MissileTower */ MaskOf(0, 1, 3, 5, 6, 7, 10),
    /* Wall */ From(0, 10),
    /* WallBottom */ From(0, 10),
    /* Unwalkable */ MaskOf(0, 1, 3, 5, 7),
    /* Trap */ MaskOf(0, 1, 3, 5, 6),
    /* UICharacter */ 0,
};

// Trap, 16, has bit 3, so Enemy, 3, needs bit 16, which its From(10, 16) gives.
constexpr bool IsSymmetric() {
  for (size_t a = 0; a < meets.size(); ++a)
    for (size_t b = 0; b < meets.size(); ++b)
      if (((meets[a] >> b) & 1) != ((meets[b] >> a) & 1)) return false;
  return true;
}
static_assert(IsSymmetric());

}  // namespace

LayerMask LayersMetBy(Layer layer) { return meets[static_cast<size_t>(layer)]; }

}  // namespace engine
