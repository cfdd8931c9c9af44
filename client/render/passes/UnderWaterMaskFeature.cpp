/*
 * Draws where the water lies into a texture of half the screen's size and publishes that texture
 * to shaders under one global name. Init makes the texture, UnderWaterData holds the mesh and its
 * places, and the feature queues the drawing pass for the inner city's camera. The pass looks up
 * texture, mesh and places anew in each run, so they may arrive after Create.
 */
#include "render/passes/UnderWaterMaskFeature.h"

#include "engine/core/AtRestart.h"
#include "host/device/Screen.h"
#include "host/draw/BuiltIn.h"
#include "render/camera/CameraMgr.h"
#include "worldmap/scene/data/Profiles.h"

using Velkin::BigSceneFx::UnderWaterProfiles;

namespace SlgGame {
namespace {

Ref<host::RenderTexture> mask;

void ClearMask(host::PassContext& context) {
  context.Target(mask);
  context.Clear({0, 0, 0, 1});
}

void PublishMask() {
  static const host::PropertyId name = UnderWaterUtil::MaskName;
  host::Shader::Globals().SetTexture(name, mask);
}

}  // namespace

REGISTER(UnderWaterMaskFeature);

void UnderWaterUtil::Init() {
  host::DestroyNow(mask);  // of the start before
  // A 1920 by 1080 screen gives 960 by 540. The lower bound matters for a side of 0 or 1, which
  // would halve to 0.
  mask = new host::RenderTexture(
      {std::max(host::Screen::Width() / 2, 1), std::max(host::Screen::Height() / 2, 1), host::TextureFormat::R8});
  mask->Name(MaskName);
  mask->WrapMode(host::Wrap::Clamp);
  mask->AnisoLevel(0);
  host::EndWithWindow(mask);
}

host::RenderTexture* UnderWaterUtil::Mask() { return mask; }

UnderWaterData& UnderWaterData::Inst() {
  static auto* inst = new UnderWaterData;
  return *inst;
}

void UnderWaterMaskPass2::Run(host::PassContext& context) {
  const UnderWaterData& water = UnderWaterData::Inst();
  // Leaves before the clear, so neither the old mask nor the published global is touched.
  if (!mask || !water.WaterShadowMesh() || !Has(overrideMaterial)) return;
  ClearMask(context);
  // No places skips the draw alone. The cleared mask is still published, so water that has gone
  // leaves no old shape behind.
  if (!water.WaterShadows().empty()) context.DrawInstanced(*water.WaterShadowMesh(), water.WaterShadows(), *overrideMaterial);
  PublishMask();
}

void UnderWaterClearColorPass::Run(host::PassContext& context) {
  if (mask) ClearMask(context);
}

void UnderWaterMaskPass::Run(host::PassContext&) { PublishMask(); }

bool UnderWaterMaskFeature::CloseFeature = false;
static const VlkGame::AtRestart renew([] { UnderWaterMaskFeature::CloseFeature = false; });

// A restart brings another profile, while the feature stays.
void UnderWaterMaskFeature::Create() {
  // Without a profile, a pass from an earlier Create is kept.
  if (const UnderWaterProfiles* profile = UnderWaterProfiles::Default)
    m_passT = std::make_unique<UnderWaterMaskPass2>(RenderQueueType::Transparent, profile->underMaterial, profile->Mask);
}

void UnderWaterMaskFeature::AddRenderPasses(host::PassQueue& queue, host::Camera&) {
  if (m_passT && !CloseFeature && CameraMgr::IsInnerCityCamera()) queue.Enqueue(*m_passT);
}

}  // namespace SlgGame
