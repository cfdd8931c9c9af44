#pragma once
// The way to the map's nodes for all other code. A node is named by its handle, made of its object's id and its layer's; 0 is
// none, and any other number, also a negative one, may be a node. An operation on a node that isn't there is logged, changes
// nothing and answers false, 0 or nothing. Main thread only.
#include <span>
#include <string>
#include <vector>

#include "host/base/Action.h"
#include "host/entities/World.h"
#include "worldmap/scene/nodes/Components.h"
#include "worldmap/scene/pools/IdMap.h"

namespace Velkin::BigSceneFx {

class MarchPath;
class Scene;

class NodeHelper {
 public:
  using NodeArchetype = const host::entities::Archetype*;
  struct Archetypes {
    NodeArchetype Base, Terrain, SceneRes, BaseStatic, Normal, NormalStatic, NormalPerframeCull, NormalStaticPerframeCull,
        NormalMoving, NormalStaticRaycast, MapObject, MapObjectMoving, MapMarchLine, OverrideArea;
  };
  struct ObjNodeCreateParam1 {
    int64_t ObjId;
    float X, Y, Z, CullingRadius;
  };
  struct IdWithSortValueAsc {
    int64_t id;
    float value;  // the squared distance
    int CompareTo(const IdWithSortValueAsc& other) const { return (value > other.value) - (value < other.value); }
    bool operator<(const IdWithSortValueAsc& other) const { return value < other.value; }
  };
  // Orders indices by what a table has at them.
  struct DistanceIndexComparer {
    std::span<const int32_t> _distArray;
    int Compare(int a, int b) const { return _distArray[size_t(a)] - _distArray[size_t(b)]; }
    bool operator()(int a, int b) const { return _distArray[size_t(a)] < _distArray[size_t(b)]; }
  };

  // Those of the last map.
  static int CellCountInAxis, CellSize;
  static float ValidWorldSize, MinmumCellRadius;
  static class Scene* Scene;
  static host::entities::World* World;
  static Archetypes NodeArchetypes;
  // The watcher's layer and object, then the target's.
  static Action<int32_t, int64_t, int32_t, int64_t> OnNearTargetAction, OnFarTargetAction;

  static void Initialize(class Scene* s, host::entities::World& world);
  static void Clear();
  static void Dispose() { Clear(); }

  // Only ids of 32 bits can be read back from a handle.
  static int64_t GetEntityHandle(int64_t objid, int32_t layerid) { return objid | int64_t(uint64_t(layerid) << 52); }
  static void GetObjIdFromEntityHandle(int64_t handle, int64_t& objid, int32_t& layerid) {
    objid = int32_t(handle);
    layerid = int32_t(handle >> 52);
  }
  // These three don't log.
  static Entity FindEntity(int64_t handle);
  static Entity FindEntity(int64_t objid, int32_t layer) { return FindEntity(GetEntityHandle(objid, layer)); }
  static bool Exist(int64_t objid, int32_t layer);
  static bool GetValidEntity(int64_t handle, Entity& entity, std::string_view funcName);
  static bool CheckValidPos(float x, float y, float z) { return x >= 0 && x <= ValidWorldSize && z >= 0 && z <= ValidWorldSize; }
  static int NodeCount() { return int(s_HandleToEntity.size()); }
  static const IdMap<Entity>& GetNodeEnumerator() { return s_HandleToEntity; }

  // Each answers the handle, or logs and answers 0 where that is taken. Serials below 1 are none. The fog switches change
  // nothing: see SetHideInWarFog.
  static int64_t CreateNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius, bool isStatic);
  static int64_t CreateTerrainNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius,
                                   uint32_t viewLodMask);
  static int64_t CreateSceneResNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius,
                                    uint32_t viewLodMask);
  // With a tag.
  static int64_t CreateNode(int64_t objid, int32_t layer, bool isStatic, uint32_t viewLodMask, uint32_t tag, bool hideInWarFog,
                            int32_t dataSerialNum, bool vertexInfogHide, float x, float y, float z, float cullingRadius,
                            bool perframeCull);
  // One that moves; the path may be none.
  static int64_t CreateNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius, uint32_t viewLodMask,
                            uint32_t tag, const MarchPath* marchPath, bool hideInWarFog, int32_t serialNum, bool vertexInfogHide);
  // A march line: visible while one of its points is in view.
  static int64_t CreateNode(int64_t objid, int32_t layer, std::span<const Vec3> pos, float cullingRadius, int32_t serialNum);
  // A static one that the ray through the screen's centre can hit.
  static int64_t CreateNode(int64_t objid, int32_t layer, float x, float y, float z, float cullingRadius, uint32_t viewLodMask,
                            uint32_t tag, float raycastRadius, bool hideInWarFog, int32_t dataSerialNum, bool vertexInfogHide,
                            bool perframeCull);
  static int64_t CreateCommon(int64_t objid, int32_t layer, NodeArchetype archetype, Entity& entity, float x, float y, float z,
                              float cullingRadius, bool isStatic, const MarchPath* marchPath);
  static void CreateNodeFromList(std::span<const ObjNodeCreateParam1> list, int32_t layer, bool isStatic, uint32_t viewLodMask,
                                 uint32_t tag, bool hideInWarFog, bool forceVisible);
  // Strews them over the map, and logs how long that took.
  static void CreateTestNode(int32_t count, bool addToCell);

  // False, without a line in the log, where there is none.
  static bool RemoveNode(int64_t handle);
  static bool RemoveNode(int64_t objid, int32_t layer) { return RemoveNode(GetEntityHandle(objid, layer)); }
  // Answers the handle that the node has afterwards: the old one where the new is taken. 0 where there is none.
  static int64_t SetNodeId(int64_t id, int32_t layer, int64_t newId);

  // A node that is put somewhere else leaves its path.
  static void SetPosition(int64_t handle, float x, float y, float z, bool calcHeight);
  static void SetPosition(Entity entity, float x, float y, float z, bool calcHeight);
  static Vec3 GetPosition(int64_t handle);
  // A path that leads nowhere any more stops it.
  static void SetMovingData(int64_t handle, const MarchPath& marchPath);
  static void SetMovingData(Entity entity, const MarchPath& marchPath);
  static void StopMovingData(Entity entity);

  static bool IsVisible(int64_t handle);
  static bool IsVisible(int64_t objid, int32_t layer) { return IsVisible(GetEntityHandle(objid, layer)); }
  static int GetViewportPos(int64_t objid, int32_t layer);  // Const::VPOS_OUT where there is none
  // Either ends the other.
  static void SetForceVisible(int64_t handle, bool force);
  static void SetForceVisible(int64_t objid, int32_t layer, bool force) { SetForceVisible(GetEntityHandle(objid, layer), force); }
  static void SetForceInvisible(int64_t handle, bool force);
  static void SetForceInvisible(int64_t objid, int32_t layer, bool force) {
    SetForceInvisible(GetEntityHandle(objid, layer), force);
  }
  static bool IsForceVisible(int64_t handle);
  static bool IsForceInvisible(int64_t handle);
  static float GetCullingRadius(int64_t handle);
  static void SetCullingRadius(int64_t handle, float radius);
  // Both only for a node that was made with one.
  static void SetTag(int64_t handle, uint32_t tag);
  static void SetDataSerialNum(int64_t handle, int32_t serialNum);
  static void SetHideInWarFog(int64_t handle, bool hide);
  static void SetHideInWarFog(int64_t objid, int32_t layer, bool hide) { SetHideInWarFog(GetEntityHandle(objid, layer), hide); }
  // This map's fog isn't opened by nodes.
  static void SetWarFogExplorer(int64_t handle, bool isExplorer, float radius, bool isTemporary) {}

  static void AddWatchNearObject(int64_t handle, int32_t layerId, float radius);
  static void UpdateWatchNearObject(int64_t handle, int32_t layerId, float radius);
  static void RemoveWatchNearObject(int64_t handle, int32_t layerId);
  static void RemoveAllWatchNearObject(int64_t handle);

  // `obj` is told each change of level, and must outlive the node. By four distances of the camera from a point:
  static void SetLod(int64_t handle, const host::Vec4& lodDistance, const Vec3& worldRefPoint, ILodable* obj,
                     bool ignoreExistError);
  static void SetLod(int64_t objid, int32_t layer, const host::Vec4& lodDistance, const Vec3& worldRefPoint, ILodable* obj,
                     bool ignoreExistError) {
    SetLod(GetEntityHandle(objid, layer), lodDistance, worldRefPoint, obj, ignoreExistError);
  }
  // Or by rules, one a call. The first call's `obj` stays.
  static void SetLodByViewLodAndDist(int64_t handle, int32_t defaultLevel, int32_t level, int32_t minViewLod, int32_t maxViewLod,
                                     float distSqr, ILodable* obj);

  // Areas in which scenery falls, burns or blows away: around a node, or by themselves under an id of the caller's.
  static void SetOverrideArea(int64_t handle, float radius, uint32_t effectFlag, uint32_t resTypeFilter);
  static void SetOverrideArea(Entity entity, float radius, uint32_t effectFlag, uint32_t resTypeFilter);
  static void ChangeOverrideEffectType(int64_t handle, uint32_t effectFlag);
  static void RemoveOverrideArea(int64_t handle);
  static void CreateOrUpdateOverrideAreaEntity(int64_t id, const Vec3& center, float radius, uint32_t effectFlag,
                                               uint32_t resTypeFilter);
  static bool DestroyOverrideAreaEntity(int64_t id);

  // A mark keeps its first colour.
  static void SetDebug(int64_t handle, bool debug, const host::Color& color = {});
  static bool IsDebug(int64_t handle);
  static std::string GetCMovingStateDebug(int64_t handle);
  static std::string GetPathPointDebug(int64_t handle);
  static std::string GetBezier3ControlPointDebug(int64_t handle);

  // Searches, on the ground. They append, and find a node from the frame after it was made or moved; never march lines, nor
  // nodes that were forced from the start. `layerMask` has the bit 1 << id; a `tagMask` of 0 takes all.
  // Whose square reaches the square around the centre; never the id 0.
  static void QueryObjects(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                           std::vector<int64_t>& objidResults, bool includeSceneRes) {
    QueryNodes(center, radius, layerMask, tagMask, onlyVisible, objidResults, includeSceneRes);
  }
  // The same, but only among those that the smallest cell around the centre owns.
  static void HQueryObject(const Vec3& center, float radius, int64_t selfId, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                           std::vector<int64_t>& objidResults, bool includeSceneRes) {
    HQueryNodes(center, radius, selfId, layerMask, tagMask, onlyVisible, objidResults, includeSceneRes);
  }
  // Whose circle reaches the circle, the nearest first.
  static void QueryNearest(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                           std::vector<int64_t>& objidResults, int32_t maxCount, bool includeSceneRes);
  static void HQueryNodes(const Vec3& center, float radius, int64_t selfId, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                          std::vector<int64_t>& results, bool includeSceneRes);
  static void QueryNodes(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                         std::vector<int64_t>& results, bool includeSceneRes);
  // These two by circles.
  static void QueryNodes(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                         std::vector<IdWithSortValueAsc>& results, bool includeSceneRes);
  static void QueryNodes(const Vec3& center, float radius, uint64_t layerMask, uint32_t tagMask, bool onlyVisible,
                         std::vector<Entity>& results, bool includeSceneRes);
  static void QueryCells(const Vec3& center, float radius, std::vector<Int2>& cells);
  static host::entities::Query GetSearchEntityQuery(bool onlyVisible, bool includeSceneRes) {
    return searchQueries_[onlyVisible][includeSceneRes];
  }

  // For the node world's systems.
  static void OnNodeVisible(int32_t layerId, int64_t objId);
  static void OnNodeInVisible(int32_t layerId, int64_t objId);
  static void OnNodeCentralRaycastHit(int32_t layerId, int64_t objId, bool isHit);
  static void OnNodeNearTarget(int32_t watcherLayer, int64_t watcherObjId, int32_t targetLayer, int64_t targetObjId, bool isNear);

 private:
  static host::entities::EntityManager& Entities() { return World->Entities(); }
  static void InitSearchQuery();
  // None, after the line in the log.
  static Entity Valid(int64_t handle, std::string_view funcName);
  static Entity Register(int64_t objid, int32_t layer, NodeArchetype archetype, float cullingRadius);
  template <class... Values>
  static int64_t Create(int64_t objid, int32_t layer, NodeArchetype archetype, const Vec3& position, float cullingRadius,
                        int32_t serialNum, const MarchPath* marchPath, const Values&... values);

  static IdMap<Entity> s_HandleToEntity;
  static host::entities::Query searchQueries_[2][2];
};

}  // namespace Velkin::BigSceneFx
