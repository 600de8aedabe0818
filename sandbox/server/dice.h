#pragma once

#include "framework/data/util/weighted_choice.h"

namespace Sandbox {

// The server's own dice, so that the game's are left alone when both run in one program.
struct Dice {
  static void Seed(int seed) { Shared()->Reset(seed); }
  static int Range(int min, int max) { return max > min ? Shared()->Range(min, max) : min; }
  // One of them, by weight; null where none has any.
  template <class Rows, class Weight>
  static auto Pick(const Rows& rows, Weight weightOf) {
    Tarsel::WeightedChoice<size_t> choice(Shared());
    for (size_t i = 0; i < rows.size(); ++i) choice.Add(i, std::max(weightOf(*rows[i]), 0));
    return choice.Count() > 0 && choice.Sum() > 0 ? rows[choice.Choice().first] : nullptr;
  }

 private:
  static const std::shared_ptr<Tarsel::SeedRandom>& Shared() {
    static const auto dice = std::make_shared<Tarsel::SeedRandom>();
    return dice;
  }
};

}  // namespace Sandbox
