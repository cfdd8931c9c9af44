#pragma once
// What stands where on the world map. README.md beside this file shows the files.
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"
#include "worldmap/scene/Const.h"

namespace Velkin::BigSceneFx {

enum class ESceneAssetType : int32_t { NormalPrefab, ViewLodPrefab, BatchingAsset, BatchingAssetObject, ECSEntityAsset };
std::string NameOf(ESceneAssetType type);

// An asset that the map places.
struct SceneAssetInfo {
  uint16_t Guid = 0;
  ESceneAssetType AssetType = ESceneAssetType::NormalPrefab;
  std::string ResName;
  float Radius = 0;           // of a sphere around it
  Vec3 LocalCenterOffset{0};  // from where it is placed to that sphere's centre

  std::string ToString() const;
  void Fields(host::FieldList& f);
};

struct SceneAssetInstance {
  static constexpr uint32_t Flag_Canoverride = 1, Flag_PerInstanceCulling = 2, Flag_Fade = 4, Flag_CanFall = 8, Flag_CanFire = 16;

  uint16_t AssetGuid = 0;
  Vec3 Pos{0}, Rotation{0}, Scale{1};  // the rotation in degrees
  uint32_t Flags = 0;
  ESceneResType ResType = ESceneResType::Default;
  uint8_t ViewLodConfigIndex = 0;

  void Fields(host::FieldList& f);
};

// One thing with other assets at each level of detail, the finest first.
struct ViewLodSceneAssetInstance {
  struct LodItems {
    uint8_t ViewLodConfigIndex = 0;
    std::vector<SceneAssetInstance> Instances;
    void Fields(host::FieldList& f);
  };

  std::vector<LodItems> Items;
  uint32_t Flags = 0;
  Vec3 Pos{0};
  float Radius = 0;
  uint32_t ViewLodMask = 0;  // bit n: it shows at view level n

  // That of its very first instance, which must be there.
  ESceneResType ResType() const { return Items.at(0).Instances.at(0).ResType; }
  void Fields(host::FieldList& f);
};

// A range of view levels, by its ends and as bits.
struct ViewLodConfig {
  int minViewLod = 0, maxViewLod = 0;
  uint32_t viewLodMask = 0;

  void Fields(host::FieldList& f);
};

class SceneTileDataV3 : public host::DataAsset {
  DESCRIBE(SceneTileDataV3, host::DataAsset)

 public:
  std::string tileName, ambientProfiles;
  std::vector<SceneAssetInstance> singleAssetInstances;
  std::vector<ViewLodSceneAssetInstance> viewlodAssetInstances;

  void Fields(host::FieldList& f) override;
};

struct TileBaseInfoV3 {
  int tileId = 0, tileX = 0, tileZ = 0;
  Vec3 anchorPosition{0};     // its corner with the least x and z
  Ref<SceneTileDataV3> data;  // none: nothing stands on it

  void Fields(host::FieldList& f);
};

class TiledSceneDataV3 : public host::DataAsset {
  DESCRIBE(TiledSceneDataV3, host::DataAsset)

 public:
  int WorldSize = BigMapConst::WorldSize, TileSize = BigMapConst::TileSize, TileCountInAxis = BigMapConst::TileCountInAxis;
  std::vector<ViewLodConfig> ViewLodConfigList;
  std::vector<SceneAssetInfo> ResList;
  std::vector<TileBaseInfoV3> TileList;
  std::vector<SceneAssetInstance> MergedBatchingObjectList;  // those that belong to no tile

  // Why no map can be made of it; empty where one can.
  std::string Fault() const;
  void Fields(host::FieldList& f) override;
};

}  // namespace Velkin::BigSceneFx
