#pragma once
#include <cstdint>

namespace host {

enum class ShadowCastingMode : uint8_t { Off, On, TwoSided, ShadowsOnly };

// How something takes part in the scene's light. Only what is opaque or cut out (queue 2500 at most) casts shadows.
struct Shading {
  ShadowCastingMode castShadows = ShadowCastingMode::On;
  bool receiveShadows = true;
};

}  // namespace host
