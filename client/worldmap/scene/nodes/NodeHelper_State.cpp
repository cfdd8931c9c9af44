/*
 * Reads and changes the state of single nodes. A handle goes through Valid, which gets the
 * caller's name for its message, and the resulting entity goes to the small helpers Has, Read,
 * Write and Mark, which accept an empty entity and then do nothing or return nothing. Thus most
 * setters need no check of their own. Some changes only leave a note for later work: CPosChanged
 * for a static node that may need another cell, SOverride::NeedRefresh for override areas.
 */
#include <algorithm>

#include "ecs/motion/PathPoint.h"
#include "engine/core/D.h"
#include "worldmap/scene/BigSceneFx.h"
#include "worldmap/scene/Scene.h"
#include "worldmap/scene/layers/LayerSystem.h"
#include "worldmap/scene/nodes/Cells.h"
#include "worldmap/scene/nodes/NodeHelper.h"
#include "worldmap/scene/paths/NodeMarchPath.h"
#include "worldmap/view/batching/SOverride.h"

namespace Velkin::BigSceneFx {
namespace {

using VlkGame::D;

// For any entity, also for none.
template <class T>
bool Has(Entity entity) {
  return entity && NodeHelper::World->Entities().HasComponent<T>(entity);
}
// Null stands for "no entity" as well as "no such component", and callers use that as their one
// check. The entity is tested before World is dereferenced.
template <class T>
const T* Read(Entity entity) {
  return entity ? NodeHelper::World->Entities().Find<T>(entity) : nullptr;
}
template <class T>
T* Write(Entity entity) {
  return entity ? NodeHelper::World->Entities().FindWritable<T>(entity) : nullptr;
}
template <class T>
void Mark(Entity entity, bool marked) {
  if (!entity) return;
  if (marked) NodeHelper::World->Entities().AddComponent<T>(entity);
  else NodeHelper::World->Entities().RemoveComponent<T>(entity);
}
// Forcing one way takes off the opposite mark, so the last call with true wins. Passing false
// takes off just its own mark: after SetForceVisible(true), SetForceInvisible(false) leaves the
// node forced visible.
template <class Forced, class Opposite>
void Force(Entity entity, bool force) {
  if (force) Mark<Opposite>(entity, false);
  Mark<Forced>(entity, force);
}

std::string Text(const Vec3& v) { return Format("({0}, {1}, {2})", v.x, v.y, v.z); }

// Empty when the entity has no such buffer; a buffer without elements still gives the title.
template <class T, class Describe>
std::string BufferText(Entity entity, const char* title, Describe describe) {
  if (!Has<T>(entity)) return {};
  std::string text = title;
  int index = 0;
  for (const T& element : NodeHelper::World->Entities().FindBuffer<T>(entity))
    text += Format("[i={0},{1}]_", index++, describe(element));
  return text;
}

// Areas live under a layer id of their own, so area 3 does not collide with an object 3 on some
// other layer.
int64_t AreaHandle(int64_t id) { return NodeHelper::GetEntityHandle(id, LayerSystem::LAYER_FAKE_ID_OVERRIDEAREA); }

}  // namespace

void NodeHelper::SetPosition(int64_t handle, float x, float y, float z, bool calcHeight) {
  SetPosition(Valid(handle, "SetPositon"), x, y, z, calcHeight);
}

void NodeHelper::SetPosition(Entity entity, float x, float y, float z, bool calcHeight) {
  const CPos* old = Read<CPos>(entity);
  if (!old) return;
  Vec3 position{x, y, z};
  // The height is filled in before the distance is measured, so a change of ground height alone
  // can count as a move.
  if (class Scene* map = calcHeight ? ActiveScene() : nullptr) map->GetHeight(position);
  // The limit is a squared length, about 0.032 units. A step of 0.03 (0.0009) is ignored and
  // leaves a running path alone; a step of 0.04 (0.0016) moves the node and ends its path.
  if (Vec3 way = position - old->Value; glm::dot(way, way) < 0.001f) return;
  // Otherwise the path would carry the node on from the place it is put at. This removes
  // components, so the position is fetched anew below instead of going through `old`.
  StopMovingData(entity);
  Write<CPos>(entity)->Value = position;
  if (Has<CStatic>(entity)) Mark<CPosChanged>(entity, true);
  if (Has<COverrideArea>(entity)) SOverride::NeedRefresh = true;
}

Vec3 NodeHelper::GetPosition(int64_t handle) {
  const CPos* position = Read<CPos>(Valid(handle, "GetPosition"));
  // The zero vector also stands for "no such node"; a caller cannot tell it from a node at the
  // origin.
  return position ? position->Value : Vec3(0);
}

void NodeHelper::SetMovingData(int64_t handle, const MarchPath& marchPath) {
  SetMovingData(Valid(handle, "SetMovingData"), marchPath);
}

void NodeHelper::SetMovingData(Entity entity, const MarchPath& marchPath) {
  // When the new path cannot be set up, the old one goes as well, so the node stays where it is
  // instead of following an outdated route.
  if (entity && !ECS::Zarn::SetupNodeMarchPath(entity, marchPath, Entities())) StopMovingData(entity);
}

void NodeHelper::StopMovingData(Entity entity) {
  Mark<CMovingState>(entity, false);
  Mark<ECS::PathPoint>(entity, false);
  Mark<ECS::Bezier3ControlPoint>(entity, false);
}

bool NodeHelper::IsVisible(int64_t handle) { return Has<CVisible>(Valid(handle, "IsVisible")); }

int NodeHelper::GetViewportPos(int64_t objid, int32_t layer) {
  Entity entity = Valid(GetEntityHandle(objid, layer), "GetViewportPos");
  if (!entity) return Const::VPOS_OUT;
  // The cell is asked first: in a culled cell the node counts as out, whatever its own
  // CViewportPosition still says. A node without an owner cell goes straight to that component.
  if (Has<SCDOwnerCell>(entity) && !SCellCulling::IsVisible(Entities().GetSharedComponentData<SCDOwnerCell>(entity).CellPos))
    return Const::VPOS_OUT;
  const CViewportPosition* place = Read<CViewportPosition>(entity);
  return place ? place->Value : Const::VPOS_UNKNOWN;
}

void NodeHelper::SetForceVisible(int64_t handle, bool force) {
  Force<CForceVisible, CForceInvisible>(Valid(handle, "SetForceVisible"), force);
}
void NodeHelper::SetForceInvisible(int64_t handle, bool force) {
  Force<CForceInvisible, CForceVisible>(Valid(handle, "SetForceInvisible"), force);
}
bool NodeHelper::IsForceVisible(int64_t handle) { return Has<CForceVisible>(Valid(handle, "IsForceVisible")); }
bool NodeHelper::IsForceInvisible(int64_t handle) { return Has<CForceInvisible>(Valid(handle, "IsForceInvisible")); }

float NodeHelper::GetCullingRadius(int64_t handle) {
  const CCullingInfo* circle = Read<CCullingInfo>(Valid(handle, "GetCullingRadius"));
  return circle ? circle->EnterRadius : 0;
}

void NodeHelper::SetCullingRadius(int64_t handle, float radius) {
  Entity entity = Valid(handle, "SetCullingRadius");
  auto* circle = Write<CCullingInfo>(entity);
  if (!circle) return;
  circle->EnterRadius = radius;
  // It may have outgrown its cell.
  if (Has<CStatic>(entity)) Mark<CPosChanged>(entity, true);
}

void NodeHelper::SetTag(int64_t handle, uint32_t tag) {
  if (auto* value = Write<CTag>(Valid(handle, "SetTag"))) value->Value = tag;
}

void NodeHelper::SetDataSerialNum(int64_t handle, int32_t serialNum) {
  if (auto* serial = Write<CDataSerial>(Valid(handle, "SetDataSerialNum"))) serial->Value = serialNum;
}

void NodeHelper::SetHideInWarFog(int64_t handle, bool hide) { Mark<CHideInWarFog>(Valid(handle, "SetHideInWarFog"), hide); }

// Calls for the same layer add up instead of replacing each other: after two of them, one
// RemoveWatchNearObject leaves one watch. A layerId below 1 is reported and changes nothing.
void NodeHelper::AddWatchNearObject(int64_t handle, int32_t layerId, float radius) {
  Entity entity = Valid(handle, "OpenWatchNearTarget");
  if (!entity) return;
  if (layerId < 1) return D::Error("[NodeHelper.OpenWatchNearObject] invalid argument: layerId={0}", layerId);
  Entities().AddBuffer<CBufferWatchNearObject>(entity).Add(CBufferWatchNearObject::Create(layerId, radius));
  // The remove methods below take off just CBufferWatchNearObject; this component stays on the
  // entity.
  Mark<CBufferNearObject>(entity, true);
}

void NodeHelper::UpdateWatchNearObject(int64_t handle, int32_t layerId, float radius) {
  Entity entity = Valid(handle, "UpdateWatchNearObject");
  if (!Has<CBufferWatchNearObject>(entity)) return;
  auto watches = Entities().GetBuffer<CBufferWatchNearObject>(entity);
  // Changes the first entry for the layer. Without one nothing happens; no watch is added.
  if (auto watch = std::ranges::find(watches, layerId, &CBufferWatchNearObject::WatchLayer); watch != watches.end())
    *watch = CBufferWatchNearObject::Create(layerId, radius);
}

void NodeHelper::RemoveWatchNearObject(int64_t handle, int32_t layerId) {
  Entity entity = Valid(handle, "CloseWatchNearObject");
  if (!Has<CBufferWatchNearObject>(entity)) return;
  auto watches = Entities().GetBuffer<CBufferWatchNearObject>(entity);
  if (auto watch = std::ranges::find(watches, layerId, &CBufferWatchNearObject::WatchLayer); watch != watches.end())
    watches.RemoveAt(int(watch - watches.begin()));
  // The component goes with its last entry, so having it means that something is watched.
  // `watches` must not be used after this.
  if (watches.IsEmpty()) Mark<CBufferWatchNearObject>(entity, false);
}

void NodeHelper::RemoveAllWatchNearObject(int64_t handle) {
  Mark<CBufferWatchNearObject>(Valid(handle, "CloseAllWatchNearObject"), false);
}

// `obj` is kept as a bare pointer and has to outlive the node or its CLodObject. A null `obj` is
// dropped silently, before the handle is even looked at.
void NodeHelper::SetLod(int64_t handle, const host::Vec4& lodDistance, const Vec3& worldRefPoint, ILodable* obj,
                        bool ignoreExistError) {
  Entity entity = obj ? Valid(handle, "SetLod") : Entity{};
  if (!entity) return;
  bool added = Entities().AddComponentData(entity, CLodGroup::Create(lodDistance, worldRefPoint));
  // Only reports: the call goes on and sets the level and the object anew.
  if (!added && !ignoreExistError) D::Error("[NodeHelper.SetLod] entity exist CLodGroup!");
  Entities().AddComponentData(entity, CLodLevel{});
  Entities().AddComponentData(entity, CLodObject{obj});
}

// Each call appends one rule. The object is set by the first call alone, so a different `obj` in a
// later call is ignored, whereas defaultLevel is written each time and the last one counts.
void NodeHelper::SetLodByViewLodAndDist(int64_t handle, int32_t defaultLevel, int32_t level, int32_t minViewLod, int32_t maxViewLod,
                                        float distSqr, ILodable* obj) {
  Entity entity = Valid(handle, "SetLodByViewLodAndDist");
  if (!entity) return;
  if (Entities().AddComponent<CBufferLodViewAndDist>(entity)) Entities().AddComponentData(entity, CLodObject{obj});
  Entities().AppendToBuffer(entity, CBufferLodViewAndDist::Create(level, minViewLod, maxViewLod, distSqr));
  Entities().AddComponentData(entity, CLodLevel::Create(-1, defaultLevel));
}

void NodeHelper::SetOverrideArea(int64_t handle, float radius, uint32_t effectFlag, uint32_t resTypeFilter) {
  SetOverrideArea(Valid(handle, "SetOverrideArea"), radius, effectFlag, resTypeFilter);
}

void NodeHelper::SetOverrideArea(Entity entity, float radius, uint32_t effectFlag, uint32_t resTypeFilter) {
  if (!entity) return;
  Entities().AddComponentData(entity, COverrideArea{resTypeFilter, effectFlag, radius});
  SOverride::NeedRefresh = true;
}

void NodeHelper::ChangeOverrideEffectType(int64_t handle, uint32_t effectFlag) {
  if (auto* area = Write<COverrideArea>(Valid(handle, "ChangeOverrideEffectType"))) area->EffectFlag = effectFlag;
}

void NodeHelper::RemoveOverrideArea(int64_t handle) { Mark<COverrideArea>(Valid(handle, "RemoveOverrideArea"), false); }

void NodeHelper::CreateOrUpdateOverrideAreaEntity(int64_t id, const Vec3& center, float radius, uint32_t effectFlag,
                                                  uint32_t resTypeFilter) {
  if (!World) return;
  // A reference to the map's own slot, so the assignment below also records the entity under its
  // handle. A new slot, or one whose entity has since been destroyed, gets a fresh entity;
  // otherwise the area is updated in place.
  Entity& entity = s_HandleToEntity[AreaHandle(id)];
  if (!Entities().Exists(entity)) entity = Entities().CreateEntity(NodeArchetypes.OverrideArea);
  Entities().SetComponentData(entity, CPos{center});
  SetOverrideArea(entity, radius, effectFlag, resTypeFilter);
}

bool NodeHelper::DestroyOverrideAreaEntity(int64_t id) { return RemoveNode(AreaHandle(id)); }

void NodeHelper::SetDebug(int64_t handle, bool debug, const host::Color& color) {
  Entity entity = Valid(handle, "SetDebug");
  // A node that already shows debug keeps its first color; to change it, switch debug off and on
  // again.
  if (!debug) Mark<CDebug>(entity, false);
  else if (entity && !Has<CDebug>(entity)) Entities().AddComponentData(entity, CDebug{color});
}

bool NodeHelper::IsDebug(int64_t handle) { return Has<CDebug>(Valid(handle, "IsDebug")); }

std::string NodeHelper::GetCMovingStateDebug(int64_t handle) {
  const CMovingState* state = Read<CMovingState>(Valid(handle, "GetCMovingStateDebug"));
  return state ? Format("MovingState:[CurrentPointIndex={0}]", state->CurrentPointIndex) : "";
}

std::string NodeHelper::GetPathPointDebug(int64_t handle) {
  return BufferText<ECS::PathPoint>(Valid(handle, "GetPathPointDebug"), "PathPoint=", [](const ECS::PathPoint& point) {
    return Format("Time={0},pos={1}", point.Time, Text(point.Pos));
  });
}

std::string NodeHelper::GetBezier3ControlPointDebug(int64_t handle) {
  return BufferText<ECS::Bezier3ControlPoint>(
      Valid(handle, "GetBezier3ControlPointDebug"), "Bezier3ControlPoint=", [](const ECS::Bezier3ControlPoint& curve) {
        return Format("Valid={0},ControlPoint1Valid={1},ControlPoint0={2},ControlPoint1={3}", curve.Valid, curve.ControlPoint1Valid,
                      Text(curve.ControlPoint0), Text(curve.ControlPoint1));
      });
}

}  // namespace Velkin::BigSceneFx
