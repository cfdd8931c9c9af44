#pragma once
// Components that scenes carry for developers' tools. They do nothing themselves.
#include "host/objects/Component.h"

class DebugShadowDistance : public host::Component {
  DESCRIBE(DebugShadowDistance, host::Component)

 public:
  float MinShadowDistance = 0.8f, MaxShadowDistance = 2, MaxYPercent = 0.5f, ShadowDistanceWhenY0 = 0.5f, CurrentYPercent = 0.5f;
  int32_t SHOW_HERO_ID = -1;

  void Fields(host::FieldList& f) override;
};

class VlkModuleDebugger : public host::Component {
  DESCRIBE(VlkModuleDebugger, host::Component)
};
