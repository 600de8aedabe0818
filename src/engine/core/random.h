#pragma once

namespace engine {

// The dice of everything that need not repeat. A test can seed them.
struct Random {
  static void Seed(unsigned seed);
  // From min up to, but not including, max; min where there is nothing between them.
  static int Range(int min, int max);
  // From min to max.
  static float Range(float min, float max);
  // From 0 to 1.
  static float Value() { return Range(0.0f, 1.0f); }
  // As Range(0, count), for sounds. They have dice of their own, as the next may be due at the end of the last:
  // however long that takes, everything else goes the same way.
  static int Sound(int count);
};

}  // namespace engine
