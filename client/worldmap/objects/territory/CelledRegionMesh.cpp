/*
 * Turns the regions of a group into a mesh with one square on each border cell, textured by which
 * of its neighbours are missing. CheckUpdateMesh and GenerateEdgeMesh both go through Refresh,
 * which rebuilds only when the group's version differs from the one last built. A rebuild runs two
 * jobs in order: the first finds the border cells and their masks, the second makes vertices and
 * indices of them. SetMesh then refills the same mesh object, so a pointer to it holds until
 * Dispose.
 */
#include "worldmap/objects/territory/CelledRegionMesh.h"

#include <tsl/robin_map.h>

#include "host/draw/Mesh.h"
#include "worldmap/objects/territory/CelledRegionGroup.h"

namespace GeoLib {

namespace {

// The cells of many regions as bits, in blocks of 32 x 32: a look costs the same however many regions there are.
class CellSet {
 public:
  void Add(const CelledRegion& region) {
    // `left | 31` is the last column of a block, for negative columns too. Columns 30 to 33 take
    // two passes: bits 30 and 31 of one block, then bits 0 and 1 of the next.
    for (int left = region.CellX; left <= region.MaxCellX(); left = (left | 31) + 1) {
      int right = std::min(left | 31, region.MaxCellX());
      uint32_t bits = ~0u >> (31 - (right - left)) << (left & 31);
      for (int z = region.CellZ; z <= region.MaxCellZ(); ++z) Row(left, z) |= bits;
    }
  }
  // False where it was there.
  bool Add(int x, int z) {
    uint32_t &row = Row(x, z), bit = 1u << (x & 31);
    return !(std::exchange(row, row | bit) & bit);
  }
  bool Contains(int x, int z) { return Row(x, z) >> (x & 31) & 1; }

 private:
  struct Spread {
    size_t operator()(uint64_t key) const { return key * 0x9E3779B97F4A7C15 >> 32; }
  };

  uint32_t& Row(int x, int z) {
    uint64_t key = uint64_t(uint32_t(x >> 5)) << 32 | uint32_t(z >> 5);
    // Key 0 is a real block, so the check for empty rows keeps the very first look from taking it
    // as found. The reference returned holds until another block is added, since the resize may
    // move the rows.
    if (key != lastKey_ || rows_.empty()) {
      auto [block, isNew] = blocks_.try_emplace(key, rows_.size());
      if (isNew) rows_.resize(rows_.size() + 32);
      lastKey_ = key;
      lastBlock_ = block->second;
    }
    return rows_[lastBlock_ + size_t(z & 31)];
  }

  tsl::robin_map<uint64_t, size_t, Spread> blocks_;  // where each begins in `rows_`
  std::vector<uint32_t> rows_;
  uint64_t lastKey_ = 0;
  size_t lastBlock_ = 0;
};

// Sides come first. Corners are looked at only when no side is open, and the first open one ends
// the search, so a corner's bit stands alone.
int MaskOf(CellSet& inside, int x, int z) {
  int mask = 0, bit = 0;
  for (glm::ivec2 step : CellUtils::CellNeighbours) mask |= !inside.Contains(x + step.x, z + step.y) << bit++;
  for (glm::ivec2 step : CellUtils::CellDiagonalNeightbours)
    if (!mask) mask = !inside.Contains(x + step.x, z + step.y) << bit++;
  return mask;
}

}  // namespace

void CelledRegionMesh::GenerateRegionEdgeCellsJob::Execute() {
  CellSet inside, seen;
  // All regions go in before a cell is judged, so a side shared by two regions does not count as
  // open.
  for (const CelledRegion& region : AllRegions) inside.Add(region);
  auto visit = [&](int x, int z) {
    if (int mask = seen.Add(x, z) ? MaskOf(inside, x, z) : 0) CellList.push_back({x, z, mask});
  };
  for (const CelledRegion& region : AllRegions) {
    // A region of no width but some height would otherwise still visit cells that it does not
    // contain.
    if (region.CellWidth < 1 || region.CellHeight < 1) continue;
    for (int x = region.CellX; x <= region.MaxCellX(); ++x) {
      visit(x, region.CellZ);
      visit(x, region.MaxCellZ());
    }
    for (int z = region.CellZ; z <= region.MaxCellZ(); ++z) {
      visit(region.CellX, z);
      visit(region.MaxCellX(), z);
    }
  }
}

void CelledRegionMesh::GenerateMeshDataFromCellJob::Execute() {
  VertsData.reserve(AllCells.size() * 4);
  TranglesData.reserve(AllCells.size() * 6);
  for (auto [x, z, mask] : AllCells) {
    for (uint32_t corner : {0, 1, 2, 0, 2, 3}) TranglesData.push_back(uint32_t(VertsData.size()) + corner);
    CellUV uv = size_t(mask) < CellUVCfg.size() ? CellUVCfg[size_t(mask)] : CellUV();
    for (int corner = 0; corner < 4; ++corner)
      VertsData.push_back({host::Vec3(x + (corner >= 2), 0, z + (corner == 1 || corner == 2)) * CellUnitSize, uv[corner]});
  }
}

bool CelledRegionMesh::Refresh() {
  if (std::exchange(_meshVersion, _crg.DataVersion()) == _crg.DataVersion()) return false;
  RefreshEdgeMeshJobCompletely();
  return true;
}

host::Mesh* CelledRegionMesh::GenerateEdgeMesh(bool evenEmtpyMesh) {
  Refresh();
  if (!_mesh && evenEmtpyMesh) _mesh = new host::Mesh;
  return _mesh;
}

// The second job needs the first one's cells and the caller waits for both, so a worker would gain nothing.
void CelledRegionMesh::RefreshEdgeMeshJobCompletely() {
  GenerateRegionEdgeCellsJob cells{.AllRegions = _crg.RegionsList()};
  cells.Execute();
  GenerateMeshDataFromCellJob squares{
      .AllCells = cells.CellList, .CellUVCfg = _crg.CellCfg->CellUVMaps(), .CellUnitSize = _crg.CellCfg->CellUnitSize};
  squares.Execute();
  SetMesh(squares.VertsData, squares.TranglesData);
}

void CelledRegionMesh::SetMesh(std::span<const CellVertex> verts, std::span<const uint32_t> triangles) {
  static constexpr host::VertexField kLayout[] = {{host::VertexPart::Position, 3}, {host::VertexPart::Uv0, 2}};
  if (_mesh) _mesh->Clear();
  if (verts.empty() || triangles.empty()) return;
  if (!_mesh) _mesh = new host::Mesh;
  _mesh->Fill(kLayout, verts, triangles);
}

void CelledRegionMesh::Dispose() {
  host::DestroyNow(std::exchange(_mesh, nullptr));
  // The next Refresh then builds again, unless the group's own version is still 0.
  _meshVersion = 0;
}

}  // namespace GeoLib
