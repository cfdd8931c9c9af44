/*
 * Makes, finds, renames and removes the map's nodes, each an entity in World that s_HandleToEntity
 * lists under its handle. Initialize must come first, since it sets World and the archetypes that
 * creation draws on. The public creators pick an archetype and go through Create, or for march
 * lines straight to Register, which refuses a taken handle and stores the culling radius and the
 * object's id. RemoveNode tells watchers before an entity goes, and as those may call back in
 * here, it and Clear look at the map again afterwards.
 */
#include "worldmap/scene/nodes/NodeHelper.h"

#include "engine/core/D.h"
#include "host/base/Clock.h"
#include "host/base/Random.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/nodes/Nearness.h"
#include "worldmap/scene/paths/MarchPath.h"

namespace Velkin::BigSceneFx {
namespace {

using host::entities::EntityManager;
using VlkGame::D;

template <class... More>
NodeHelper::NodeArchetype Node(EntityManager& entities) {
  return entities.CreateArchetype<CPos, CCullingInfo, CViewportPosition, CObjInfo, More...>();
}
template <class... More>
NodeHelper::NodeArchetype Tagged(EntityManager& entities) {
  return Node<CViewLodMask, CTag, More...>(entities);
}

// A path that stays counts as none, so such a node gets neither a moving archetype nor moving
// data.
bool Moves(const MarchPath* path) { return path && !path->IsStay; }

}  // namespace

int NodeHelper::CellCountInAxis = 0, NodeHelper::CellSize = 0;
float NodeHelper::ValidWorldSize = 0, NodeHelper::MinmumCellRadius = 0;
class Scene* NodeHelper::Scene = nullptr;
host::entities::World* NodeHelper::World = nullptr;
NodeHelper::Archetypes NodeHelper::NodeArchetypes{};
IdMap<Entity> NodeHelper::s_HandleToEntity;

// A second map needs Clear first: this replaces World but leaves the handles, whose entities
// belong to the world before. The parameter is written with `class` because Scene alone names the
// static member here.
void NodeHelper::Initialize(class Scene* s, host::entities::World& world) {
  Scene = s;
  World = &world;
  CellCountInAxis = s->TileCountInAxis();
  CellSize = s->TileSize();
  ValidWorldSize = float(s->ValidWorldSize());
  EntityManager& entities = Entities();
  // The components fixed here decide what the creators can set later. A march line has a row of
  // points in place of CPos, so it can't go through Create; an override area also lacks
  // CCullingInfo and CObjInfo, so it doesn't fit Register either.
  NodeArchetypes = {
      .Base = Node<>(entities),
      .Terrain = Node<CViewLodMask, CStatic, CSceneRes, CCullingPerframe>(entities),
      .SceneRes = Node<CViewLodMask, CStatic, CSceneRes>(entities),
      .BaseStatic = Node<CStatic>(entities),
      .Normal = Tagged<>(entities),
      .NormalStatic = Tagged<CStatic>(entities),
      .NormalPerframeCull = Tagged<CCullingPerframe>(entities),
      .NormalStaticPerframeCull = Tagged<CStatic, CCullingPerframe, CDataSerial>(entities),
      .NormalMoving = Tagged<CMovingState, CBufferPathPoint>(entities),
      .NormalStaticRaycast = Tagged<CStatic, CRaycast>(entities),
      .MapObject = Tagged<CDataSerial>(entities),
      .MapObjectMoving = Tagged<CMovingState, CBufferPathPoint, CDataSerial>(entities),
      .MapMarchLine = entities.CreateArchetype<CPosArray, CCullingInfo, CObjInfo, CCareCountNode, CDataSerial>(),
      .OverrideArea = entities.CreateArchetype<CPos, COverrideArea, CVisible>(),
  };
  InitSearchQuery();
}

void NodeHelper::Clear() {
  // Those who hear of a node's going may make others.
  while (!s_HandleToEntity.empty()) {
    // RemoveNode erases from the map, so the walk is over a copy of the handles. One that a
    // listener has removed meanwhile just gives false.
    std::vector<int64_t> handles;
    for (const auto& [handle, entity] : s_HandleToEntity) handles.push_back(handle);
    for (int64_t handle : handles) RemoveNode(handle);
  }
}

Entity NodeHelper::FindEntity(int64_t handle) {
  auto found = s_HandleToEntity.find(handle);
  return found == s_HandleToEntity.end() ? Entity{} : found->second;
}

bool NodeHelper::Exist(int64_t objid, int32_t layer) {
  Entity entity = FindEntity(objid, layer);
  return entity && Entities().Exists(entity);
}

// The map is asked first, then World, and the log tells which of them failed. The id shown is the
// low 32 bits and the layer what lies from bit 52 up, so the handle of object 5 in layer 3 prints
// 5 and 3.
Entity NodeHelper::Valid(int64_t handle, std::string_view funcName) {
  Entity entity = FindEntity(handle);
  if (entity && Entities().Exists(entity)) return entity;
  D::Error("[NodeHelper.{0}] {1}! objid={2},layer={3}", funcName, entity ? "entity not exist" : "node entity not create",
           int32_t(handle), handle >> 52);
  return {};
}

// Writes `entity` in either case: after false it is none, not what the caller had in it.
bool NodeHelper::GetValidEntity(int64_t handle, Entity& entity, std::string_view funcName) {
  return bool(entity = Valid(handle, funcName));
}

// The checks come before CreateEntity, so a refused call leaves no entity without a handle. The
// archetype must have CCullingInfo and CObjInfo.
Entity NodeHelper::Register(int64_t objid, int32_t layer, NodeArchetype archetype, float cullingRadius) {
  if (!World) return D::Error("[NodeHelper.CreateNode] no map was loaded, objId={0} layer={1}", objid, layer), Entity{};
  int64_t handle = GetEntityHandle(objid, layer);
  if (s_HandleToEntity.contains(handle))
    return D::Error("[NodeHelper.CreateNode] entity exist, objId={0} layer={1}", objid, layer), Entity{};
  Entity entity = Entities().CreateEntity(archetype);
  s_HandleToEntity.emplace(handle, entity);
  Entities().SetComponentData(entity, CCullingInfo{cullingRadius});
  Entities().SetComponentData(entity, CObjInfo{objid, layer});
  return entity;
}

// The extra values find their components by type, so each type passed must be in the archetype.
// When Register gives none it has logged why, and nothing more is said here.
template <class... Values>
int64_t NodeHelper::Create(int64_t objid, int32_t layer, NodeArchetype archetype, const Vec3& position, float cullingRadius,
                           int32_t serialNum, const MarchPath* marchPath, const Values&... values) {
  Entity entity = Register(objid, layer, archetype, cullingRadius);
  if (!entity) return Const::INVALID_HANDLE;
  Entities().SetComponentData(entity, CPos{position});
  (Entities().SetComponentData(entity, values), ...);
  // Archetypes such as NormalStatic have no CDataSerial, so it is added rather than set.
  if (serialNum >= 1) Entities().AddComponentData(entity, CDataSerial{serialNum});
  if (Moves(marchPath)) SetMovingData(entity, *marchPath);
  return GetEntityHandle(objid, layer);
}

int64_t NodeHelper::CreateNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius, bool isStatic) {
  return Create(objid, layer, isStatic ? NodeArchetypes.BaseStatic : NodeArchetypes.Base, {x, y, z}, cullingRadius, 0, nullptr);
}

int64_t NodeHelper::CreateTerrainNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius,
                                      uint32_t viewLodMask) {
  return Create(objid, layer, NodeArchetypes.Terrain, {x, y, z}, cullingRadius, 0, nullptr, CViewLodMask{viewLodMask});
}

int64_t NodeHelper::CreateSceneResNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius,
                                       uint32_t viewLodMask) {
  return Create(objid, layer, NodeArchetypes.SceneRes, {x, y, z}, cullingRadius, 0, nullptr, CViewLodMask{viewLodMask});
}

int64_t NodeHelper::CreateNode(int64_t objid, int32_t layer, bool isStatic, uint32_t viewLodMask, uint32_t tag, bool,
                               int32_t dataSerialNum, bool, float x, float y, float z, float cullingRadius, bool perframeCull) {
  const Archetypes& all = NodeArchetypes;
  NodeArchetype archetype = perframeCull ? (isStatic ? all.NormalStaticPerframeCull : all.NormalPerframeCull)
                                         : (isStatic ? all.NormalStatic : all.Normal);
  return Create(objid, layer, archetype, {x, y, z}, cullingRadius, dataSerialNum, nullptr, CViewLodMask{viewLodMask}, CTag{tag});
}

int64_t NodeHelper::CreateNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius, uint32_t viewLodMask,
                               uint32_t tag, const MarchPath* marchPath, bool, int32_t serialNum, bool) {
  const Archetypes& all = NodeArchetypes;
  // Path and serial choose together: a moving path gives MapObjectMoving with serial 3 and
  // NormalMoving with 0; without movement, 3 gives MapObject and 0 gives Normal. Create makes the
  // same two tests, so the archetype already has what Create then fills.
  NodeArchetype archetype =
      Moves(marchPath) ? (serialNum >= 1 ? all.MapObjectMoving : all.NormalMoving) : (serialNum >= 1 ? all.MapObject : all.Normal);
  return Create(objid, layer, archetype, {x, y, z}, cullingRadius, serialNum, marchPath, CViewLodMask{viewLodMask}, CTag{tag});
}

int64_t NodeHelper::CreateNode(int64_t objid, int32_t layer, std::span<const Vec3> pos, float cullingRadius, int32_t serialNum) {
  // Refused before Register, so that no march line without points gets a handle.
  if (pos.empty()) return D::Error("CreateNode MarchLine pos?.Length == 0"), Const::INVALID_HANDLE;
  Entity entity = Register(objid, layer, NodeArchetypes.MapMarchLine, cullingRadius);
  if (!entity) return Const::INVALID_HANDLE;
  auto points = Entities().GetBuffer<CPosArray>(entity);
  for (const Vec3& point : pos) points.Add({point});
  Entities().SetComponentData(entity, CCareCountNode::Create(ECountNodeType::MarchLine));
  // The archetype includes this component, so a serial below 1 is stored as 0 instead of being
  // left off: -4 becomes 0.
  Entities().SetComponentData(entity, CDataSerial{std::max(serialNum, 0)});
  return GetEntityHandle(objid, layer);
}

int64_t NodeHelper::CreateNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius, uint32_t viewLodMask,
                               uint32_t tag, float raycastRadius, bool, int32_t dataSerialNum, bool, bool) {
  return Create(objid, layer, NodeArchetypes.NormalStaticRaycast, {x, y, z}, cullingRadius, dataSerialNum, nullptr,
                CViewLodMask{viewLodMask}, CTag{tag}, CRaycast{raycastRadius});
}

// Sets no view lod mask or tag, even where the archetype has them; the caller can do so through
// `entity`, which is none after a failure.
int64_t NodeHelper::CreateCommon(int64_t objid, int32_t layer, NodeArchetype archetype, Entity& entity, float x, float y, float z,
                                 float cullingRadius, bool, const MarchPath* marchPath) {
  int64_t handle = Create(objid, layer, archetype, {x, y, z}, cullingRadius, 0, marchPath);
  entity = handle ? FindEntity(handle) : Entity{};
  return handle;
}

void NodeHelper::CreateNodeFromList(std::span<const ObjNodeCreateParam1> list, int32_t layer, bool isStatic, uint32_t viewLodMask,
                                    uint32_t tag, bool hideInWarFog, bool forceVisible) {
  for (const ObjNodeCreateParam1& node : list) {
    CreateNode(node.ObjId, layer, isStatic, viewLodMask, tag, hideInWarFog, 0, false, node.X, node.Y, node.Z, node.CullingRadius,
               false);
    if (forceVisible) SetForceVisible(node.ObjId, layer, true);
  }
}

void NodeHelper::CreateTestNode(int32_t count, bool) {
  constexpr int32_t kTestLayer = 64;
  // Goes on counting from call to call, so that a second batch doesn't meet the handles of the
  // first. The first id given out is 2.
  static int32_t lastId = 1;
  double start = host::Clock::RealTimeNow();
  // Keeps each coordinate below the far edge even if Range gives its upper bound: for a size of
  // 1024 the cap is about 1023.9999.
  auto anywhere = [] { return std::min(host::Random::Range(0.0f, ValidWorldSize), std::nextafter(ValidWorldSize, 0.0f)); };
  for (int i = 0; i < count; ++i)
    if (!Create(++lastId, kTestLayer, NodeArchetypes.NormalStatic, {anywhere(), BigMapConst::TerrainFlat, anywhere()}, 2, 0,
                nullptr))
      return;
  auto milliseconds = int((host::Clock::RealTimeNow() - start) * 1000);
  host::Console::Write(host::LogType::Error,
                       Format("Create Test Node {0} Cost {1}ms, totalNodeCount={2}", count, milliseconds, NodeCount()));
}

bool NodeHelper::RemoveNode(int64_t handle) {
  Entity entity = FindEntity(handle);
  if (!entity) return false;
  SNearProcess::CleanupNearObjects(Entities(), entity);
  // A listener may even have made another node under the same handle. Comparing the entities, not
  // just asking whether the handle exists, spares that new one.
  if (FindEntity(handle) != entity) return true;  // one who heard of that was quicker
  Entities().DestroyEntity(entity);
  s_HandleToEntity.erase(handle);
  return true;
}

int64_t NodeHelper::SetNodeId(int64_t id, int32_t layer, int64_t newId) {
  int64_t handle = GetEntityHandle(id, layer), newHandle = GetEntityHandle(newId, layer);
  Entity entity = FindEntity(handle);
  if (!entity) return Const::INVALID_HANDLE;
  // Without this the node's own entry would make emplace fail and log a clash.
  if (newHandle == handle) return handle;
  // An existing entry isn't overwritten, and the old one goes only after the new is in. Renaming 5
  // to 9 where 9 is taken thus changes nothing and answers the handle of 5.
  if (!s_HandleToEntity.emplace(newHandle, entity).second) {
    D::Error("[NodeHelper.SetNodeId] entity exist, objId={0} layer={1}", newId, layer);
    return handle;
  }
  s_HandleToEntity.erase(handle);
  // The entity carries its id too, and would otherwise go on reporting the old one.
  if (CObjInfo* info = Entities().FindWritable<CObjInfo>(entity)) *info = {newId, layer};
  return newHandle;
}

}  // namespace Velkin::BigSceneFx
