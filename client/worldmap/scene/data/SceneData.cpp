/*
 * Describes the stored form of the tiled map and checks that it holds together. A TiledSceneDataV3
 * lists the assets, the view level configs and the tiles; each tile may refer to a SceneTileDataV3
 * with its instances, which point back to a config by index. Fault walks this tree and returns the
 * first problem as text, or an empty text when it finds none.
 */
#include "worldmap/scene/data/SceneData.h"

#include <algorithm>
#include <unordered_set>

#include "host/base/Format.h"

namespace Velkin::BigSceneFx {

REGISTER(SceneTileDataV3);
REGISTER(TiledSceneDataV3);

std::string NameOf(ESceneAssetType type) {
  static const char* const names[] = {"NormalPrefab", "ViewLodPrefab", "BatchingAsset", "BatchingAssetObject", "ECSEntityAsset"};
  // The names must keep the order of the enum's values. A value beyond the list, or a negative one
  // that turns huge as size_t, is written by ToText instead.
  return size_t(type) < std::size(names) ? names[size_t(type)] : ToText(type);
}

std::string SceneAssetInfo::ToString() const {
  return Format("SceneAssetInfo:Guid={0},AssetType={1},ResName={2},Radius={3},LocalCenterOffset={4}", Guid, NameOf(AssetType),
                ResName, Radius, Format("({0}, {1}, {2})", LocalCenterOffset.x, LocalCenterOffset.y, LocalCenterOffset.z));
}

void SceneAssetInfo::Fields(host::FieldList& f) {
  f("Guid", Guid);
  f("AssetType", AssetType);
  f("ResName", ResName);
  f("Radius", Radius);
  f("LocalCenterOffset", LocalCenterOffset);
}

void SceneAssetInstance::Fields(host::FieldList& f) {
  f("AssetGuid", AssetGuid);
  f("Pos", Pos);
  f("Rotation", Rotation);
  f("Scale", Scale);
  f("Flags", Flags);
  f("ResType", ResType);
  f("ViewLodConfigIndex", ViewLodConfigIndex);
}

void ViewLodSceneAssetInstance::LodItems::Fields(host::FieldList& f) {
  // Each level has its own config index beside those of its instances; Fault checks the latter.
  f("ViewLodConfigIndex", ViewLodConfigIndex);
  f("Instances", Instances);
}

void ViewLodSceneAssetInstance::Fields(host::FieldList& f) {
  f("Items", Items);
  f("Flags", Flags);
  f("Pos", Pos);
  f("Radius", Radius);
  f("ViewLodMask", ViewLodMask);
}

void ViewLodConfig::Fields(host::FieldList& f) {
  f("minViewLod", minViewLod);
  f("maxViewLod", maxViewLod);
  f("viewLodMask", viewLodMask);
}

void SceneTileDataV3::Fields(host::FieldList& f) {
  f("tileName", tileName);
  f("ambientProfiles", ambientProfiles);
  f("singleAssetInstances", singleAssetInstances);
  f("viewlodAssetInstances", viewlodAssetInstances);
}

void TileBaseInfoV3::Fields(host::FieldList& f) {
  f("tileId", tileId);
  f("tileX", tileX);
  f("tileZ", tileZ);
  f("anchorPosition", anchorPosition);
  f("data", data);
}

void TiledSceneDataV3::Fields(host::FieldList& f) {
  f("WorldSize", WorldSize);
  f("TileSize", TileSize);
  f("TileCountInAxis", TileCountInAxis);
  f("ViewLodConfigList", ViewLodConfigList);
  f("ResList", ResList);
  f("TileList", TileList);
  // These instances belong to the whole map and not to a tile, so Fault checks them apart from the
  // tiles.
  f("MergedBatchingObjectList", MergedBatchingObjectList);
}

std::string TiledSceneDataV3::Fault() const {
  // A tile's key is 100 x + z, and the ids of what stands on it are 10,000 apart.
  constexpr int kMostTilesInAxis = 100, kLargest = 1'000'000;
  // The sizes are checked before the tiles, whose ranges rest on TileCountInAxis.
  if (WorldSize < 1 || WorldSize > kLargest) return Format("WorldSize is {0}", WorldSize);
  if (TileSize < 1 || TileSize > kLargest) return Format("TileSize is {0}", TileSize);
  // With more than 100 tiles in a row keys would collide: x 0, z 100 gives 100, and so does x 1, z
  // 0. The limit also keeps the product below at 10,000 or less.
  if (TileCountInAxis < 1 || TileCountInAxis > kMostTilesInAxis) return Format("TileCountInAxis is {0}", TileCountInAxis);

  std::unordered_set<int> guids, tileIds;
  // insert reports false in second when the guid is there already, which finds a duplicate in one
  // pass.
  for (const SceneAssetInfo& info : ResList)
    if (!guids.insert(info.Guid).second) return Format("guid {0} is listed twice", info.Guid);

  auto configured = [&](const std::vector<SceneAssetInstance>& instances) {
    // An index must be below the size of the list, so with no configs any instance fails, while an
    // empty list of instances passes.
    return std::ranges::all_of(instances, [&](auto& instance) { return instance.ViewLodConfigIndex < ViewLodConfigList.size(); });
  };
  if (!configured(MergedBatchingObjectList)) return "a merged object has no view level config";
  for (const TileBaseInfoV3& tile : TileList) {
    // The end is excluded: with 10 tiles in a row, tileX and tileZ run from 0 to 9 and tileId from
    // 0 to 99.
    auto within = [](int value, int end) { return value >= 0 && value < end; };
    if (!within(tile.tileX, TileCountInAxis) || !within(tile.tileZ, TileCountInAxis) ||
        !within(tile.tileId, TileCountInAxis * TileCountInAxis))
      return Format("tile {0} lies outside the map", tile.tileId);
    if (!tileIds.insert(tile.tileId).second) return Format("tile {0} is listed twice", tile.tileId);
    // A tile may come without data; its position and id have been checked by now.
    if (!tile.data) continue;
    bool sound = configured(tile.data->singleAssetInstances);
    for (const ViewLodSceneAssetInstance& thing : tile.data->viewlodAssetInstances) {
      // A thing without levels passes, and later levels may be empty, but a first level that
      // exists needs an instance.
      if (!thing.Items.empty() && thing.Items[0].Instances.empty())
        return Format("tile {0} has a first level without instances", tile.tileId);
      // Once sound is false the remaining levels are not searched, yet the loop goes on, so an
      // empty first level further on is reported before a bad config index.
      for (auto& level : thing.Items) sound = sound && configured(level.Instances);
    }
    if (!sound) return Format("an instance on tile {0} has no view level config", tile.tileId);
  }
  return {};
}

}  // namespace Velkin::BigSceneFx
