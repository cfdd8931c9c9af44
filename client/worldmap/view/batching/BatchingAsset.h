#pragma once
// Models that are drawn many times over, and the places of their instances. The README shows their files.
#include <vector>

#include "host/objects/DataAsset.h"
#include "worldmap/view/batching/RenderMesh.h"

namespace Velkin::BigSceneFx {

struct BatchConst {
  static constexpr int kMaxBatchCount = 40960, kMaxCountPerBatch = 1023;
  static constexpr float MaxViewDistance = 400, MaxViewDistanceSqr = MaxViewDistance * MaxViewDistance;
};

struct InstTransformInfo {
  host::Vec3 pos{0}, rotation{0} /* degrees */, scale{1};
  static InstTransformInfo Create(const host::Vec3& pos, const host::Vec3& rotation, const host::Vec3& scale) {
    return {pos, rotation, scale};
  }
};

struct InstancingTransform {
  host::Vec3 worldPos{0}, referencePos{0}, euler{0}, scale{1};
  host::Mat4 GetMatrix() const { return host::Compose(worldPos, host::FromEuler(euler), scale); }
  void Fields(host::FieldList& f);
};

// A model in its levels of detail. Each level begins where the one before ends: in `Meshes`, and in distance.
class BatchingAsset : public host::DataAsset {
  DESCRIBE_AS("BatchingAsset", BatchingAsset, host::DataAsset)

 public:
  std::vector<int32_t> LodMeshIndexOffset;
  std::vector<float> LodDistanceSqr;  // of the distance as the camera's field of view scales it
  host::Vec3 LocalReferencePos{0};
  std::vector<RenderMesh> Meshes;
  host::Bounds LocalBounds;

  bool IsValid() const;
  void Fields(host::FieldList& f) override;
};

// A patch of one model.
class BatchingAssetObject : public host::DataAsset {
  DESCRIBE_AS("BatchingAssetObject", BatchingAssetObject, host::DataAsset)

 public:
  Ref<BatchingAsset> asset;
  bool IsWorldSpace = false;  // otherwise places and bounds count from the visual's position
  host::Bounds Bounds;        // around all instances
  std::vector<InstTransformInfo> Transforms;

  bool IsValid() const;
  void Fields(host::FieldList& f) override;
};

// Model and patch in one, as a tile's decorations hold it.
struct InstancingMeshAsset {
  std::vector<int32_t> LodMeshIndexOffset;
  std::vector<float> LodDistanceSqr;
  host::Vec3 ReferencePos{0};
  bool CanOverride = false;
  host::Bounds LocalBounds, TotalWorldBounds;
  std::vector<RenderMesh> LodMeshList;
  std::vector<InstancingTransform> TransformData;

  bool IsValid() const;
  void Fields(host::FieldList& f);
};

// Base of the game's own ways to draw decorations.
class DecorationsRenderingData {
 public:
  enum class State : int32_t { None, Init, Processing, Ready, Rendering };
  virtual ~DecorationsRenderingData() = default;

  State state() const { return _state; }
  void state(State state) { _state = state; }
  int32_t DataIndex() const { return _dataIndex; }
  void DataIndex(int32_t index) { _dataIndex = index; }
  bool Enable() const { return _enable; }
  void Enable(bool enable);

  virtual void Dispose() = 0;
  virtual void OnEnable() = 0;
  virtual void OnDisable() = 0;
  virtual void Process() = 0;

 protected:
  State _state = State::None;
  int32_t _dataIndex = -1;
  bool _enable = false;
};

}  // namespace Velkin::BigSceneFx
