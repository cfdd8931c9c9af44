#pragma once
// Forms of scenery that tools and the game may use; the map itself reads SceneData.h.
#include <string>
#include <vector>

#include "host/objects/DataAsset.h"
#include "worldmap/view/batching/BatchingAsset.h"

namespace Velkin::BigSceneFx {

// One template for each range of view levels.
class ViewLodPrefabAsset : public host::DataAsset {
  DESCRIBE(ViewLodPrefabAsset, host::DataAsset)

 public:
  struct LodResInfo {
    int MinViewLod = 0, MaxViewLod = 0;
    std::string Res;
    void Fields(host::FieldList& f);
  };
  std::vector<LodResInfo> LodResList;

  void Fields(host::FieldList& f) override { f("LodResList", LodResList); }
};

struct SceneObjInstances {
  uint16_t resGuid = 0;
  host::Vec3 position{0};
  host::Quat rotation{1, 0, 0, 0};
  host::Vec3 scale{1};

  void Fields(host::FieldList& f);
};

class SceneTileDecorationsData : public host::DataAsset {
  DESCRIBE(SceneTileDecorationsData, host::DataAsset)

 public:
  std::vector<SceneObjInstances> resInstList;
  std::vector<InstancingMeshAsset> instancingResList;

  void Fields(host::FieldList& f) override;
};

// A tile whose data is loaded by name.
struct TileBaseInfo {
  int tileId = 0, tileX = 0, tileZ = 0;
  host::Vec3 anchorPosition{0};
  std::string tileDataAssetName;

  void Fields(host::FieldList& f);
};

struct SceneObjResInfo {
  uint16_t guid = 0;
  std::string name;
  host::Bounds localBounds;
  bool useBatchingRender = false, canOverride = false;

  void Fields(host::FieldList& f);
};

}  // namespace Velkin::BigSceneFx
