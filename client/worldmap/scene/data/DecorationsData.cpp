/*
 * Lists the fields of the decoration assets and their records by name, so that code which walks a
 * FieldList can reach them.
 */
#include "worldmap/scene/data/DecorationsData.h"

namespace Velkin::BigSceneFx {

// Only the two asset classes are registered; the plain structs just offer Fields.
REGISTER(ViewLodPrefabAsset);
REGISTER(SceneTileDecorationsData);

void ViewLodPrefabAsset::LodResInfo::Fields(host::FieldList& f) {
  f("MinViewLod", MinViewLod);
  f("MaxViewLod", MaxViewLod);
  f("Res", Res);
}

void SceneObjInstances::Fields(host::FieldList& f) {
  f("resGuid", resGuid);
  f("position", position);
  f("rotation", rotation);
  f("scale", scale);
}

void SceneTileDecorationsData::Fields(host::FieldList& f) {
  f("resInstList", resInstList);
  f("instancingResList", instancingResList);
}

// Holds the name of the tile's data, not the data itself as TileBaseInfoV3 does.
void TileBaseInfo::Fields(host::FieldList& f) {
  f("tileId", tileId);
  f("tileX", tileX);
  f("tileZ", tileZ);
  f("anchorPosition", anchorPosition);
  f("tileDataAssetName", tileDataAssetName);
}

void SceneObjResInfo::Fields(host::FieldList& f) {
  f("guid", guid);
  f("name", name);
  f("localBounds", localBounds);
  f("useBatchingRender", useBatchingRender);
  f("canOverride", canOverride);
}

}  // namespace Velkin::BigSceneFx
