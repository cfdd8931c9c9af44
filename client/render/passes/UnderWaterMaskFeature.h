#pragma once
// The water of the inner city, first step: where it lies is drawn into a mask. HomeWaterPassFeature is the second.
#include "host/draw/Mesh.h"
#include "render/passes/MaterialPass.h"

namespace SlgGame {

struct UnderWaterUtil {
  static constexpr const char* MaskName = "_UnderWaterUtil_Mask";

  // Half the screen as it is now.
  static void Init();
  static host::RenderTexture* Mask();
};

// Where the water lies: one mesh, in many places.
class UnderWaterData {
 public:
  static UnderWaterData& Inst();

  void SetData(host::Mesh* mesh, std::span<const host::Mat4> places) {
    waterShadowMesh = mesh;
    waterShadows.assign(places.begin(), places.end());
  }
  host::Mesh* WaterShadowMesh() const { return waterShadowMesh; }
  std::span<const host::Mat4> WaterShadows() const { return waterShadows; }

 private:
  Ref<host::Mesh> waterShadowMesh;
  std::vector<host::Mat4> waterShadows;
};

// Draws the mask. Without a mesh it stays as it was.
class UnderWaterMaskPass2 : public QueuePass {
 public:
  using QueuePass::QueuePass;
  void Run(host::PassContext& context) override;
};

class UnderWaterClearColorPass : public host::RenderPass {
 public:
  UnderWaterClearColorPass() : RenderPass("Clear Color", host::PassEvent::BeforePrePasses) {}
  void Run(host::PassContext& context) override;
};

// Only hands the mask to all shaders.
class UnderWaterMaskPass : public host::RenderPass {
 public:
  UnderWaterMaskPass() : RenderPass("UnderWaterMaskPass", host::PassEvent::AfterOpaques) {}
  void Run(host::PassContext& context) override;
};

// Does nothing until it is created with UnderWaterProfiles::Default loaded.
class UnderWaterMaskFeature : public host::RenderFeature {
  DESCRIBE(UnderWaterMaskFeature, host::RenderFeature)

 public:
  static bool CloseFeature;

  void Create() override;
  void AddRenderPasses(host::PassQueue& queue, host::Camera& camera) override;

 private:
  std::unique_ptr<UnderWaterMaskPass2> m_passT;
};

}  // namespace SlgGame
