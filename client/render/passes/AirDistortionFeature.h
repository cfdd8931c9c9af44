#pragma once
#include "render/passes/MaterialPass.h"

namespace Distortion {

// Draws the map's effects once more into "_MaskSoildColor", for the camera's later passes.
class RenderMaskPass : public SlgGame::MaterialPass {
 public:
  RenderMaskPass(host::PassEvent evt, host::Material* material) : MaterialPass("RenderMaskPass", evt), material(material) {}
  void Configure(host::PassContext& context) override;
  void Run(host::PassContext& context) override;

 private:
  Ref<host::Material> material;
};

class RenderMaskFeature : public SlgGame::MaterialFeature {
  DESCRIBE(RenderMaskFeature, SlgGame::MaterialFeature)

 public:
  void Create() override { renderPass = std::make_unique<RenderMaskPass>(settings.renderPassEvent, material); }
};

}  // namespace Distortion

// Lets the air shimmer where that mask is white. Both cost a whole picture for as long as they are active.
class AirDistortionFeature : public SlgGame::MaterialFeature {
  DESCRIBE(AirDistortionFeature, SlgGame::MaterialFeature)

 public:
  class AirDistortionPass : public SlgGame::FullScreenPass {
   public:
    AirDistortionPass(host::PassEvent evt, host::Material* material) : FullScreenPass("AirDistortionPass", evt, material) {}
  };

  void Create() override { renderPass = std::make_unique<AirDistortionPass>(settings.renderPassEvent, material); }
};
