#pragma once
#include <cstdint>

namespace host {

// Chance for looks and play, not for secrets. Each thread draws its own numbers.
class Random {
 public:
  static float Value();                // 0 to 1
  static int Range(int from, int to);  // below `to`; `from` where there is nothing between them
  static float Range(float from, float to);
  static void Seed(uint32_t seed);
};

}  // namespace host
