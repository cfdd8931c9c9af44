/*
 * Feeds the blended volume settings into a material and runs it over the whole picture. The volume
 * component holds the values, the feature makes the pass, and the pass looks the values up anew
 * for each camera it runs for.
 */
#include "render/passes/MaskBlurAndDesaturate.h"

#include "host/draw/Camera.h"
#include "host/draw/post/Volume.h"
#include "render/passes/MaterialPass.h"

namespace {

class MaskBlurPass : public SlgGame::FullScreenPass {
 public:
  using FullScreenPass::FullScreenPass;

  void Run(host::PassContext& context) override {
    static const host::PropertyId mask = "_Mask", blur = "_BlurStrength", desaturate = "_DesaturateStrength";
    if (!context.Camera().RenderPostProcessing()) return;
    const auto& effect = context.Volumes().Get<MaskBlurAndDesaturate>();
    // Both strengths start at 0, so nothing is drawn until one is raised. Has comes last, so a
    // missing material is reported only once the effect is wanted.
    if (!effect.active || effect.BlurStrength.Value() + effect.DesaturateStrength.Value() <= 0 || !Has(material)) return;
    material->SetTexture(mask, effect.Mask.Value());
    material->SetFloat(blur, effect.BlurStrength.Value());
    material->SetFloat(desaturate, effect.DesaturateStrength.Value());
    // The base class blits, so the material must have its values by now.
    FullScreenPass::Run(context);
  }
};

}  // namespace

class MaskBlurAndDesaturateFeature : public SlgGame::MaterialFeature {
  DESCRIBE(MaskBlurAndDesaturateFeature, SlgGame::MaterialFeature)

 public:
  void Create() override {
    renderPass = std::make_unique<MaskBlurPass>("MaskBlurAndDesaturate", settings.renderPassEvent, material);
  }
};

REGISTER(MaskBlurAndDesaturate);
REGISTER(MaskBlurAndDesaturateFeature);
