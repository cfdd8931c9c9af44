/*
 * Measures the territory code in three places: the border mesh of regions, the tile map drawn from
 * a bitmap, and the grid of areas unpacked from runs. The mesh is compared with a smaller one of
 * its own kind, and the other two with plain loops that build the same sort of result from the
 * same input. A last figure counts what a tile map's update allocates once it has settled.
 */
#include "benchmarks/Bench.h"
#include "host/base/Format.h"
#include "host/objects/Loop.h"
#include "worldmap/objects/territory/CelledRegionGroup.h"
#include "worldmap/objects/territory/areas/MapTileManage.h"
#include "worldmap/objects/territory/tiles/TerritoryJobs.h"
#include "worldmap/objects/territory/tiles/TileMap.h"

namespace {

constexpr int kSide = 256;

// A chain of flags, as an alliance plants them.
std::unique_ptr<GeoLib::CelledRegionGroup> Flags(int count) {
  auto group =
      std::make_unique<GeoLib::CelledRegionGroup>(std::make_shared<GeoLib::CellConfig>(1, GeoLib::CellTexCfg::Normal()), count);
  // Fifty to a row, 12 apart, in a zigzag of 0, 4 and 8, with rows 24 apart. Flag 52 is third in
  // the second row: 2 * 12 = 24 and 24 + 1 * 4 = 28.
  for (int i = 0; i < count; ++i) group->AddRegion(GeoLib::CelledRegion{i, i % 50 * 12, i / 50 * 24 + i % 3 * 4, 15, 15});
  group->CreateMesh();
  return group;
}

std::vector<uint8_t> Islands() {
  std::vector<uint8_t> bitmap;
  // x is the outer loop, so a cell lies at z + x * kSide, the index the plain loop reads by. Zero
  // marks the inside: at (0, 0) the sines add up to 0, which is below 0.3, so that cell is 1 and
  // outside.
  for (int x = 0; x < kSide; ++x)
    for (int z = 0; z < kSide; ++z) bitmap.push_back(std::sin(x * 0.07) + std::sin(z * 0.05 + x * 0.02) < 0.3);
  return bitmap;
}

}  // namespace

RATIO("territory: a border mesh of 1,000 regions / of 100", 15) {
  // Ten times the regions, so a cost in step with their number gives a ratio near 10.
  auto many = Flags(1000), few = Flags(100);
  bench.Ours([&] { many->Mesh()->RefreshEdgeMeshJobCompletely(); });
  bench.Theirs([&] { few->Mesh()->RefreshEdgeMeshJobCompletely(); });
}

RATIO("territory: a tile map of 256 x 256 / a plain marching-squares loop", 1.5) {
  using Tile = SlgGame::TerritoryGenInstancingData;
  const std::vector<uint8_t> bitmap = Islands();
  bench.Ours([&] { bench::Keep(VkTileMap3D::TileMap(bitmap, 1, host::Vec3(0), kSide, kSide)); });
  bench.Theirs([&] {
    std::vector<host::Vec4> offsets;
    std::vector<host::Mat4> matrices;
    // Cells beyond the map count as outside, which closes the border along its edges.
    auto inside = [&](int x, int z) { return x >= 0 && z >= 0 && x < kSide && z < kSide && !bitmap[size_t(z + x * kSide)]; };
    // Visits corners, of which there are 257 a side, hence <=. The four cells around one set the
    // bits 1, 2, 4 and 8; 0 and 15 are corners with none or all inside, and type % 15 drops both,
    // as no border passes there.
    for (int x = 0; x <= kSide; ++x)
      for (int z = 0; z <= kSide; ++z)
        if (int type = inside(x, z) | inside(x - 1, z) << 1 | inside(x - 1, z - 1) << 2 | inside(x, z - 1) << 3; type % 15) {
          offsets.push_back(Tile::UvOffset(type));
          matrices.push_back(Tile::Placed(host::Vec3(0), 1, x, z));
        }
    bench::Keep(offsets);
    bench::Keep(matrices);
  });
}

FACT("territory: a tile map's update, heap allocations") {
  Ref<host::Material> material = new host::Material;
  VkTileMap3D::TileMap tiles(Islands(), 1, host::Vec3(0), kSide, kSide);
  tiles.SetMaterial(material);
  // A few frames go first, so that what is allocated only at the beginning isn't counted.
  for (int frame = 0; frame < 3; ++frame) {
    tiles.Update(false, 0);
    host::Loop::Run(1, 0.02f);
  }
  int64_t allocations = bench::AllocationsOf([&] { tiles.Update(false, 0); });
  host::Loop::Run(1, 0.02f);
  host::DestroyNow(material);
  return ToText(allocations);
}

RATIO("territory: expand an area grid of 1,200 x 1,200 / a plain run fill that lists each area's tiles", 3) {
  constexpr int16_t kRows = 1200, kRun = 100;
  Ostrel::MapTileManage areas;
  for (int z = 0; z < kRows; ++z) {
    auto& runs = areas.mapTileData.listRowBase.emplace_back().listSaveBase;
    // Twelve runs of 100 fill a row, and 100 rows share their ids, which makes 144 square areas.
    // Row 250 at x = 300 belongs to 2 * 12 + 3 = 27.
    for (int16_t x = 0; x < kRows; x += kRun) runs.push_back({x, kRun, int16_t(z / kRun * 12 + x / kRun)});
  }
  bench.Ours([&] { areas.UnCompressData(); });
  bench.Theirs([&] {
    std::vector<int16_t> grid(kRows * kRows);
    std::unordered_map<int32_t, std::vector<Ostrel::TileBaseData>> lists;
    for (int16_t z = 0; z < kRows; ++z) {
      for (auto [first, count, id] : areas.mapTileData.listRowBase[size_t(z)].listSaveBase) {
        // The int16_t operands are promoted to int, so an offset such as 1,199 * 1,200 doesn't
        // overflow.
        std::fill_n(grid.begin() + z * kRows + first, count, id);
        auto& list = lists[id];
        for (int16_t x = first; x < first + count; ++x) list.push_back({x, z, id});
      }
    }
    bench::Keep(grid);
    bench::Keep(lists);
  });
}
