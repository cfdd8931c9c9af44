#pragma once
// What the entity of a batching group holds. Instances are known by their place in the group.
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

struct CBatchingGroup {
  host::Bounds WorldBounds;
  bool CanOverride = false, CanFalling = false, CanFire = false;
  ESceneResType ResType = ESceneResType::Default;
  bool Active = false;
  host::Bounds ReferenceBounds;  // around the instances' positions
};

// One for each batch.
struct CBufferBatching {
  static constexpr int kInlineCapacity = 2;
  int32_t InternalBatchId = 0;
  float MinDistSqr = 0, MaxDistSqr = 0;
  bool PerInstCulling = false, CheckOverride = false, CanFall = false;
};

// One for each instance, in a group that is culled by instance.
struct CBufferBatchingInstBounds {
  static constexpr int kInlineCapacity = 0;
  host::Bounds WorldBounds;
  Vec3 WorldReferencePos{0};
  host::Mat4 Matrix{1};
};

// One for each instance, in a group that areas may override.
struct CBufferBatchingInstState {
  static constexpr int kInlineCapacity = 0;
  uint32_t Value = 0;

  static CBufferBatchingInstState Create() { return {}; }
  bool IsOverride() const { return Value & 1; }  // its batches leave it out
  void SetOverride(bool on) { Set(1, on); }
  bool IsFalling() const { return Value & 2; }
  void SetFalling(bool on) { Set(2, on); }
  bool IsFire() const { return Value & 4; }
  void SetGrassEffect(bool on) { Set(4, on); }
  bool IsFallingOrGrassEffect() const { return Value & 6; }

 private:
  void Set(uint32_t bit, bool on) { Value = on ? Value | bit : Value & ~bit; }
};

// Requests for effects, which wait on the group until it is active at map level 2. Times are real seconds.
struct CBufferBatchingInstFalling {
  static constexpr int kInlineCapacity = 0;
  int32_t InstIndex = 0;
  float StartFallingTime = 0;
};

struct CBufferBatchingInstBurning {
  static constexpr int kInlineCapacity = 0;
  int32_t InstIndex = 0;
  float StartTime = 0;
  Vec3 CenterPos{0};  // of the area
  float Radius = 0;
};

struct CBufferBatchingInstBlowing {
  static constexpr int kInlineCapacity = 0;
  int32_t InstIndex = 0;
  float StartTime = 0;
  Vec3 CenterPos{0};
  float Radius = 0;
};

}  // namespace Velkin::BigSceneFx
