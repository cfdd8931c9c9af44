#pragma once
// What the entities of the node world are made of. A node is one thing that the map shows and culls.
#include "host/entities/ComponentType.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

using host::entities::Entity;

// All nodes have these four; a march line has CPosArray and neither position.

struct CPos {
  Vec3 Value{0};
  static CPos Create(const Vec3& position) { return {position}; }
};
struct CCullingInfo {
  float EnterRadius = 0;
  static CCullingInfo Create(float enterRadius) { return {enterRadius}; }
};
struct CViewportPosition {
  int32_t Value = Const::VPOS_UNKNOWN;
  static CViewportPosition Create(int32_t value) { return {value}; }
};
struct CObjInfo {
  int64_t ObjID = 0;
  int32_t LayerID = 0;
  static CObjInfo Create(int64_t objId, int32_t layerId) { return {objId, layerId}; }
  bool operator==(const CObjInfo&) const = default;
};
struct CPosArray {
  static constexpr int kInlineCapacity = 4;
  Vec3 Value{0};
  static CPosArray Create(const Vec3& position) { return {position}; }
};

// What decides whether it shows.

struct CViewLodMask {
  uint32_t Value = 0;  // bit n: at view level n
  static CViewLodMask Create(uint32_t value) { return {value}; }
};
struct CTag {
  uint32_t Value = 0;  // 0 passes every filter
  static CTag Create(uint32_t value) { return {value}; }
};
// Of the server's answer that last confirmed the object.
struct CDataSerial {
  int32_t Value = 0;
  static CDataSerial Create(int32_t value) { return {value}; }
};
struct CStatic {};           // follows no path, so a small cell can own it
struct CSceneRes {};         // scenery
struct CCullingPerframe {};  // looked at in every frame
struct CForceVisible {};     // never both
struct CForceInvisible {};
struct CPosChanged {};  // a static one that waits for its new cell
struct CVisible {};
struct CHideInWarFog {
  bool Value = false;  // only its presence counts
  static CHideInWarFog Create(int32_t value) { return {bool(value & 1)}; }
};

struct CRaycast {
  float Radius = 0;  // for the ray through the screen's centre
  static CRaycast Create(float radius) { return {radius}; }
};
enum class ECountNodeType : int32_t { None, MarchLine, NodeTypeCount };
struct CCareCountNode {
  int32_t NodeType = 0;
  static CCareCountNode Create(ECountNodeType type) { return {int32_t(type)}; }
};
struct CDebug {
  host::Color Color;
  static CDebug Create(const host::Color& color) { return {color}; }
};

// Movement. The path itself is a buffer of ECS::PathPoint.

struct CMovingState {
  float ElapsedTime = 0;
  int32_t CurrentPointIndex = 0;  // the last one passed
  double Since = 0;               // real time
};
struct CBufferPathPoint {
  static constexpr int kInlineCapacity = 0;
  float ReachGameTime = 0;
  Vec3 Pos{0};
  static CBufferPathPoint Create(const Vec3& position, float reachTime) { return {reachTime, position}; }
};

// Levels of detail. -1 is none.

class ILodable {
 public:
  virtual void UpdateLodLevel(int level) = 0;

 protected:
  ~ILodable() = default;
};
struct CLodObject {
  ILodable* Object = nullptr;  // outlives the node
  static CLodObject Create(ILodable* object) { return {object}; }
};
struct CLodLevel {
  int32_t DefalutValue = -1, CurrentValue = -1;
  static CLodLevel Create(int32_t current, int32_t defaultLevel) { return {defaultLevel, current}; }
};
// By the camera's distance.
struct CLodGroup {
  host::Vec4 LodDistanceSqr{0};  // where each level ends
  Vec3 WorldReferencePoint{0};
  static CLodGroup Create(const host::Vec4& distances, const Vec3& point) { return {distances * distances, point}; }
  int32_t CalculateLevel(float distanceSqr) const {
    for (int level = 0; level < 4; ++level)
      if (distanceSqr < LodDistanceSqr[level]) return level;
    return -1;
  }
};
// By the view level and the distance from the view position. The first entry that fits counts.
struct CBufferLodViewAndDist {
  static constexpr int kInlineCapacity = 4;
  int32_t LodIndex = 0, MinViewLod = 0, MaxViewLod = 0;
  float DistSqr = 0;
  static CBufferLodViewAndDist Create(int32_t level, int32_t minViewLod, int32_t maxViewLod, float distSqr) {
    return {level, minViewLod, maxViewLod, distSqr};
  }
};

// Watching.

struct CBufferWatchNearObject {
  static constexpr int kInlineCapacity = 2;
  int32_t WatchLayer = 0;
  float WatchRadius = 0, WatchRadiusSqr = 0;
  static CBufferWatchNearObject Create(int32_t layer, float radius) { return {layer, radius, radius * radius}; }
};
struct CBufferNearObject {
  static constexpr int kInlineCapacity = 4;
  Entity TargetEntity;
  int32_t LayerID = 0;
  int64_t ObjID = 0;
  uint32_t HandleVerison = 0;  // the pass that found it
  static CBufferNearObject Create(Entity target, uint32_t version, int64_t objId, int32_t layer) {
    return {target, layer, objId, version};
  }
};
struct CNearEvent {
  int32_t WatcherLayer = 0, WatcherObjId = 0, TargetLayer = 0, TargetObjId = 0;
  bool IsNear = false;
  static CNearEvent Create(int32_t watcherLayer, int32_t watcherId, int32_t targetLayer, int32_t targetId, bool isNear) {
    return {watcherLayer, watcherId, targetLayer, targetId, isNear};
  }
};

// The tree of cells.

struct CCell {
  int32_t Depth = 0;  // 0 for the smallest
  Int2 Pos{0};        // its key
  Vec3 Center{0};     // of the circle around its square
  float Radius = 0;
  Entity Parent;
  static CCell Create(Int2 key, const Vec3& center, float radius, Entity parent, int32_t depth) {
    return {depth, key, center, radius, parent};
  }
};
struct CBufferChildEntity {
  static constexpr int kInlineCapacity = 4;
  Entity Child;
  static CBufferChildEntity Create(Entity child) { return {child}; }
};
struct SCDOwnerCell {
  static constexpr bool kShared = true;
  Int2 CellPos{0};
  static SCDOwnerCell Create(Int2 key) { return {key}; }
  static SCDOwnerCell Create(int32_t x, int32_t z) { return {{x, z}}; }
  bool operator==(const SCDOwnerCell&) const = default;
  size_t Hash() const { return size_t((uint64_t(uint32_t(CellPos.x)) << 32 | uint32_t(CellPos.y)) * 0x9e3779b97f4a7c15 >> 32); }
};
struct SCDCellDepth {
  static constexpr bool kShared = true;
  int32_t Value = 0;
  static SCDCellDepth Create(int32_t depth) { return {depth}; }
  bool operator==(const SCDCellDepth&) const = default;
  size_t Hash() const { return size_t(Value); }
};

// When a chunk was last culled and moved, in real time.

struct CChunkCullingInterval {
  static constexpr bool kPerChunk = true;
  float LastUpdateTime;
};
struct CChunkMovingInterval {
  static constexpr bool kPerChunk = true;
  float LastUpdateTime;
};

// Events: entities of their own, made by jobs and used up at the start of the next frame.

struct CVisibleChanged {
  Entity Target;
  static CVisibleChanged Create(Entity target) { return {target}; }
};
struct CLodChanged {
  Entity Target;
};

// Around its entity, scenery of the kinds in the filter suffers the effects.
struct COverrideArea {
  uint32_t ResTypeFilter = 0, EffectFlag = 0;
  float Radius = 0;
};
struct CParentEntity {
  Entity Parent;
  static CParentEntity Create(Entity parent) { return {parent}; }
};
struct CWorldBounds {
  Vec3 Center{0};
  float Radius = 0;
  static CWorldBounds Create(const Vec3& center, float radius) { return {center, radius}; }
};
struct CWarFogExplorer {
  float OpenRadius = 0;
  Vec3 LastOpenPos{0};
  bool IsTemporary = false;
  static CWarFogExplorer Create(float openRadius, bool isTemporary) { return {openRadius, Vec3(0), isTemporary}; }
};

}  // namespace Velkin::BigSceneFx
