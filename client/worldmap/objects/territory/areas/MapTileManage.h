#pragma once
// Which numbered area each tile of the map lies in. It is stored as runs, row by row; the lookups need it expanded.
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "host/base/Math.h"

namespace Ostrel {

struct TileSaveBase {
  int16_t BeginIndex = 0, count = 0, AreaID = 0;
  bool operator==(const TileSaveBase&) const = default;
};

struct TileRowSaveBase {
  std::vector<TileSaveBase> listSaveBase;  // along x
  bool operator==(const TileRowSaveBase&) const = default;
};

struct TileVerticalSaveBase {
  std::vector<TileRowSaveBase> listRowBase;  // along z. The grid is as wide as it has rows
  float XTileSize = 1, ZTileSize = 1;
  int32_t XmapLength = 0, ZmapLength = 0;  // the tool's note
  bool operator==(const TileVerticalSaveBase&) const = default;
};

struct TileBaseData {
  int16_t XIndex = 0, ZIndex = 0, AreaID = 0;
};

struct TileMap {
  std::vector<TileBaseData> ListTile;
};

class MapTileManage {
 public:
  using Mask = std::vector<std::vector<uint8_t>>;
  static constexpr size_t kMostRows = 4096;
  static std::string mapAreaPath, mapAreaAssetName;
  static MapTileManage& Instance();

  // A file that is missing or bad is logged, and changes nothing.
  static void LoadFile();
  static void SaveToFile();

  TileVerticalSaveBase mapTileData;
  host::Vec3 TileMapOffset{0};  // the corner of tile (0, 0)
  TileMap mapTileOriginal;      // the tool's

  void UnCompressData();
  bool bUnCompressData = false;
  std::vector<std::vector<int16_t>> MapTileAllData;  // [x][z]
  std::unordered_map<int32_t, std::vector<TileBaseData>> DicAreaIDToTileList;

  // Both log and answer -1 where there is none.
  static int32_t GetAreaIDByRowListTile(std::span<const TileSaveBase> runs, int index);
  int32_t GetAreaIDByWorldPos(const host::Vec3& position) const;
  // [x][z], with 1 inside these areas. Its corner is without TileMapOffset. Empty without ids.
  Mask GetTileListByAreaIDArray(const std::optional<std::vector<int32_t>>& areaIDArray, host::Vec3& corner) const;
};

}  // namespace Ostrel
