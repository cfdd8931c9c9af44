/*
 * Lays out the order of the default world's system groups and keeps the archetypes from which its
 * entities are made. The groups are tied to each other by name: begin, init and end of
 * initialisation, then simulation, the transform group and late simulation, with rendering inside
 * the presentation group. WorldSystem builds its archetypes once in OnCreate, and its getters have
 * nothing valid to return before that. Inst() leads to it until OnDestroy.
 */
#include "ecs/world/WorldSystem.h"

#include "ecs/ambient/Fish.h"
#include "ecs/ambient/Sounds.h"
#include "ecs/assets/EntityDataCache.h"
#include "ecs/motion/Attachments.h"
#include "ecs/particles/ParticleComponents.h"
#include "ecs/rendering/CMeshRenderer.h"
#include "ecs/rendering/DynamicMesh.h"
#include "ecs/rendering/RenderComponents.h"
#include "ecs/world/Links.h"

namespace ECS {

// The groups add nothing to SystemGroup; each needs a class of its own to be registered and named
// in the order rules below.
class BeginInitSystemGroup : public SystemGroup {};
class InitSystemGroup : public SystemGroup {};
class EndInitSystemGroup : public SystemGroup {};
class SimulateSystemGroup : public SystemGroup {};
class LateSimulateSystemGroup : public SystemGroup {};
class RenderSystemGroup : public SystemGroup {};

REGISTER_SYSTEM(BeginInitSystemGroup);
REGISTER_SYSTEM(InitSystemGroup, .after = {"BeginInitSystemGroup"}, .before = {"EndInitSystemGroup"});
// Names no neighbours itself: its place follows from the rules of the groups on either side.
REGISTER_SYSTEM(EndInitSystemGroup);
REGISTER_SYSTEM(SimulateSystemGroup, .after = {"EndInitSystemGroup"}, .before = {"TransformSystemGroup"});
REGISTER_SYSTEM(LateSimulateSystemGroup, .after = {"TransformSystemGroup"});
REGISTER_SYSTEM(RenderSystemGroup, .group = "PresentationSystemGroup",
                .after = {"SParticleVertices", "STrailVertices", "SUpdateLod", "SMaterialEffect", "SRendererCulling",
                          "SSkeletonAnimation"});
REGISTER_SYSTEM(WorldSystem, .group = "BeginInitSystemGroup");

static WorldSystem* theWorld = nullptr;

WorldSystem* WorldSystem::Inst() { return theWorld; }

void WorldSystem::OnCreate() {
  theWorld = this;
  // CreateCommandBuffer and PlayBackCommands use this pointer unchecked, so the command system has
  // to exist before this one is created.
  mCommandBufferSystem = GetWorld().GetExistingSystem<host::entities::BeginSimulationCommands>();
  EntityManager& e = Entities();
  effect_ = e.CreateArchetype<CEffect, CVisible, Translation, Rotation, Scale, AssetRequest, CCopyTransform>();
  effectSynVisable_ =
      e.CreateArchetype<CEffect, CVisible, Translation, Rotation, Scale, AssetRequest, CCopyTransform, LocalToWorld>();
  // Differs from the skinned one below only by CCreateMesh. A component added to one usually has
  // to be weighed for the other.
  mesh_ = e.CreateArchetype<CVisible, LocalToWorld, Translation, Rotation, AssetRequest, CCreateMesh, CColor, CCullingState,
                            CBounds, CMeshRenderer>();
  skinMesh_ = e.CreateArchetype<CVisible, LocalToWorld, Translation, Rotation, AssetRequest, CColor, CCullingState, CBounds,
                                CMeshRenderer>();
  // Has the ChildEntity buffer that the two mesh archetypes lack, so things can be hung below it
  // without adding one first.
  attachment_ = e.CreateArchetype<CVisible, LocalToWorld, Translation, Rotation, Scale, AssetRequest, CColor, CCullingState,
                                  CBounds, CParentEntity, ChildEntity>();
  sound_ = e.CreateArchetype<Translation, CFollow, CPlaySound>();
  fishPrefab_ = e.CreateArchetype<Prefab, Scale, LocalToWorld, CFish>();
  fishFollowTargetPrefab_ = e.CreateArchetype<Prefab, Scale, LocalToWorld>();
  trailPrefab_ = e.CreateArchetype<Prefab, CVisible, Translation, LocalToWorld, CParentEntity, Parent, CCullingState, CBounds,
                                   CDynamicMeshRenderer, CTrail, TrailPoint, ParticleVertex, ParticleIndex, CDynamicBatch>();
  // Made of entities alone, so it has no CCopyTransform. CTransfromHierarchyRoot makes the
  // children take this root's matrix.
  effectEntity_ = e.CreateArchetype<CEffect, CVisible, Translation, Rotation, Scale, LocalToWorld, CCullingState, CBounds,
                                    AssetRequest, ChildEntity, CTransfromHierarchyRoot>();
  effectChildEntity_ =
      e.CreateArchetype<CVisible, Translation, Rotation, NonUniformScale, LocalToWorld, CParentEntity, CCullingState, CBounds>();
  // CCopyWorldTransform places a scene object by world position, whatever its parent in the scene
  // is.
  transformAttachEntityBone_ = e.CreateArchetype<CVisible, LocalToWorld, Translation, Rotation, Scale, CColor, CCullingState,
                                                 CBounds, CParentEntity, CCopyWorldTransform>();
}

void WorldSystem::OnDestroy() {
  // Done while Inst() still answers, in case the clearing reaches for the world.
  EntityDataCache::ClearCache();
  theWorld = nullptr;
}

}  // namespace ECS
