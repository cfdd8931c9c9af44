/*
 * Passes shadow values and render scale through to the current pipeline asset, and fits the shadow
 * distance to the map's view. View changes set a flag, and the next Update measures how far away
 * the visible ground is and stores that within the map profile's limits. An ambient can switch
 * this off to keep a distance of its own.
 */
#include "render/quality/GraphicsSettingMod.h"

#include "facade/BigScene.h"
#include "game/GameState.h"
#include "host/draw/Camera.h"
#include "host/draw/Shader.h"
#include "host/draw/pipeline/PipelineAsset.h"
#include "host/objects/Transform.h"
#include "worldmap/view/ActiveMap.h"
#include "worldmap/view/camera/MapLodProfiles.h"

namespace SlgGame {

using host::PipelineAsset;
using MapHooks = Velkin::BigSceneFx::Facade::Common;

GraphicsSettingMod& GraphicsSettingMod::Inst() {
  static auto* inst = new GraphicsSettingMod;
  return *inst;
}

void GraphicsSettingMod::Start() {
  host::Shader::Globals().SetFloat("_GrassShrink", 0);
  MapHooks::OnViewDistChanged += {this, &GraphicsSettingMod::OnViewDistChanged};
  MapHooks::OnViewPosChanged += {this, &GraphicsSettingMod::OnViewPosChanged};
}

void GraphicsSettingMod::Dispose() {
  MapHooks::OnViewDistChanged -= {this, &GraphicsSettingMod::OnViewDistChanged};
  MapHooks::OnViewPosChanged -= {this, &GraphicsSettingMod::OnViewPosChanged};
  _dynamicShadowDistance = true;  // it was an ambient's wish
}

float GraphicsSettingMod::ShadowDistance() const { return PipelineAsset::Current().shadowDistance; }
void GraphicsSettingMod::ShadowDistance(float distance) { PipelineAsset::Current().shadowDistance = distance; }
float GraphicsSettingMod::ShadowDepthBias() const { return PipelineAsset::Current().shadowDepthBias; }
void GraphicsSettingMod::ShadowDepthBias(float bias) { PipelineAsset::Current().shadowDepthBias = bias; }
float GraphicsSettingMod::ShadowNormalBias() const { return PipelineAsset::Current().shadowNormalBias; }
void GraphicsSettingMod::ShadowNormalBias(float bias) { PipelineAsset::Current().shadowNormalBias = bias; }
float GraphicsSettingMod::RenderScale() const { return PipelineAsset::Current().renderScale; }
void GraphicsSettingMod::RenderScale(float scale) { PipelineAsset::Current().renderScale = scale; }

void GraphicsSettingMod::DynamicShadowDistance(bool dynamic) {
  // Only the change from fixed to dynamic refreshes at once. Switching to fixed leaves the present
  // distance for the caller to set.
  const bool begins = dynamic && !_dynamicShadowDistance;
  _dynamicShadowDistance = dynamic;
  if (begins) RefreshShadowDistance();
}

void GraphicsSettingMod::OnViewDistChanged(float) { UpdateShadowDistanceNextFrame(); }
void GraphicsSettingMod::OnViewPosChanged(const host::Vec3&) { UpdateShadowDistanceNextFrame(); }

// A next-frame action would allocate in every frame of a drag.
void GraphicsSettingMod::Update() {
  // The flag is cleared even while the distance is fixed, so that request is dropped. Nothing is
  // lost, as going back to dynamic refreshes by itself.
  if (std::exchange(_nextFrameUpdateShadow, false) && _dynamicShadowDistance) RefreshShadowDistance();
}

void GraphicsSettingMod::RefreshShadowDistance() {
  using namespace Velkin::BigSceneFx;
  Scene* scene = ActiveScene();
  host::Camera* camera = scene ? scene->Camera() : nullptr;
  const MapLodProfiles* limits = MapLodProfiles::Default;
  // In these cases the distance stays as it was last set.
  if (!camera || !limits || GameState::HomeState() != EHomeState::OutHome) return;

  // The plane holds the points where normal · p + d = 0, so ground at height 5 needs d = -5.
  host::Plane ground{{0, 1, 0}, -scene->currentKnow.ScreenCenterGroundPos.y};
  // The ray goes through the middle of the view's width, at its full height for MAP_LOD2 and at
  // 0.8 of it otherwise.
  host::Ray ray = camera->ViewportPointToRay({0.5f, scene->currentKnow.CurrentLod == Const::MAP_LOD2 ? 1 : 0.8f});
  float enter;
  // A ray that misses the ground, such as one towards the horizon, gives no distance to use.
  if (!ground.Raycast(ray, enter)) return;
  float distance = glm::distance(camera->transform()->Position(), ray.Point(enter));
  // With limits of 50 and 200, say, a measured 30 becomes 50, 120 stays 120 and 500 becomes 200.
  ShadowDistance(distance < limits->HomeMaxShadowDistance ? limits->HomeMaxShadowDistance
                                                          : std::min(distance, limits->MaxShadowDistance));
}

}  // namespace SlgGame
