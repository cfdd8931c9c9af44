/*
 * Prepares what the later systems of a frame read. SFrameBegin first adds the missing per-chunk
 * clocks for movement and culling; SViewportRefresh then overwrites the one CViewport, which it
 * created itself, with the scene's current knowledge and camera.
 */
#include "worldmap/scene/nodes/FrameSystems.h"

#include "host/base/Numbers.h"
#include "host/draw/Camera.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/CViewport.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/nodes/NodeWorldySystem.h"

namespace Velkin::BigSceneFx {

using host::entities::QueryDesc;

REGISTER_SYSTEM(SFrameBegin, .world = kNodeWorld);
REGISTER_SYSTEM(SViewportRefresh, .world = kNodeWorld, .after = {"SFrameBegin"});

void SFrameBegin::OnCreate() {
  // Excluding the clock lets a chunk match just until it has one, so running clocks aren't added
  // again.
  auto culled = QueryDesc().All<CCullingInfo, CObjInfo>().None<CChunkCullingInterval>();
  moving_ = WakeFor(QueryDesc().All<CMovingState>().None<CChunkMovingInterval>());
  // A node with a position gets its culling clock once it has an owner cell; a march line needs no
  // cell for it.
  nodes_ = WakeFor(QueryDesc(culled).All<CPos, SCDOwnerCell>());
  marchLines_ = WakeFor(QueryDesc(culled).All<CPosArray>());
}

void SFrameBegin::OnUpdate() {
  Entities().AddComponent<CChunkMovingInterval>(moving_);
  Entities().AddComponent<CChunkCullingInterval>(nodes_);
  Entities().AddComponent<CChunkCullingInterval>(marchLines_);
}

void SViewportRefresh::OnCreate() { Entities().CreateWith(CViewport{}); }

void SViewportRefresh::OnUpdate() {
  Scene* scene = NodeWorldySystem::Inst().Scene();
  host::Camera* camera = scene && scene->currentKnow.IsViewportEnable ? scene->Camera() : nullptr;
  // Zeros instead of the last frame's values, so that readers such as SCellCulling find Enable
  // false.
  if (!camera) return Entities().SetSingleton(CViewport{});

  const Knowledge& know = scene->currentKnow;
  host::Ray ray;
  if (scene->EnableCentralRaycastTest) {
    ray = camera->ViewportPointToRay({0.5f, 0.5f});
    // Starts the ray 10 further back, so that it also covers what lies just before its first
    // origin.
    ray.origin = ray.Point(-10);
  }
  // With a view radius of 100, hidden contents may be kept up to 150. View level 3 gives the
  // filter 8, bit 3, as in CViewLodMask.
  Entities().SetSingleton(CViewport{.Enable = true,
                                    .ViewCenter = know.ViewPos,
                                    .ViewRadius = know.ViewRadius,
                                    .ReleaseRadius = know.ViewRadius * 1.5f,
                                    .ViewDist = know.ViewDist,
                                    .ViewLodFilter = host::ShiftLeft(1u, know.CurrentViewLod),
                                    .TagMaskFilter = scene->GetNodeFilterMask(),
                                    .LayerFilter = scene->LayerFilter(),
                                    .EnableCentralRaycastTest = scene->EnableCentralRaycastTest,
                                    .CentralRay = ray,
                                    .IsMoving = know.IsMoving,
                                    .IsZooming = know.IsZooming,
                                    .IsTouch = know.IsTouch,
                                    .CurrentLod = know.CurrentLod,
                                    .CurrentViewLod = know.CurrentViewLod,
                                    .LodParam = ECS::LODGroupExtensions::CalculateLODParams(*camera)});
}

}  // namespace Velkin::BigSceneFx
