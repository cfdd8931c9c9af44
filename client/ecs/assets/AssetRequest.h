#pragma once
// An entity asks for an asset by an AssetRequest in its buffer. SAssetManage loads it and converts it onto the entity.
#include "ecs/Ecs.h"

namespace ECS {

// `Effect` is a scene object; an effect made of entities is a `NormalComponent`.
enum class EAssetType : int32_t { None = -1, Renderer, NormalComponent, GameObject, Effect, Material, Mesh, Num };

struct EntityAssetParam {
  static EntityAssetParam Create(int32_t n, bool b) { return {n, b}; }
  bool operator==(const EntityAssetParam&) const = default;
  size_t Hash() const { return size_t(IntParam) ^ size_t(BoolParam); }

  int32_t IntParam = 0;    // the layer
  bool BoolParam = false;  // a mesh casts shadows
};

struct BlobResDesc {
  EAssetType ResType{};
  FixedString64 ResName;
};

// Equal requests share one asset.
struct AssetRequest {
  static constexpr int kInlineCapacity = 0;
  static AssetRequest Create(EAssetType type, const FixedString64& name, bool autoDestroy, int32_t intParam, bool boolParam) {
    return {type, name, autoDestroy, {intParam, boolParam}};
  }
  static AssetRequest Create(const BlobResDesc& res, bool autoDestroy, int32_t intParam, bool boolParam) {
    return Create(res.ResType, res.ResName, autoDestroy, intParam, boolParam);
  }
  bool Valid() const { return AssetType != EAssetType::None && !ResName.IsEmpty(); }
  void Clear() {
    AssetType = EAssetType::None;
    ResName = {};
  }
  bool operator==(const AssetRequest&) const = default;
  size_t Hash() const { return size_t(AssetType) ^ ResName.Hash() ^ size_t(AutoDestroyAsset) ^ Params.Hash(); }

  EAssetType AssetType{};
  FixedString64 ResName;
  bool AutoDestroyAsset = false;  // the asset goes 30 s after its last user
  EntityAssetParam Params;
};

// What the entity holds; given back after it is destroyed.
struct AssetReference {
  static constexpr int kInlineCapacity = 0;
  static constexpr bool kCleanUp = true;
  static AssetReference Create(uint32_t assetId, uint32_t instanceId) { return {assetId, instanceId}; }

  uint32_t AssetId = 0, InstanceId = 0;
};

// What it still waits for.
struct LoadingAsset {
  static constexpr int kInlineCapacity = 0;
  static LoadingAsset Create(uint32_t assetId, uint32_t instanceId) { return {assetId, instanceId}; }
  bool operator==(const LoadingAsset&) const = default;

  uint32_t AssetId = 0, InstanceId = 0;
};

struct CEffect {
  static CEffect Create(bool useEffectDuration, bool defaultDisable) { return {useEffectDuration, defaultDisable}; }

  bool UseEffectDuration = false;  // ends after the time that its asset tells
  bool DefaultDisable = false;     // its scene object starts inactive
};

}  // namespace ECS
