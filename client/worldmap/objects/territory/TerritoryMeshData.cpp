/*
 * Ties the baked outlines to the asset system: the Fields methods pair each member of the nested
 * structs with its name, and LoadData fetches the asset by its file name and checks its type.
 */
#include "worldmap/objects/territory/TerritoryMeshData.h"

#include <filesystem>

#include "facade/Assets.h"
#include "host/objects/Fields.h"

namespace SlgGame {

REGISTER(TerritoryMeshData);

void MergeData::Fields(host::FieldList& f) {
  f("territoryId", territoryId);
  f("outStartIdx", outStartIdx);
  f("outEndIdx", outEndIdx);
  f("inStartIdx", inStartIdx);
  f("inEndIdx", inEndIdx);
  f("startTerIdArr", startTerIdArr);
  f("endTerIdArr", endTerIdArr);
}

void TerritoryAreaData::Fields(host::FieldList& f) {
  f("polygonVerticesCnt", polygonVerticesCnt);
  f("borderTrianglesCnt", borderTrianglesCnt);
  f("allTrianglesCnt", allTrianglesCnt);
  f("mergeDataList", mergeDataList);
}

void TerritoryCityData::Fields(host::FieldList& f) {
  f("territoryId", territoryId);
  f("areaDataList", areaDataList);
  f("position", position);
  f("radius", radius);
}

void TerritoryMeshData::Fields(host::FieldList& f) { f("cityDataList", cityDataList); }

std::string TerritoryMeshData::FileName = "TerritoryMeshData.asset";

// Taken from the working directory at the time of the call, so the result changes with it.
std::string TerritoryMeshData::FileDirectory() { return std::filesystem::current_path() / AssetDirectory; }

Ref<TerritoryMeshData> TerritoryMeshData::LoadData() {
  // The result is null when no loader is set, when nothing is found or when the asset is of
  // another type. Whatever did come is released below, even one of the wrong type.
  host::Object* asset = Facade::Assets::GetAssetSync ? Facade::Assets::GetAssetSync(FileName) : nullptr;
  Ref<TerritoryMeshData> data = dynamic_cast<TerritoryMeshData*>(asset);
  if (asset) Facade::Assets::ReleaseAsset(FileName);
  return data;
}

}  // namespace SlgGame
