#pragma once
// Servers replay a level from its seed, so every draw here counts: how many there are, and in which order.
#include <cstdint>
#include <random>
#include <utility>

namespace Assets::AOTAssembly::Game::Link {

// MT19937. Each draw takes one word.
class MtRandom {
 public:
  static constexpr uint32_t N = 624, M = 397, MATRIX_A = 0x9908B0DF, UPPER_MASK = 0x80000000, LOWER_MASK = 0x7FFFFFFF;

  // For 0 the millisecond of the clock is taken.
  explicit MtRandom(uint32_t seed);
  void setSeed(uint32_t seed) { mt.seed(_seed = seed); }
  uint32_t getSeed() const { return _seed; }

  // Below n; for 0 all 31 bits.
  uint32_t nextInt(uint32_t n) {
    uint32_t value = randomInt32() & LOWER_MASK;
    return n ? value % n : value;
  }
  uint32_t next(int32_t bits) { return randomInt32() & ((1u << (bits & 31)) - 1); }
  double nextDouble() { return float(randomInt32() & 0xFFFFFF) * 0x1p-24f; }
  static uint32_t _multi(uint32_t a, uint32_t b) { return a * b; }

  // Whether the same draws lie ahead.
  bool operator==(const MtRandom& other) const { return mt == other.mt; }

 private:
  uint32_t randomInt32() { return uint32_t(mt()); }

  std::mt19937 mt;
  uint32_t _seed = 0;
};

class LevelRandom {
 public:
  explicit LevelRandom(uint32_t seed);

  // As given, also where that was 0.
  uint32_t Seed() const { return m_seed; }
  MtRandom& Generator() { return m_random; }

  uint32_t NextInt(uint32_t max) { return m_random.nextInt(max); }
  // Where max isn't above min, the result may be anything from min on.
  uint32_t NextInt(uint32_t min, uint32_t max) { return min + m_random.nextInt(max - min); }
  int32_t NextInt(int32_t min, int32_t max) { return int32_t(NextInt(uint32_t(min), uint32_t(max))); }

  template <class List>
  List& ShuffleArray(List& list) {
    auto count = uint32_t(list.size());
    for (int pass = 0; pass < 3; ++pass)
      for (uint32_t next = 1; next < count; ++next) std::swap(list[next - 1], list[NextInt(count)]);
    return list;
  }

 private:
  MtRandom m_random;
  uint32_t m_seed;
};

}  // namespace Assets::AOTAssembly::Game::Link
