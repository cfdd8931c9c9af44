#pragma once
#include "ecs/rendering/LODGroupExtensions.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

// The view of this frame, on the one entity of the node world that has it. All zero while the view isn't enabled.
struct CViewport {
  bool Enable = false;
  Vec3 ViewCenter{0};
  float ViewRadius = 0;
  float ReleaseRadius = 0;  // hidden contents within it may be kept
  float ViewDist = 0;
  uint32_t ViewLodFilter = 0, TagMaskFilter = 0;  // each of the three admits all where it is 0
  uint64_t LayerFilter = 0;
  bool EnableCentralRaycastTest = false;
  host::Ray CentralRay;
  bool IsMoving = false, IsZooming = false, IsTouch = false;
  int32_t CurrentLod = 0, CurrentViewLod = 0;
  ECS::LODGroupExtensions::LODParams LodParam;
};

}  // namespace Velkin::BigSceneFx
