#pragma once
#include <bit>
#include <cstdint>

#include "host/base/Math.h"

namespace host::entities {

// Four bytes of chance, to be kept in a component or copied into a job. A draw uses the state and then moves it on.
// Ranges leave out their upper end.
struct Xorshift {
  uint32_t state = 0;  // 0 stays 0

  Xorshift() = default;
  explicit Xorshift(uint32_t seed) : state(seed) { NextUInt(); }

  uint32_t NextUInt() {
    uint32_t drawn = state;
    state ^= state << 13;
    state ^= state >> 17;
    state ^= state << 5;
    return drawn;
  }
  int NextInt(int count) { return NextInt(0, count); }
  int NextInt(int min, int max) {
    return int(uint32_t(min) + uint32_t(uint64_t(NextUInt()) * (uint32_t(max) - uint32_t(min)) >> 32));
  }
  float NextFloat() { return std::bit_cast<float>(0x3f800000u | NextUInt() >> 9) - 1; }
  float NextFloat(float min, float max) { return NextFloat() * (max - min) + min; }
  Vec3 NextFloat3() { return Vec3{NextFloat(), NextFloat(), NextFloat()}; }
  Vec3 NextFloat3(const Vec3& min, const Vec3& max) { return NextFloat3() * (max - min) + min; }
};

}  // namespace host::entities
