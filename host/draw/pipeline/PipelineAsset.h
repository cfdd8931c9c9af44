#pragma once
#include <vector>

#include "host/base/Action.h"
#include "host/draw/pipeline/RendererData.h"

namespace host {

enum class AdditionalLightsMode { Disabled, PerPixel, PerVertex };
// Whether colours are graded after tone mapping or before it.
enum class ColorGradingMode { LowDynamicRange, HighDynamicRange };

// How all cameras draw. Every value may change between two frames.
class PipelineAsset : public DataAsset {
  DESCRIBE(PipelineAsset, DataAsset)

 public:
  // The one in force: a plain one with a single renderer until another is given, and again once that is destroyed.
  static PipelineAsset& Current();
  // Creates the features of all its renderers. None goes back to a new plain one.
  static void Use(PipelineAsset* asset);
  // Before each camera draws, overlay cameras too; a handler may draw other cameras with Camera::RenderAlone.
  static Action<Camera&>& BeginCameraRendering();

  // Cameras choose theirs by its place here.
  std::vector<Ref<RendererData>> rendererDataList;
  int defaultRendererIndex = 0;
  // The default one for -1, for an index outside the list and for a gap.
  RendererData& RendererAt(int index = -1) const;

  float renderScale = 1;  // of the picture against the screen; held between 0.1 and 2
  int msaaSampleCount = 1;
  bool supportsHDR = false;  // light above white reaches the post effects
  // "_CameraDepthTexture" and "_CameraOpaqueTexture", from the end of the opaque things on.
  bool supportsCameraDepthTexture = false, supportsCameraOpaqueTexture = false;
  ColorGradingMode colorGradingMode = ColorGradingMode::LowDynamicRange;

  // The sun must ask for shadows too (Light::Shadows).
  bool supportsMainLightShadows = true, supportsSoftShadows = true;
  int mainLightShadowmapResolution = 1024;
  float shadowDistance = 50;                        // from the camera
  float shadowDepthBias = 1, shadowNormalBias = 1;  // in pixels of the shadow map

  AdditionalLightsMode additionalLightsRenderingMode = AdditionalLightsMode::PerPixel;
  int maxAdditionalLightsCount = 4;  // lamps on one thing, at most 8

  void Fields(FieldList& f) override;
  bool Strict() const override { return true; }
};

}  // namespace host
