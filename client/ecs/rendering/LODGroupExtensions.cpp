/*
 * Turns a camera's lens, or its size if orthographic, into one factor for distances, and a group's
 * size into the distance at which a level gives way. Both rest on the height that the view covers
 * at distance 1.
 */
#include "ecs/rendering/LODGroupExtensions.h"

#include "host/draw/Camera.h"
#include "host/draw/LodGroup.h"
#include "host/draw/RenderQuality.h"
#include "host/objects/Transform.h"

namespace ECS {
namespace {

// Half of the height seen at distance 1, for an angle in degrees: 1 at 90, about 0.577 at 60.
float HalfHeightAtOne(float fieldOfView) { return std::tan(glm::radians(fieldOfView) * 0.5f); }

}  // namespace

int LODGroupExtensions::LODParams::GetHashCode() const { throw std::logic_error("The method or operation is not implemented."); }

float LODGroupExtensions::CalculateLodDistanceScale(float fieldOfView, float globalLodBias, bool isOrtho, float orthoSize) {
  // An orthographic size is half a height already. At 90 degrees and bias 2 the factor is 2 * 1 /
  // 2 = 1; a larger bias shrinks distances, so finer levels last longer.
  return 2 * (isOrtho ? orthoSize : HalfHeightAtOne(fieldOfView)) / globalLodBias;
}

LODGroupExtensions::LODParams LODGroupExtensions::CalculateLODParams(const host::LodParameters& parameters, float overrideLODBias) {
  // A bias given here replaces the whole calculation, lens included: 2 gives a scale of 0.5.
  float scale = overrideLODBias != 0 ? 1 / overrideLODBias
                                     : CalculateLodDistanceScale(parameters.fieldOfView, host::RenderQuality::Current().lodBias,
                                                                 parameters.isOrthographic, parameters.orthoSize);
  return {scale, parameters.cameraPosition, parameters.isOrthographic, parameters.orthoSize};
}

LODGroupExtensions::LODParams LODGroupExtensions::CalculateLODParams(const host::Camera& camera, float overrideLODBias) {
  host::LodParameters parameters{camera.transform()->Position(), camera.Orthographic(), camera.OrthographicSize(),
                                 camera.FieldOfView()};
  return CalculateLODParams(parameters, overrideLODBias);
}

float LODGroupExtensions::GetWorldSpaceScale(const host::Transform& transform) {
  // A mirrored axis has a negative scale, so signs are dropped before the largest is taken: (-3,
  // 1, 2) gives 3.
  Vec3 scale = host::Abs(transform.LossyScale());
  return std::max({scale.x, scale.y, scale.z});
}

float LODGroupExtensions::GetWorldSpaceSize(const host::LodGroup& group) {
  return GetWorldSpaceScale(*group.transform()) * group.Size();
}

Vec3 LODGroupExtensions::GetWorldPosition(const host::LodGroup& group) {
  return group.transform()->TransformPoint(group.LocalReferencePoint());
}

float LODGroupExtensions::CalculateLODSwitchDistance(float fieldOfView, const host::LodGroup& group, int level) {
  // The distance at which the group fills the level's share of the screen height. Size 2, share
  // 0.5 and 90 degrees give 2 / (2 * 0.5 * 1) = 2. No bias enters here.
  return GetWorldSpaceSize(group) / (2 * group.Levels().at(level).screenRelativeTransitionHeight * HalfHeightAtOne(fieldOfView));
}

}  // namespace ECS
