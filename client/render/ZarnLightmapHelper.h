#pragma once
#include "host/objects/Component.h"

namespace Velkin::BigSceneFx {
class AmbientProfiles;
}

// Belongs to the custom lighting that a scene is baked with.
class ZarnLightmapHelper : public host::Component {
  DESCRIBE(ZarnLightmapHelper, host::Component)

 public:
  // For each ambient that is applied. The game is never played under the baking's lamps, whichever it is.
  static void Apply(const Velkin::BigSceneFx::AmbientProfiles* /*profile*/) { OFF(); }
  static void OFF();
};
