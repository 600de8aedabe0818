#pragma once

#include "engine/draw/solids.h"
#include "engine/draw/visual.h"

namespace engine {

ENUM(PropKind, Sword, Staff, Book, Gun, Hammer, Hat, Orb, Coin, Heart, Chest, Crate, Barrel, Rock, Bush, Bomb,
     Tree, Reeds, Cactus, Crystal, Chimney);

// A thing without art, made of round shapes. It stands at its object; arms are held there.
class Prop : public WorldVisual {
  COMPONENT(Prop, WorldVisual)
  SETTINGS((PropKind, kind), (Color, color, 0.8f, 0.85f, 0.95f, 1.0f))
 public:
  void Draw(Painter& painter) override;
  Bounds LocalBounds() const override;
};

void AddProp(Solids& solids, PropKind kind, Color color);

}  // namespace engine
