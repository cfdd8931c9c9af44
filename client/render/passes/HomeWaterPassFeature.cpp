/*
 * Sets up the full-screen water pass from the loaded profile, and decides in each frame whether
 * the current camera gets it. The editor variant skips both the profile and the camera checks.
 */
#include "render/passes/HomeWaterPassFeature.h"

#include "engine/core/AtRestart.h"
#include "render/camera/CameraMgr.h"
#include "render/passes/UnderWaterMaskFeature.h"
#include "worldmap/scene/data/Profiles.h"

using SlgGame::CameraMgr;
using SlgGame::UnderWaterUtil;
using Velkin::BigSceneFx::UnderWaterProfiles;

REGISTER(HomeWaterPassFeature);
REGISTER(HomeWaterPassFeatureInEditor);

bool HomeWaterPassFeature::CloseFeature = false;
// Statics outlive a restart of the game, so a switch left on would otherwise keep the water
// hidden.
static const VlkGame::AtRestart renew([] { HomeWaterPassFeature::CloseFeature = false; });

void HomeWaterPassFeature::Create() {
  const UnderWaterProfiles* profile = UnderWaterProfiles::Default;
  // No pass is made here, and AddRenderPasses queues nothing while there is none.
  if (!profile) return;
  Name("HomeWaterPassFeature");
  if (host::Material* material = profile->Water_PostProcess) {
    material->SetFloat("_WaterLine", profile->WorldWaterlineY);
    material->SetTexture(UnderWaterUtil::MaskName, UnderWaterUtil::Mask());
  }
  // A profile without a material still gets its pass, which then reports the lack when it runs.
  renderPass = std::make_unique<HomeWaterPass>(settings.renderPassEvent, profile->Water_PostProcess);
}

bool HomeWaterPassFeature::IsWanted() const {
  return !CloseFeature && !CameraMgr::IsCardBattleCamera && CameraMgr::IsInnerCityCamera();
}

void HomeWaterPassFeatureInEditor::Create() {
  Name("HomeWaterPassFeature");
  renderPass = std::make_unique<HomeWaterPassFeature::HomeWaterPass>(settings.renderPassEvent, _PostMat);
}
