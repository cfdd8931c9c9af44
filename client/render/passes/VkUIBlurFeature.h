#pragma once
#include "render/passes/MaterialPass.h"

namespace Calvane {

// Blurs a texture by way of three smaller ones. All five are known by the names that shaders read them by. The main camera's
// result lasts until the frame ends, for the screens; that of another camera ends with it.
class UICopyColorPass : public SlgGame::MaterialPass, public host::Tracked {
 public:
  explicit UICopyColorPass(host::Shader* shader);
  ~UICopyColorPass() override;

  host::PropertyId source = 0;  // where there is no such texture, the camera's picture
  host::PropertyId temporary = 0, temporary2 = 0, temporary3 = 0, destination = 0;

  void Setup(host::PropertyId from, host::PropertyId temp, host::PropertyId temp2, host::PropertyId temp3, host::PropertyId to);
  void Run(host::PassContext& context) override;
  void FrameCleanup(host::PassContext& context) override;

 private:
  void ReleaseKept();

  Ref<host::Material> m_SamplingMaterial;
  Ref<host::RenderTexture> kept_;
};

// Gives the backgrounds of windows the blurred scene, as "_UICameraOpaqueTexture". It does so in every frame while it is active.
class VkUIBlurFeature : public host::RenderFeature {
  DESCRIBE(VkUIBlurFeature, host::RenderFeature)

 public:
  Ref<host::Shader> SamplingShader;

  void Create() override;
  void AddRenderPasses(host::PassQueue& queue, host::Camera& camera) override;
  void Fields(host::FieldList& f) override {
    RenderFeature::Fields(f);
    f("SamplingShader", SamplingShader);
  }

 protected:
  void OnDestroyed() override { copyPass.reset(); }

 private:
  std::unique_ptr<UICopyColorPass> copyPass;
};

}  // namespace Calvane
