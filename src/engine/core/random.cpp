/*
 * Draws from two Mersenne Twister generators, one of them only for sounds, which start from the
 * random device until Seed gives both the same seed.
 */
#include "engine/core/random.h"

namespace engine {
namespace {

std::mt19937& Dice() {
  static std::mt19937 dice(std::random_device{}());
  return dice;
}

std::mt19937& SoundDice() {
  static std::mt19937 dice(std::random_device{}());
  return dice;
}

// By hand, because the standard distributions give other numbers on other systems.
int Throw(std::mt19937& dice, int min, int max) {
  if (max <= min) return min;
  auto span = static_cast<uint64_t>(static_cast<int64_t>(max) - min);
  // Keeps the upper half of a 64-bit product: for 0 to 6, a draw of 2^31 gives 3.
  return static_cast<int>(min + static_cast<int64_t>(dice() * span >> 32));
}

}  // namespace

void Random::Seed(unsigned seed) {
  Dice().seed(seed);
  SoundDice().seed(seed);
}

int Random::Range(int min, int max) { return Throw(Dice(), min, max); }

float Random::Range(float min, float max) {
  // Uses 24 bits, which a float holds exactly; the highest draw gives a share of 1.
  float share = static_cast<float>(Dice()() >> 8) / 0xFFFFFF;
  return min + (max - min) * share;
}

int Random::Sound(int count) { return Throw(SoundDice(), 0, count); }

}  // namespace engine
