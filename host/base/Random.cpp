/*
 * Draws every number from one generator per thread, seeded by the device on first use, so Seed
 * reaches only the calling thread.
 */
#include "host/base/Random.h"

#include <random>

namespace host {
namespace {
std::mt19937& Numbers() {
  thread_local std::mt19937 numbers{std::random_device()()};
  return numbers;
}
}  // namespace

// Keeps 24 bits, which a float holds exactly; 0 and 1 can both come out.
float Random::Value() { return float(Numbers()() >> 8) / float(0xFFFFFF); }
int Random::Range(int from, int to) { return to <= from ? from : std::uniform_int_distribution(from, to - 1)(Numbers()); }
float Random::Range(float from, float to) { return from + (to - from) * Value(); }
void Random::Seed(uint32_t seed) { Numbers().seed(seed); }

}  // namespace host
