/*
 * Holds the pipeline settings in force and finds the renderer for a camera. Current prefers the
 * given asset and otherwise builds a plain one on demand, while RendererAt falls back in steps so
 * that it can return a reference in each case.
 */
#include "host/draw/pipeline/PipelineAsset.h"

#include "host/draw/BuiltIn.h"

namespace host {

REGISTER(PipelineAsset);

namespace {

Ref<PipelineAsset> given, plain;

RendererData& PlainRenderer() {
  static Ref<RendererData> renderer;
  if (!renderer) EndWithWindow(renderer = new RendererData);
  return *renderer;
}

}  // namespace

PipelineAsset& PipelineAsset::Current() {
  if (given) return *given;
  if (!plain) {
    EndWithWindow(plain = new PipelineAsset);
    plain->rendererDataList.emplace_back(&PlainRenderer());
  }
  return *plain;
}

void PipelineAsset::Use(PipelineAsset* asset) {
  given = asset;
  if (!asset) {
    // Both plain objects go, so the next call of Current builds them with default values and
    // earlier changes to them are lost.
    DestroyNow(&PlainRenderer());
    return DestroyNow(plain);
  }
  // Creates renderers and features now instead of during the first drawing; gaps in the list are
  // skipped.
  for (RendererData* renderer : asset->rendererDataList)
    if (renderer) renderer->Prepare();
}

Action<Camera&>& PipelineAsset::BeginCameraRendering() {
  // Never deleted, so handlers can still be removed while the program's statics are being
  // destroyed.
  static auto* begin = new Action<Camera&>;
  return *begin;
}

RendererData& PipelineAsset::RendererAt(int index) const {
  // A negative index turns into a huge size_t and fails the range test, so -1 goes on to the
  // default index.
  for (int at : {index, defaultRendererIndex})
    if (size_t(at) < rendererDataList.size() && rendererDataList[size_t(at)]) return *rendererDataList[size_t(at)];
  return PlainRenderer();
}

void PipelineAsset::Fields(FieldList& f) {
  f("renderers", rendererDataList);
  f("defaultRendererIndex", defaultRendererIndex);
  f("renderScale", renderScale);
  f("msaaSampleCount", msaaSampleCount);
  f("supportsHDR", supportsHDR);
  f("supportsCameraDepthTexture", supportsCameraDepthTexture);
  f("supportsCameraOpaqueTexture", supportsCameraOpaqueTexture);
  f("colorGradingMode", colorGradingMode);
  f("supportsMainLightShadows", supportsMainLightShadows);
  f("supportsSoftShadows", supportsSoftShadows);
  f("mainLightShadowmapResolution", mainLightShadowmapResolution);
  f("shadowDistance", shadowDistance);
  f("shadowDepthBias", shadowDepthBias);
  f("shadowNormalBias", shadowNormalBias);
  f("additionalLightsRenderingMode", additionalLightsRenderingMode);
  f("maxAdditionalLightsCount", maxAdditionalLightsCount);
}

}  // namespace host
