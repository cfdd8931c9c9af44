#pragma once
// Shakes every camera that a brain moves. Of impulses that overlap the strongest counts: one in each frame is a steady shake.
#include "host/objects/Component.h"

namespace host {

struct ImpulseDefinition {
  Vec3 amplitude{0.1f, 0.1f, 0};  // along the camera's own axes
  float frequency = 12;           // a second
  float duration = 0.2f;          // seconds over which it dies away

  void Fields(FieldList& f) {
    f("amplitude", amplitude);
    f("frequency", frequency);
    f("duration", duration);
  }
};

class ImpulseSource : public Component {
  DESCRIBE(ImpulseSource, Component)

 public:
  ImpulseDefinition definition;

  void GenerateImpulse() const;
  // By how much a camera is moved now.
  static Vec3 Offset();
  void Fields(FieldList& f) override { f("definition", definition); }
};

}  // namespace host
