/*
 * Holds the data as a tree of plain values: the asset lists cities, a city its areas, an area its
 * counts and merge entries. Each level has a Fields method for its own members, and a list of
 * structs is passed on as one field of the level above.
 */
#pragma once
// The outlines of the cities' lands, as the map's tool bakes them.
#include <string>
#include <vector>

#include "host/base/Math.h"
#include "host/objects/DataAsset.h"

namespace SlgGame {

// A member added here or in the structs below needs its own entry in Fields.
struct MergeData {
  int32_t territoryId = 0, outStartIdx = 0, outEndIdx = 0, inStartIdx = 0, inEndIdx = 0;
  std::vector<int32_t> startTerIdArr, endTerIdArr;
  void Fields(host::FieldList& f);
};

struct TerritoryAreaData {
  int32_t polygonVerticesCnt = 0, borderTrianglesCnt = 0, allTrianglesCnt = 0;
  std::vector<MergeData> mergeDataList;
  void Fields(host::FieldList& f);
};

struct TerritoryCityData {
  int32_t territoryId = 0;
  std::vector<TerritoryAreaData> areaDataList;
  host::Vec3 position{0};
  host::Vec2 radius{0};
  void Fields(host::FieldList& f);
};

class TerritoryMeshData : public host::DataAsset {
  DESCRIBE_AS("TerritoryMeshData", TerritoryMeshData, host::DataAsset)

 public:
  static constexpr const char* AssetDirectory = "Assets/Res/Model/SceneObj/Territory";
  // It can be changed: LoadData asks for this bare name, while AssetPath and FilePath join it to a
  // directory at each call, so a new name reaches all three.
  static std::string FileName;
  static std::string AssetPath() { return std::string(AssetDirectory) + "/" + FileName; }
  static std::string FileDirectory();
  static std::string FilePath() { return FileDirectory() + "/" + FileName; }

  static Ref<TerritoryMeshData> LoadData();  // nobody holds it: read it at once
  static Ref<TerritoryMeshData> LoadTerritoryData(const std::vector<int32_t>& /*cityIds*/) { return nullptr; }
  void Save() {}

  std::vector<TerritoryCityData> cityDataList;
  void Fields(host::FieldList& f) override;
};

}  // namespace SlgGame
