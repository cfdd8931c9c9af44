#pragma once
#include "host/draw/MeshRenderer.h"

// The surface of a sea.
class OceanRenderer : public host::MeshRenderer {
  DESCRIBE(OceanRenderer, host::MeshRenderer)
};

// Switches the sea of its object off while the main camera sees none of the harbour scene's four stretches of water.
class OceanVisiableController : public host::Component {
  DESCRIBE(OceanVisiableController, host::Component)

 protected:
  unsigned Passes() const override { return host::kUpdate; }
  void Start() override;
  void Update() override;

 private:
  host::Vec3 lastCamPos{0};
  Ref<OceanRenderer> cachedOceanRenderer;
};
