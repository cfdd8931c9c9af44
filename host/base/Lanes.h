#pragma once
// Four floats that are worked on at once, for the loops over all particles and all bones.
#include <cstring>

#include "host/base/Math.h"

namespace host {

using Lanes = float __attribute__((ext_vector_type(4)));

inline Lanes LanesOf(const Vec3& v) { return {v.x, v.y, v.z, 0}; }
// Of 16 bytes that lie side by side.
inline Lanes Load(const void* from) {
  Lanes lanes;
  std::memcpy(&lanes, from, sizeof lanes);
  return lanes;
}
inline void Store(void* to, Lanes lanes) { std::memcpy(to, &lanes, sizeof lanes); }

}  // namespace host
