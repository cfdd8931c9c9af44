#pragma once
#include "host/objects/Component.h"

// Draws only so many pictures a second, while the game runs at its own rate. It ends with its screen.
class CSOnDemandRendering : public host::Component {
  DESCRIBE(CSOnDemandRendering, host::Component)

 public:
  int TargetRenderFrameRate = 30;  // becomes the game's rate when it starts
  int EffectiveRenderFrameRate = 0, RenderFrameInterval = 0;

 protected:
  unsigned Passes() const override { return host::kUpdate | host::kOnlyOnShow; }
  void Start() override;
  void Update() override;
  void OnDisable() override;
};
