#pragma once
#include "host/canvas/Mask.h"

// A mask whose shape stays in the stencil: models and particles that are drawn after its canvas can be cut by it too (see
// UIEffectScale).
class Mask3D : public host::Mask {
  DESCRIBE(Mask3D, host::Mask)

 public:
  bool LeavesStencil() const override { return true; }
};
