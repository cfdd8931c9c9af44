#include "fuzz/Fuzzing.h"
#include "worldmap/objects/territory/areas/AreaFile.h"

using namespace Ostrel;

namespace {

std::optional<TileVerticalSaveBase> Read(std::string_view bytes) try {
  return AreaFile::Read(bytes);
} catch (const std::runtime_error&) {
  return {};
}

}  // namespace

// Now and then half of the rows go: small files run faster.
extern "C" size_t LLVMFuzzerCustomMutator(uint8_t* data, size_t size, size_t room, unsigned seed) {
  auto grid = seed % 8 ? std::nullopt : Read(fuzz::Text(data, size));
  if (!grid) return seed % 2 ? LLVMFuzzerMutate(data, size, room) : fuzz::ChangeNumbers(data, size, room, seed);
  grid->listRowBase.resize(grid->listRowBase.size() / 2);
  return fuzz::Replace(data, size, room, AreaFile::Write(*grid));
}

// What is read is written without loss, and is asked by place and by area.
extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  auto grid = Read(fuzz::Text(data, size));
  if (!grid) return 0;
  if (AreaFile::Read(AreaFile::Write(*grid)) != *grid) std::abort();
  MapTileManage areas;
  areas.mapTileData = *grid;
  areas.UnCompressData();
  std::vector<int32_t> ids;
  for (float at : {-1.0f, 0.0f, 35.0f, 700.0f, 1e30f}) ids.push_back(areas.GetAreaIDByWorldPos({at, 0, at}));
  host::Vec3 corner;
  areas.GetTileListByAreaIDArray(ids, corner);
  return 0;
}
