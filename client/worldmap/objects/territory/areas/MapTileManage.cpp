/*
 * Loads the rows of area runs, spreads them to one id per tile, and answers which area a position
 * lies in and which tiles a set of areas covers. LoadFile fills mapTileData and calls
 * UnCompressData, which builds the grid indexed [x][z] and the tile list of each area; the lookups
 * by position and by area read these. SaveToFile writes the runs in mapTileData, not the unpacked
 * tiles. Runtime errors in reading or writing are logged and go no further.
 */
#include "worldmap/objects/territory/areas/MapTileManage.h"

#include <filesystem>

#include "host/base/Files.h"
#include "host/base/Format.h"
#include "host/base/Log.h"
#include "worldmap/objects/territory/areas/AreaFile.h"

namespace Ostrel {

static void LogError(std::string_view text) { host::Console::Write(host::LogType::Error, text); }

constexpr const char* kRowTooShort = "GetAreaIDByRowListTile get -1,this is error";

std::string MapTileManage::mapAreaPath = "Assets/Res/Config/", MapTileManage::mapAreaAssetName = "mapArea.bytes";

MapTileManage& MapTileManage::Instance() {
  // Never deleted, so it can still be used while other statics are destroyed at exit.
  static auto* instance = new MapTileManage;
  return *instance;
}

void MapTileManage::LoadFile() {
  std::string path = mapAreaPath + mapAreaAssetName;
  // The overload with an error code doesn't throw; a path that can't be examined counts as not
  // found.
  if (std::error_code unused; !std::filesystem::exists(path, unused))
    return LogError(mapAreaPath + " " + mapAreaAssetName + " .no found");
  try {
    // Read throws before the assignment, so a bad file leaves the earlier data in place.
    Instance().mapTileData = AreaFile::Read(host::ReadFile(path));
  } catch (const std::runtime_error& error) {
    return LogError(Format("[MapTileManage.LoadFile] {0}: {1}", path, error.what()));
  }
  Instance().UnCompressData();
}

void MapTileManage::SaveToFile() {
  std::string bytes = AreaFile::Write(Instance().mapTileData);
  try {
    // An empty path means the working directory, which needs no creating.
    if (!mapAreaPath.empty()) std::filesystem::create_directories(mapAreaPath);
    host::WriteFile(mapAreaPath + mapAreaAssetName, bytes);
  } catch (const std::runtime_error& error) {
    return LogError(Format("[MapTileManage.SaveToFile] {0}", error.what()));
  }
  host::Console::Write(host::LogType::Log, Format("File size = {0}", bytes.size()));
}

void MapTileManage::UnCompressData() {
  const auto& rows = mapTileData.listRowBase;
  // Returns before anything is changed, so tiles unpacked earlier stay as they were.
  if (rows.size() > kMostRows) return LogError(Format("[MapTileManage.UnCompressData] {0} rows are too many", rows.size()));
  // The grid is square, with as many columns as there are rows; XmapLength and ZmapLength play no
  // part.
  const int side = int(rows.size());
  bUnCompressData = true;
  DicAreaIDToTileList.clear();
  MapTileAllData.assign(rows.size(), std::vector<int16_t>(rows.size()));

  for (int z = 0; z < side; ++z) {
    int x = 0;
    // Gives the tiles from x up to, but not including, end to one area and moves x on. A run that
    // adds no tile returns early, so it creates no entry for its area.
    auto fill = [&](int end, int16_t id) {
      if (end <= x) return;
      auto& tiles = DicAreaIDToTileList[id];
      tiles.resize(tiles.size() + size_t(end - x));
      for (TileBaseData* tile = tiles.data() + tiles.size() - (end - x); x < end; ++x) {
        MapTileAllData[size_t(x)][size_t(z)] = id;
        *tile++ = {int16_t(x), int16_t(z), id};
      }
    };
    int64_t sum = 0;
    // Runs past the edge are cut off: with side 4, runs of 3 and 5 end at 3 and 4. A lone run of 3
    // leaves tile 3 to area -1, with one error for the row.
    for (const TileSaveBase& run : rows[size_t(z)].listSaveBase)
      fill(int(std::clamp<int64_t>(sum += run.count, 0, side)), run.AreaID);
    if (x < side) {
      LogError(kRowTooShort);
      fill(side, -1);
    }
  }
}

// Finds the first run whose running sum exceeds the index. For runs of 3 and 2, index 2 is in the
// first, index 3 in the second, and index 5 gives -1.
int32_t MapTileManage::GetAreaIDByRowListTile(std::span<const TileSaveBase> runs, int index) {
  for (int64_t sum = 0; const TileSaveBase& run : runs)
    if ((sum += run.count) > index) return run.AreaID;
  LogError(kRowTooShort);
  return -1;
}

int32_t MapTileManage::GetAreaIDByWorldPos(const host::Vec3& position) const {
  if (!bUnCompressData) {
    LogError("bUnCompressData is false,please load mapTileData and UnCompressData");
    return -1;
  }
  // floor keeps a position just below the origin out of tile 0: -0.5 becomes -1, where a plain
  // cast would give 0.
  float x = std::floor((position.x - TileMapOffset.x) / mapTileData.XTileSize);
  float z = std::floor((position.z - TileMapOffset.z) / mapTileData.ZTileSize);
  // Compared as floats before the cast, so NaN and values too large for an index fail here and are
  // never converted.
  if (x >= 0 && x < float(MapTileAllData.size()) && z >= 0 && z < float(MapTileAllData[size_t(x)].size()))
    return MapTileAllData[size_t(x)][size_t(z)];
  LogError("out of range,check map length");
  return -1;
}

MapTileManage::Mask MapTileManage::GetTileListByAreaIDArray(const std::optional<std::vector<int32_t>>& areaIDArray,
                                                            host::Vec3& corner) const {
  corner = host::Vec3(0);
  if (!areaIDArray) {
    LogError("GetTileListByAreaIDArray areaIDArray is null");
    return Mask();
  }

  // Only the first area can take the bounds away from tile (0, 0).
  glm::ivec2 low(0), high(0);
  std::vector<const std::vector<TileBaseData>*> areas;
  for (const int32_t& id : *areaIDArray) {
    auto found = DicAreaIDToTileList.find(id);
    if (found == DicAreaIDToTileList.end()) {
      LogError(Format("DicAreaIDToTileList not found tile data,aredID = {0}", id));
    } else if (const auto& tiles = found->second; tiles.empty()) {
      LogError(Format("tileBaseDatas count = {0}", 0));
    } else {
      // The address picks the first entry by place, not by value. If area 7 has one tile at (5,
      // 5), {7} starts the bounds there, while an unknown id ahead of it leaves them spanning (0,
      // 0) to (5, 5).
      if (&id == areaIDArray->data()) low = high = {tiles[0].XIndex, tiles[0].ZIndex};
      for (auto [x, z, area] : tiles) {
        low = glm::min(low, {x, z});
        high = glm::max(high, {x, z});
      }
      areas.push_back(&tiles);
    }
  }

  // Both bounds are inclusive, hence the + 1: columns 3 to 5 make 3. If no area was found, the
  // mask is a single 0.
  Mask mask(size_t(high.x - low.x + 1), std::vector<uint8_t>(size_t(high.y - low.y + 1)));
  for (const auto* tiles : areas)
    for (auto [x, z, area] : *tiles) mask[size_t(x - low.x)][size_t(z - low.y)] = 1;
  corner = {mapTileData.XTileSize * float(low.x), 0, mapTileData.ZTileSize * float(low.y)};
  return mask;
}

}  // namespace Ostrel
