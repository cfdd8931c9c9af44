/*
 * Registers the components of the header and lists the stored fields of those that don't list them
 * inline. The rest is arithmetic for levels of detail: GetWorldSpaceSize turns a group's own size
 * into a world size, and DistanceToRelativeHeight turns such a size into the share of the
 * picture's height that it fills.
 */
#include "render/effects/StudioData.h"

#include "host/animation/AnimationClip.h"
#include "host/draw/Camera.h"
#include "host/draw/LodGroup.h"
#include "worldmap/view/environment/AmbientProfiles.h"

REGISTER(AmbientEditorSetting);
REGISTER(SkinnedMeshRenderView);
REGISTER(HeibaiRenderFeature);
REGISTER(CalculateTransition);
REGISTER(HeroPosDebug);
REGISTER(BindAnimationClip);
REGISTER(TimelinePlayableAsset);
REGISTER(FightDemo);
REGISTER(HomeCityWallBatchConfig);

void AmbientEditorSetting::Fields(host::FieldList& f) {
  f("ambientProfile", ambientProfile);
  f("addTerrainHeight", addTerrainHeight);
}

void CalculateTransition::Start() { group = GetComponent<host::LodGroup>(); }

// The largest axis counts, and Abs keeps a mirrored object from getting a negative size: size 2
// under a scale of (1, -3, 2) gives 6.
float CalculateTransition::GetWorldSpaceSize(const host::LodGroup& lodGroup) {
  host::Vec3 scale = host::Abs(lodGroup.transform()->LossyScale());
  return lodGroup.Size() * std::max({scale.x, scale.y, scale.z});
}

// Half the size over half the height of the view at that distance. With a field of view of 90
// degrees the tangent is 1, so size 2 at distance 10 gives 0.1. The distance must not be 0.
float CalculateTransition::DistanceToRelativeHeight(const host::Camera& camera, float distance, float size) {
  return size / 2 / (std::tan(glm::radians(camera.FieldOfView()) / 2) * distance);
}

void HeroPosDebug::Fields(host::FieldList& f) {
  f("CameraCtrlXSensitivity", CameraCtrlXSensitivity);
  f("CameraCtrlYSensitivity", CameraCtrlYSensitivity);
  f("CameraCtrlZoomSensitivity", CameraCtrlZoomSensitivity);
  f("CameraCtrlDamper", CameraCtrlDamper);
  f("CameraCtrlDistanceMin", CameraCtrlDistanceMin);
  f("CameraCtrlDistanceMax", CameraCtrlDistanceMax);
  f("CameraCtrlYOffsetMin", CameraCtrlYOffsetMin);
  f("CameraCtrlYOffsetMax", CameraCtrlYOffsetMax);
}

void BindAnimationClip::Fields(host::FieldList& f) { f("ClipAnimation", ClipAnimation); }
